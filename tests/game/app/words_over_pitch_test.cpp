// Many classes show text over the pitch during a ball. Each needs a place of its own.
#include <array>
#include <map>
#include <memory>

#include "engine/render/camera.hpp"
#include "engine/render/mesh_renderer.hpp"
#include "engine/render/screen.hpp"
#include "engine/script/script.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/touch.hpp"
#include "game/app/harness/auto_player.hpp"
#include "game/core/game_constants.hpp"
#include "game/match/screens/player_info_holder_c.hpp"
#include "game/match/screens/player_info_holder_m.hpp"
#include "game/pitch/batting/striker.hpp"
#include "game/pitch/fielding/fielding_clips.hpp"
#include "game/pitch/fielding/fielding_side.hpp"
#include "game/pitch/fielding/non_striker_controller.hpp"
#include "tests/game/game_test.hpp"

namespace game {

namespace {

// Gathers the boxes of everything that may collide on one frame. The inherited walk calls canvas()
// and element() for the flat interface, then collect_boxes() adds faces and name plates, projected
// through the camera into the same canvas units so that all boxes can be compared.
struct WordsOverThePitch : GameTest, InterfaceWalk {
  struct Box {
    std::string what;
    Vector3 from, to;
    bool is_star = false;  // OUT!, whose star leaves its corners free
    bool overlaps(const Box& other) const {
      // Swaps the two so that the star is the one measured as an ellipse below.
      if (other.is_star && !is_star) return other.overlaps(*this);
      if (is_star) {
        const Vector3 middle = (from + to) / 2, half = (to - from) / 2;
        // Takes the point of the other box nearest to the star's middle and scales it by the
        // star's half size, so 1 lies on the ellipse. With a half size of 100 by 50, a point 80
        // across and 40 up gives about 1.13 and is free, although the plain boxes would overlap.
        return std::hypot((std::clamp(middle.x, other.from.x, other.to.x) - middle.x) / half.x,
                          (std::clamp(middle.y, other.from.y, other.to.y) - middle.y) / half.y) < 0.95f;
      }
      // Boxes must share more than this on both axes. Spans of 0 to 100 and 95 to 200 share 5 and
      // count as apart.
      constexpr float edge = 8;  // margin of a plate
      return std::min(to.x, other.to.x) - std::max(from.x, other.from.x) > edge &&
             std::min(to.y, other.to.y) - std::max(from.y, other.from.y) > edge;
    }
  };
  std::vector<Box> texts, faces;

  // Canvases in the world are left out, as the name plates are measured in collect_boxes().
  bool canvas(const Canvas& canvas) override { return !canvas.in_world; }
  void element(Node& node, const std::vector<Component*>&, InheritedState& seen) override {
    const auto picture = node.get<Picture>();
    // Words that are still fading in or nearly gone do not count.
    if (!picture || seen.alpha < 0.6f) return;
    const auto label = node.get<Label>();  // possibly on an invisible plate
    const std::string& plate = picture->picture;
    // A picture without a label counts only if it is a plate, a panel or OUT! itself.
    if (!label && !plate.starts_with("ui/plate") && !plate.starts_with("ui/panel") && plate != "ui/out") return;
    const std::string path = node.path();
    const auto is_in = [&](const char* part) { return path.find(part) != std::string::npos; };
    if (!is_in("/Display/") && !is_in("/TimingFeedback/") && !is_in("/Outcome/")) return;
    const Rect& rect = picture->rect();
    // Measures the text rather than its plate, but never more than the plate: a text 120 wide on a
    // plate of 200 gives 120. The offset from the pivot finds the centre, so a pivot of 0 on that
    // plate puts it at 100.
    const Vector2 size = rect.size(), text = label ? label->text_size() : size,
                  middle = Vector2{0.5f, 0.5f} - rect.pivot();
    const Vector3 half{std::min(size.x, text.x) / 2, std::min(size.y, text.y) / 2, 0},
        center{middle.x * size.x, middle.y * size.y, 0};
    texts.push_back(
        {path, seen.transform.point(center - half), seen.transform.point(center + half), plate == "ui/out"});
  }

