// Many classes say something over the pitch while balls are bowled, each in a place of its own.
#include <array>
#include <map>
#include <memory>

#include "engine/render/camera.hpp"
#include "engine/render/screen.hpp"
#include "engine/script/script.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/touch.hpp"
#include "game/app/harness/hands.hpp"
#include "game/match/screens/player_info_holder_c.hpp"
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
    bool lies_on(const Box& other) const {
      constexpr float edge = 8;  // of a plate
      return std::min(to.x, other.to.x) - std::max(from.x, other.from.x) > edge &&
             std::min(to.y, other.to.y) - std::max(from.y, other.from.y) > edge;
    }
  };
  std::vector<Box> said, faces;

  bool canvas(const Canvas& canvas) override { return !canvas.in_world; }
  void element(Node& node, const std::vector<Component*>&, Seen& seen) override {
    const auto picture = node.get<Picture>();
    if (!picture || seen.alpha < 0.6f) return;
    const auto words = node.get<Label>();  // on a plate that may be unseen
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
    said.push_back({path, seen.place.point(at - half), seen.place.point(at + half)});
  }

  static Ref<Camera> last_camera() {  // it draws over the others
    Ref<Camera> last;
    for (auto& camera : find_all<Camera>())
      if (camera->enabled_now() && !camera->target && camera->depth < 1 && (!last || camera->depth > last->depth))
        last = camera;
    return last;
  }
  void look() {
    said.clear(), faces.clear();
    run();
    const auto& field = FieldingManagerNew_M::instance;
    const auto camera = last_camera();
    if (!field || !camera || !BatsmanController2::instance || !NonStrikerController::instance) return;
    const auto on_canvas = [&](Vector3 place) {
      const Vector3 part = camera->world_to_screen(place);
      return Vector3{part.x * canvas_size().x, part.y * canvas_size().y, part.z};
    };
    const auto look_at = [&](const Animator& man) {
      constexpr Vector3 chin{0, 0.12f, 0}, brow{0, 0.45f, 0};
      const Ref<Node> head = man.node().find("Neck/Head");
      const Vector3 low = on_canvas(head->position() + chin), high = on_canvas(head->position() + brow);
      const Vector3 half{(high.y - low.y) / 2, 0, 0};
      if (man.node().shown() && low.z > 0.5f) faces.push_back({man.node().path(), low - half, high + half});
    };
    look_at(*BatsmanController2::instance->anim);
    look_at(*NonStrikerController::instance->anim);
    for (auto& man : field->fielders)
      if (man->fielderBody->shown()) look_at(*man->fielderAnimation->anim);
    for (auto& name : find_all<PlayerInfoHolder_C>()) {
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

TEST_F(WordsOverThePitch, LieOnNoOthersAndNamesOnNoFace) {
  constexpr std::array words{"HowOut", "Verdict", "Outcome", "TimingFeedback", "name of"};
  seed_random(11);
  load_scene(0);
  world.step(1ms);
  Hands::take_over(Hands::Bats::two_of_three);
  std::unique_ptr<Screen> screen;
  for (const int height : {192, 234}) {
    screen.reset();
    try {
      screen = std::make_unique<Screen>(world, Screen::hidden, 108, height);
    } catch (const std::exception& e) { GTEST_SKIP() << e.what(); }
    run_step("match offline");
    std::map<std::string, int> seen, meet;  // so many times
    bool begun = false;
    for (int looks = 0; looks < 3000 && (!begun || scene_loaded("DevarurADU")); ++looks) {
      world.run(200ms);
      begun |= scene_loaded("DevarurADU");
      look();
      for (auto& one : said) {
        const auto is = [&](const char* name) { return one.what.find(name) != std::string::npos; };
        const auto meets = [&](const Box& other) {
          if (one.lies_on(other)) ++meet[one.what + " and " + other.what];
        };
        for (const char* name : words) seen[name] += is(name);
        for (auto& other : said)
          if (&one < &other) meets(other);
        if (is("name of")) std::ranges::for_each(faces, meets);
      }
    }
    constexpr int one_makes_room = 2;
    for (auto& [both, times] : meet) EXPECT_LE(times, one_makes_room) << both << ", screen " << height;
    for (const char* name : words) EXPECT_GT(seen[name], 0) << name;
  }
}

}  // namespace game
