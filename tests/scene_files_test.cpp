#include <gtest/gtest.h>

#include <filesystem>

#include "engine/animation/animator.hpp"
#include "engine/engine.hpp"
#include "engine/runtime/world.hpp"
#include "engine/storage/files.hpp"

using namespace rt;

// Checks every scene, view and template without running game code.
TEST(SceneFiles, HaveNoErrors) {
  World world;
  std::string data = installed_path("data/");
  for (std::string folder : {"scenes", "views", "templates"})
    for (auto& file : list_files(data + folder, ".xml")) {
      if (file.find("/scenes/match/") != file.npos || file.find("/scenes/menu/") != file.npos)
        continue;  // read as parts of their scene
      std::string path = file.substr(data.size(), file.size() - data.size() - 4);
      for (auto& problem : check_scene_file(path)) ADD_FAILURE() << problem;
    }
}

TEST(SceneFiles, PopUpsThatTakeTouchesCanBeClosed) {
  for (auto& file : list_files(installed_path("data/views/popups"), ".xml")) {
    const std::string view = read_whole_file(file).value();
    if (view.find("touchable=\"true\"") != view.npos)
      EXPECT_NE(view.find(" clicked=\""), view.npos) << file << ": nothing closes it";
  }
}

TEST(SceneFiles, EachPopUpNamedInTheCodeExists) {
  constexpr std::string_view call = "_pop_up(\"";
  int count = 0;
  for (auto& file : std::filesystem::recursive_directory_iterator(installed_path("game"))) {
    if (file.path().extension() != ".cpp") continue;
    const std::string code = read_whole_file(file.path().string()).value();
    for (auto at = code.find(call); at != code.npos; at = code.find(call, at), ++count) {
      at += call.size();
      const std::string name = code.substr(at, code.find('"', at) - at);
      EXPECT_TRUE(std::filesystem::exists(installed_path("data/views/popups/" + name + ".xml")))
          << name << " in " << file.path().filename();
    }
  }
  EXPECT_GT(count, 0);
}

TEST(SceneFiles, ErrorsAreReportedWithTheirPlace) {
  World world;
  std::string file = player_folder() + "/wrong.xml";
  replace_file(file, "<scene>\n<node name='A'>\n<NoSuchClass/></node>\n<include file='scenes/none'/></scene>");
  auto problems = check_scene_file(file);
  ASSERT_EQ(problems.size(), 2);
  EXPECT_EQ(problems[0], file + ":3: Check/A: unknown class NoSuchClass");
  EXPECT_EQ(problems[1], file + ":4: Check: no file 'scenes/none'");
}

TEST(AnimatorFiles, HaveNoErrors) {
  for (auto& file : list_files(installed_path("data/animators"), ".xml")) {
    std::string name = file.substr(file.rfind('/') + 1);
    for (auto& problem : check_animator_file(name.substr(0, name.size() - 4))) ADD_FAILURE() << name << ": " << problem;
  }
}
TEST(SceneFiles, NameOnlyExistingPictures) {
  for (auto& file : std::filesystem::recursive_directory_iterator(installed_path("data"))) {
    if (file.path().extension() != ".xml") continue;
    std::string text = read_whole_file(file.path().string()).value_or("");
    for (std::size_t at = 0; (at = text.find("ui/", at)) != text.npos;) {
      std::string name = text.substr(at, text.find_first_of("\", ", at) - at);
      EXPECT_TRUE(std::filesystem::exists(installed_path("assets/" + name + ".png")))
          << name << " in " << file.path().filename();
      at += name.size();
    }
  }
}
