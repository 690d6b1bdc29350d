// ResourceChecker_C: the player's coins and gems, and the bar at the top of the menu that shows them. The balances are
// those of the store, so they can be asked for and changed without a bar, too.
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
  std::vector<Ref<Node>> holderRects;          // what comes in with the dashboard
  std::vector<Ref<Group>> canvasGroups;        // theirs, in the same order
  Ref<Group> coinSparkleRect, gemSparkleRect;  // glints

  static std::int64_t GetCoinCount() { return balance(ResourceType::COIN); }
  static int GetGemCount() { return int(balance(ResourceType::GEM)); }

  static void ClaimResource(ResourceType kind, std::int64_t count);         // the counter runs up to it
  static void ClaimResourceWithServerUpdate(ResourceType kind, int count);  // and the server adds it too
  static void DeductResourceLocally(ResourceType kind, int count);          // if there is enough
  // Says so if there isn't enough. `resting`: whose rest it ends. `refused` is called if the server doesn't take the
  // price, which has come back by then.
  static bool CanTakeResource(ResourceType kind, int count, bool doServerValidation, std::optional<int> resting = {},
                              std::function<void()> refused = {});
  static Task<> UpdateResourcesFromServer();
  static Task<> compare_possessions();  // the cards, too: nobody knows what became of a request without an answer

  // ---- a match's entry fee: taken here if the balance covers it, and told to the server
  static void DeductResourcesOnOpponentFound(ResourceType kind, int count, bool doServerValidation);
  static Task<> SetGameStartDeductCoin(int elixirSystemCoins);

  static double GetTweenDuration(std::int64_t difference);                // of a counter
  static void SetResponseSuperOverRewardClaim(const std::string& coins);  // the server's count of them

  // ---- the bar
  void Init();  // shows what is there now
  void count_up(ResourceType kind, std::int64_t from);
  // Icons are on their way with what it counts: each one that lands adds its share.
  void count_when_they_land(ResourceType kind, double first, int icons = 1, double apart = 0.1);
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

  SCENE_CLASS(ResourceChecker_C)

 protected:
  void created() override;
  void update() override;  // the counters follow the store, whoever changes it

 private:
  void bump(const Ref<Node>& icon, PalvSoundManager::SoundType sound, double seconds);
  void ResetResouceBarForAnimation();
  void AnimateResouceBar();
  void hide_glints();
  Routine AnimateSparkles();
  static std::int64_t balance(ResourceType kind);
  static void ResourceValidationRequest(ResourceType kind, int count, std::optional<int> resting,
                                        std::function<void()> refused);
  static void change(ResourceType kind, std::int64_t by, bool counts);
  Tween sparkleSequence;
  Tween counting_[2];
  std::int64_t counted_from_[2] = {}, counted_to_[2] = {-1, -1};
};

}  // namespace game
