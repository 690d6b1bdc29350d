// The part of the roster that handles the player's characters and their cards.
#include "engine/runtime/reply.hpp"
#include "engine/script/calls.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/reports/user_properties.hpp"
#include "game/club/roster/roster.hpp"
#include "game/club/roster/wardrobe.hpp"
#include "game/club/servers/master_server.hpp"
#include "game/core/extensions.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/present_scene.hpp"
#include "game/core/small_helpers.hpp"
#include "game/core/widgets/show_toast.hpp"
#include "records/data_for_gacha.hpp"
#include "records/possessions.hpp"

namespace game {

Task<> PlayerRoster2::LoadAssetFromResources(std::function<void()> done) {
  instance();
  co_await delay(50ms);
  if (done) done();
}

void PlayerRoster2::rebuild() {
  unlockedCharacters = unlockedCharactersServer.GetUnlockedCharacters();
  unlockedCharacters.updateDictionary();
}
CharacterClassServer* PlayerRoster2::known(int charId) {
  auto& all = unlockedCharactersServer.unlockedChars;
  const auto found = std::ranges::find(all, std::to_string(charId), [](auto& entry) { return entry.first; });
  return found == all.end() ? nullptr : &found->second;
}

Task<> PlayerRoster2::LoadAllUnlockedCharacters(records::ProtoUnlockedCharFinalResponse cards) {
  co_await delay(2ms);
  instance().take_over(cards);
}
void PlayerRoster2::take_over(const records::ProtoUnlockedCharFinalResponse& cards) {
  const auto number = [](const std::string& text) {
    std::int64_t value = 0;
    read_value(text, value);
    return std::to_string(value);
  };
  unlockedCharactersServer = {number(cards.ver), number(cards.cTime), {}};
  for (const records::ProtoCharacterCard& card : cards.unlockedChars) {
    const CharacterClassServer owned{card.cId,    card.uL,           card.nOfFreeCard,
                                     card.rETime, int(card.reCards), std::uint64_t(card.noOfUsed)};
    try {
      const int id = owned.GetCharacterClass().charId;  // throws if a text isn't a number
      if (id < 0 || id >= CharacterSystem4_Data::GetTotalCharCount()) throw KeyNotFound("no such character");
      if (known(id)) throw DuplicateKey("it is there already");
      unlockedCharactersServer.unlockedChars.emplace_back(owned.cId, owned);
    } catch (const std::exception& problem) {
      log(Level::warning,
          "PlayerRoster, LoadAllUnlockedCharactersNew exception card \"" + owned.cId + "\": " + problem.what());
    }
  }
  rebuild();
}
Task<> PlayerRoster2::LoadAllUnlockedCharacters(records::Bytes bytes) {
  if (auto cards = records::read_proto<records::ProtoUnlockedCharFinalResponse>(bytes))
    co_await LoadAllUnlockedCharacters(std::move(*cards));
}

// ---- owned characters

static std::string owned_characters() {  // for scripts: ID, level and free cards of each character
  std::map<int, std::vector<int>> all;
  for (const auto& one : PlayerRoster2::instance().GetUnclockedCharacters())
    all[one.charId] = {one.charId, one.GetUpgradeLevel(), one.GetFreeCards()};
  std::vector<std::vector<int>> rows;
  for (const auto& [id, row] : all) rows.push_back(row);
  return write_json(rows);
}
static void everybody_is_known() { PlayerRoster2::instance().newcomers.clear(); }  // skips the remaining introductions
SCRIPT_CALLS(PlayerRoster2, &owned_characters, &everybody_is_known)

const CharacterClass& PlayerRoster2::GetUnclockedCharacterClass(int charId) const {
  if (const auto* character = unlockedCharacters.owned(charId)) return *character;
  throw KeyNotFound("character " + std::to_string(charId) + " isn't owned");
}
int PlayerRoster2::GetCurrentUpgradeLevelOfCharacter(int charId) const {
  const CharacterClass* character = unlockedCharacters.owned(charId);
  return character ? character->GetUpgradeLevel() : 0;
}
int PlayerRoster2::GetBowlerType(int bowler) const { return CharacterSystem4_Data::GetBowlerType(bowler); }

// ---- adding and removing cards

void PlayerRoster2::UpdateCharacterCardOnChestClaim(const std::string& charId, int freeCards, int level) {
  unlockedCharactersServer.unlockedChars.emplace_back(
      charId, CharacterClassServer{charId, std::to_string(level), std::to_string(freeCards)});
  newcomers.push_back(StringExtensions::ToInt(charId));
  rebuild();
  UserPropertiesAnalyticsManager::IncrementTotalCharactersUnlocked();
}

void PlayerRoster2::AddFreeCardsToCharacter(int charId, int count) {
  auto& list = unlockedCharacters;
  CharacterClass& character = list.unlockedCharacters.at(list.unlockedCharacterIndexDictionary.at(charId));
  character.AddFreeCards(count);
  if (auto* kept = known(charId)) kept->numberOfFreeCards = std::to_string(character.GetFreeCards());
}

void PlayerRoster2::UpdateCharacterCardOnPurchase(int charId) {
  if (known(charId)) return AddFreeCardsToCharacter(charId, 1);
  const int level =
      records::DataForGacha::GetLevelNumberByRarity(int(CharacterSystem4_Data::GetCharacterRarity(charId)));
  UpdateCharacterCardOnChestClaim(std::to_string(charId), 0, level);
}

void PlayerRoster2::OnXpLevelUpdated() {
  std::vector<int> joined;
  for (int man : XpManager::GetUnlockCharacterList(XpManager::GetCurrentXpLevel())) {
    if (known(man)) AddFreeCardsToCharacter(man, XpManager::cards_instead(man));
    else joined.push_back(man), UpdateCharacterCardOnPurchase(man);
  }
  Wardrobe::receive(PurchasableType::Character, joined);
}

void PlayerRoster2::RemoveCharacterCard(int charId) {
  std::erase_if(unlockedCharactersServer.unlockedChars,
                [&](auto& entry) { return entry.first == std::to_string(charId); });
  std::erase(newcomers, charId);
  rebuild();
}

void PlayerRoster2::UpdateCharacterCardOnRecovery(const std::vector<CharacterClass>& recovered) {
  for (const CharacterClass& character : recovered)
    if (auto* kept = known(character.charId)) kept->rETime = -1, kept->remainingCards = 5;
  rebuild();
}

void PlayerRoster2::TakeBackRecovery(const CharacterClass& resting) {
  if (auto* kept = known(resting.charId))
    kept->rETime = resting.recoveryEndTime, kept->remainingCards = resting.remainingCards;
  rebuild();
}

// If an upgrade or a recovery has changed the cards since the request, the answer is stale and the request is repeated.
// If a match has begun, it isn't: the match reports its own cost at its end.
Task<bool> PlayerRoster2::UpdateCardCounts() {
  const auto cards_here = [] { return instance().unlockedCharactersServer.unlockedChars; };
  do {
    const auto before = cards_here();
    co_await delay(2ms);  // the player's own request must be sent first
    Reply<Bytes> answer;
    PalvenorApiWrapper::API.Inventory.RequestUnlockedCharacters().OnReceiveByteResponse(
        [answer](bool done, const Bytes& reply, auto&&...) { answer.give(done ? reply : Bytes()); });
    const Bytes heard = co_await answer;
    if (!heard) co_return false;
    if (cards_here() != before) continue;
    if (const auto cards = records::read_proto<records::ProtoUnlockedCharFinalResponse>(heard))
      instance().take_over(*cards);
    instance().cards_taken = false;
    co_return true;
  } while (PalvenorSceneManager::currentSceneMode != DevarurADU_Scene);
  co_return false;
}
void PlayerRoster2::IncrementNumberOftimeusedCard() {
  cards_taken = true;
  for (int member : teamConfiguration.tmChar)
    if (auto* kept = known(member)) ++kept->noOfTimesUsed;
  rebuild();
}

// ---- upgrades

void PlayerRoster2::UpdateUpgradeLevelOfCharacter(int charId, int cardsNeeded) {
  auto* kept = known(charId);
  if (!kept) return;
  kept->UpgradeLevel(cardsNeeded);
  rebuild();
}

void PlayerRoster2::TakeBackUpgrade(int charId, int cards) {
  auto* kept = known(charId);
  if (!kept) return;
  kept->uL = std::to_string(std::max(kept->GetUpgradeLevel() - 1, 0));
  kept->numberOfFreeCards = std::to_string(kept->GetNumberOfFreeCards() + cards);
  rebuild();
}

// After a time-out, the server's cards show whether the upgrade was accepted. Coins are corrected by the same
// comparison.
static Task<> find_out(int charId, int level, std::function<void()> refused) {
  co_await ResourceChecker_C::compare_possessions();
  if (PlayerRoster2::instance().GetCurrentUpgradeLevelOfCharacter(charId) < level && refused) refused();
}

Task<> PlayerRoster2::RequestUpgradeCharacter(int charId, Rarity rarity, int cardsNeeded, ResourceType resource,
                                              int amount, std::function<void()> refused) {
  static constexpr const char *rarities[]{"Common", "Rare", "Epic", "Legendary"}, *resources[]{"COIN", "GEM", "GOLD"};
  co_await delay(1ms);
  const std::string id = std::to_string(charId);
  const int level = instance().GetCurrentUpgradeLevelOfCharacter(charId);
  const records::RequestUpgradeCharacter request{id, rarities[int(rarity)], std::to_string(cardsNeeded),
                                                 resources[int(resource)], amount};
  PalvenorApiWrapper::API.Inventory.RequestUpgradeUnlockCharacter(records::write_json(request))
      .OnReceiveStringResponse([=](bool done, const std::string&, ErrorType, const std::string& error) {
        if (done) return PalvenorUtils::Log(id + " :RequestUpgradeCharacter ,character upgrade successfully");
        ShowToast::ShowToastToUser(ToastMessageType::NETWORK_ERROR, ToastMessageStatus::ENABLE);
        if (error == "Timeout") return (void)find_out(charId, level, refused);
        instance().TakeBackUpgrade(charId, cardsNeeded);
        ResourceChecker_C::ClaimResource(resource, amount);
        if (refused) refused();
      });
}

}  // namespace game