  std::vector<Ref<Camera>> cameras;  // cached for this scene, like the names
  Ref<PlayerInfoHolder_M> names;
  // Picks the enabled camera with the greatest depth below 1 that has no target of its own. The
  // result is empty if there is none.
  Ref<Camera> last_camera() {  // it draws over the others
    Ref<Camera> last;
    for (auto& camera : cameras)
      if (camera && camera->is_enabled() && !camera->target && camera->depth < 1 &&
          (!last || camera->depth > last->depth))
        last = camera;
    return last;
  }
  void collect_boxes() {
    texts.clear();
    faces.clear();
    // Fills texts through element(), so it must come after the clearing and before the name plates
    // are added. The returns below keep these texts but add no faces or names.
    run();
    const auto& field = FieldingManagerNew_M::instance;
    if (!field || !BatsmanController2::instance || !NonStrikerController::instance) return;
    // An empty names stands for both caches, so the cameras are searched again together with it
    // and not on every sample.
    if (!names) {
      cameras = find_all<Camera>();
      names = find_any<PlayerInfoHolder_M>();
    }
    const auto camera = last_camera();
    if (!camera || is_world_covered()) return;
    const auto on_canvas = [&](Vector3 place) {
      const Vector3 part = camera->world_to_screen(place);
      // The camera gives fractions of the screen, which become canvas units. The depth is kept for
      // the test of faces too close to the camera.
      return Vector3{part.x * canvas_size().x, part.y * canvas_size().y, part.z};
    };
    const auto add_face = [&](const Animator& figure) {
      constexpr Vector3 chin{0, 0.02f, 0}, brow{0, 0.38f, 0};
      const Ref<Node> head = figure.node().find("Neck/Head");
      const Vector3 low = on_canvas(head->position() + chin), high = on_canvas(head->position() + brow);
      const Vector3 middle = (low + high) / 2;  // the head may lean
      const float radius = std::hypot(high.x - low.x, high.y - low.y) / 2;
      // A figure counts only if one of its enabled meshes is on a layer this camera draws.
      const bool is_drawn = std::ranges::any_of(figure.node().get_all<SkinnedMesh>(), [&](auto& part) {
        return part->is_enabled() && (camera->layers & (1 << part->layer));
      });
      constexpr float min_face_radius = 8;
      // Leaves out heads closer than 0.5 to the camera and faces too small to matter: chin and
      // brow 14 units apart give a radius of 7, which is skipped.
      if (is_drawn && low.z > 0.5f && radius > min_face_radius)
        faces.push_back(
            {figure.node().path(), middle - Vector3{radius, radius, 0}, middle + Vector3{radius, radius, 0}});
    };
    add_face(*BatsmanController2::instance->anim);
    add_face(*NonStrikerController::instance->anim);
    for (auto& fielder : field->fielders)
      if (fielder->fielderBody->shown()) add_face(*fielder->fielderAnimation->anim);
    for (auto& name : {names->infoHolder_Player, names->infoHolder_Opponent}) {
      if (!name) continue;
      const auto plate = rect_of(name->node().find("Plate"));
      const Vector3 half{plate->size().x / 2, plate->size().y / 2, 0};
      // The projected corners can swap sides, depending on how the plate is turned, so the box is
      // sorted with min and max below.
      const Vector3 a = on_canvas(plate->node().matrix().point(half)),
                    b = on_canvas(plate->node().matrix().point(half * -1));
      if (name->node().shown())
        texts.push_back({"name of " + name->playerName->text,
                         {std::min(a.x, b.x), std::min(a.y, b.y), 0},
                         {std::max(a.x, b.x), std::max(a.y, b.y), 0}});
    }
  }
};

}  // namespace

TEST_F(WordsOverThePitch, OverlapNeitherEachOtherNorFaces) {
  // Parts of the box names. Each must turn up at least once per setup, or the test could pass
  // without ever having seen that text.
  constexpr std::array words{"HowOut", "Verdict", "Outcome", "TimingFeedback", "name of"};
  seed_random(11);
  load_scene(0);
  world.step(1ms);
  AutoPlayer::start_playing(AutoPlayer::BattingMode::two_of_three);
  std::unique_ptr<Screen> screen;
  constexpr int usual_wickets = 7, few_wickets = 2;
  for (const auto [height, wickets] :
       {std::pair{192, usual_wickets}, {192, few_wickets}, {234, usual_wickets}, {234, few_wickets}}) {
    // The old screen has to go first, since the assignment below would build the new one while the
    // old one still exists.
    screen.reset();
    try {
      screen = std::make_unique<Screen>(world, Screen::hidden, 108, height);
    } catch (const std::exception& e) { GTEST_SKIP() << e.what(); }
    PalvenorConfig::MAX_WICKETS = wickets;
    run_step("match offline");
    std::map<std::string, int> text_counts;
    std::map<std::string, double> seconds_covered, max_seconds_covered;
    constexpr std::chrono::milliseconds interval{200};
    // Keeps the loop from ending before the match scene has loaded. The cap of 3000 samples is 600
    // seconds of game time.
    bool begun = false;
    for (int samples = 0; samples < 3000 && (!begun || is_scene_loaded("DevarurADU")); ++samples) {
      world.run(interval);
      begun |= is_scene_loaded("DevarurADU");
      collect_boxes();
      // Only pairs from the previous sample carry their time on, so a gap starts again from zero.
      // Overlapping twice, parting and overlapping once gives 0.2, 0.4, nothing and 0.2, with a
      // maximum of 0.4.
      const auto covered_before = std::exchange(seconds_covered, {});
      for (auto& box : texts) {
        const auto count_overlap = [&](const Box& other) {
          if (!box.overlaps(other)) return;
          const std::string pair = box.what + " and " + other.what;
          const auto before = covered_before.find(pair);
          const double seconds =
              std::chrono::duration<double>(interval).count() + (before == covered_before.end() ? 0 : before->second);
          seconds_covered[pair] = seconds;
          max_seconds_covered[pair] = std::max(max_seconds_covered[pair], seconds);
        };
        for (const char* name : words) text_counts[name] += box.what.find(name) != std::string::npos;
        // Comparing addresses within the vector takes each pair of texts once and no text with
        // itself.
        for (auto& other : texts)
          if (&box < &other) count_overlap(other);
        std::ranges::for_each(faces, count_overlap);
      }
    }
    // At one sample every 0.2 seconds, two in a row make 0.4 and pass, while three make 0.6 and
    // fail.
    constexpr double moment = 0.5;  // OUT! is larger while it lands, and figures move
    for (auto& [pair, seconds] : max_seconds_covered)
      EXPECT_LT(seconds, moment) << pair << ", screen " << height << ", wickets " << wickets;
    for (const char* name : words) EXPECT_GT(text_counts[name], 0) << name;
  }
}

}  // namespace game
