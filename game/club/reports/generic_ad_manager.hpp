// Adverts: the ones that he chooses to watch for a reward, and the ones that come by themselves after a match.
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
  static std::map<RewardedPlacement, Event<>>& watched;        // to the end: the reward is due
  static constexpr const char* terms_agreed = "TermsUpdated";  // the preference that consents to adverts
  RewardedPlacement rewardedPlacemnetType = RewardedPlacement::Default;
  bool isRewardedVideoAvailable = false;
  bool disposedValue = false;

  static void Initialize();  // once, until its instance is forgotten
  void OnEnable();
  void OnDisable();
  void OnApplicationPause(bool paused) { adverts::paused(paused); }
  void Dispose();
  static void SetUserConsent(bool consent) { adverts::consent(consent); }  // as he answers to the terms

  // What he may ask for. Without an advert he is told so.
  static void ShowDashboardAd();
  static void ShowGAmeOverAd();
  static void ShowSpinWheelAd();
  static void ShowGameOverElixerBudgetRewardAd();
  static void ShowChestTimmerSpeedUpRewardAd();
  static void BatsmanRewardedVideo();
  static bool IsRewardedVideoAdLoadedIronSource() { return adverts::rewarded_ready(); }

  static void ShowInterstitialAd();  // if there is one
  static bool IsInterstitialAdLoadedIronSource() { return adverts::interstitial_ready(); }

 private:
  void show(RewardedPlacement placement);
  void heard(adverts::Happened what);
  void completed();
  void PauseGameForAd();
  void ResumeGameAfterAd();
  void ChangeTimeScaleToOneOnWatchInterstitialAds();  // however it has ended
  bool on_show_ = false;
};

}  // namespace game
