#include "game/match/talk/emoji_panel.hpp"

#include <algorithm>

#include "engine/script/calls.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/core/chosen_match.hpp"
#include "game/core/people/color_data.hpp"
#include "game/core/widgets/puppet.hpp"
#include "game/match/flow/match_starter.hpp"
#include "game/match/talk/emojis_sent.hpp"
#include "game/match/talk/voice_manager_c.hpp"
#include "game/pitch/context/match_context.hpp"

namespace game {

Ref<EmojiManager_C2>& EmojiManager_C2::instance = initially();

SCENE_FIELDS(EmojiEntry_C, emojiImage, &EmojiEntry_C::OnClickEmoji)
SCENE_FIELDS(EmojiAnim_C, anim, userBg, opponentBg, his_name)
SCENE_FIELDS(EmojiManager_C2, emojiHolder, emojibutton, emojis, emojiPrefab, delayToShowEmojiPanel,
             &EmojiManager_C2::pressed)
SCENE_FIELDS(GivesWayToEmojis, shown, panel, small_field)
SCRIPT_CALLS(EmojiManager_C2, &EmojiManager_C2::SendMessageToOpponent, &EmojiManager_C2::ShowEmojiPanel,
             &EmojiManager_C2::SetStatusForEmoji, &EmojiManager_C2::HideEmojiPanel)

void EmojiEntry_C::OnClickEmoji(int emoji) { EmojiManager_C2::instance->SendMessageToOpponent(emoji); }

void EmojiAnim_C::DisplayAnimUI(bool from_opponent, const std::string& picture, const std::string& clip) {
  userBg->activate(!from_opponent);
  opponentBg->activate(from_opponent);
  const Ref<Node> shown = from_opponent ? opponentBg : userBg;
  shown->get<Picture>()->color =
      ColorData::GetTeamColor(the_match().jersey(the_match().player_bats() != from_opponent));
  his_name->text = escape_tags(PlayerDataInfo::GetOpponentName());
  anim->node().parent(shown->find("Place"), false);
  anim->set_picture(picture);
  anim->play(0, clip, true);
  shown->local.scale = {0, 0, 1};
  scale_to(shown, 1, 0.25).ease(Ease::out_back).real_time();
  scale_to(shown, 0, 0.2).delay(delayToDeactivateEmoji - 0.25).ease(Ease::in_back).real_time();
  after(delayToDeactivateEmoji, {this, &EmojiAnim_C::remove_self});
}

void EmojiAnim_C::find_free_slot(const std::vector<Ref<EmojiAnim_C>>& others) {
  while (std::ranges::any_of(others, [&](auto& other) { return other->place_ == place_; })) ++place_;
  constexpr float gap = 6;
  for (auto& other : others)
    column_width_ = std::max({column_width_, other->visible_panel()->size().x + gap,
                              rect_of(other->visible_panel()->node().find("Name"))->size().x + gap});
}
void EmojiAnim_C::arrange_in_columns(float two_column_fraction) {
  constexpr float below = 138;
  const float row = lerp(float(place_), float(place_ / 2), two_column_fraction);
  if (place_)
    visible_panel()->at(visible_panel()->initial_position() -
                        Vector2{column_width_ * float(place_ % 2) * two_column_fraction, below * row});
}

// ---- the button and its panel

bool EmojiManager_C2::may_show_button() {
  return DevarurAduStarter::instance && !DevarurAduStarter::instance->playLobbyGame && !chosen_match().on_this_phone;
}
void EmojiManager_C2::HideEmojiPanel(bool panel, bool button) {
  emojiHolder->activate(panel);
  emojibutton->node().activate(button);
}
void EmojiManager_C2::ShowEmojiPanel() { HideEmojiPanel(false, !is_closed_ && may_show_button()); }
void EmojiManager_C2::SetStatusForEmoji(bool enabled) { HideEmojiPanel(false, enabled && may_show_button()); }
void EmojiManager_C2::open_for_innings() {
  is_closed_ = false;
  ShowEmojiPanel();
}
void EmojiManager_C2::close() {
  is_closed_ = true;
  HideEmojiPanel(false, false);
}
void EmojiManager_C2::shift(float y) {
  if (instance) slide_y(instance->emojibutton, y, 0.2).real_time();
}

void EmojiManager_C2::show_own_pack(const std::vector<Ref<EmojiEntry_C>>& entries) {
  const auto& packs = EmojiData::asset().emojiAnimationData;
  const auto& pack = packs.at(std::size_t(std::clamp(EmojiManager_M::emojiPackIndex, 0, int(packs.size()) - 1)));
  for (std::size_t i = 0; i < entries.size(); ++i) entries[i]->UpdateUI(pack.emojiImage.at(i));
}
void EmojiManager_C2::ShowEmoji() {
  show_own_pack(emojis);
  HideEmojiPanel(true, false);
  if (auto& voice_manager = VoiceManager_C::Instance; voice_manager && voice_manager->RosterListObj)
    voice_manager->RosterListObj->activate(false);
  after(delayToShowEmojiPanel, {this, &EmojiManager_C2::ShowEmojiPanel});
}

void EmojiManager_C2::SendMessageToOpponent(int emoji) {
  const EmojiMessage message{EmojiManager_M::emojiPackIndex, emoji};
  EmojiManager_M::SendEmojiToOpponent(message.text());
  emojiHolder->activate(false);
  ShowEmoji(emoji, message.pack, emojiInstatiatePosition, false, 0);
  after(delayToShowEmojiPanel, {this, &EmojiManager_C2::ShowEmojiPanel});
}

// ---- emojis on the screen

void EmojiManager_C2::ShowEmoji(int emoji, int pack, Vector2 spot, bool from_opponent, float delay) {
  start(display(emoji, pack, spot, from_opponent, delay));
}
Routine EmojiManager_C2::display(int emoji, int pack, Vector2 spot, bool from_opponent, float delay) {
  co_await seconds(delay);
  show_at_once({pack, emoji}, spot, from_opponent);
}
void EmojiManager_C2::show_at_once(const EmojiMessage& message, Vector2 spot, bool from_opponent) {
  const auto& packs = EmojiData::asset().emojiAnimationData;
  if (message.pack < 0 || message.pack >= int(packs.size()) || message.emoji < 0 ||
      message.emoji >= EmojiData::emojis_per_pack)
    return;
  const auto& pack = packs[std::size_t(message.pack)];
  const auto shown_emojis = node().get_all<EmojiAnim_C>();
  constexpr std::size_t max_emojis = 20;  // more than two players can send in three seconds
  if (shown_emojis.size() >= max_emojis) return;
  auto prefab = instantiate(emojiPrefab, &node());
  rect_of(prefab)->at(spot);
  const auto emoji = prefab->find("Emoji")->get<EmojiAnim_C>();
  emoji->DisplayAnimUI(from_opponent, pack.emojiImage[std::size_t(message.emoji)],
                       pack.emojiAnimations[std::size_t(message.emoji)]);
  emoji->find_free_slot(shown_emojis);
}

void GivesWayToEmojis::update() {
  const auto& emojis = EmojiManager_C2::instance;
  const bool is_open = emojis->emojiHolder->active();
  for (const auto& each : shown) each->covered = emojis->node().child_count() > 0;
  for (const auto& each : panel) each->covered = is_open;
  constexpr float below_panel = -66, below_words = -40, above_scorecard = 60;
  const float offset_y = is_open ? below_panel
                         : !small_field->node().active()
                             ? above_scorecard
                             : below_words * (1 - small_field->alpha);  // the text about a hit
  // After a hit, the left emoji would cover the runs.
  const float two_column_fraction = small_field->node().active() ? small_field->alpha : 1;
  for (const auto& each : emojis->node().get_all<EmojiAnim_C>()) each->arrange_in_columns(two_column_fraction);
  const auto rect = rect_of(&emojis->node());
  rect->y(rect->initial_position().y + offset_y);
}

}  // namespace game
