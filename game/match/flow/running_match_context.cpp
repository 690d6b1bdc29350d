// The running match's answers to its actors. Each call reads the current state.
#include "game/club/account/player_data_info.hpp"
#include "game/club/career/game_level_data.hpp"
#include "game/club/career/player_career.hpp"
#include "game/club/career/xp_manager.hpp"
#include "game/club/money/powerups.hpp"
#include "game/club/roster/roster.hpp"
#include "game/core/chosen_match.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/people/characters.hpp"
#include "game/match/first_match/tutorial_manager.hpp"
#include "game/match/flow/cricketing_events.hpp"
#include "game/match/flow/innings_manager_m.hpp"
#include "game/match/flow/match_starter.hpp"
#include "game/match/link/game_server_api.hpp"
#include "game/match/link/offline_server.hpp"
#include "game/match/link/server_links.hpp"
#include "game/match/score/game_logic_cricket.hpp"
#include "game/match/score/match_draw_winner_calculator.hpp"
#include "game/match/score/reset_manager.hpp"
#include "game/match/score/teams.hpp"
#include "game/match/screens/match_reports.hpp"
#include "game/match/screens/player_stats_calculator.hpp"
#include "game/match/talk/voice_manager_c.hpp"
#include "game/pitch/ball/struck_ball.hpp"
#include "game/pitch/batting/batting_m.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/batting/timing_level.hpp"
#include "game/pitch/batting/timing_windows.hpp"
#include "game/pitch/bowling/bowler_strength_weakness_manager.hpp"
#include "game/pitch/bowling/bowling_m.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "records/match/messages.hpp"

