// The half of the roster that comes from the master server.
#include "engine/storage/preferences.hpp"
#include "game/characters/player_roster2.hpp"
#include "game/core/palvenor_config.hpp"
#include "game/core/palvenor_utils.hpp"
#include "game/core/utility_manager.hpp"
#include "game/net/backend/palvenor_api_wrapper.hpp"
#include "game/player/player_data_info.hpp"
#include "records/possessions.hpp"

Task<> PlayerRoster2::LoadAssetFromResources(std::function<void()> done) {
  instance();
  co_await delay(50ms);
  if (done) done();
}

static CharacterClassServer card_of(const records::ProtoCharacterCard& card) {
  return {card.cId, card.uL, card.nOfFreeCard, card.rETime, int(card.reCards), std::uint64_t(card.noOfUsed)};
}

Task<> PlayerRoster2::LoadAllUnlockedCharacters(records::ProtoUnlockedCharFinalResponse cards) {
  co_await delay(2ms);
  auto& roster = instance();
  try {
    auto& known = roster.unlockedCharactersServer = {cards.ver, cards.cTime, {}};
    for (auto& card : cards.unlockedChars) known.unlockedChars.emplace_back(card.cId, card_of(card));
    roster.unlockedCharacters = known.GetUnlockedCharacters();
    roster.unlockedCharacters.updateDictionary();
  } catch (const std::exception& problem) {  // the old list stays
    log(Level::warning, std::string("PlayerRoster, LoadAllUnlockedCharactersNew exception ") + problem.what());
  }
}

void PlayerRoster2::LoadTeamConfigurationNew(const records::ProtoTeamConf& sent) {
  TeamConfiguration side{sent.ver, sent.tmChar, sent.wkpId, {}};
  for (auto& place : sent.field) side.field.emplace_back(place.id, place.p, place.d);
  teamConfiguration = opponentTeamConfiguration = own_ = opponent_ = side;
  PalvenorUtils::Log(
      "PlayerRoster2,LoadTeamConfigurationNew,Received from MasterServer Playerinformation  "
      "Teamconfiguration: " +
      write_json(side));
  UpdateTeamConfigString();
}
void PlayerRoster2::UpdateTeamConfigString() const {
  preferences::set_text(PalvenorConfig::TEAM_CONFIG_KEY, write_json(teamConfiguration));
}

static records::UpdateTeamConfigurationRequestProto request_of(const TeamConfiguration& side) {
  records::TeamConf sent{side.ver, side.tmChar, side.wkpId, {}};
  for (auto& place : side.field) sent.field.push_back({place.id, place.p, place.d});
  return {sent};
}

void PlayerRoster2::UpdateOldTeamConfOnplayerStartApp() {
  const auto key = PlayerDataInfo::account_key("MinimizeTeamUpdate");
  if (!preferences::has(key)) return;
  const auto kept = PalvenorUtils::utilityManager->GetSecurePlayerPrefsString(key);
  preferences::remove(key);
  if (kept.find_first_not_of(' ') == kept.npos) return;
  const auto side = read_json<TeamConfiguration>(kept);
  PalvenorApiWrapper::API.Inventory.RequestUpdateTeamConfiguration(*records::write_proto(request_of(side)))
      .OnReceiveStringResponse([side](auto&&...) { instance().teamConfiguration = side; });
}
