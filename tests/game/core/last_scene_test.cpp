// The last picture of the old scene, shown while the next one starts.
#include "game/core/widgets/last_scene.hpp"

#include <gtest/gtest.h>

#include "engine/render/screen.hpp"
#include "engine/render/unseen.hpp"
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
    picture = make("views/last_scene", world.root.get())->find("Picture");
    look();
  }
  void look() { run_step("shot " + player_folder() + "/seen.png"), world.run(20ms); }
  bool stays() const { return picture->active(); }
};

TEST_F(LastScenePicture, StaysUntilTheNewSceneIsCovered) {
  LastScene::stays();
  EXPECT_TRUE(stays());
  LastScene::gives_way();
  EXPECT_FALSE(stays());
}

TEST_F(LastScenePicture, HidesASceneThatIsOnlyPassedThrough) {
  LastScene::stays(true);
  LastScene::gives_way();  // its own curtain
  EXPECT_TRUE(stays());
  LastScene::stays(), LastScene::gives_way();  // the next scene, and its card
  EXPECT_FALSE(stays());
}

TEST_F(LastScenePicture, TimesOut) {
  LastScene::stays();
  world.run(2s);
  EXPECT_FALSE(stays());
}

}  // namespace
}  // namespace game
