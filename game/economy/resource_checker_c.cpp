#include "game/economy/resource_checker_c.hpp"

#include "engine/script/calls.hpp"
#include "game/analytics/all_analytics_manager.hpp"
#include "game/characters/player_roster2.hpp"
#include "game/core/palv_sound_manager.hpp"
#include "game/core/palvenor_utils.hpp"
#include "game/net/backend/palv_net_serializer.hpp"
#include "game/net/backend/palvenor_api_wrapper.hpp"
#include "game/player/player_data_info.hpp"
#include "game/ui/main_menu_c.hpp"
#include "game/ui/navigation_manager.hpp"
#include "game/ui/show_toast.hpp"

SCENE_FIELDS(ResourceChecker_C, coinText, gemText, coinIcon, gemIcon, xpIcon, bars, sparkles,
             &ResourceChecker_C::OnCoinClicked, &ResourceChecker_C::OnGemsClicked)
SCRIPT_CALLS(ResourceChecker_C, &ResourceChecker_C::DeductResourceLocally, &ResourceChecker_C::ClaimResource,
             &ResourceChecker_C::Init, &ResourceChecker_C::UpdateResourcesFromServer)

void ResourceChecker_C::created() { instance = this; }

// ---- the balances

std::int64_t ResourceChecker_C::balance(ResourceType kind) {
  std::int64_t count = 0;
  read_value(kind == ResourceType::COIN ? PlayerDataInfo::GetUserCoins() : PlayerDataInfo::GetUserGems(), count);
  return count;
}

void ResourceChecker_C::change(ResourceType kind, std::int64_t by, bool counts) {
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
  auto& resources = PalvenorApiWrapper::API.Resources;
  (kind == ResourceType::COIN ? resources.RequestAddCoins(count) : resources.RequestAddGems(count))
      .OnReceiveByteResponse([](auto&&...) {});
}
void ResourceChecker_C::DeductResourceLocally(ResourceType kind, int count) {
  if (balance(kind) >= count) change(kind, -count, false);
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
  if (NavigationManager::instance) NavigationManager::instance->GoToShop();
  return false;
}

// Without an answer the price stays taken: the next comparison with the server decides.
void ResourceChecker_C::ResourceValidationRequest(ResourceType kind, int count, std::optional<int> resting,
                                                  std::function<void()> refused) {
  const records::Text character = resting ? records::Text(std::to_string(*resting)) : std::nullopt;
  PalvenorApiWrapper::API.Resources.RequestResourcevalidation(int(kind), count, character)
      .OnReceiveByteResponse([=](bool done, const Bytes& reply, ErrorType, const std::string& error) {
        if (!done && refused && error != "Timeout") return change(kind, count, true), refused();
        const auto left =
            done ? PalvNetSerializer::GetProtoBufStruct<records::ResourceValidationResp>(reply) : std::nullopt;
        if (left) change(kind, left->UpdatedValue - balance(kind), false);
        else log(Level::warning, "The server has not taken the price");
      });
}

