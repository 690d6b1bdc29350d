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
#include "game/app/harness/hands.hpp"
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

struct WordsOverThePitch : GameTest, InterfaceWalk {
  struct Box {
    std::string what;
    Vector3 from, to;
    bool is_star = false;  // OUT!, whose star leaves its corners free
    bool lies_on(const Box& other) const {
      if (other.is_star && !is_star) return other.lies_on(*this);
      if (is_star) {
        const Vector3 middle = (from + to) / 2, half = (to - from) / 2;
        return std::hypot((std::clamp(middle.x, other.from.x, other.to.x) - middle.x) / half.x,
                          (std::clamp(middle.y, other.from.y, other.to.y) - middle.y) / half.y) < 0.95f;
      }
      constexpr float edge = 8;  // margin of a plate
      return std::min(to.x, other.to.x) - std::max(from.x, other.from.x) > edge &&
             std::min(to.y, other.to.y) - std::max(from.y, other.from.y) > edge;
    }
  };
  std::vector<Box> said, faces;

  bool canvas(const Canvas& canvas) override { return !canvas.in_world; }
  void element(Node& node, const std::vector<Component*>&, Seen& seen) override {
    const auto picture = node.get<Picture>();
    if (!picture || seen.alpha < 0.6f) return;
    const auto words = node.get<Label>();  // possibly on an invisible plate
    const std::string& plate = picture->picture;
    if (!words && !plate.starts_with("ui/plate") && !plate.starts_with("ui/panel") && plate != "ui/out") return;
    const std::string path = node.path();
    const auto is_in = [&](const char* part) { return path.find(part) != std::string::npos; };
    if (!is_in("/Display/") && !is_in("/TimingFeedback/") && !is_in("/Outcome/")) return;
    const Rect& place = picture->rect();
    const Vector2 size = place.size(), text = words ? words->text_size() : size,
                  middle = Vector2{0.5f, 0.5f} - place.pivot();
    const Vector3 half{std::min(size.x, text.x) / 2, std::min(size.y, text.y) / 2, 0},
        at{middle.x * size.x, middle.y * size.y, 0};
    said.push_back({path, seen.place.point(at - half), seen.place.point(at + half), plate == "ui/out"});
  }

  std::vector<Ref<Camera>> cameras;  // cached for this scene, like the names
  Ref<PlayerInfoHolder_M> names;
  Ref<Camera> last_camera() {  // it draws over the others
    Ref<Camera> last;
    for (auto& camera : cameras)
      if (camera && camera->enabled_now() && !camera->target && camera->depth < 1 &&
          (!last || camera->depth > last->depth))
        last = camera;
    return last;
  }
  void look() {
    said.clear(), faces.clear();
    run();
    const auto& field = FieldingManagerNew_M::instance;
    if (!field || !BatsmanController2::instance || !NonStrikerController::instance) return;
    if (!names) cameras = find_all<Camera>(), names = find_any<PlayerInfoHolder_M>();
    const auto camera = last_camera();
    if (!camera || world_is_covered()) return;
    const auto on_canvas = [&](Vector3 place) {
      const Vector3 part = camera->world_to_screen(place);
      return Vector3{part.x * canvas_size().x, part.y * canvas_size().y, part.z};
    };
    const auto look_at = [&](const Animator& man) {
      constexpr Vector3 chin{0, 0.02f, 0}, brow{0, 0.38f, 0};
      const Ref<Node> head = man.node().find("Neck/Head");
      const Vector3 low = on_canvas(head->position() + chin), high = on_canvas(head->position() + brow);
      const Vector3 middle = (low + high) / 2;  // the head may lean
      const float radius = std::hypot(high.x - low.x, high.y - low.y) / 2;
      const bool is_drawn = std::ranges::any_of(man.node().get_all<SkinnedMesh>(), [&](auto& part) {
        return part->enabled_now() && (camera->layers & (1 << part->layer));
      });
      constexpr float sees_a_face = 8;
      if (is_drawn && low.z > 0.5f && radius > sees_a_face)
        faces.push_back({man.node().path(), middle - Vector3{radius, radius, 0}, middle + Vector3{radius, radius, 0}});
    };
    look_at(*BatsmanController2::instance->anim);
    look_at(*NonStrikerController::instance->anim);
    for (auto& man : field->fielders)
      if (man->fielderBody->shown()) look_at(*man->fielderAnimation->anim);
    for (auto& name : {names->infoHolder_Player, names->infoHolder_Opponent}) {
      if (!name) continue;
      const auto plate = rect_of(name->node().find("Plate"));
      const Vector3 half{plate->size().x / 2, plate->size().y / 2, 0};
      const Vector3 a = on_canvas(plate->node().matrix().point(half)),
                    b = on_canvas(plate->node().matrix().point(half * -1));
      if (name->node().shown())
        said.push_back({"name of " + name->playerName->text,
                        {std::min(a.x, b.x), std::min(a.y, b.y), 0},
                        {std::max(a.x, b.x), std::max(a.y, b.y), 0}});
    }
  }
};

}  // namespace

TEST_F(WordsOverThePitch, OverlapNeitherEachOtherNorFaces) {
  constexpr std::array words{"HowOut", "Verdict", "Outcome", "TimingFeedback", "name of"};
  seed_random(11);
  load_scene(0);
  world.step(1ms);
  Hands::take_over(Hands::Bats::two_of_three);
  std::unique_ptr<Screen> screen;
  constexpr int usual = 7, ends_with_a_wicket = 2;
  for (const auto [height, wickets] :
       {std::pair{192, usual}, {192, ends_with_a_wicket}, {234, usual}, {234, ends_with_a_wicket}}) {
    screen.reset();
    try {
      screen = std::make_unique<Screen>(world, Screen::hidden, 108, height);
    } catch (const std::exception& e) { GTEST_SKIP() << e.what(); }
    PalvenorConfig::MAX_WICKETS = wickets;
    run_step("match offline");
    std::map<std::string, int> seen, meet;  // how often
    bool begun = false;
    for (int looks = 0; looks < 3000 && (!begun || scene_loaded("DevarurADU")); ++looks) {
      world.run(200ms);
      begun |= scene_loaded("DevarurADU");
      look();
      for (auto& one : said) {
        const auto meets = [&](const Box& other) {
          if (one.lies_on(other)) ++meet[one.what + " and " + other.what];
        };
        for (const char* name : words) seen[name] += one.what.find(name) != std::string::npos;
        for (auto& other : said)
          if (&one < &other) meets(other);
        std::ranges::for_each(faces, meets);
      }
    }
    constexpr int one_makes_room = 2;
    for (auto& [both, times] : meet)
      EXPECT_LE(times, one_makes_room) << both << ", screen " << height << ", wickets " << wickets;
    for (const char* name : words) EXPECT_GT(seen[name], 0) << name;
  }
}

}  // namespace game
