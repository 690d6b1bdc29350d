// Finds texts that data/tables/texts.tsv lacks, in the data files and on the screen.
#include <cstring>
#include <filesystem>

#include "engine/render/font.hpp"
#include "engine/render/interface_list.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/json.hpp"
#include "engine/storage/table.hpp"
#include "engine/ui/text_layout.hpp"
#include "engine/ui/widgets.hpp"
#include "game/app/harness/auto_player.hpp"
#include "game/app/start/force_restart.hpp"
#include "game/club/servers/local_server.hpp"
#include "game/core/widgets/localization.hpp"
#include "game/core/widgets/translation.hpp"
#include "game/core/widgets/web_page.hpp"
#include "tests/game/menu/menu.hpp"

namespace game {

namespace {
// Sends texts through translation::translate and then checks the set that translation::missing()
// has gathered, so a single expectation reports the gaps of a whole test. Some tests compare
// single translations, others read texts out of layouts, JSON files and tables, and the last one
// plays menus and a match while Painter draws the screen. The language and the set of gaps are
// shared by the program, so a test chooses its language first and checks the set at the end.
enum { english, hindi, chinese };

struct Painter : Component {  // only drawn texts are translated
  void late_update() override {
    InterfaceList list;
    // The list is filled and dropped, because filling it is what translates the visible labels. A
    // text shown for fewer than six frames can be missed.
    if (now().frame % 6 == 0) fill_interface(list);
  }
};
struct ScreenTexts : Menu {
  ScreenTexts() : Menu("InitScene") {}
};
// Comparing with an empty set, unlike a check of empty(), prints the missing texts when it fails.
void expect_no_missing_texts() { EXPECT_EQ(translation::missing(), std::set<std::string>()); }
}  // namespace

TEST(Translation, TheChosenLanguageIsKept) {
  Localization::SetLanguage(hindi);
  reset_statics();  // the game starts again
  // The reset drops the loaded texts, so the English text comes back until ParseLocalizationFile
  // has run. The choice of Hindi isn't repeated, so it has to come from outside the statics.
  EXPECT_EQ(translation::translate("BACK"), "BACK");
  Localization::ParseLocalizationFile();
  EXPECT_EQ(translation::translate("BACK"), "वापस");
}

TEST(Translation, PlacesNumbersAndNamesByLanguage) {
  Localization::SetLanguage(hindi);
  // Numbers and tags go where the Hindi sentence needs them: of 30 RUNS and 12 Balls, the 12 moves
  // to the front, and 1,250 stays one number inside its colour tag. Text from escape_tags is kept
  // even if it reads Back, which has a translation. The whole text 30s has a translation of its
  // own, which goes before the pattern that fits 12s.
  const struct {
    std::string text, expected;
  } cases[]{{"BACK", "वापस"},
            {"Back", "वापस"},
            {"MEDIUM", "मीडियम"},
            {"Need 30 RUNS in 12 Balls", "12 गेंदों में 30 रन चाहिए"},
            {"Need <color=yellow>1,250</color> Coins\n To Meet Team Budget",
             "टीम के बजट के लिए <color=yellow>1,250</color> सिक्के चाहिए"},
            {escape_tags("Back") + " WON BY 3 WICKETS.", escape_tags("Back") + " 3 विकेट से जीते।"},
            {escape_tags("Back"), escape_tags("Back")},
            {escape_tags("<b>"), escape_tags("<b>")},
            {"Next Bowler : <color=#FFC500>Toby Wren</color>", "अगला गेंदबाज़: <color=#FFC500>टोबी रेन</color>"},
            {"<size=40>Back</size><br>12/30", "<size=40>वापस</size><br>12/30"},
            {"The game gets stuck while bowling/b...", "गेंदबाज़ी या बल्लेबाज़ी में गेम अटकता है"},
            {"12s", "12 से॰"},
            {"30s", "30+"},
            {"वापस", "वापस"}};
  for (auto& one : cases) EXPECT_EQ(translation::translate(one.text), one.expected);
  // Has to precede the next line, which adds a gap on purpose.
  expect_no_missing_texts();
  // Both texts come back unchanged and leave one gap between them, since numbers are written as 0
  // in the set.
  for (auto* text : {"Qwertz in 12 s", "Qwertz in 11 s"}) EXPECT_EQ(translation::translate(text), text);
  EXPECT_EQ(translation::missing(), std::set<std::string>{"Qwertz in 0 s"}) << "as its row would start";
}

TEST(Translation, ChangesAtOnce) {
  Localization::ParseLocalizationFile();
  Localization::SetLanguage(chinese);
  EXPECT_EQ(translation::translate("Back"), "返回");
  EXPECT_EQ(translation::translate("किट बैग"), "装备包") << "a label that still shows Hindi";
  EXPECT_FALSE(translated_pictures.empty());
  Localization::SetLanguage(english);
  EXPECT_TRUE(translated_pictures.empty());
  EXPECT_EQ(translation::translate("Back"), "Back");
  EXPECT_EQ(translation::translate("装备包"), "KIT BAGS");
}

TEST(Translation, CoversAllTextsOfTheDataFiles) {
  Localization::SetLanguage(hindi);
  for (auto* folder : {"data/views", "data/templates", "data/scenes/menu", "data/scenes/match"})
    for (auto& file : std::filesystem::recursive_directory_iterator(installed_path(folder))) {
      if (file.path().extension() != ".xml" || file.path().string().find("harness") != std::string::npos ||
          file.path().stem() == "Credits")  // names and licences
        continue;
      const auto layout = read_whole_file(file.path()).value();
      // The space at the end of begin rules out longer tag names, and the one before text rules
      // out attributes that merely end in text.
      constexpr std::string_view begin = "<Label ", attribute = " text=\"";
      for (auto at = layout.find(begin); at != layout.npos; at = layout.find(begin, at + 1)) {
        // Cut at the end of the element, or a label without a text would take the text of the next
        // one.
        const auto label = layout.substr(at, layout.find("/>", at) - at);
        const auto value = label.find(attribute);
        if (value == label.npos) continue;
        std::string text = label.substr(value + attribute.size());
        text.resize(text.find('"'));
        // The ampersand comes last. Otherwise &amp;lt; would first become &lt; and then a bracket,
        // though it stands for the four characters &lt;.
        for (auto& [code, sign] : {std::pair("&lt;", "<"), std::pair("&gt;", ">"), std::pair("&amp;", "&")})
          for (auto found = text.find(code); found != text.npos; found = text.find(code))
            text.replace(found, strlen(code), sign);
        translation::translate(text);
      }
      const auto sentences = layout.find(" sentences=\"");  // the coach types them
      if (sentences == layout.npos) continue;
      // 12 is the length of the searched beginning with its space and quote. Each part between
      // commas is a text of its own.
      for (auto one : split(
               std::string_view(layout).substr(sentences + 12, layout.find('"', sentences + 12) - sentences - 12), ','))
        translation::translate(std::string(one));
    }
  for (auto* file : {"data/settings/help.json", "data/settings/loading_texts.json"}) {
    const Json all = Json::read(read_whole_file(installed_path(file)).value());
    for (auto& [name, texts] : all.members())
      for (auto& text : texts.list()) translation::translate(text.text());
  }
  const TableFile quests("quests");
  for (std::size_t row = 0; row < quests.size(); ++row) {
    std::string text(quests.cell(row, quests.column("text")));
    // Sentences are translated with their values filled in, so the placeholders get samples first:
    // || becomes 12, and ## a new line with a large name. Both are two characters long, which is
    // the 2 in replace.
    for (auto [placeholder, replacement] : {std::pair("||", "12"), std::pair("##", "<br><size=120%>Toby Wren")})
      if (auto at = text.find(placeholder); at != text.npos) text.replace(at, 2, replacement);
    translation::translate(text);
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
        translation::translate(std::string(file.cell(row, file.column(column))));
  }
  expect_no_missing_texts();
}

// The other font has the same fallback files, so one check is enough.
void expect_all_glyphs(const char* language) {
  const TableFile texts("texts");
  // U+F0000 is for private use, so fonts normally lack it and its shape is the glyph for missing
  // letters. Other letters can then be compared with this pointer.
  const Glyph* missing_glyph = font("text").shape("\U000F0000")[0].glyph;
  for (std::size_t row = 0; row < texts.size(); ++row) {
    const auto text = texts.cell(row, texts.column(language));
    EXPECT_FALSE(text.empty()) << texts.cell(row, 0);
    // Whole texts are shaped, not single letters, since Hindi letters join into other glyphs.
    for (auto& letter : font("text").shape(text)) EXPECT_NE(letter.glyph, missing_glyph) << text;
  }
}
TEST(Translation, HasAllHindiGlyphs) { expect_all_glyphs("hindi"); }
TEST(Translation, HasAllChineseGlyphs) { expect_all_glyphs("chinese"); }

TEST_F(GameTest, CommandsStayAsTheyAreInOtherLanguages) {
  Localization::SetLanguage(hindi);
  join_club("192.0.2.1");
  // Once as a plain start and once with a server option: the command in the text has to be the
  // same.
  for (const std::vector<std::string>& options : {std::vector<std::string>{}, {"--server", "192.0.2.9"}}) {
    read_options(options);
    ForceRestart::ShowForceRestart("");
    const auto text = translation::translate(find_element("ForceRestart/Panel/Text")->get<Label>()->text);
    EXPECT_NE(text.find(start_command() + " --listen localhost"), text.npos) << text;  // otherwise the club's game
    close_all_pop_ups();
    world.run(20ms);
  }
  expect_no_missing_texts();
  read_options({"--listen", "127.0.0.1"});
}

TEST_F(ScreenTexts, AreAllTranslated) {
  set_player("1450", "5000");
  Localization::SetLanguage(hindi);
  const auto painter = spawn("Painter");
  // Painter has to outlive scene changes, or the texts of later scenes would not be translated.
  painter->keep_across_scenes();
  painter->add<Painter>();
  open_web_page("https://example.com/players");  // an address needs no translation
  seed_random(5);
  auto task = run_step("wander 400");
  for (int second = 0; second < 2000 && !task.done(); ++second) run(1s);
  // Checked before the match, so that gaps of the menus are reported even if the match never ends.
  expect_no_missing_texts();
  AutoPlayer::start_playing();
  run_step("match offline");
  while (!in_match()) run(100ms);
  while (in_match()) run(100ms);
  run(3s);
  expect_no_missing_texts();
}

}  // namespace game
