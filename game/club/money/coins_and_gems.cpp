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
#include "game/core/ways.hpp"
#include "game/core/widgets/show_toast.hpp"

namespace game {

Ref<ResourceChecker_C>& ResourceChecker_C::instance = initially();
Event<bool>& ResourceChecker_C::OnResponseGameStart = initially();

SCENE_FIELDS(ResourceChecker_C, coinCountText, gemCountText, cashIcon, gemIcon, xpIcon, holderRects, canvasGroups,
             coinSparkleRect, gemSparkleRect, &ResourceChecker_C::OnCoinClicked, &ResourceChecker_C::OnGemsClicked)
SCRIPT_CALLS(ResourceChecker_C, &ResourceChecker_C::DeductResourceLocally, &ResourceChecker_C::ClaimResource,
             &ResourceChecker_C::Init, &ResourceChecker_C::UpdateResourcesFromServer)

void ResourceChecker_C::created() { instance = this; }

// ---- balances

// Counts changes of the balances. If it has changed since a request was sent, the server's answer is stale.
static int& moves = initially(0);

std::int64_t ResourceChecker_C::balance(ResourceType kind) {
  std::int64_t count = 0;
  read_value(kind == ResourceType::COIN ? PlayerDataInfo::GetUserCoins() : PlayerDataInfo::GetUserGems(), count);
  return count;
}

void ResourceChecker_C::change(ResourceType kind, std::int64_t by, bool counts) {
  ++moves;
  const auto before = balance(kind);
  const std::string now = std::to_string(before + by);
  if (kind == ResourceType::COIN) PlayerDataInfo::SetUserCoins(now);
  else PlayerDataInfo::SetUserGems(now);
  if (instance) instance->count_up(kind, counts ? before : before + by);
}

void ResourceChecker_C::ClaimResource(ResourceType kind, std::int64_t count) {
  change(kind, count, true);
  if (instance && instance->node().active())
    play_sound(kind == ResourceType::COIN ? PalvSoundManager::COIN_REWARD_POPUP : PalvSoundManager::GEM_REWARD_POPUP);
}
void ResourceChecker_C::ClaimResourceWithServerUpdate(ResourceType kind, int count) {
  change(kind, count, true);
  if (kind == ResourceType::COIN) PalvenorAnalyticsCurrencyTracker::UpdateCoins("video_ad", count, true);
  auto& resources = PalvenorApiWrapper::API.Resources;
  (kind == ResourceType::COIN ? resources.RequestAddCoins(count) : resources.RequestAddGems(count))
      .OnReceiveByteResponse([](auto&&...) {});
}
void ResourceChecker_C::DeductResourceLocally(ResourceType kind, int count) {
  if (balance(kind) >= count) change(kind, -count, false);
}

void ResourceChecker_C::DeductResourcesOnOpponentFound(ResourceType kind, int count, bool) {
  if (balance(kind) < count) return;
  DeductResourceLocally(kind, count);
  PalvenorAnalyticsCurrencyTracker::UpdateCoins("gameplay", -count, true);
}

bool ResourceChecker_C::CanTakeResource(ResourceType kind, int count, bool doServerValidation,
                                        std::optional<int> resting, std::function<void()> refused) {
  if (balance(kind) >= count) {
    change(kind, -count, true);
    if (doServerValidation) ResourceValidationRequest(kind, count, resting, std::move(refused));
    return true;
  }
  ShowToast::ShowToastToUser("NOT ENOUGH! YOU NEED " + std::to_string(count) +
                             (kind == ResourceType::COIN ? " CASH"
                              : count > 1                ? " GEMS"
                                                         : " GEM"));
  the_ways().to_shop(true);
  return false;
}

// If the server refuses, the price is refunded. After a time-out it stays deducted until the balances are compared.
void ResourceChecker_C::ResourceValidationRequest(ResourceType kind, int count, std::optional<int> resting,
                                                  std::function<void()> refused) {
  const records::Text character = resting ? records::Text(std::to_string(*resting)) : std::nullopt;
  PalvenorApiWrapper::API.Resources.RequestResourcevalidation(int(kind), count, character)
      .OnReceiveByteResponse([=, asked = moves](bool done, const Bytes& reply, ErrorType, const std::string& error) {
        const auto left =
            done ? PalvNetSerializer::GetProtoBufStruct<records::ResourceValidationResp>(reply) : std::nullopt;
        // The answer is stale, because the balance has changed since. Nothing to do: the price is deducted here
        // already.
        if (left && asked != moves) return;
        if (left) return change(kind, left->UpdatedValue - balance(kind), false);
        log(Level::warning, "The server has not taken the price: " + error);
        if (error == "Timeout") compare_possessions();
        else {
          change(kind, count, true);
          if (refused) refused();
        }
        the_ways().to_shop(true);
      });
}

Task<> ResourceChecker_C::UpdateResourcesFromServer() {
  const int before = moves;
  co_await delay(150ms);  // the requests for prices must be sent first; a match's fee leaves after 100 ms
  PalvenorApiWrapper::API.Resources.RequestGetResources().OnReceiveByteResponse(
      [=](bool done, const Bytes& reply, auto&&...) {
        const auto held = done ? PalvNetSerializer::GetProtoBufStruct<records::ProtoResources>(reply) : std::nullopt;
        if (!held) return ShowToast::ShowToastToUser(ToastMessageType::TRANSACTION_FAIL, ToastMessageStatus::ENABLE);
        if (before != moves) return (void)UpdateResourcesFromServer();
        ++moves;  // if two comparisons run at once, only one may report a surplus
        // Rewards may have arrived meanwhile, so the larger balance wins, on both sides.
        PlayerDataInfo::CheckCheckCoinAndGemsModifyInServer(std::to_string(held->Coins), std::to_string(held->Gems));
        if (instance) after(0.2, {instance, &ResourceChecker_C::Init}, replace);
      });
}

Task<> ResourceChecker_C::SetGameStartDeductCoin(int elixirSystemCoins) {
  co_await delay(100ms);
  PlayerRoster2::instance().IncrementNumberOftimeusedCard();
  PalvenorApiWrapper::API.Resources.RequestGameStart(elixirSystemCoins).OnReceiveByteResponse([](bool done, auto&&...) {
    if (!done) log("The match's fee was not answered");
  });
}

// Waits until no match is running, because a match reports its own cost. Repeats until the server answers.
Task<> ResourceChecker_C::compare_possessions() {
  while (PalvenorSceneManager::currentSceneMode == DevarurADU_Scene || !co_await PlayerRoster2::UpdateCardCounts())
    co_await delay(1s);
  UpdateResourcesFromServer();
  PlayerRoster2::cards_counted();
}

void ResourceChecker_C::SetResponseSuperOverRewardClaim(const std::string& coins) {
  if (!coins.empty() && coins != PlayerDataInfo::GetUserCoins()) PlayerDataInfo::SetUserCoins(coins);
  if (instance) instance->Init();
}

// ---- the bar

static std::string at_rest(std::int64_t balance) { return PalvenorUtils::GetIntInMillionOrBillionFormat(balance); }

double ResourceChecker_C::GetTweenDuration(std::int64_t difference) {
  return std::clamp(double(difference / 500) * 0.75, 0.75, 3.0);
}
void ResourceChecker_C::count_up(ResourceType kind, std::int64_t from) {
  auto label = kind == ResourceType::COIN ? coinCountText : gemCountText;
  const auto to = balance(kind);
  auto& counting = counting_[kind != ResourceType::COIN];
  counting.kill();
  counted_from_[kind != ResourceType::COIN] = from, counted_to_[kind != ResourceType::COIN] = to;
  label->text = from == to ? at_rest(to) : std::to_string(from);
  if (from == to) return;
  counting = count_whole(label, from, to, GetTweenDuration(std::abs(to - from)), [label](std::int64_t n) {
               label->text = std::to_string(n);
             }).real_time();
}

void ResourceChecker_C::count_when_they_land(ResourceType kind, double first, int icons, double apart) {
  const auto which = kind != ResourceType::COIN;
  auto& counting = counting_[which];
  if (!counting.exists()) return;
  counting.kill();
  const auto label = which ? gemCountText : coinCountText;
  const auto from = counted_from_[which], by = counted_to_[which] - from;
  const double length = first + apart * icons;
  const auto show = [=](float part) {
    const double landed = (part * length - first) / apart, last = std::floor(landed);
    const double share = landed < 0 ? 0 : last + eased(Ease::out_cubic, float(landed - last));
    label->text = std::to_string(from + std::int64_t(std::round(double(by) * std::min(share / icons, 1.))));
  };
  show(0);
  counting = tween(label, length, [show]() -> Setter { return show; }).ease(Ease::linear).real_time();
}

void ResourceChecker_C::Init() {  // doesn't interrupt a running count
  for (auto kind : {ResourceType::COIN, ResourceType::GEM})
    if (const auto held = balance(kind); held != counted_to_[kind != ResourceType::COIN]) count_up(kind, held);
}
void ResourceChecker_C::update() {
  if (!counting_[0].exists()) coinCountText->text = at_rest(GetCoinCount());
  if (!counting_[1].exists()) gemCountText->text = at_rest(GetGemCount());
}

void ResourceChecker_C::bump(const Ref<Node>& icon, PalvSoundManager::SoundType sound, double seconds) {
  kill_tweens(Ref<Object>(icon));
  icon->local.scale = {1, 1, 1};
  punch_scale(icon, {0.2f, 0.2f, 0.2f}, seconds, 2, 1).real_time();
  light_up(icon->parent());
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
  for (std::size_t i = 0; i < holderRects.size(); ++i)
    holderRects[i]->local.scale = {0, 0, 0}, canvasGroups.at(i)->alpha = 0;
  hide_glints();
}
void ResourceChecker_C::ResetDefaultResouceBarForAnimation() {
  for (std::size_t i = 0; i < holderRects.size(); ++i) {
    kill_tweens(Ref<Object>(holderRects[i]));
    holderRects[i]->local.scale = {1, 1, 1}, canvasGroups.at(i)->alpha = 1;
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
  for (auto& glint : {coinSparkleRect, gemSparkleRect}) glint->alpha = 0, glint->node().local.scale = {0, 0, 0};
}
Routine ResourceChecker_C::AnimateSparkles() {  // both flash and fade; the gem's glint turns later
  co_await real_seconds(2);
  auto glints = sequence();
  const auto add = [&glints](const Ref<Group>& glint, double turns_at) {
    const Ref<Node> place = &glint->node();
    glints.at(turns_at, spin(place, {0, 0, 360}, 2).ease(Ease::linear));
    glints.at(1, scale_to(place, 1, 1)).at(1, fade_to(glint, 1, 0.5));
    glints.at(2, scale_to(place, 0, 1)).at(2, fade_to(glint, 0, 1));
  };
  add(coinSparkleRect, 1), add(gemSparkleRect, 2);
  sparkleSequence = glints.loops(endless).real_time();
}

void ResourceChecker_C::OnCoinClicked() {
  AllAnalyticsManager::ShopScreenOpen("coin");
  the_ways().to_upgrades();
}
void ResourceChecker_C::OnGemsClicked() {
  AllAnalyticsManager::ShopScreenOpen("gem");
  the_ways().to_shop(false);
}

}  // namespace game
