// The last picture of the old scene, shown while the next one starts.
#include "game/core/widgets/last_scene.hpp"

#include <gtest/gtest.h>

#include "engine/render/offscreen_picture.hpp"
#include "engine/render/screen.hpp"
#include "engine/runtime/scene.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/files.hpp"

namespace game {
namespace {

struct LastScenePicture : testing::Test {
  World world;
  std::unique_ptr<Screen> screen;
  Ref<Node> picture;
  void SetUp() override {
    try {
      screen = std::make_unique<Screen>(world, Screen::hidden, 120, 120);
    } catch (const std::exception& e) { GTEST_SKIP() << e.what(); }
    picture = instantiate("views/last_scene", world.root.get())->find("Picture");
    draw_frame();
  }
  void draw_frame() {
    run_step("shot " + player_folder() + "/seen.png");
    world.run(20ms);
  }
  bool is_shown() const { return picture->active(); }
};

TEST_F(LastScenePicture, StaysUntilTheNewSceneIsCovered) {
  LastScene::hold();
  EXPECT_TRUE(is_shown());
  LastScene::hide_unless_held();
  EXPECT_FALSE(is_shown());
}

TEST_F(LastScenePicture, HidesASceneThatIsOnlyPassedThrough) {
  LastScene::hold(true);
  LastScene::hide_unless_held();  // its own curtain
  EXPECT_TRUE(is_shown());
  LastScene::hold();
  LastScene::hide_unless_held();  // the next scene, and its card
  EXPECT_FALSE(is_shown());
}

TEST_F(LastScenePicture, TimesOut) {
  LastScene::hold();
  world.run(2s);
  EXPECT_FALSE(is_shown());
}

}  // namespace
}  // namespace game
