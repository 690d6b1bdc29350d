#include "game/club/money/coins_and_gems.hpp"

#include "engine/script/calls.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/money/flying_icons.hpp"
#include "game/club/reports/all_analytics_manager.hpp"
#include "game/club/reports/currency_tracker.hpp"
#include "game/club/roster/roster.hpp"
#include "game/club/servers/master_server.hpp"
#include "game/club/servers/record_serializer.hpp"
#include "game/core/present_scene.hpp"
#include "game/core/small_helpers.hpp"
#include "game/core/sounds.hpp"
#include "game/core/transitions.hpp"
#include "game/core/widgets/show_toast.hpp"

namespace game {

Ref<ResourceChecker_C>& ResourceChecker_C::instance = initially();
Event<bool>& ResourceChecker_C::OnResponseGameStart = initially();
bool& ResourceChecker_C::is_prize_pending = initially(false);

SCENE_FIELDS(ResourceChecker_C, coinCountText, gemCountText, cashIcon, gemIcon, xpIcon, holderRects, canvasGroups,
             coinSparkleRect, gemSparkleRect, &ResourceChecker_C::OnCoinClicked, &ResourceChecker_C::OnGemsClicked)
SCRIPT_CALLS(ResourceChecker_C, &ResourceChecker_C::DeductResourceLocally, &ResourceChecker_C::ClaimResource,
             &ResourceChecker_C::Init, &ResourceChecker_C::UpdateResourcesFromServer)

void ResourceChecker_C::created() { instance = this; }

// ---- balances

static bool is_balance_pending() {
  return ResourceChecker_C::is_prize_pending || RequestCallback::has_unanswered_changes();
}

// Counts changes of the balances. If it has changed since a request was sent, the server's answer is stale.
static int& balance_change_count = initially(0);
static bool is_stale(int old_change_count) { return old_change_count != balance_change_count || is_balance_pending(); }

std::int64_t ResourceChecker_C::balance(ResourceType kind) {
  std::int64_t count = 0;
  read_value(kind == ResourceType::COIN ? PlayerDataInfo::GetUserCoins() : PlayerDataInfo::GetUserGems(), count);
  return count;
}

void ResourceChecker_C::change_balance(ResourceType kind, std::int64_t amount, bool is_animated) {
  ++balance_change_count;
  const auto old_balance = balance(kind);
  const std::string new_balance = std::to_string(old_balance + amount);
  if (kind == ResourceType::COIN) PlayerDataInfo::SetUserCoins(new_balance);
  else PlayerDataInfo::SetUserGems(new_balance);
  if (instance) instance->animate_counter(kind, is_animated ? old_balance : old_balance + amount);
}

void ResourceChecker_C::ClaimResource(ResourceType kind, std::int64_t count) {
  change_balance(kind, count, true);
  if (instance && instance->node().active())
    play_sound(kind == ResourceType::COIN ? PalvSoundManager::COIN_REWARD_POPUP : PalvSoundManager::GEM_REWARD_POPUP);
}
void ResourceChecker_C::ClaimResourceWithServerUpdate(ResourceType kind, int count) {
  change_balance(kind, count, true);
  if (kind == ResourceType::COIN) PalvenorAnalyticsCurrencyTracker::UpdateCoins("video_ad", count, true);
  auto& resources = PalvenorApiWrapper::API.Resources;
  (kind == ResourceType::COIN ? resources.RequestAddCoins(count) : resources.RequestAddGems(count))
      .until_answered()
      .OnReceiveByteResponse({});
}
void ResourceChecker_C::DeductResourceLocally(ResourceType kind, int count) {
  if (balance(kind) >= count) change_balance(kind, -count, false);
}

void ResourceChecker_C::DeductResourcesOnOpponentFound(ResourceType kind, int count, bool) {
  if (balance(kind) < count) return;
  DeductResourceLocally(kind, count);
  PalvenorAnalyticsCurrencyTracker::UpdateCoins("gameplay", -count, true);
}

bool ResourceChecker_C::CanTakeResource(ResourceType kind, int count, bool doServerValidation,
                                        std::optional<int> resting_character, std::function<void()> on_refused) {
  if (balance(kind) >= count) {
    change_balance(kind, -count, true);
    if (doServerValidation) ResourceValidationRequest(kind, count, resting_character, std::move(on_refused));
    return true;
  }
  ShowToast::ShowToastToUser("NOT ENOUGH! YOU NEED " + std::to_string(count) +
                             (kind == ResourceType::COIN ? " CASH"
                              : count > 1                ? " GEMS"
                                                         : " GEM"));
  transitions().open_shop(true);
  return false;
}

void ResourceChecker_C::ResourceValidationRequest(ResourceType kind, int count, std::optional<int> resting_character,
                                                  std::function<void()> on_refused) {
  const records::Text character = resting_character ? records::Text(std::to_string(*resting_character)) : std::nullopt;
  const auto open_shop = [] { transitions().open_shop(true); };
  PalvenorApiWrapper::API.Resources.RequestResourcevalidation(int(kind), count, character)
      .until_answered(open_shop)
      .OnReceiveByteResponse(
          [=, asked = balance_change_count](bool success, const Bytes& reply, ErrorType, const std::string& error) {
            const auto validation =
                success ? PalvNetSerializer::GetProtoBufStruct<records::ResourceValidationResp>(reply) : std::nullopt;
            if (validation && is_stale(asked)) return;  // the price is deducted here already
            if (validation) return change_balance(kind, validation->UpdatedValue - balance(kind), false);
            log(Level::warning, "The server has not taken the price: " + error);
            change_balance(kind, count, true);
            if (on_refused) on_refused();
            open_shop();
          });
}

Task<> ResourceChecker_C::UpdateResourcesFromServer() {
  while (is_balance_pending()) co_await delay(100ms);
  const int old_change_count = balance_change_count;
  co_await delay(5ms);
  PalvenorApiWrapper::API.Resources.RequestGetResources().OnReceiveByteResponse(
      [=](bool success, const Bytes& reply, auto&&...) {
        const auto server_balance =
            success ? PalvNetSerializer::GetProtoBufStruct<records::ProtoResources>(reply) : std::nullopt;
        if (!server_balance) return ShowToast::ShowToastToUser(ToastMessageType::TRANSACTION_FAIL);
        if (is_stale(old_change_count)) return (void)UpdateResourcesFromServer();
        ++balance_change_count;  // if two comparisons run at once, only one may report a surplus
        // Rewards may have arrived meanwhile, so the larger balance wins, on both sides.
        PlayerDataInfo::CheckCheckCoinAndGemsModifyInServer(std::to_string(server_balance->Coins),
                                                            std::to_string(server_balance->Gems));
        if (instance) after(0.2, {instance, &ResourceChecker_C::Init}, replace);
      });
}

Task<> ResourceChecker_C::SetGameStartDeductCoin(int elixirSystemCoins) {
  auto report = PalvenorApiWrapper::API.Resources.RequestGameStart(elixirSystemCoins).until_answered();
  co_await delay(100ms);
  PlayerRoster2::instance().IncrementNumberOftimeusedCard();
  report.OnReceiveByteResponse([](bool success, auto&&...) {
    if (!success) log("The server has refused the match's fee");
  });
}

// Waits until no match is running, because a match reports its own cost. Repeats until the server answers.
Task<> ResourceChecker_C::compare_with_server() {
  while (PalvenorSceneManager::currentSceneMode == DevarurADU_Scene || !co_await PlayerRoster2::UpdateCardCounts())
    co_await delay(1s);
  UpdateResourcesFromServer();
  PlayerRoster2::card_counts_updated();
}

void ResourceChecker_C::SetResponseSuperOverRewardClaim(const std::string& coins) {
  if (!coins.empty() && coins != PlayerDataInfo::GetUserCoins()) PlayerDataInfo::SetUserCoins(coins);
  if (instance) instance->Init();
}

// ---- the bar

static std::string short_amount(std::int64_t balance) { return PalvenorUtils::GetIntInMillionOrBillionFormat(balance); }

double ResourceChecker_C::GetTweenDuration(std::int64_t difference) {
  return std::clamp(double(difference / 500) * 0.75, 0.75, 3.0);
}
void ResourceChecker_C::animate_counter(ResourceType kind, std::int64_t from) {
  auto label = kind == ResourceType::COIN ? coinCountText : gemCountText;
  const auto to = balance(kind);
  Counter& count = counter(kind);
  count.tween.kill();
  count.start = from;
  count.end = to;
  label->text = from == to ? short_amount(to) : std::to_string(from);
  if (from == to) return;
  count.tween = count_integer(label, from, to, GetTweenDuration(std::abs(to - from)), [label](std::int64_t value) {
                  label->text = std::to_string(value);
                }).real_time();
}

void ResourceChecker_C::count_with_icons(ResourceType kind, double first_delay, int icon_count, double interval) {
  Counter& count = counter(kind);
  if (!count.tween.exists()) return;
  count.tween.kill();
  const auto label = kind == ResourceType::COIN ? coinCountText : gemCountText;
  const auto from = count.start, difference = count.end - from;
  const double duration = first_delay + interval * icon_count;
  const auto update_label = [=](float progress) {
    const double landed_icons = (progress * duration - first_delay) / interval, whole_icons = std::floor(landed_icons);
    const double counted_icons =
        landed_icons < 0 ? 0 : whole_icons + eased(Ease::out_cubic, float(landed_icons - whole_icons));
    label->text =
        std::to_string(from + std::int64_t(std::round(double(difference) * std::min(counted_icons / icon_count, 1.))));
  };
  update_label(0);
  count.tween =
      tween(label, duration, [update_label]() -> Setter { return update_label; }).ease(Ease::linear).real_time();
}

void ResourceChecker_C::Init() {  // doesn't interrupt a running count
  for (auto kind : {ResourceType::COIN, ResourceType::GEM})
    if (const auto current = balance(kind); current != counter(kind).end) animate_counter(kind, current);
}
void ResourceChecker_C::update() {
  if (!coin_counter_.tween.exists()) coinCountText->text = short_amount(GetCoinCount());
  if (!gem_counter_.tween.exists()) gemCountText->text = short_amount(GetGemCount());
}

void ResourceChecker_C::bump(const Ref<Node>& icon, PalvSoundManager::SoundType sound, double seconds) {
  kill_tweens(icon);
  icon->local.scale = {1, 1, 1};
  punch_scale(icon, {0.2f, 0.2f, 0.2f}, seconds, 2, 1).real_time();
  flash_counter(icon->parent());
  play_sound(sound);
}
void ResourceChecker_C::BumpCashIcon() { bump(cashIcon, PalvSoundManager::COIN_REWARD_COLLECTED, 0.05); }
void ResourceChecker_C::BumpXpIcon() { bump(xpIcon, PalvSoundManager::COIN_REWARD_COLLECTED, 0.05); }
void ResourceChecker_C::BumpGemIcon() { bump(gemIcon, PalvSoundManager::GEM_REWARD_COLLECTED, 0.1); }

// ---- entrance animation, in real time

void ResourceChecker_C::AnimateUIElements() {
  ResetResouceBarForAnimation();
  AnimateResouceBar();
  start(AnimateSparkles());
}
void ResourceChecker_C::ResetAnimForStart() { ResetResouceBarForAnimation(); }
void ResourceChecker_C::ResetResouceBarForAnimation() {
  for (std::size_t i = 0; i < holderRects.size(); ++i) {
    holderRects[i]->local.scale = {0, 0, 0};
    canvasGroups.at(i)->alpha = 0;
  }
  hide_glints();
}
void ResourceChecker_C::ResetDefaultResouceBarForAnimation() {
  for (std::size_t i = 0; i < holderRects.size(); ++i) {
    kill_tweens(holderRects[i]);
    holderRects[i]->local.scale = {1, 1, 1};
    canvasGroups.at(i)->alpha = 1;
  }
  hide_glints();
}
void ResourceChecker_C::AnimateResouceBar() {
  constexpr double scaleDuration = 0.2, fadeDuration = 0.15, delay = 0.075;
  for (std::size_t i = 0; i < holderRects.size(); ++i) {
    scale_to(holderRects[i], 1, scaleDuration).ease(Ease::linear).delay(i ? delay : 0).real_time();
    fade_to(canvasGroups.at(i), 1, fadeDuration).real_time();
  }
}

void ResourceChecker_C::AnimateSparklesComeFromGame() {
  hide_glints();
  start(AnimateSparkles());
}
void ResourceChecker_C::hide_glints() {
  stop_routines();
  sparkleSequence.kill();
  for (auto& glint : {coinSparkleRect, gemSparkleRect}) {
    glint->alpha = 0;
    glint->node().local.scale = {0, 0, 0};
  }
}
Routine ResourceChecker_C::AnimateSparkles() {  // both flash and fade; the gem's glint turns later
  co_await real_seconds(2);
  auto glints = sequence();
  const auto animate_glint = [&glints](const Ref<Group>& glint, double turn_start) {
    const Ref<Node> node = &glint->node();
    glints.at(turn_start, spin(node, {0, 0, 360}, 2).ease(Ease::linear));
    glints.at(1, scale_to(node, 1, 1)).at(1, fade_to(glint, 1, 0.5));
    glints.at(2, scale_to(node, 0, 1)).at(2, fade_to(glint, 0, 1));
  };
  animate_glint(coinSparkleRect, 1);
  animate_glint(gemSparkleRect, 2);
  sparkleSequence = glints.loops(endless).real_time();
}

void ResourceChecker_C::OnCoinClicked() {
  AllAnalyticsManager::ShopScreenOpen("coin");
  transitions().open_upgrades();
}
void ResourceChecker_C::OnGemsClicked() {
  AllAnalyticsManager::ShopScreenOpen("gem");
  transitions().open_shop(false);
}

}  // namespace game
