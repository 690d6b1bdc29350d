// Adverts: rewarded ones that the player chooses to watch, and interstitials after a match.
#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/engine.hpp"
#include "engine/platform/adverts.hpp"

namespace game {

enum class RewardedPlacement {
  Default,
  DashBoardAd,
  GameOverAd,
  SpinWheelAd,
  ElixerBudgetCoins,
  ChestSpeedUpTime,
  BatsmanReward
};

class GenericAdManager : public Object {
 public:
  static std::shared_ptr<GenericAdManager>& instance;
  static float& timeScaleBeforePause;
  static std::map<RewardedPlacement, Event<>>& watched;            // watched to the end, so the reward is due
  static constexpr const char* terms_agreed_key = "TermsUpdated";  // preference that consents to adverts
  RewardedPlacement rewardedPlacemnetType = RewardedPlacement::Default;
  bool isRewardedVideoAvailable = false;
  bool disposedValue = false;

  static void Initialize();  // does nothing if an instance exists
  void OnEnable();
  void OnDisable();
  void OnApplicationPause(bool paused) { adverts::set_paused(paused); }
  void Dispose();
  static void SetUserConsent(bool consent) { adverts::set_consent(consent); }  // the player's answer to the terms

  // ---- rewarded adverts. If none is available, the player is told.
  static void ShowDashboardAd();
  static void ShowGAmeOverAd();
  static void ShowSpinWheelAd();
  static void ShowGameOverElixerBudgetRewardAd();
  static void ShowChestTimmerSpeedUpRewardAd();
  static void BatsmanRewardedVideo();
  static bool IsRewardedVideoAdLoadedIronSource() { return adverts::rewarded_ready(); }

  static void ShowInterstitialAd();  // does nothing if none is available
  static bool IsInterstitialAdLoadedIronSource() { return adverts::interstitial_ready(); }

 private:
  void show(RewardedPlacement placement);
  void on_advert_event(adverts::AdvertEvent event);
  void on_rewarded();
  void PauseGameForAd();
  void ResumeGameAfterAd();
  void ChangeTimeScaleToOneOnWatchInterstitialAds();  // call after an interstitial, whatever its result
  bool is_showing_ = false;
};

}  // namespace game
