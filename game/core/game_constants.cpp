#include "game/core/game_constants.hpp"

#include "engine/script/calls.hpp"
#include "game/core/chosen_match.hpp"

namespace game {

int& PalvenorConfig::MAX_WICKETS = initially(7);
int& PalvenorConfig::MAX_OVERS = initially(3);
int& PalvenorConfig::MAX_OVERS_NORMAL_GAME = initially(3);
int& PalvenorConfig::MAX_OVERS_TUTORIAL = initially(1);
int& PalvenorConfig::MAX_OVERS_SUPEROVER = initially(1);
int& PalvenorConfig::BALLS_PER_OVER = initially(6);
int& PalvenorConfig::TOTAL_INNINGS = initially(2);
int& PalvenorConfig::FIELDER_COUNT = initially(6);
int& PalvenorConfig::MAX_PLAYERS_IN_TEAM = initially(8);
int& PalvenorConfig::PENALTY_RUNS_FOR_WIDE = initially(6);
std::vector<int>& PalvenorConfig::CommomPlayerCharacterIds =
    initially(std::vector(records::substitutes.begin(), records::substitutes.end() - 1));
int& PalvenorConfig::CommonWicketKeeperId = initially(records::substitutes.back());
float& PalvenorConfig::WAIT_TIME_FOR_BOTH_READY_DELIVERY = initially(10);
float& PalvenorConfig::WAIT_TIME_FOR_BOTH_READY_DELIVERY_DEFAULT = initially(10);
float& PalvenorConfig::WAIT_TIME_FOR_BOTH_READY_DELIVERY_SERVER_DEFAULT = initially(7);
float& PalvenorConfig::DELIVERY_SELECTED_WAIT_TIME = initially(3);
float& PalvenorConfig::DEFAULT_DELIVERY_WAIT_TIME = initially(7);
float& PalvenorConfig::BP_SELECTION_TIME = initially(2.5f);
float& PalvenorConfig::SWIPE_INPUT_WAIT_TIME = initially(0.5f);
std::array<float, 3>& PalvenorConfig::SPEED_FACTORS_SLABS = initially(std::array{0.2f, 0.35f, 0.4f});
float& PalvenorConfig::BOWLING_CLIENT_RUNUP_DELAY = initially(0.3f);
float& PalvenorConfig::PLAYER_SELECTION_WAIT_TIME = initially(6);
float& PalvenorConfig::LOBBY_COUNTDOWN_TIME = initially(23);
std::chrono::seconds& PalvenorConfig::LOBBY_COUNTDOWN_TIME_FOR_FRIEND_MODE = initially(151s);
float& PalvenorConfig::MENU_APPEAR_DELAY = initially(2);
float& PalvenorConfig::FIRST_INNINGS_START_ANIM_TIME = initially(0.1f);
float& PalvenorConfig::TUTORIAL_FIRST_INNINGS_START_ANIM_TIME = initially(6);
float& PalvenorConfig::SECOND_INNINGS_START_ANIM_TIME = initially(6);
float& PalvenorConfig::OVER_CHANGE_TIME = initially(2.5f);
Wait& PalvenorConfig::RESET_TIME_AFTER_CATCH_OUT = initially(seconds(3.8));
float& PalvenorConfig::FIRST_TIME_GAME_CYCLE_TIMEOUT = initially(12);
float& PalvenorConfig::TIMEOUT_GAME_CYCLE = initially(15);
float& PalvenorConfig::AVARAGE_TIME_GAME_CYCLE = initially(25);
float& PalvenorConfig::TOTALTIMEOUT_GAMECYCLE = initially(TIMEOUT_GAME_CYCLE + AVARAGE_TIME_GAME_CYCLE);
float& PalvenorConfig::LAST_BALL_IN_OVER_EXTRA_GAMECYCLE = initially(10);
float& PalvenorConfig::LAST_BALL_IN_INNINGS_EXTRA_GAMECYCLE = initially(15);
float& PalvenorConfig::RAMINING_TIME_FOR_EXPECT_DELIVER_SELECTED = initially(12);
float& PalvenorConfig::RAMINING_TIME_FOR_EXPECT_SHOT_SELECTED = initially(10);
float& PalvenorConfig::RECONNECT_TIMEOUT_OPPONENT = initially(float(records::max_seconds_away));
float& PalvenorConfig::MAXIMUM_MINIMIZE = initially(4);
double& PalvenorConfig::NORMAL_TIMEOUT_MINIMIZE_MAINMENU = initially(600);
double& PalvenorConfig::SHARE_TIMEOUT_MINIMIZE_MAINMENU = initially(900);
float& PalvenorConfig::SERVER_DATA_LOAD_WAIT_TIME = initially(35);
float& PalvenorConfig::LoadingScreen_timeOutTIme = initially(20);
int& PalvenorConfig::MaxPlayersToDisplay = initially(3);
float& PalvenorConfig::TWO_RUNS_PERCENTAGE = initially(0.4f);
float& PalvenorConfig::THREE_RUNS_PERCENTAGE = initially(0.3f);
float& PalvenorConfig::DELAY_FOR_BATSMAN_TO_START_RUN_ANIM = initially(0.8f);
float& PalvenorConfig::RUN_TO_GROUND_STOP_ANIMATION_DURATION = initially(0.31f);
float& PalvenorConfig::TURN_BACK_ANIMATION_DURATION = initially(0.19f);
float& PalvenorConfig::TURN_WHILE_ANIMATION_SPEED = initially(0.25f);
Vector3& PalvenorConfig::STRIKER_RUN_START_POINT = initially(Vector3{1, 0, 1.3f});
Vector3& PalvenorConfig::STRIKER_RUN_END_POINT = initially(Vector3{1, 0, 12.5f});
Vector3& PalvenorConfig::NONSTRIKER_RUN_START_POINT = initially(Vector3{-1, 0, 12.5f});
Vector3& PalvenorConfig::NONSTRIKER_RUN_END_POINT = initially(Vector3{-1, 0, 1.3f});
Vector3& PalvenorConfig::MATCH_END_CAMERA_POSITION = initially(Vector3{-1.45f, 0.85f, 11});
Vector3& PalvenorConfig::MATCH_END_CAMERA_ROTATION = initially(Vector3{-4, 153, 0});
Vector3& PalvenorConfig::SHADOW_ROTATION = initially(Vector3{0, 40, 0});
int& PalvenorConfig::ENERGY_SPENT_FOR_PERFECT_BALL = initially(10);
int& PalvenorConfig::ENERGY_SPENT_FOR_RED_BALL_BOWLER = initially(5);
int& PalvenorConfig::ENERGY_SPENT_FOR_YELLOW_BALL = initially(5);
int& PalvenorConfig::ENERGY_SPENT_FOR_KEEPER = initially(5);
int& PalvenorConfig::ENERGY_SPENT_FOR_SPIN_BALL = initially(15);
int& PalvenorConfig::ENERGY_SPENT_FOR_STRAIGHT_BALL = initially(10);
int& PalvenorConfig::ENERGY_SPENT_FOR_1RUN = initially(5);
int& PalvenorConfig::ENERGY_SPENT_FOR_2RUN = initially(15);
int& PalvenorConfig::ENERGY_SPENT_FOR_3RUN = initially(25);
int& PalvenorConfig::ENERGY_SPENT_FOR_DIVE = initially(5);
int& PalvenorConfig::ENERGY_SPENT_FOR_NON_DIVE = initially(5);
int& PalvenorConfig::ENERGY_SPENT_FOR_ONLY_RUN = initially(15);
std::array<int, 4>& PalvenorConfig::GemsRequiredforRecovery = initially(records::gems_for_recovery);
int& PalvenorConfig::RECOVERY_COST_GEMS = initially(2);
int& PalvenorConfig::MAX_DAILY_CUP_CONTRIBUTION = initially(5);
int& PalvenorConfig::MaxDashboardAdCount = initially(5);
int& PalvenorConfig::DashboardAdCoolDownTime = initially(86400);
int& PalvenorConfig::SecsReducedAfterWatchingAd = initially(600);
bool& PalvenorConfig::Use_HalfTime_ReductionLogic_AfterWatchAd = initially(false);
int& PalvenorConfig::SecsForAdWatchTimerDisable = initially(300);
int& PalvenorConfig::XP_FOR_TUTORIAL_LEVELS = initially(240);
std::string& PalvenorConfig::WelcomePackKey = initially("welcomePack");
int& PalvenorConfig::UNLOCK_TACTICS_SCREEN_LEVEL = initially(15);
int& PalvenorConfig::UNLOCK_TEAMS_MENU_LEVEL = initially(25);
int& PalvenorConfig::UNLOCK_CITY_SCREEN_LEVEL = initially(35);
int& PalvenorConfig::TUTORIAL_END_LEVEL = initially(0);
int& PalvenorConfig::MIN_STARS_TO_COMPLETE_LEVELS = initially(2);
int& PalvenorConfig::FIRST_LEVEL_FOR_BOWLING_TUT = initially(3);
int& PalvenorConfig::ONBOARDING_LAST_LEVEL_INDEX = initially(6);
int& PalvenorConfig::ONBOARDING_TOTAL_LEVELS = initially(7);
int& PalvenorConfig::ONBOARDING_COMPLETE_ARENA_LEVEL = initially(1);
int& PalvenorConfig::ONBOARDING_DELAY_FOR_STARTING_NEW_DELIVERY_TO_READ_THE_OBJECTIVE = initially(3500);
int& PalvenorConfig::ONBOARDING_BUFFER_DELAY_TO_START_NEW_DELIVERY = initially(100);
int& PalvenorConfig::ONBOARDING_DELAY_TO_START_NEW_DELIVERY = initially(750);
int& PalvenorConfig::ONBOARDING_BUFFER_DELAY_AFTER_SHOT_OUTCOME_DIALOGUE = initially(2000);
std::string& PalvenorConfig::SOUND_ON = initially("SOUND");
std::string& PalvenorConfig::VFX = initially("VFX");
std::string& PalvenorConfig::HIGH_END_GRAPHICS = initially("HIGHENDGRAPHICS");
std::string& PalvenorConfig::HIGH_END_GRAPHICS_STAGE = initially("HIGHENDGRAPHICSSTAGE");
std::string& PalvenorConfig::RECOVRY_NOTIF_ON = initially("RECOVRYNOTIF");
std::string& PalvenorConfig::REWARD_NOTIF_ON = initially("REWARDNOTIF");
std::string& PalvenorConfig::TEAM_CONFIG_KEY = initially("TEAM_CONFIG");
std::string& PalvenorConfig::LEVEL_COMPLETION_KEY = initially("LEVEL_COMPLETE");
std::string& PalvenorConfig::MATCHES_WON = initially("MATCHES_WON");
std::string& PalvenorConfig::MATCHES_LOST = initially("MATCHES_LOST");
std::string& PalvenorConfig::RESUME_IP = initially("RESUME_IP");
std::string& PalvenorConfig::RESUME_PORT = initially("RESUME_PORT");
std::string& PalvenorConfig::RESUME_OPPONENT_INFO = initially("RESUME_OPPONENT_INFO");
std::string& PalvenorConfig::RESUME_OPPONENT_TEAMCONFIG = initially("RESUME_OPPONENT_TEAMCONFIG");
std::string& PalvenorConfig::PLAYED_TUTORIAL_LEVEL_INDEX = initially("PLAYED_TUTORIAL_LEVEL_INDEX");
std::string& PalvenorConfig::PLAYSTORE_URL = initially("https://store.example.com/cricket");
std::string& PalvenorConfig::PACKAGE_ID = initially("com.example.cricket");
std::string& PalvenorConfig::WEBSITE_URL = initially("https://www.example.com/privacy");
std::string& PalvenorConfig::FB_PALVENOR = initially("https://social.example.com/palvenor");
std::string& PalvenorConfig::INSTAGRAM_PALVENOR = initially("https://photos.example.com/palvenor");
std::string& PalvenorConfig::WHATSAPPGROUPLINKFORBEGINNERS = initially("https://chat.example.com/beginners");
std::string& PalvenorConfig::WHATSAPPGROUPLINKFORPROPLAYERS = initially("https://chat.example.com/players");
std::string& PalvenorConfig::FACEBOOKGROUPLINKFORALLPLAYERS = initially("https://social.example.com/groups/players");
std::string& PalvenorConfig::BANNERAD = initially("https://adverts.example.com/banner");
std::string& PalvenorConfig::FULLSCREENAD = initially("https://adverts.example.com/full");
std::string& PalvenorConfig::SUPPORT_ANDROID = initially("support@example.com");
int& PalvenorConfig::DATA_MIGRATION_VERSION = initially(4);
bool& PalvenorConfig::Voice_Chat_Enable = initially(false);
bool& PalvenorConfig::ENABLE_RATING = initially(true);
bool& PalvenorConfig::PUT_MAINTAINENCE_OFF = initially(false);
bool& PalvenorConfig::ENABLE_BACKUP_PRODUCTION = initially(false);
bool& PalvenorConfig::EnableTutorialtesting = initially(false);
bool& PalvenorConfig::WinPercntageCalculationTest = initially(false);
bool& PalvenorConfig::EnableArenaInputFieldForTesting = initially(false);
bool& PalvenorConfig::AnimationTesting = initially(false);
bool& PalvenorConfig::Batting104Testing = initially(false);
bool& PalvenorConfig::CAN_PLAY_WITH_VIRTUAL_SERVER = chosen_match().on_this_phone;
BotWinLossRatio& PalvenorConfig::BOT_WIN_LOSS_RATIO = initially(BotHasToLoss);
bool& PalvenorConfig::CAN_THROW_SUPER_BALL = each_match(false);
bool& PalvenorConfig::IS_RIGHTY_BOWLER = initially(true);
int& PalvenorConfig::IS_BOWLER_SPINNER = initially(1);
int& PalvenorConfig::BOWLER_RELEASE_POINT = initially(1);
bool& PalvenorConfig::IS_RIGHTY_BATSMAN = initially(true);
bool& PalvenorConfig::isAnimating = initially(false);
bool& PalvenorConfig::Is_Migration_Happened = initially(false);
bool& PalvenorConfig::Is_OnboardingSkipped = initially(false);
bool& PalvenorConfig::CAN_USERPLAY_SECONDTUTORIAL = initially(false);
bool& PalvenorConfig::IS_USERPLAY_SECONDTUTORIAL = chosen_match().is_tutorial_replay;
bool& PalvenorConfig::CAN_SHOW_FIELDER_RESTRICTION_ALERT_POPUP = initially(false);
std::int64_t& PalvenorConfig::WMQ_START_DATE = initially(1552559100);
std::int64_t& PalvenorConfig::WMQ_END_DATE = initially(0);

SCRIPT_CALLS(
    PalvenorConfig, &PalvenorConfig::MAX_WICKETS, &PalvenorConfig::MAX_OVERS, &PalvenorConfig::MAX_OVERS_NORMAL_GAME,
    &PalvenorConfig::MAX_OVERS_TUTORIAL, &PalvenorConfig::MAX_OVERS_SUPEROVER, &PalvenorConfig::BALLS_PER_OVER,
    &PalvenorConfig::TOTAL_INNINGS, &PalvenorConfig::FIELDER_COUNT, &PalvenorConfig::MAX_PLAYERS_IN_TEAM,
    &PalvenorConfig::PENALTY_RUNS_FOR_WIDE, &PalvenorConfig::CommonWicketKeeperId,
    &PalvenorConfig::WAIT_TIME_FOR_BOTH_READY_DELIVERY, &PalvenorConfig::WAIT_TIME_FOR_BOTH_READY_DELIVERY_DEFAULT,
    &PalvenorConfig::WAIT_TIME_FOR_BOTH_READY_DELIVERY_SERVER_DEFAULT, &PalvenorConfig::DELIVERY_SELECTED_WAIT_TIME,
    &PalvenorConfig::DEFAULT_DELIVERY_WAIT_TIME, &PalvenorConfig::BP_SELECTION_TIME,
    &PalvenorConfig::SWIPE_INPUT_WAIT_TIME, &PalvenorConfig::BOWLING_CLIENT_RUNUP_DELAY,
    &PalvenorConfig::PLAYER_SELECTION_WAIT_TIME, &PalvenorConfig::LOBBY_COUNTDOWN_TIME,
    &PalvenorConfig::MENU_APPEAR_DELAY, &PalvenorConfig::FIRST_INNINGS_START_ANIM_TIME,
    &PalvenorConfig::TUTORIAL_FIRST_INNINGS_START_ANIM_TIME, &PalvenorConfig::SECOND_INNINGS_START_ANIM_TIME,
    &PalvenorConfig::OVER_CHANGE_TIME, &PalvenorConfig::RECONNECT_TIMEOUT_OPPONENT, &PalvenorConfig::MAXIMUM_MINIMIZE,
    &PalvenorConfig::FIRST_TIME_GAME_CYCLE_TIMEOUT, &PalvenorConfig::TIMEOUT_GAME_CYCLE,
    &PalvenorConfig::AVARAGE_TIME_GAME_CYCLE, &PalvenorConfig::TOTALTIMEOUT_GAMECYCLE,
    &PalvenorConfig::LAST_BALL_IN_OVER_EXTRA_GAMECYCLE, &PalvenorConfig::LAST_BALL_IN_INNINGS_EXTRA_GAMECYCLE,
    &PalvenorConfig::RAMINING_TIME_FOR_EXPECT_DELIVER_SELECTED, &PalvenorConfig::RAMINING_TIME_FOR_EXPECT_SHOT_SELECTED,
    &PalvenorConfig::SERVER_DATA_LOAD_WAIT_TIME, &PalvenorConfig::LoadingScreen_timeOutTIme,
    &PalvenorConfig::MaxPlayersToDisplay, &PalvenorConfig::NORMAL_TIMEOUT_MINIMIZE_MAINMENU,
    &PalvenorConfig::SHARE_TIMEOUT_MINIMIZE_MAINMENU, &PalvenorConfig::TWO_RUNS_PERCENTAGE,
    &PalvenorConfig::THREE_RUNS_PERCENTAGE, &PalvenorConfig::DELAY_FOR_BATSMAN_TO_START_RUN_ANIM,
    &PalvenorConfig::RUN_TO_GROUND_STOP_ANIMATION_DURATION, &PalvenorConfig::TURN_BACK_ANIMATION_DURATION,
    &PalvenorConfig::TURN_WHILE_ANIMATION_SPEED, &PalvenorConfig::STRIKER_RUN_START_POINT,
    &PalvenorConfig::STRIKER_RUN_END_POINT, &PalvenorConfig::NONSTRIKER_RUN_START_POINT,
    &PalvenorConfig::NONSTRIKER_RUN_END_POINT, &PalvenorConfig::MATCH_END_CAMERA_POSITION,
    &PalvenorConfig::MATCH_END_CAMERA_ROTATION, &PalvenorConfig::SHADOW_ROTATION,
    &PalvenorConfig::ENERGY_SPENT_FOR_PERFECT_BALL, &PalvenorConfig::ENERGY_SPENT_FOR_RED_BALL_BOWLER,
    &PalvenorConfig::ENERGY_SPENT_FOR_YELLOW_BALL, &PalvenorConfig::ENERGY_SPENT_FOR_KEEPER,
    &PalvenorConfig::ENERGY_SPENT_FOR_SPIN_BALL, &PalvenorConfig::ENERGY_SPENT_FOR_STRAIGHT_BALL,
    &PalvenorConfig::ENERGY_SPENT_FOR_1RUN, &PalvenorConfig::ENERGY_SPENT_FOR_2RUN,
    &PalvenorConfig::ENERGY_SPENT_FOR_3RUN, &PalvenorConfig::ENERGY_SPENT_FOR_DIVE,
    &PalvenorConfig::ENERGY_SPENT_FOR_NON_DIVE, &PalvenorConfig::ENERGY_SPENT_FOR_ONLY_RUN,
    &PalvenorConfig::RECOVERY_COST_GEMS, &PalvenorConfig::MAX_DAILY_CUP_CONTRIBUTION,
    &PalvenorConfig::MaxDashboardAdCount, &PalvenorConfig::DashboardAdCoolDownTime,
    &PalvenorConfig::SecsReducedAfterWatchingAd, &PalvenorConfig::Use_HalfTime_ReductionLogic_AfterWatchAd,
    &PalvenorConfig::SecsForAdWatchTimerDisable, &PalvenorConfig::XP_FOR_TUTORIAL_LEVELS,
    &PalvenorConfig::WelcomePackKey, &PalvenorConfig::UNLOCK_TACTICS_SCREEN_LEVEL,
    &PalvenorConfig::UNLOCK_TEAMS_MENU_LEVEL, &PalvenorConfig::UNLOCK_CITY_SCREEN_LEVEL,
    &PalvenorConfig::TUTORIAL_END_LEVEL, &PalvenorConfig::MIN_STARS_TO_COMPLETE_LEVELS,
    &PalvenorConfig::FIRST_LEVEL_FOR_BOWLING_TUT, &PalvenorConfig::ONBOARDING_LAST_LEVEL_INDEX,
    &PalvenorConfig::ONBOARDING_TOTAL_LEVELS, &PalvenorConfig::ONBOARDING_COMPLETE_ARENA_LEVEL,
    &PalvenorConfig::ONBOARDING_DELAY_FOR_STARTING_NEW_DELIVERY_TO_READ_THE_OBJECTIVE,
    &PalvenorConfig::ONBOARDING_BUFFER_DELAY_TO_START_NEW_DELIVERY,
    &PalvenorConfig::ONBOARDING_DELAY_TO_START_NEW_DELIVERY,
    &PalvenorConfig::ONBOARDING_BUFFER_DELAY_AFTER_SHOT_OUTCOME_DIALOGUE, &PalvenorConfig::SOUND_ON,
    &PalvenorConfig::VFX, &PalvenorConfig::HIGH_END_GRAPHICS, &PalvenorConfig::HIGH_END_GRAPHICS_STAGE,
    &PalvenorConfig::RECOVRY_NOTIF_ON, &PalvenorConfig::REWARD_NOTIF_ON, &PalvenorConfig::TEAM_CONFIG_KEY,
    &PalvenorConfig::LEVEL_COMPLETION_KEY, &PalvenorConfig::MATCHES_WON, &PalvenorConfig::MATCHES_LOST,
    &PalvenorConfig::RESUME_IP, &PalvenorConfig::RESUME_PORT, &PalvenorConfig::RESUME_OPPONENT_INFO,
    &PalvenorConfig::RESUME_OPPONENT_TEAMCONFIG, &PalvenorConfig::PLAYED_TUTORIAL_LEVEL_INDEX,
    &PalvenorConfig::PLAYSTORE_URL, &PalvenorConfig::WEBSITE_URL, &PalvenorConfig::FB_PALVENOR,
    &PalvenorConfig::INSTAGRAM_PALVENOR, &PalvenorConfig::WHATSAPPGROUPLINKFORBEGINNERS,
    &PalvenorConfig::WHATSAPPGROUPLINKFORPROPLAYERS, &PalvenorConfig::FACEBOOKGROUPLINKFORALLPLAYERS,
    &PalvenorConfig::BANNERAD, &PalvenorConfig::FULLSCREENAD, &PalvenorConfig::SUPPORT_ANDROID,
    &PalvenorConfig::DATA_MIGRATION_VERSION, &PalvenorConfig::Voice_Chat_Enable, &PalvenorConfig::ENABLE_RATING,
    &PalvenorConfig::PUT_MAINTAINENCE_OFF, &PalvenorConfig::ENABLE_BACKUP_PRODUCTION,
    &PalvenorConfig::EnableTutorialtesting, &PalvenorConfig::WinPercntageCalculationTest,
    &PalvenorConfig::EnableArenaInputFieldForTesting, &PalvenorConfig::AnimationTesting,
    &PalvenorConfig::Batting104Testing, &PalvenorConfig::CAN_PLAY_WITH_VIRTUAL_SERVER,
    &PalvenorConfig::CAN_THROW_SUPER_BALL, &PalvenorConfig::IS_RIGHTY_BOWLER, &PalvenorConfig::IS_BOWLER_SPINNER,
    &PalvenorConfig::BOWLER_RELEASE_POINT, &PalvenorConfig::IS_RIGHTY_BATSMAN, &PalvenorConfig::isAnimating,
    &PalvenorConfig::Is_Migration_Happened, &PalvenorConfig::Is_OnboardingSkipped,
    &PalvenorConfig::CAN_USERPLAY_SECONDTUTORIAL, &PalvenorConfig::IS_USERPLAY_SECONDTUTORIAL,
    &PalvenorConfig::CAN_SHOW_FIELDER_RESTRICTION_ALERT_POPUP, &PalvenorConfig::WMQ_START_DATE,
    &PalvenorConfig::WMQ_END_DATE)

}  // namespace game
