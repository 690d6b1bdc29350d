// ResourceChecker_C: the player's coins and gems, and the bar at the top of the menu that shows them. The balances are
// stored in PlayerDataInfo, so they can be read and changed without the bar.
#pragma once
#include <string>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/resource_type.hpp"
#include "game/core/sounds.hpp"

namespace game {

class ResourceChecker_C : public Component {
 public:
  static Ref<ResourceChecker_C>& instance;
  static Event<bool>& OnResponseGameStart;  // whether the match scene may begin
  Ref<Label> coinCountText, gemCountText;
  Ref<Node> cashIcon, gemIcon, xpIcon;
  std::vector<Ref<Node>> holderRects;          // parts that appear with the dashboard
  std::vector<Ref<Group>> canvasGroups;        // their groups, in the same order
  Ref<Group> coinSparkleRect, gemSparkleRect;  // glints on the icons

  static std::int64_t GetCoinCount() { return balance(ResourceType::COIN); }
  static int GetGemCount() { return int(balance(ResourceType::GEM)); }

  static void ClaimResource(ResourceType kind, std::int64_t count);         // animates the counter
  static void ClaimResourceWithServerUpdate(ResourceType kind, int count);  // also adds it on the server
  static void DeductResourceLocally(ResourceType kind, int count);          // does nothing if the balance is too low
  // Tells the player if the balance is too low. `resting_character`: the one whose rest the price ends. `on_refused`
  // is called when the server has refused the price and it was refunded.
  static bool CanTakeResource(ResourceType kind, int count, bool doServerValidation,
                              std::optional<int> resting_character = {}, std::function<void()> on_refused = {});
  static Task<> UpdateResourcesFromServer();
  // The server has booked a prize that the player hasn't seen yet. Until then, its balance is ignored. Otherwise the
  // prize would count twice.
  static bool& is_prize_pending;
  // Also compares cards, because the result of a request without an answer is unknown.
  static Task<> compare_with_server();

  // ---- entry fee of a match: taken here if the balance covers it, and reported to the server
  static void DeductResourcesOnOpponentFound(ResourceType kind, int count, bool doServerValidation);
  static Task<> SetGameStartDeductCoin(int elixirSystemCoins);

  static double GetTweenDuration(std::int64_t difference);  // of a counter's animation

  // ---- the bar
  void Init();  // shows the current balances
  void animate_counter(ResourceType kind, std::int64_t from);
  // Delays the counter while icons fly to it. Each one that lands adds its share.
  void count_with_icons(ResourceType kind, double first_delay, int icon_count = 1, double interval = 0.1);
  Ref<Node> GetCoinTransform() const { return cashIcon; }
  void BumpCashIcon();
  void BumpGemIcon();
  void BumpXpIcon();
  Ref<Node> GetXpTransform() const { return xpIcon; }
  void AnimateUIElements();
  void ResetAnimForStart();
  void ResetDefaultResouceBarForAnimation();
  void AnimateSparklesComeFromGame();
  void OnCoinClicked();
  void OnGemsClicked();

  // ---- promised: the game itself calls none of these
  static bool CanTakeResourceWithoutServerValidation(ResourceType kind, int count) {
    return CanTakeResource(kind, count, false);
  }
  Ref<Node> GetGemTransform() const { return gemIcon; }
  static void SetResponseSuperOverRewardClaim(const std::string& coins);  // `coins`: the server's balance

  SCENE_CLASS(ResourceChecker_C)

 protected:
  void created() override;
  void update() override;  // keeps the counters equal to the balances, whatever changed them

 private:
  void bump(const Ref<Node>& icon, PalvSoundManager::SoundType sound, double seconds);
  void ResetResouceBarForAnimation();
  void AnimateResouceBar();
  void hide_glints();
  Routine AnimateSparkles();
  static std::int64_t balance(ResourceType kind);
  static void ResourceValidationRequest(ResourceType kind, int count, std::optional<int> resting_character,
                                        std::function<void()> on_refused);
  static void change_balance(ResourceType kind, std::int64_t amount, bool is_animated);
  Tween sparkleSequence;
  struct Counter {
    Tween tween;
    std::int64_t start = 0, end = -1;
  };
  Counter& counter(ResourceType kind) { return kind == ResourceType::COIN ? coin_counter_ : gem_counter_; }
  Counter coin_counter_, gem_counter_;
};

}  // namespace game
