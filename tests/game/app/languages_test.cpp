// Finds texts that data/tables/texts.tsv lacks, in the data files and on the screen.
#include <cstring>
#include <filesystem>

#include "engine/render/font.hpp"
#include "engine/render/interface_list.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/json.hpp"
#include "engine/storage/table.hpp"
#include "engine/ui/widgets.hpp"
#include "game/app/harness/hands.hpp"
#include "game/core/widgets/localization.hpp"
#include "game/core/widgets/translation.hpp"
#include "tests/game/menu/menu.hpp"

namespace game {

namespace {
enum { english, hindi, chinese };

struct Painter : Component {  // only drawn texts are translated
  void late_update() override {
    InterfaceList list;
    if (now().frame % 6 == 0) fill_interface(list);
  }
};
struct ScreenTexts : Menu {
  ScreenTexts() : Menu("InitScene") {}
};
void nothing_is_missing() { EXPECT_EQ(translation::missing(), std::set<std::string>()); }
}  // namespace

TEST(Translation, PlacesNumbersAndNamesByLanguage) {
  Localization::SetLanguage(hindi);
  const struct {
    std::string text, reads;
  } cases[]{{"BACK", "वापस"},
            {"Back", "वापस"},
            {"MEDIUM", "मीडियम"},
            {"Need 30 RUNS in 12 Balls", "12 गेंदों में 30 रन चाहिए"},
            {"Need <color=yellow>1,250</color> Coins\n To Meet Team Budget",
             "टीम के बजट के लिए <color=yellow>1,250</color> सिक्के चाहिए"},
            {plain("Back") + " WON BY 3 WICKETS.", plain("Back") + " 3 विकेट से जीते।"},
            {plain("Back"), plain("Back")},
            {plain("<b>"), plain("<b>")},
            {"Next Bowler : <color=#FFC500>Toby Wren</color>", "अगला गेंदबाज़: <color=#FFC500>टोबी रेन</color>"},
            {"<size=40>Back</size><br>12/30", "<size=40>वापस</size><br>12/30"},
            {"The game gets stuck while bowling/b...", "गेंदबाज़ी या बल्लेबाज़ी में गेम अटकता है"},
            {"12s", "12 से॰"},
            {"30s", "30+"},
            {"वापस", "वापस"}};
  for (auto& one : cases) EXPECT_EQ(translation::of(one.text), one.reads);
  nothing_is_missing();
  for (auto* text : {"Qwertz in 12 s", "Qwertz in 11 s"}) EXPECT_EQ(translation::of(text), text);
  EXPECT_EQ(translation::missing(), std::set<std::string>{"Qwertz in 0 s"}) << "as its row would start";
}

TEST(Translation, ChangesAtOnce) {
  Localization::ParseLocalizationFile();
  Localization::SetLanguage(chinese);
  EXPECT_EQ(translation::of("Back"), "返回");
  EXPECT_EQ(translation::of("किट बैग"), "装备包") << "a label that still shows Hindi";
  Localization::SetLanguage(english);
  EXPECT_EQ(translation::of("Back"), "Back");
  EXPECT_EQ(translation::of("装备包"), "KIT BAGS");
}

TEST(Translation, CoversAllTextsOfTheDataFiles) {
  Localization::SetLanguage(hindi);
  for (auto* folder : {"data/views", "data/templates", "data/scenes/menu", "data/scenes/match"})
    for (auto& file : std::filesystem::recursive_directory_iterator(shipped(folder))) {
      if (file.path().extension() != ".xml" || file.path().string().find("harness") != std::string::npos ||
          file.path().stem() == "Credits")  // names and licences
        continue;
      const auto layout = read_whole_file(file.path()).value();
      constexpr std::string_view begin = "<Label ", attribute = " text=\"";
      for (auto at = layout.find(begin); at != layout.npos; at = layout.find(begin, at + 1)) {
        const auto label = layout.substr(at, layout.find("/>", at) - at);
        const auto value = label.find(attribute);
        if (value == label.npos) continue;
        std::string text = label.substr(value + attribute.size());
        text.resize(text.find('"'));
        for (auto& [code, sign] : {std::pair("&lt;", "<"), std::pair("&gt;", ">"), std::pair("&amp;", "&")})
          for (auto found = text.find(code); found != text.npos; found = text.find(code))
            text.replace(found, strlen(code), sign);
        translation::of(text);
      }
      const auto sentences = layout.find(" sentences=\"");  // the coach types them
      if (sentences == layout.npos) continue;
      for (auto one : split(
               std::string_view(layout).substr(sentences + 12, layout.find('"', sentences + 12) - sentences - 12), ','))
        translation::of(std::string(one));
    }
  for (auto* file : {"data/settings/help.json", "data/settings/loading_texts.json"}) {
    const Json all = Json::read(read_whole_file(shipped(file)).value());
    for (auto& [name, texts] : all.members())
      for (auto& text : texts.list()) translation::of(text.text());
  }
  const TableFile quests("quests");
  for (std::size_t row = 0; row < quests.size(); ++row) {
    std::string text(quests.cell(row, quests.column("text")));
    for (auto [mark, by] : {std::pair("||", "12"), std::pair("##", "<br><size=120%>Toby Wren")})
      if (auto at = text.find(mark); at != text.npos) text.replace(at, 2, by);
    translation::of(text);
  }
  for (auto& [table, columns] : std::initializer_list<std::pair<const char*, std::vector<const char*>>>{
           {"toasts", {"text"}},
           {"tips", {"text"}},
           {"characters", {"name", "strength", "weakness"}},
           {"delivery_types", {"name"}},
           {"countries", {"countryNames"}},
           {"shop_items", {"name"}},
           {"arenas", {"arenaName", "stadiumName", "stadiumLocation"}},
           {"tutorial_objectives", {"Objective", "RetryObjective"}},
           {"data/tables/coach/batting.tsv", {"dialouge"}},
           {"data/tables/coach/bowling.tsv", {"dialouge"}},
           {"data/tables/coach/reactions.tsv", {"line"}}}) {
    const TableFile file(table);
    for (auto* column : columns)
      for (std::size_t row = 0; row < file.size(); ++row)
        translation::of(std::string(file.cell(row, file.column(column))));
  }
  nothing_is_missing();
}

// The other font has the same fallback files, so one check is enough.
void is_in_letters_that_can_be_seen(const char* language) {
  const TableFile texts("texts");
  const Glyph* box = font("text").shape("\U000F0000")[0].glyph;
  for (std::size_t row = 0; row < texts.size(); ++row) {
    const auto text = texts.cell(row, texts.column(language));
    EXPECT_FALSE(text.empty()) << texts.cell(row, 0);
    for (auto& letter : font("text").shape(text)) EXPECT_NE(letter.glyph, box) << text;
  }
}
TEST(Translation, HasAllHindiGlyphs) { is_in_letters_that_can_be_seen("hindi"); }
TEST(Translation, HasAllChineseGlyphs) { is_in_letters_that_can_be_seen("chinese"); }

TEST_F(ScreenTexts, AreAllTranslated) {
  player("1450", "5000");
  Localization::SetLanguage(hindi);
  const auto painter = spawn("Painter");
  painter->keep();
  painter->add<Painter>();
  seed_random(5);
  auto task = run_step("wander 400");
  for (int second = 0; second < 2000 && !task.done(); ++second) run(1s);
  nothing_is_missing();
  Hands::take_over();
  run_step("match offline");
  while (!in_match()) run(100ms);
  while (in_match()) run(100ms);
  run(3s);
  nothing_is_missing();
}

}  // namespace game