Task<> ResourceChecker_C::UpdateResourcesFromServer() {
  co_await delay(5ms);
  PalvenorApiWrapper::API.Resources.RequestGetResources().OnReceiveByteResponse(
      [](bool done, const Bytes& reply, auto&&...) {
        const auto held = done ? PalvNetSerializer::GetProtoBufStruct<records::ProtoResources>(reply) : std::nullopt;
        if (!held) return ShowToast::ShowToastToUser(ToastMessageType::TRANSACTION_FAIL, ToastMessageStatus::ENABLE);
        // What was won on the way counts: the larger balance stays, on both sides.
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

void ResourceChecker_C::SetResponseSuperOverRewardClaim(const std::string& coins) {
  if (!coins.empty() && coins != PlayerDataInfo::GetUserCoins()) PlayerDataInfo::SetUserCoins(coins);
  if (instance) instance->Init();
}

// ---- the bar

static std::string at_rest(std::int64_t balance) { return PalvenorUtils::GetIntInMillionOrBillionFormat(balance); }

double ResourceChecker_C::GetTweenDuration(std::int64_t difference) {
  return std::clamp(double(difference / 500) * 0.75, 0.75, 3.0);
}
void ResourceChecker_C::count_up(ResourceType kind, std::int64_t from, double delay) {
  auto label = kind == ResourceType::COIN ? coinText : gemText;
  const auto to = balance(kind);
  auto& counting = counting_[kind != ResourceType::COIN];
  counting.kill();
  counted_to_[kind != ResourceType::COIN] = to;
  label->text = from == to ? at_rest(to) : std::to_string(from);
  if (from == to) return;
  counting = count_whole(label, from, to, GetTweenDuration(std::abs(to - from)),
                         [label](std::int64_t n) { label->text = std::to_string(n); })
                 .delay(delay)
                 .real_time();
}

void ResourceChecker_C::Init() {  // what is being counted up to goes on
  for (auto kind : {ResourceType::COIN, ResourceType::GEM})
    if (const auto held = balance(kind); held != counted_to_[kind != ResourceType::COIN]) count_up(kind, held);
}
void ResourceChecker_C::update() {
  if (!counting_[0].exists()) coinText->text = at_rest(GetCoinCount());
  if (!counting_[1].exists()) gemText->text = at_rest(GetGemCount());
}

void ResourceChecker_C::bump(const Ref<Node>& icon, PalvSoundManager::SoundType sound) {
  kill_tweens(Ref<Object>(icon));
  icon->local.scale = {1, 1, 1};
  punch_scale(icon, {0.2f, 0.2f, 0.2f}, 0.05, 2, 1).real_time();
  play_sound(sound);
}
void ResourceChecker_C::BumpCashIcon() { bump(coinIcon, PalvSoundManager::COIN_REWARD_COLLECTED); }
void ResourceChecker_C::BumpXpIcon() { bump(xpIcon, PalvSoundManager::GEM_REWARD_COLLECTED); }
void ResourceChecker_C::BumpGemIcon() { bump(gemIcon, PalvSoundManager::GEM_REWARD_COLLECTED); }

void ResourceChecker_C::AnimateUIElements() {
  AnimateSparklesComeFromGame();
  for (std::size_t i = 0; i < bars.size(); ++i)
    scale_to(bars[i], 1, 0.2).ease(Ease::out_back).delay(0.075 * double(i)).real_time();
}
void ResourceChecker_C::ResetAnimForStart() {
  for (auto& bar : bars) bar->local.scale = {0, 0, 0};
}
void ResourceChecker_C::ResetDefaultResouceBarForAnimation() {
  for (auto& bar : bars) bar->local.scale = {1, 1, 1};
}

void ResourceChecker_C::AnimateSparklesComeFromGame() {
  for (auto& sparkle : sparkles) sparkle->alpha = 0;
  stop_routines();
  start(AnimateSparkles());
}
Routine ResourceChecker_C::AnimateSparkles() {  // one after the other, over and over
  co_await real_seconds(2);
  for (;;) {
    co_await real_seconds(1);
    for (auto& sparkle : sparkles) {
      const Ref<Node> glint = &sparkle->node();
      glint->local.scale = {0, 0, 0}, glint->local.rotation = {};
      sparkle->alpha = 1;
      scale_to(glint, 1, 0.5).real_time();
      turn_local(glint, {0, 0, 170}, 1).ease(Ease::linear).real_time();
      scale_to(glint, 0, 0.5).delay(0.5).real_time();
      co_await real_seconds(1);
      sparkle->alpha = 0;
    }
  }
}

void ResourceChecker_C::OnCoinClicked() {
  AllAnalyticsManager::ShopScreenOpen("coin");
  MainMenu_C::instance->GoToShop();
}
void ResourceChecker_C::OnGemsClicked() {
  AllAnalyticsManager::ShopScreenOpen("gem");
  MainMenu_C::instance->GoToShop();
}
