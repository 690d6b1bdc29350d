#include "game/match/talk/emojis_sent.hpp"

#include "engine/script/calls.hpp"
#include "game/club/roster/emoji_data.hpp"
#include "game/club/roster/wardrobe.hpp"
#include "game/match/link/game_server_api.hpp"
#include "game/match/link/offline_server.hpp"
#include "game/match/score/game_logic_cricket.hpp"
#include "game/match/talk/emoji_panel.hpp"

namespace game {

Ref<EmojiManager_M>& EmojiManager_M::instance = initially();
int& EmojiManager_M::emojiPackIndex = initially(1);

SCENE_FIELDS(EmojiManager_M)
SCRIPT_CALLS(EmojiManager_M, &EmojiManager_M::OnReceivedEmojiFromOpponent, &EmojiManager_M::emojiPackIndex)

static auto view() { return EmojiManager_C2::instance; }

void EmojiManager_M::created() {
  if (!instance) instance = this;
}
void EmojiManager_M::enabled() {
  InningsGameState::enabled();
  emojiPackIndex = Wardrobe::emojiSelectedID;
}

void EmojiManager_M::SendEmojiToOpponent(const std::string& message) {
  if (!is_against_bot()) game_server().SendChatMessage(message);
  else if (PalvenorVirtualServer::instance)
    PalvenorVirtualServer::instance->RecieveUserMessage(PalvenorVirtualServer::EMOJI, message);
}
void EmojiManager_M::OnReceivedEmojiFromOpponent(const std::string& message) {
  const auto emoji = EmojiMessage::read(message);
  if (emoji && view())
    view()->ShowEmoji(emoji->emoji, emoji->pack, emojiInstantiatePosition, true, is_against_bot() ? 1.5f : 0);
}

void EmojiManager_M::DeactivateEmojiOnOut() {
  if (view()) view()->close();
}
void EmojiManager_M::OnInningsStart() {
  if (view()) view()->open_for_innings();
}
void EmojiManager_M::OnUpdatingScores() {
  if (GameLogicCricket::pHasMatchEnded()) DeactivateEmojiOnOut();
}
void EmojiManager_M::OnInningsCompleted() { DeactivateEmojiOnOut(); }

}  // namespace game
