// The boards of whole matches, compared with an account that is kept independently.
#include <map>

#include "tests/game/app/whole_match/whole_match.hpp"
#include "tests/game/visible_content.hpp"

namespace game {

namespace {

struct BoardReader : InningsGameState {
  Ref<Scorer> scorer;
  int balls = 0, over_changes = 0, scorecards = 0;

  static std::string name(int character) { return CharacterSystem4_Data::GetCharacterName(character); }
  static std::string result_text(int result) { return result == wicket ? "W" : std::to_string(result); }
  int runs_needed() const { return scorer->match[0].runs() + 1 - scorer->match[1].runs(); }

  void OnShotBeingSelected() override {
    if (the_match().practice()) return;
    ++balls;
    const auto& innings = scorer->match.back();
    const bool is_chase = scorer->match.size() == 2;
    const std::string player = "CAP", opponent = "CVO",
                      score = std::to_string(innings.runs()) + "-" + std::to_string(innings.wickets());
    EXPECT_EQ(visible_content(*find_element("Display/ScoreBoard")),
              (innings.player_bats ? player : opponent) + " " + score + " " +
                  (innings.player_bats ? opponent : player) +
                  (is_chase ? " Need " + std::to_string(runs_needed()) : "") + " Balls left " +
                  std::to_string(18 - innings.results.size()));
    std::string over = name(the_match().striker()) + " " + name(the_match().bowler());
    for (std::size_t ball = innings.results.size() / 6 * 6; ball < innings.results.size(); ++ball)
      over += " " + result_text(innings.results[ball]);
    EXPECT_EQ(visible_content(*find_element("Display/Bottom")), over);
  }
  void OnUpdatingScores() override {
    if (!the_match().practice() && the_match().balls_of_over() == 6 && !the_match().last_ball())
      start(read_over_change());
  }
  Routine read_over_change() {
    co_await seconds(2);
    const auto& innings = scorer->match.back();
    if (scorer->match.size() == 2 && runs_needed() <= 0) co_return;
    ++over_changes;
    std::string expected = "6 BALLS = 1 OVER";
    for (std::size_t ball = innings.results.size() - 6; ball < innings.results.size(); ++ball)
      expected += " " + result_text(innings.results[ball]);
    expected += innings.player_bats ? " [role_0] " : " [role_1] ";
    if (scorer->match.size() == 1) expected += std::to_string(innings.runs()) + "/" + std::to_string(innings.wickets());
    else
      expected += (innings.player_bats ? "Need " : "Defend ") + std::to_string(runs_needed()) +
                  (runs_needed() == 1 ? " RUN in " : " RUNS in ") + std::to_string(18 - innings.results.size()) +
                  " Balls";
    EXPECT_EQ(visible_content(*find_element("OverChange")), expected);
  }

  struct Figures {
    int runs = 0, balls = 0, wickets = 0;
  };
  // Two of the characters are listed, with the figures of this innings.
  static void expect_figures(std::string_view& card, const char* title, const std::map<int, Figures>& characters,
                             const std::function<std::string(const Figures&)>& text) {
    const std::size_t at = card.find(title);
    ASSERT_NE(at, card.npos) << title;
    card.remove_prefix(at + std::string_view(title).size());
    for (int row = 0; row < 2; ++row)
      EXPECT_TRUE(std::ranges::any_of(characters,
                                      [&](auto& each) {
                                        const std::string entry = " " + name(each.first) + " " + text(each.second);
                                        const bool is_listed = card.starts_with(entry + " ");
                                        if (is_listed) card.remove_prefix(entry.size());
                                        return is_listed;
                                      }))
          << title << ": " << card;
  }
  void on_scorecard() {
    ++scorecards;
    const std::string content = visible_content(GameOver_C::instance->matchSummary->node());
    std::string_view card = content;
    for (auto& innings : scorer->match) {
      std::map<int, Figures> batters, bowlers;
      for (std::size_t ball = 0; ball < innings.results.size(); ++ball) {
        const int result = innings.results[ball];
        for (Figures* figures : {&batters[innings.strikers[ball]], &bowlers[innings.bowlers[ball]]}) {
          ++figures->balls;
          figures->wickets += result == wicket;
          figures->runs += result == wicket ? 0 : result;
        }
      }
      expect_figures(card, "Batsmen Runs Balls", batters,
                     [](auto& each) { return std::to_string(each.runs) + " " + std::to_string(each.balls); });
      expect_figures(card, "Bowlers faced R/W Overs", bowlers, [](auto& each) {
        return std::to_string(each.runs) + "/" + std::to_string(each.wickets) + " " +
               (each.balls == 6 ? "1" : "0." + std::to_string(each.balls));
      });
    }
  }
  void enabled() override {
    InningsGameState::enabled();
    GameOver_C::OnGameCompleted.while_enabled({this, &BoardReader::on_scorecard});
  }
};

}  // namespace

TEST_F(WholeMatch, BoardsTellWhatHappened) {
  AutoPlayer::start_playing(AutoPlayer::BattingMode::two_of_three);
  const auto reader = scorer->node().add<BoardReader>();
  reader->scorer = scorer;
  for (const char* kind : {"offline", "offline first=bowl"}) play(kind);
  EXPECT_GT(reader->balls, 40);
  EXPECT_GT(reader->over_changes, 4);
  EXPECT_EQ(reader->scorecards, 2);
}

}  // namespace game
