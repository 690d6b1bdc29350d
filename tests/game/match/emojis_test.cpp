#include "engine/ui/interface.hpp"
#include "game/club/roster/emoji_data.hpp"
#include "game/club/roster/wardrobe.hpp"
#include "game/core/widgets/puppet.hpp"
#include "game/match/flow/match_starter.hpp"
#include "game/match/link/game_server_api.hpp"
#include "game/match/talk/emoji_panel.hpp"
#include "game/match/talk/emojis_sent.hpp"
#include "tests/game/game_test.hpp"

namespace game {

namespace {

TEST(Emojis, RejectsUnknownEmojis) {
  const std::string unknown_pack = std::to_string(EmojiData::asset().emojiAnimationData.size()) + "$0";
  for (const std::string& text : {"", "1", "$", "1$", "a$1", "1$4", unknown_pack.c_str(), "-1$0", "1$2$3"})
    EXPECT_FALSE(EmojiMessage::read(text)) << text;
  const auto one = EmojiMessage::read("2$3");
  ASSERT_TRUE(one);
  EXPECT_EQ(one->text(), "2$3");
}

struct EmojisInMatch : GameTest {
  EmojisInMatch() {
    EXPECT_EQ(world.load("Match", R"xml(<scene><node name="Canvas" anchor="fill" pivot="0, 0"><Canvas/>
      <node name="Interface" template="templates/match_interface"/></node></scene>)xml"),
              std::vector<std::string>());
    auto match = spawn("Match");
    match->activate(false);
    (DevarurAduStarter::instance = match->add<DevarurAduStarter>())->playLobbyGame = false;
    PalvGameWrapperApi::Instance = match->add<PalvGameWrapperApi>();
    EmojiManager_C2::instance->open_for_innings();
  }
  static bool is_button_shown() { return find_element("EmojiButton")->shown(); }
};

TEST_F(EmojisInMatch, ThePanelClosesAfterFourSeconds) {
  Wardrobe::emojiSelectedID = 2;
  const auto rules = spawn("Rules")->add<EmojiManager_M>();
  EmojiManager_C2::instance->ShowEmoji();
  EXPECT_EQ(EmojiManager_C2::instance->emojis.at(0)->emojiImage->picture,
            EmojiData::asset().emojiAnimationData.at(2).emojiImage.at(0))
      << "the player's chosen emojis";
  EXPECT_TRUE(EmojiManager_C2::instance->emojiHolder->active());
  world.run(3s);
  InningsGameState::ChangeState(GameState::SHOT_BEING_SELECTED, *rules);
  EXPECT_TRUE(EmojiManager_C2::instance->emojiHolder->active());
  world.run(1100ms);
  EXPECT_FALSE(EmojiManager_C2::instance->emojiHolder->active());
  EXPECT_TRUE(is_button_shown());
}

TEST_F(EmojisInMatch, ShowsTheOpponentsEmojiOnTheirSide) {
  EmojiManager_M::emojiPackIndex = 0;
  EmojiManager_M::OnReceivedEmojiFromOpponent("2$3");
  world.run(100ms);
  const auto shown = find_element("ShownEmoji(Clone)");
  ASSERT_TRUE(shown);
  const auto emoji = shown->find("Emoji")->get<EmojiAnim_C>();
  EXPECT_TRUE(emoji->opponentBg->active() && emoji->anim->node().active());
  EXPECT_EQ(emoji->anim->body->picture, EmojiData::asset().emojiAnimationData.at(2).emojiImage.at(3));
}

TEST_F(EmojisInMatch, AFloodOfEmojisDoesntStopTheGame) {
  const auto shown_count = [] { return EmojiManager_C2::instance->node().get_all<EmojiAnim_C>().size(); };
  for (int i = 0; i < 3000; ++i) EmojiManager_M::OnReceivedEmojiFromOpponent("2$3");
  world.run(100ms);
  EXPECT_GT(shown_count(), 0u);
  EXPECT_LT(shown_count(), 100u);
  world.run(4s);
  EmojiManager_M::OnReceivedEmojiFromOpponent("2$3");
  world.run(100ms);
  EXPECT_EQ(shown_count(), 1u);
}

TEST_F(EmojisInMatch, TheButtonStaysHiddenAfterTheMatch) {
  auto emojis = EmojiManager_C2::instance;
  ASSERT_TRUE(is_button_shown());
  emojis->ShowEmoji();
  EXPECT_FALSE(is_button_shown());
  emojis->SendMessageToOpponent(2);
  world.run(1s);
  ASSERT_TRUE(find_element("ShownEmoji(Clone)"));
  const auto emoji = find_element("ShownEmoji(Clone)")->find("Emoji")->get<EmojiAnim_C>();
  EXPECT_TRUE(emoji->userBg->active() && emoji->anim->node().active()) << "on the player's side";
  world.run(3100ms);
  EXPECT_TRUE(is_button_shown());
  EXPECT_FALSE(find_element("ShownEmoji(Clone)"));
  emojis->SendMessageToOpponent(1);
  emojis->close();  // the match is over
  world.run(5s);
  EXPECT_FALSE(is_button_shown());
}

}  // namespace

}  // namespace game
