#include "game/match/link/offline_server.hpp"

#include "engine/script/calls.hpp"
#include "engine/storage/files.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/money/coins_and_gems.hpp"
#include "game/club/roster/emoji_data.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/chosen_match.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/small_helpers.hpp"
#include "game/match/flow/cricketing_events.hpp"
#include "game/match/flow/innings_manager_m.hpp"
#include "game/match/flow/innings_start_m.hpp"
#include "game/match/flow/match_starter.hpp"
#include "game/match/flow/preloading.hpp"
#include "game/match/link/game_server_api.hpp"
#include "game/match/score/game_logic_cricket.hpp"
#include "game/match/screens/innings_manager_c.hpp"
#include "game/match/talk/emojis_sent.hpp"
#include "game/pitch/batting/bot_batting_logic.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "records/jerseys.hpp"

namespace game {

Ref<PalvenorVirtualServer>& PalvenorVirtualServer::instance = initially();
bool& PalvenorVirtualServer::playerBowlsFirst = initially(false);
Ref<PalvenorVirtualClient>& PalvenorVirtualClient::instance = initially();

SCENE_FIELDS(PalvenorVirtualServer)
SCENE_FIELDS(PalvenorVirtualClient)

void PalvenorVirtualServer::created() {
  if (instance) return node().destroy_now();
  instance = this;
  node().keep_across_scenes();
  read_opponent();
}

void PalvenorVirtualServer::read_opponent() {
  Json settings = Json::read(read_whole_file(installed_path("data/settings/offline_opponent.json")).value_or("{}"));
  from_json(settings["looks"], opponenetCustomizationSetting);
  from_json(settings["player"], opponentPlayerInfo);
  opponentTeamConfig = read_whole_file(installed_path(settings["lineup"].text())).value_or("");
}

void PalvenorVirtualServer::RecieveUserMessage(int code, const std::string& text) {
  if (code == EMOJI) return after(double(waitTime), {this, &PalvenorVirtualServer::answer_emoji});
  if (code != READY_DELIVERY || !SetReadyDeliveryData(text)) return;
  // The answer is dropped if the match has moved on to another ball.
  start(PalvenorUtils::DelayedCallback(double(waitTime), [this, message_number = ++ready_message_count_] {
    if (message_number == ready_message_count_) SendBothReadyDelivery();
  }));
}

void PalvenorVirtualServer::answer_emoji() {
  if (DevarurAduStarter::instance && DevarurAduStarter::instance->playLobbyGame) return;
  if (emoji_count_ != emoji_answered_at_) {
    emoji_count_ = emoji_count_ == 3 ? 0 : emoji_count_ + 1;
    return;
  }
  if (emoji_pack_ < 0) emoji_pack_ = random_int(0, 3);
  EmojiManager_M::OnReceivedEmojiFromOpponent(
      EmojiMessage{emoji_pack_, random_int(0, EmojiData::emojis_per_pack)}.text());
  emoji_answered_at_ = random_int(2, 4);
}

bool PalvenorVirtualServer::SetReadyDeliveryData(const std::string& text) {
  const auto ready = records::Ready::read(text);
  if (!ready) return false;
  deliveryInfoForTutorial = {ready->balls, ready->last_result, ready->batting_flag == 1, ready->bot_opponent};
  SetReadyDeliveryDataLocally();
  return true;
}

void PalvenorVirtualServer::SetReadyDeliveryDataLocally() {
  ballsfaced = deliveryInfoForTutorial.ballsFaced;
  currentTeamScore = deliveryInfoForTutorial.currentTeamScore;
  isPlayerBatting = deliveryInfoForTutorial.isBatting;
  isOpponentBot = deliveryInfoForTutorial.isOppenentBot;
}

void PalvenorVirtualServer::SendBothReadyDelivery() { HandleOfflineGame(BOTH_READY_DELIVERY, both_ready()); }

records::BothReady PalvenorVirtualServer::both_ready() const {
  return {GetTeamCurrentOverCompleted(), GetCurrentTeamBallsFacedInOver(), GetCurrentTeamScore(),
          GameLogicCricket::pCurrentTeamWickets(), GetTeamWinningScore()};
}
std::string PalvenorVirtualServer::Get28Data() const { return records::join(both_ready().fields()); }

int PalvenorVirtualServer::GetCurrentTeamBallsFacedInOver() const {
  return GameLogicCricket::pCurrentTeamBallsFaced() % PalvenorConfig::BALLS_PER_OVER;
}
int PalvenorVirtualServer::GetCurrentTeamScore() const { return GameLogicCricket::pCurrentTeamScore(); }

int PalvenorVirtualServer::GetTeamWinningScore() const {
  const LevelStruct& level = chosen_match().level;
  bool whole_match = level.levelGameType == LevelGameType::FULL_MATCH ||
                     level.levelGameType == LevelGameType::TUTORIAL_MATCH || level.gamePlayMode == SUPEROVER;
  if (!whole_match) return currentTeamScore;
  return GameLogicCricket::pCurrentInnings() == 1 ? GameLogicCricket::currentScore[0] + 1 : -1;
}

void PalvenorVirtualServer::HandleOfflineGame(int code, const records::BothReady& score) {
  if (code != BOTH_READY_DELIVERY) return;
  auto innings = InningsManager_M::instance;
  // If the match has continued without this answer, it would start a second ball.
  if (!innings || innings->hasRecivedBothReadyForDelivery) return;
  CharactersBattingLogic3::ResetAlldata();
  // If the flag stayed set after the player has bowled, the bot would bowl between the innings.
  game_server().waitingForDeliverySelectedForBot = DevarurAduStarter::instance->IsPlayerBatting();
  PlayerDataInfo::AssignDeliveryOutComes(score.fields());
  DevarurAduStarter::instance->SaveRecieveCounterValue(code);
  innings->OnServerBothReadyDeliveryReceived();
  GameLogicCricket::ServerValuesUpdateEventsOnEndOfDelivery();
  if (innings->inningsManager_C) innings->inningsManager_C->UpdateScoreAfterBothReadyDelivery();
  innings->hasRecivedBothReadyForDelivery = true;
  innings->BothClientReadyForNextDelivery();
}

bool PalvenorVirtualServer::IsPlayerBatting() const {
  return chosen_match().level.levelGameType != LevelGameType::BOWLING;
}

const std::string& PalvenorVirtualServer::GetOpponenetCustomizationSetting() {
  if (!opponenetCustomizationSetting.empty())
    currentOpponenetCustomizationSetting =
        opponenetCustomizationSetting[std::size_t(random_int(0, int(opponenetCustomizationSetting.size())))];
  return currentOpponenetCustomizationSetting;
}

void PalvenorVirtualServer::OnMatchMakingConfomationDoneDoneOfflineMatch() {
  auto match = DevarurAduStarter::instance;
  auto bridge = CricketingEvents::instance;
  if (!match || bridge->hasRecievedMatchConformation) return;
  bridge->hasRecievedMatchConformation = true;

  auto facade = PalvGameWrapperApi::Instance;
  facade->GetReconnectmanager()->ResetMatchStatus();
  PlayerDataInfo::lastGameResult = {};
  GameLogicCricket::matchSummaryInfo.ResetMatchInfoData();
  GameLogicCricket::SetCurrentGameCycleKeyToDefault();
  XpManager::ResetValues();
  bridge->isDeliveryRecieved = false;
  facade->waitingForDeliverySelectedForBot = false;

  PlayerDataInfo::SetIfPlayerPlayedTutorial(true);
  BotBattingLogic::ResetBotBattingVariables();
  if (PalvenorVirtualClient::instance) PalvenorVirtualClient::instance->HandleMatchMakingConfirmation();
  auto& roster = PlayerRoster2::instance();
  roster.UpdateTeamConfigurationOfOpponent(opponentTeamConfig);
  roster.UpdateCutomizationSettingOpponent(GetOpponenetCustomizationSetting());
  int& jersey = roster.opponentCustomizationSetting.selectedId.at(0);  // a bot's jersey depends on the player's
  jersey = records::distinct_jersey(roster.customizationSetting.GetSelectedJerseyId(), jersey);
  PlayerDataInfo::OpponentPlayerInfo(opponentPlayerInfo, roster.opponentTeamConfiguration.tmChar);
  preload_team(true);

  bool bats_first = !playerBowlsFirst && IsPlayerBatting();
  facade->AssignMatchInfo(
      {"", std::to_string(PlayerDataInfo::GetRid()), PlayerDataInfo::GetOpponentRid(), bats_first, true, ""});
  facade->SetIsgameStarted(true);

  if (InningsManager_M::instance && InningsManager_M::instance->inningsManager_C)
    InningsManager_M::instance->inningsManager_C->OnOpponentFound();
  match->SetStateOfLobbyPopUp(false);
  if (chosen_match().has_cost) ResourceChecker_C::SetGameStartDeductCoin(0);  // takes a card from each cricketer
  if (auto innings_start = find_any<InningsStart_M>())
    innings_start->StartMatchAfterDelay(0);  // there is no second player to wait for
}

void PalvenorVirtualServer::OnOverStart() {
  if (currentOver < PalvenorConfig::MAX_OVERS) ++currentOver;
}

void PalvenorVirtualClient::HandleMatchMakingConfirmation() {
  if (DevarurAduStarter::instance) DevarurAduStarter::instance->stopPlayerInputInLobby = true;
}

void PalvenorVirtualServer::ConnectVirtualServer() {
  PalvenorUtils::Log("PalvenorVirtualServer, ConnectVirtualServer");
  OnMatchMakingConfomationDoneDoneOfflineMatch();  // no search is needed
}

SCRIPT_CALLS(PalvenorVirtualServer, &PalvenorVirtualServer::waitTime, &PalvenorVirtualServer::currentOver)

}  // namespace game
