// What the player owns, buys and opens: characters, kit, chests, coins and gems.
#pragma once
#include "records/account.hpp"

namespace records {

// An owned character: id, upgrade level, spare cards, end of the rest.
struct ProtoCharacterCard {
  Text cId, uL, nOfFreeCard;
  std::int64_t rETime = 0, reCards = 0, noOfUsed = 0;
  JSON_FIELDS(cId, uL, nOfFreeCard, rETime, reCards, noOfUsed)
};

struct ProtoUnlockedCharFinalResponse {
  Text ver, cTime;
  std::vector<ProtoCharacterCard> unlockedChars;
  JSON_FIELDS(ver, cTime, unlockedChars)
};

// What is owned of a kind, and what is in use.
struct ProtoPurchasingItem {
  std::vector<std::int32_t> Id;
  Text SelectedId;
  JSON_FIELDS(Id, SelectedId)
};

struct ProtoPurchasingItemInfo {
  ProtoPurchasingItem Jersey, Shoes, Emoji, Celebration, Emblems;
  JSON_FIELDS(Jersey, Shoes, Emoji, Celebration, Emblems)
};

struct ProtoInventoryItems {
  ProtoUnlockedCharFinalResponse unlockCharacter;
  ProtoPurchasingItemInfo purchasingItem;
  JSON_FIELDS(unlockCharacter, purchasingItem)
};

// Paid with "coin" or "gem". `Rarity` is a digit, 0 to 3.
struct RequestBuyPurhasingItem {
  Text PurhasbleType, Rarity, Id, Resourcestype;
  std::int32_t PurchaseAmmount = 0;
  JSON_FIELDS(PurhasbleType, Rarity, Id, Resourcestype, PurchaseAmmount)
};

struct RequestSelectPurchasingItem {
  Text PurhasbleType, SelectedId;
  JSON_FIELDS(PurhasbleType, SelectedId)
};

using FieldType = ProtoFieldType;

// The same line-up when the game sends it.
struct TeamConf {
  std::int32_t ver = 1;
  std::vector<std::int32_t> tmChar;
  std::int32_t wkpId = 0;
  std::vector<FieldType> field;
  JSON_FIELDS(ver, tmChar, wkpId, field)
};

struct UpdateTeamConfigurationRequestProto {
  records::TeamConf TeamConf;
  JSON_FIELDS(TeamConf)
};

// Another player's line-up.
struct RequestUserTeamConfiguration {
  std::int32_t Rid = 0;
  JSON_FIELDS(Rid)
};

struct RequestChestReward {
  std::int32_t LastChestSequenceIndex = 0;
  bool IsTutorialMode = false;
  JSON_FIELDS(LastChestSequenceIndex, IsTutorialMode)
};

struct RequestChestOpenTimer {
  std::int32_t SlotNumber = 0;
  JSON_FIELDS(SlotNumber)
};

struct RequestChestOpen {
  std::int32_t SlotNumber = 0, SpeedUpGemsRequiredToOpen = 0;
  JSON_FIELDS(SlotNumber, SpeedUpGemsRequiredToOpen)
};

struct RequestSpecialChestOpen {
  std::int32_t ChestIndex = 0, ArenaIndex = 0;
  JSON_FIELDS(ChestIndex, ArenaIndex)
};

struct RequestSpeedUpChestTimer {
  std::int32_t SlotNumber = 0, SpeedUpTime = 0;
  JSON_FIELDS(SlotNumber, SpeedUpTime)
};

struct ResourceCoinsRequest {
  std::int64_t Coins = 0;
  JSON_FIELDS(Coins)
};

struct ResourcesGemsRequest {
  std::int64_t Gems = 0;
  JSON_FIELDS(Gems)
};

struct ResourcesRequest {
  std::int64_t Coins = 0, Gems = 0;
  JSON_FIELDS(Coins, Gems)
};

// Asks whether the player can pay. `Key`: 0 coins, 1 gems, 2 gold.
struct ResourceValidationRequest {
  std::int32_t Key = 0;
  std::int64_t Value = 0;
  Text Character;  // its id, if the payment ends a rest
  JSON_FIELDS(Key, Value, Character)
};

struct ResourceValidationResp {
  std::int32_t Key = 0;
  std::int64_t UpdatedValue = 0;
  JSON_FIELDS(Key, UpdatedValue)
};

struct ProtoResourcesCoins {
  std::int64_t Coins = 0;
  JSON_FIELDS(Coins)
};

struct ProtoResourcesGems {
  std::int64_t Gems = 0;
  JSON_FIELDS(Gems)
};

// ---- as JSON text

// Rarity and currency are names: "Legendary", "GEM".
struct RequestUpgradeCharacter {
  std::string id, rarity, requiredCard, resourceType;
  std::int32_t ammount = 0;
  JSON_FIELDS(id, rarity, requiredCard, resourceType, ammount)
};

// Stored with a purchase until the answer comes.
struct RequestBuyPurchaseingItem {
  std::int32_t rID = 0;
  std::string playerId, purchaseType, rarity, id, resourceType;
  std::int32_t purchaseAmmount = 0;
  JSON_FIELDS(rID, playerId, purchaseType, rarity, id, resourceType, purchaseAmmount)
};

// The game's own copy of the above.
struct PurchasingItem {
  std::vector<std::int32_t> id;
  std::string selectedId;
  JSON_FIELDS(id, selectedId)
};

struct RespPurchasingItemInfo {
  PurchasingItem jersey, shoes, emoji, celebration, emblems;
  JSON_FIELDS(jersey, shoes, emoji, celebration, emblems)
};

}  // namespace records
