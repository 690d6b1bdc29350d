// The opening of a chest. The bag falls; a tap opens it, and each further tap brings the next reward, the best one
// last. It only shows: everything is on the account already, and whoever quits in the middle has lost nothing.
#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/engine.hpp"
#include "engine/ui/views.hpp"
#include "game/rewards/puppet.hpp"
#include "records/data_for_gacha.hpp"

class ChestRewardClaim_C : public Component {
 public:
  using Cards = std::vector<std::pair<std::string, int>>;  // by character, in the answer's order
  static inline Ref<ChestRewardClaim_C>& instance = initially();
  Ref<Picture> chestTypeImage, portrait, portraitBack, rays, halo;
  Ref<Label> rewardCountText, rewardName, rewardRarity, cardCount;
  Ref<Rect> rewardAnimObj;
  Ref<Group> rewardAnimGroup;
  Ref<Node> rewardDisplayHolder, coinsRewardHolder, gemsRewardHolder, secret, countHolder;
  Ref<Puppet> bagGraphic;

  void SetRewardData(const records::DataForGacha::Reward& rewards, records::ChestType type, Cards cards, int coins);
  void ClaimReward();  // a tap on the bag
  static std::string GetRarityStringFromInt(int rarity);
  bool CheckIfRewardAvailable() const { return rewardShownCount < 1 && rewardShownCount != rewardCount; }
  SCENE_CLASS(ChestRewardClaim_C)

 protected:
  void created() override;

 private:
  Routine WaitForEffects();
  Routine WaitForShowRewards();
  void fly_in(double seconds);
  void reveal();
  void hide_rewards();
  void shine(int rarity);  // -1: coins and gems
  void close();
  void breathe();
  Cards CardDictionary;
  int CoinCount = 0, GemCount = 0, rewardCount = 0, rewardShownCount = 0, count = 0;
  records::ChestType chestType{};
  bool isAnimOn = false;
  Ref<Running> running_;
};