namespace game {

namespace {
using Score = GameLogicCricket;

Teams& teams() { return *Teams::instance; }
DevarurAduStarter& starter() { return *DevarurAduStarter::instance; }
bool is_player_batting() { return starter().IsPlayerBatting(); }
PlayerRoster2& roster() { return PlayerRoster2::instance(); }

TempCharacterStats& striker_stats() {
  auto& side = is_player_batting() ? roster().characterStats : roster().oppCharacterStats;
  return side.at(teams().pBatsmanIndex());
}
int timing_level_of_striker() {
  return CharacterTimingWindowCalculator::instance->GetNetTimingWindowLevelOfCharacter(
      teams().pBatsmanIndex(), Score::GetTotalBallsCompletedInCurrentInnings(), Score::pCurrentInnings());
}
int upgrade_level_of(int character, bool is_own) {
  return is_own ? roster().GetCurrentUpgradeLevelOfCharacter(character)
                : PlayerDataInfo::GetOpponentChracterUpgradeLevel(character);
}
const CustomizationSetting& customization_of(bool of_batting_side) {
  return of_batting_side == is_player_batting() ? roster().customizationSetting : roster().opponentCustomizationSetting;
}

bool is_against_person() { return !is_against_bot() && !chosen_match().on_this_phone; }
bool is_first_match() {  // always false against another player: both phones must decide alike
  const bool is_tutorial_replay =
      chosen_match().is_tutorial_replay && GameLevelData::instance->IsUserPlayingTutorialLevelNoFullMatch();
  const bool is_beginner = PlayerStats2::GetPlayerStats().GetTotalMatchesPlayed() == 0 || is_tutorial_replay;
  return is_beginner && !is_against_person() && !starter().playLobbyGame;
}
int target() {  // during the first innings, Score still holds the last match's target
  const bool is_target_known =
      starter().inningsNumber != 0 || Score::pCurrentInnings() == 1 || Score::pHasInningsEnded();
  return is_target_known ? Score::pTargetScore() : -1;
}
int scripted_result() {  // in offline levels that teach, the lesson decides how an over's first ball ends
  const LevelStruct& level = chosen_match().level;
  if (level.gamePlayMode != OFFLINE || Score::GetTotalBallsCompletedInCurrentOver() != 0) return -1;
  if (level.levelNumber == 1 && Score::pCurrentInnings() != 1) return int(OutType::Runs);
  return level.levelNumber == PalvenorConfig::FIRST_LEVEL_FOR_BOWLING_TUT ? int(OutType::IEBowled) : -1;
}

TieBreak result_if_level() {
  constexpr const char* reasons[]{" batted first", " hit more sixes", " hit more boundaries", " took more wickets"};
  const auto [winner, rule] = MatchDrawWinnerCalculator::tie_break();
  const auto& wickets_lost = Score::currentWickets;
  const bool next_wicket_changes_it =
      rule == MatchDrawWinnerCalculator::BASED_ON_WICKETS && wickets_lost[0] - wickets_lost[1] == 1;
  if (next_wicket_changes_it) return {};
  const bool player_wins = (winner == 1) == is_player_batting();
  return {player_wins, (player_wins ? "You" : "They") + std::string(reasons[rule])};
}

void choose_delivery(const std::string& key, int super_ball) {
  CricketingEvents::instance->OnBowlingInputDeliverySelected(key, super_ball);
}
// Sends to the virtual server if the match runs on this phone, otherwise to the game server.
auto sender(int event, void (PalvGameWrapperApi::*to_game_server)(const Texts&)) {
  return [=](const auto& message) {
    if (!chosen_match().on_this_phone) return (*PalvGameWrapperApi::Instance.*to_game_server)(message.fields());
    CricketingEvents::instance->HandleOffLineEvent(event, records::join(message.fields()));
  };
}
void send_position(int position) {
  if (GameLevelData::instance->IsGameIsOnline() && !starter().playLobbyGame) ++Score::batsmanMovementCount;
  CricketingEvents::SendBatsmanPositionIndex(Score::GetCurrentBallKey() + "|" + std::to_string(position));
}
}  // namespace

MatchContext running_match_context() {
  constexpr float seconds_at_crease = 0.3f;  // seconds that the batters are seen at the crease before the ball ends
  using Server = PalvenorVirtualServer;
  using Facade = PalvGameWrapperApi;
  return {
      .kind = [] { return chosen_match().level.gamePlayMode; },
      .level_number = [] { return chosen_match().level.levelNumber; },
      .player_level = XpManager::GetCurrentXpLevel,
      // Read once, so a win doesn't change it.
      .player_arena = [arena = PlayerDataInfo::GetUserArenalevel()] { return arena; },

      .player_bats = is_player_batting,
      .player_bowls = [] { return !is_player_batting(); },
      .player_bats_first = [] { return game_server().GetIsPlayerIsMaster(); },
      .practice = [] { return starter().playLobbyGame; },
      .opponent_is_bot = is_against_bot,
      .opponent_is_person = is_against_person,
      .voice_chat = [] { return VoiceManager_C::Instance && VoiceManager_C::Instance->loggedIn; },
      .beginner_match = TutorialManager::is_active,
      .speed_factor = [] { return find_any<Bowling_M>()->speedFactor; },
      .scripted_out = scripted_result,
      .shot_decided_locally = [] { return Batting_M::WasShotDecidedLocally; },
      .player_name = [] { return PlayerDataInfo::GetUserName(); },
      .opponent_name = [] { return PlayerDataInfo::GetOpponentName(); },

      .striker = [] { return teams().pBatsmanIndex(); },
      .non_striker = [] { return teams().pNonStrikerIndex(); },
      .keeper = [] { return teams().pKeeperIndex(); },
      .bowler = [] { return teams().pBowlerIndex(); },
      .bowlers_so_far = [] { return teams().bowled(); },
      .right_handed = [] { return PalvenorConfig::IS_RIGHTY_BATSMAN; },
      .right_arm = [] { return PalvenorConfig::IS_RIGHTY_BOWLER; },
      .bowler_spins = [] { return PalvenorConfig::IS_BOWLER_SPINNER != 0; },
      .bowler_type = [] { return CharacterSystem4_Data::GetBowlerType(teams().pBowlerIndex()); },
      .release_point = [] { return teams().GetReleasePoint(); },
      .striker_form = [] { return striker_stats().pTempForm; },
      .lower_form = [] { striker_stats().SetTempFormBasedOnShot(); },
      .set_next_striker = [](int) {},
      .character_levels_apply = [] { return !starter().playLobbyGame; },
      .striker_level = [] { return upgrade_level_of(teams().pBatsmanIndex(), is_player_batting()); },
      .bowler_level = [] { return upgrade_level_of(teams().pBowlerIndex(), !is_player_batting()); },

      .fielding_team = [] { return roster().side(is_player_batting()); },
      .jersey = [](bool batting_side) { return customization_of(batting_side).GetSelectedJerseyId(); },
      .shoes = [](bool batting_side) { return customization_of(batting_side).GetSelectedShoesId(); },

      .innings = [] { return std::max(0, Score::pCurrentInnings()); },
      .score = Score::pCurrentTeamScore,
      .wickets = Score::pCurrentTeamWickets,
      .target = target,
      .overs = Score::pCurrentOversCompleted,
      .balls_of_over = Score::pCurrentTeamBallsFaced,
      .balls_of_innings = [] { return Score::GetTotalBallsCompletedInCurrentInnings(Score::pCurrentInnings() == 1); },
      .max_overs = [] { return PalvenorConfig::MAX_OVERS; },
      .max_wickets = [] { return PalvenorConfig::MAX_WICKETS; },
      .balls_per_over = [] { return PalvenorConfig::BALLS_PER_OVER; },
      .first_match = is_first_match,
      .matches_played = [] { return PlayerStats2::GetPlayerStats().GetTotalMatchesPlayed(); },
      .counts_for_quests = PlayerStatsCalculator::counts_for_career,
      .last_ball = Score::IsTeamLostAllWicketsOrTotalBallsCompleted,
      .match_over = Score::pHasMatchEnded,
      .runs_required = Score::pTargetRunsRequired,
      .balls_left = Score::GetTotalBallsLeftInCurrentInnings,
      .tie_break = result_if_level,

      .shot = judged_shot,
      .struck_ball = struck_ball,
      .result = [] { return DeliveryResult::instance.GetDeliveryResult(); },
      .result_to_show = DeliveryResult::GetDeliveryResultForVisualUpdates,
      .reported_result = PlayerDataInfo::CurrentDeliveryResult1,
      .local_result = DeliveryResult::pDeliveryResult,
      .set_result = [](int result) { DeliveryResult::instance.SetDeliveryResult(result); },
      .run_leg_seconds =
          [](int runs) { return run_leg_seconds(runs, struck_ball().flight_seconds - seconds_at_crease); },
      .meter_bounds = [](int level) { return timing_bar(level, the_match().bowler_spins()); },
      .throw_ends_ball =
          [] { return ResetManager::instance && ResetManager::instance->pcanResetFromFielderCollectsBall(); },
      .input_stopped = [] { return starter().stopPlayerInputInLobby; },
      .bowler_speed_bonus = BowlerStrengthWeaknessManager::GetSpeedFactor,
      .timing_level = timing_level_of_striker,
      .without_batter = false,
      .is_requested_line = false,
      .bot_delivery = TutorialManager::bot_delivery,
      .bot_shot = TutorialManager::bot_shot,
      .on_ball_selected = [](const std::string& key) { InningsManager_M::instance->DeliverySelected(key); },
      .accepts_card = [] { return InningsManager_M::instance->currentGameState == GameState::DELIVERY_BEING_SELECTED; },
      .accepts_delivery = [] { return InningsManager_M::instance->CanBowlNextDelivery(); },
      .start_card_selection = [] { InningsManager_M::instance->SetGameState(GameState::DELIVERY_BEING_SELECTED); },
      .power_ups = PowerupManager::GetCountBasedOnPowerupType,
      .use_power_up = PowerupManager::SetCountBasedOnPowerupType,
      .on_bowler_paused =
          [] {
            if (PalvenorNetworkManager::instance) PalvenorNetworkManager::instance->ResetReconnectingEvent();
          },
      .on_swipe = MatchReports::player_swiped,
      .on_message_handled = [](int message) { starter().SaveRecieveCounterValue(message); },
      .default_delivery_enabled = [] { return !chosen_match().on_this_phone; },
      .default_shot_enabled = true,
      .start_shot_selection = [] { InningsManager_M::instance->SetGameState(GameState::SHOT_BEING_SELECTED); },
      .on_delivery_chosen = choose_delivery,
      .start_fielding = [] { InningsManager_M::instance->SetGameState(GameState::FIELDING_SIMULATION); },
      .set_missed_result = [] { DeliveryResult::instance.SetDeliveryResultInCaseOfMiss(); },
      .on_outcome_known = [] { InningsManager_M::instance->SendDeliveryOutComes(); },
      .can_step = [] { return PlayerDataInfo::GetUserHighestArenaIndex() > 2; },
      .end_ball = [] { CricketingEvents::instance->Reset(); },

      .send_delivery = sender(Server::DELIVERY_SELECTED, &Facade::SendDeliverySelected),
      .send_shot = sender(Server::SHOT_SELECTED, &Facade::SendShotSelected),
      .send_outcome = sender(Server::DELIVERY_OUTCOME, &Facade::SendDeliveryOutCome),
      .send_position = send_position,
  };
}

}  // namespace game
