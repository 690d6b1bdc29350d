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
#include "records/shared_rules.hpp"

namespace game {

Task<> PlayerRoster2::LoadAssetFromResources(std::function<void()> on_done) {
  instance();
  co_await delay(50ms);
  if (on_done) on_done();
}

void PlayerRoster2::rebuild_character_list() {
  unlockedCharacters = unlockedCharactersServer.GetUnlockedCharacters();
  unlockedCharacters.updateDictionary();
}
CharacterClassServer* PlayerRoster2::find_stored_character(int charId) {
  auto& entries = unlockedCharactersServer.unlockedChars;
  const auto found = std::ranges::find(entries, std::to_string(charId), [](auto& entry) { return entry.first; });
  return found == entries.end() ? nullptr : &found->second;
}

Task<> PlayerRoster2::LoadAllUnlockedCharacters(records::ProtoUnlockedCharFinalResponse cards) {
  co_await delay(2ms);
  instance().load_cards(cards);
}
void PlayerRoster2::load_cards(const records::ProtoUnlockedCharFinalResponse& cards) {
  const auto normalized_number = [](const std::string& text) {
    std::int64_t value = 0;
    read_value(text, value);
    return std::to_string(value);
  };
  unlockedCharactersServer = {normalized_number(cards.ver), normalized_number(cards.cTime), {}};
  for (const records::ProtoCharacterCard& card : cards.unlockedChars) {
    const CharacterClassServer owned{card.cId,    card.uL,           card.nOfFreeCard,
                                     card.rETime, int(card.reCards), std::uint64_t(card.noOfUsed)};
    try {
      const int id = owned.GetCharacterClass().charId;  // throws if a text isn't a number
      if (id < 0 || id >= CharacterSystem4_Data::GetTotalCharCount()) throw KeyNotFound("no such character");
      if (find_stored_character(id)) throw DuplicateKey("it is there already");
      unlockedCharactersServer.unlockedChars.emplace_back(owned.cId, owned);
    } catch (const std::exception& problem) {
      log(Level::warning,
          "PlayerRoster, LoadAllUnlockedCharactersNew exception card \"" + owned.cId + "\": " + problem.what());
    }
  }
  rebuild_character_list();
}
Task<> PlayerRoster2::LoadAllUnlockedCharacters(records::Bytes bytes) {
  if (auto cards = records::read_proto<records::ProtoUnlockedCharFinalResponse>(bytes))
    co_await LoadAllUnlockedCharacters(std::move(*cards));
}

// ---- owned characters

static std::string owned_characters() {  // for scripts: ID, level and free cards of each character
  std::map<int, std::vector<int>> rows_by_id;
  for (const auto& character : PlayerRoster2::instance().GetUnclockedCharacters())
    rows_by_id[character.charId] = {character.charId, character.GetUpgradeLevel(), character.GetFreeCards()};
  std::vector<std::vector<int>> rows;
  for (const auto& [id, row] : rows_by_id) rows.push_back(row);
  return write_json(rows);
}
static void everybody_is_known() { PlayerRoster2::instance().newcomers.clear(); }  // skips the remaining introductions
SCRIPT_CALLS(PlayerRoster2, &owned_characters, &everybody_is_known)

const CharacterClass& PlayerRoster2::GetUnclockedCharacterClass(int charId) const {
  if (const auto* character = unlockedCharacters.find_owned(charId)) return *character;
  throw KeyNotFound("character " + std::to_string(charId) + " isn't owned");
}
int PlayerRoster2::GetCurrentUpgradeLevelOfCharacter(int charId) const {
  const CharacterClass* character = unlockedCharacters.find_owned(charId);
  return character ? character->GetUpgradeLevel() : 0;
}
int PlayerRoster2::GetBowlerType(int bowler) const { return CharacterSystem4_Data::GetBowlerType(bowler); }

// ---- adding and removing cards

void PlayerRoster2::UpdateCharacterCardOnChestClaim(const std::string& charId, int freeCards, int level) {
  unlockedCharactersServer.unlockedChars.emplace_back(
      charId, CharacterClassServer{charId, std::to_string(level), std::to_string(freeCards)});
  newcomers.push_back(StringExtensions::ToInt(charId));
  rebuild_character_list();
  UserPropertiesAnalyticsManager::IncrementTotalCharactersUnlocked();
}

void PlayerRoster2::AddFreeCardsToCharacter(int charId, int count) {
  auto& characters = unlockedCharacters;
  CharacterClass& character = characters.unlockedCharacters.at(characters.unlockedCharacterIndexDictionary.at(charId));
  character.AddFreeCards(count);
  if (auto* stored = find_stored_character(charId))
    stored->numberOfFreeCards = std::to_string(character.GetFreeCards());
}

void PlayerRoster2::UpdateCharacterCardOnPurchase(int charId) {
  if (find_stored_character(charId)) return AddFreeCardsToCharacter(charId, 1);
  const int level =
      records::DataForGacha::GetLevelNumberByRarity(int(CharacterSystem4_Data::GetCharacterRarity(charId)));
  UpdateCharacterCardOnChestClaim(std::to_string(charId), 0, level);
}

void PlayerRoster2::OnXpLevelUpdated() {
  std::vector<int> new_characters;
  for (int character : XpManager::GetUnlockCharacterList(XpManager::GetCurrentXpLevel())) {
    if (find_stored_character(character)) {
      AddFreeCardsToCharacter(character, XpManager::cards_for_owned_character(character));
    } else {
      new_characters.push_back(character);
      UpdateCharacterCardOnPurchase(character);
    }
  }
  Wardrobe::add_items(PurchasableType::Character, new_characters);
}

void PlayerRoster2::RemoveCharacterCard(int charId) {
  std::erase_if(unlockedCharactersServer.unlockedChars,
                [&](auto& entry) { return entry.first == std::to_string(charId); });
  std::erase(newcomers, charId);
  rebuild_character_list();
}

void PlayerRoster2::UpdateCharacterCardOnRecovery(const std::vector<CharacterClass>& recovered) {
  for (const CharacterClass& character : recovered)
    if (auto* stored = find_stored_character(character.charId)) {
      stored->rETime = -1;
      stored->remainingCards = records::cards_after_rest;
    }
  rebuild_character_list();
}

void PlayerRoster2::undo_recovery(const CharacterClass& resting_character) {
  if (auto* stored = find_stored_character(resting_character.charId)) {
    stored->rETime = resting_character.recoveryEndTime;
    stored->remainingCards = resting_character.remainingCards;
  }
  rebuild_character_list();
}

// If an upgrade or a recovery has changed the cards since the request, the answer is stale and the request is repeated.
// If a match has begun, it isn't: the match reports its own cost at its end.
Task<bool> PlayerRoster2::UpdateCardCounts() {
  const auto current_cards = [] { return instance().unlockedCharactersServer.unlockedChars; };
  do {
    const auto old_cards = current_cards();
    co_await RequestCallback::changes_answered();
    Reply<Bytes> answer;
    PalvenorApiWrapper::API.Inventory.RequestUnlockedCharacters().OnReceiveByteResponse(
        [answer](bool success, const Bytes& reply, auto&&...) { answer.resolve(success ? reply : Bytes()); });
    const Bytes reply_bytes = co_await answer;
    if (!reply_bytes) co_return false;
    if (current_cards() != old_cards) continue;
    if (const auto cards = records::read_proto<records::ProtoUnlockedCharFinalResponse>(reply_bytes))
      instance().load_cards(*cards);
    instance().has_used_cards = false;
    co_return true;
  } while (PalvenorSceneManager::currentSceneMode != DevarurADU_Scene);
  co_return false;
}
void PlayerRoster2::IncrementNumberOftimeusedCard() {
  has_used_cards = true;
  for (int member : teamConfiguration.tmChar)
    if (auto* stored = find_stored_character(member)) ++stored->noOfTimesUsed;
  rebuild_character_list();
}

// ---- upgrades

void PlayerRoster2::UpdateUpgradeLevelOfCharacter(int charId, int cardsNeeded) {
  auto* stored = find_stored_character(charId);
  if (!stored) return;
  stored->UpgradeLevel(cardsNeeded);
  rebuild_character_list();
}

void PlayerRoster2::undo_upgrade(int charId, int cards) {
  auto* stored = find_stored_character(charId);
  if (!stored) return;
  stored->uL = std::to_string(std::max(stored->GetUpgradeLevel() - 1, 0));
  stored->numberOfFreeCards = std::to_string(stored->GetNumberOfFreeCards() + cards);
  rebuild_character_list();
}

Task<> PlayerRoster2::RequestUpgradeCharacter(int charId, Rarity rarity, int cardsNeeded, ResourceType resource,
                                              int amount, std::function<void()> on_refused) {
  static constexpr const char *rarities[]{"Common", "Rare", "Epic", "Legendary"}, *resources[]{"COIN", "GEM", "GOLD"};
  co_await delay(1ms);
  const std::string id = std::to_string(charId);
  const records::RequestUpgradeCharacter request{id, rarities[int(rarity)], std::to_string(cardsNeeded),
                                                 resources[int(resource)], amount};
  PalvenorApiWrapper::API.Inventory.RequestUpgradeUnlockCharacter(records::write_json(request))
      .until_answered()
      .OnReceiveStringResponse([=](bool success, auto&&...) {
        if (success) return PalvenorUtils::Log(id + " :RequestUpgradeCharacter ,character upgrade successfully");
        ShowToast::ShowToastToUser(ToastMessageType::NETWORK_ERROR);
        instance().undo_upgrade(charId, cardsNeeded);
        ResourceChecker_C::ClaimResource(resource, amount);
        if (on_refused) on_refused();
      });
}

}  // namespace game
