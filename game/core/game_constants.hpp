// PalvenorConfig: the game's constants and tunable values. Anyone may read them; those that aren't `constexpr` anyone
// may also write, and the client configuration of the master server replaces some. Times are in seconds unless the name
// says otherwise.
#pragma once
#include <array>

#include "engine/engine.hpp"
#include "records/shared_rules.hpp"

namespace game {

enum BotWinLossRatio { PlayingWithRealPlayer = -1, BotHasToLoss = 0, BotHasToWin = 1 };

struct PalvenorConfig {
  // match limits and rules
  static inline int& MAX_WICKETS = initially(7);
  static inline int& MAX_OVERS = initially(3);  // of the running match
  static inline int& MAX_OVERS_NORMAL_GAME = initially(3);
  static inline int& MAX_OVERS_TUTORIAL = initially(1);  // of a tutorial level that is not a full match
  static inline int& MAX_OVERS_SUPEROVER = initially(1);
  static inline int& BALLS_PER_OVER = initially(6);
  static inline int& TOTAL_INNINGS = initially(2);
  static inline int& FIELDER_COUNT = initially(6);  // beside bowler and keeper
  static inline int& MAX_PLAYERS_IN_TEAM = initially(8);
  static inline int& PENALTY_RUNS_FOR_WIDE = initially(6);
  // stand in for characters without cards: four batters, three bowlers
  static inline std::vector<int>& CommomPlayerCharacterIds = initially(std::vector{23, 33, 36, 45, 1, 8, 67});
  static inline int& CommonWicketKeeperId = initially(77);

  // waits and time-outs of the match
  static inline float& WAIT_TIME_FOR_BOTH_READY_DELIVERY = initially(10);  // worked out anew after each delivery
  static inline float& WAIT_TIME_FOR_BOTH_READY_DELIVERY_DEFAULT = initially(10);
  // on top of the fielding's duration
  static inline float& WAIT_TIME_FOR_BOTH_READY_DELIVERY_SERVER_DEFAULT = initially(7);
  static inline float& DELIVERY_SELECTED_WAIT_TIME = initially(3);  // then a delivery of our own is used
  static inline float& DEFAULT_DELIVERY_WAIT_TIME = initially(7);   // then a default delivery is bowled
  static inline float& BP_SELECTION_TIME = initially(2.5f);         // to choose the pitch point
  static inline float& SWIPE_INPUT_WAIT_TIME = initially(0.5f);
  // shares of the run-up: the speed indicator's windows are its last 0.2, 0.15 and 0.05
  static inline std::array<float, 3>& SPEED_FACTORS_SLABS = initially(std::array{0.2f, 0.35f, 0.4f});
  static inline float& BOWLING_CLIENT_RUNUP_DELAY = initially(0.3f);  // against a real opponent
  static inline float& PLAYER_SELECTION_WAIT_TIME = initially(6);     // for the next batter or bowler
  static inline float& LOBBY_COUNTDOWN_TIME = initially(23);          // the practice game during matchmaking
  static inline std::chrono::seconds& LOBBY_COUNTDOWN_TIME_FOR_FRIEND_MODE = initially(151s);
  static inline float& MENU_APPEAR_DELAY = initially(2);
  static inline float& FIRST_INNINGS_START_ANIM_TIME = initially(0.1f);
  static inline float& TUTORIAL_FIRST_INNINGS_START_ANIM_TIME = initially(6);
  static inline float& SECOND_INNINGS_START_ANIM_TIME = initially(6);
  static inline float& OVER_CHANGE_TIME = initially(2.5f);
  static inline Wait& RESET_TIME_AFTER_CATCH_OUT = initially(seconds(3.8));  // when a dismissal ends the innings
  static inline float& FIRST_TIME_GAME_CYCLE_TIMEOUT = initially(12);
  static inline float& TIMEOUT_GAME_CYCLE = initially(15);
  static inline float& AVARAGE_TIME_GAME_CYCLE = initially(25);
  // stays when its terms change
  static inline float& TOTALTIMEOUT_GAMECYCLE = initially(TIMEOUT_GAME_CYCLE + AVARAGE_TIME_GAME_CYCLE);
  static inline float& LAST_BALL_IN_OVER_EXTRA_GAMECYCLE = initially(10);
  static inline float& LAST_BALL_IN_INNINGS_EXTRA_GAMECYCLE = initially(15);
  static inline float& RAMINING_TIME_FOR_EXPECT_DELIVER_SELECTED = initially(12);
  static inline float& RAMINING_TIME_FOR_EXPECT_SHOT_SELECTED = initially(10);

  // how long a player may be away, in seconds: from a match, in all, as the server counts it, too
  static constexpr float RECONNECT_TIMEOUT_OWN = records::seconds_away;
  static inline float& RECONNECT_TIMEOUT_OPPONENT = initially(float(records::seconds_away));
  static inline float& MAXIMUM_MINIMIZE = initially(4);  // times a match
  // from the menu, before it starts anew
  static inline double& NORMAL_TIMEOUT_MINIMIZE_MAINMENU = initially(600);
  static inline double& SHARE_TIMEOUT_MINIMIZE_MAINMENU = initially(900);  // while he shares something

  // waits of start-up and menus
  static inline float& SERVER_DATA_LOAD_WAIT_TIME = initially(35);  // then the restart prompt is shown
  static inline float& LoadingScreen_timeOutTIme = initially(20);
  static inline int& MaxPlayersToDisplay = initially(3);  // online friends on the dashboard

  // delivery and running presentation
  static inline float& TWO_RUNS_PERCENTAGE = initially(0.4f);
  static inline float& THREE_RUNS_PERCENTAGE = initially(0.3f);
  static inline float& DELAY_FOR_BATSMAN_TO_START_RUN_ANIM = initially(0.8f);
  static inline float& RUN_TO_GROUND_STOP_ANIMATION_DURATION = initially(0.31f);
  static inline float& TURN_BACK_ANIMATION_DURATION = initially(0.19f);
  static inline float& TURN_WHILE_ANIMATION_SPEED = initially(0.25f);
  static inline Vector3& STRIKER_RUN_START_POINT = initially(Vector3{1, 0, 1.3f});
  static inline Vector3& STRIKER_RUN_END_POINT = initially(Vector3{1, 0, 12.5f});
  static inline Vector3& NONSTRIKER_RUN_START_POINT = initially(Vector3{-1, 0, 12.5f});
  static inline Vector3& NONSTRIKER_RUN_END_POINT = initially(Vector3{-1, 0, 1.3f});
  static inline Vector3& MATCH_END_CAMERA_POSITION = initially(Vector3{-1.45f, 0.85f, 11});
  static inline Vector3& MATCH_END_CAMERA_ROTATION = initially(Vector3{-4, 153, 0});
  static inline Vector3& SHADOW_ROTATION = initially(Vector3{0, 40, 0});

  // fatigue: what an action costs a character
  // bowled in the best speed window, or faced in the best pitch window
  static inline int& ENERGY_SPENT_FOR_PERFECT_BALL = initially(10);
  static inline int& ENERGY_SPENT_FOR_RED_BALL_BOWLER = initially(5);  // bowled outside the best speed window
  static inline int& ENERGY_SPENT_FOR_YELLOW_BALL = initially(5);      // faced in the middle pitch window
  static inline int& ENERGY_SPENT_FOR_KEEPER = initially(5);           // a delivery
  static inline int& ENERGY_SPENT_FOR_SPIN_BALL = initially(15);
  static inline int& ENERGY_SPENT_FOR_STRAIGHT_BALL = initially(10);
  static inline int& ENERGY_SPENT_FOR_1RUN = initially(5);  // each batsman
  static inline int& ENERGY_SPENT_FOR_2RUN = initially(15);
  static inline int& ENERGY_SPENT_FOR_3RUN = initially(25);
  static inline int& ENERGY_SPENT_FOR_DIVE = initially(5);
  static inline int& ENERGY_SPENT_FOR_NON_DIVE = initially(5);
  static inline int& ENERGY_SPENT_FOR_ONLY_RUN = initially(15);

  // recovery, rewards and adverts
  static inline std::array<int, 4>& GemsRequiredforRecovery = initially(records::gems_for_recovery);  // by rarity
  static inline int& RECOVERY_COST_GEMS = initially(2);
  static inline int& MAX_DAILY_CUP_CONTRIBUTION = initially(5);  // to the league event
  static inline int& MaxDashboardAdCount = initially(5);         // then they cool down
  static inline int& DashboardAdCoolDownTime = initially(86400);
  static inline int& SecsReducedAfterWatchingAd = initially(600);                   // off a chest's timer
  static inline bool& Use_HalfTime_ReductionLogic_AfterWatchAd = initially(false);  // halve the timer instead
  static inline int& SecsForAdWatchTimerDisable = initially(300);
  static inline int& XP_FOR_TUTORIAL_LEVELS = initially(240);
  static inline std::string& WelcomePackKey = initially("welcomePack");  // secure: "1" once granted

  // unlock levels and tutorial
  static inline int& UNLOCK_TACTICS_SCREEN_LEVEL = initially(15);
  static inline int& UNLOCK_TEAMS_MENU_LEVEL = initially(25);
  static inline int& UNLOCK_CITY_SCREEN_LEVEL = initially(35);
  static inline int& TUTORIAL_END_LEVEL = initially(0);  // up to this arena level the player counts as a beginner
  static inline int& MIN_STARS_TO_COMPLETE_LEVELS = initially(2);
  static inline int& FIRST_LEVEL_FOR_BOWLING_TUT = initially(3);  // the first ball of an over is out as the script says
  static inline int& ONBOARDING_LAST_LEVEL_INDEX = initially(6);
  static inline int& ONBOARDING_TOTAL_LEVELS = initially(7);
  static inline int& ONBOARDING_COMPLETE_ARENA_LEVEL = initially(1);
  static inline int& ONBOARDING_DELAY_FOR_STARTING_NEW_DELIVERY_TO_READ_THE_OBJECTIVE = initially(3500);  // ms
  static inline int& ONBOARDING_BUFFER_DELAY_TO_START_NEW_DELIVERY = initially(100);                      // ms
  static inline int& ONBOARDING_DELAY_TO_START_NEW_DELIVERY = initially(750);                             // ms
  static inline int& ONBOARDING_BUFFER_DELAY_AFTER_SHOT_OUTCOME_DIALOGUE = initially(2000);               // ms

  // preference keys
  static inline std::string& SOUND_ON = initially("SOUND");                                // absent: 1
  static inline std::string& VFX = initially("VFX");                                       // absent: 1
  static inline std::string& HIGH_END_GRAPHICS = initially("HIGHENDGRAPHICS");             // absent: 0
  static inline std::string& HIGH_END_GRAPHICS_STAGE = initially("HIGHENDGRAPHICSSTAGE");  // absent: 1
  static inline std::string& RECOVRY_NOTIF_ON = initially("RECOVRYNOTIF");                 // absent: 1
  static inline std::string& REWARD_NOTIF_ON = initially("REWARDNOTIF");                   // absent: 1
  static inline std::string& TEAM_CONFIG_KEY = initially("TEAM_CONFIG");                   // a text
  static inline std::string& LEVEL_COMPLETION_KEY = initially("LEVEL_COMPLETE");           // a text
  static inline std::string& MATCHES_WON = initially("MATCHES_WON");
  static inline std::string& MATCHES_LOST = initially("MATCHES_LOST");
  static inline std::string& RESUME_IP = initially("RESUME_IP");
  static inline std::string& RESUME_PORT = initially("RESUME_PORT");
  static inline std::string& RESUME_OPPONENT_INFO = initially("RESUME_OPPONENT_INFO");
  static inline std::string& RESUME_OPPONENT_TEAMCONFIG = initially("RESUME_OPPONENT_TEAMCONFIG");
  static inline std::string& PLAYED_TUTORIAL_LEVEL_INDEX = initially("PLAYED_TUTORIAL_LEVEL_INDEX");  // absent: 0

  // web links and addresses
  static inline std::string& PLAYSTORE_URL = initially("https://store.example.com/cricket");
  static inline std::string& PACKAGE_ID = initially("com.example.cricket");
  static inline std::string& WEBSITE_URL = initially("https://www.example.com/privacy");
  static inline std::string& FB_PALVENOR = initially("https://social.example.com/palvenor");
  static inline std::string& INSTAGRAM_PALVENOR = initially("https://photos.example.com/palvenor");
  static inline std::string& WHATSAPPGROUPLINKFORBEGINNERS = initially("https://chat.example.com/beginners");
  static inline std::string& WHATSAPPGROUPLINKFORPROPLAYERS = initially("https://chat.example.com/players");
  static inline std::string& FACEBOOKGROUPLINKFORALLPLAYERS = initially("https://social.example.com/groups/players");
  static inline std::string& BANNERAD = initially("https://adverts.example.com/banner");
  static inline std::string& FULLSCREENAD = initially("https://adverts.example.com/full");
  static inline std::string& SUPPORT_ANDROID = initially("support@example.com");

  // build switches
  static inline int& DATA_MIGRATION_VERSION = initially(4);
  static inline bool& Voice_Chat_Enable = initially(false);
  static inline bool& ENABLE_RATING = initially(true);
  static inline bool& PUT_MAINTAINENCE_OFF = initially(false);      // skips the maintenance check
  static inline bool& ENABLE_BACKUP_PRODUCTION = initially(false);  // matches are made on the backup server
  static inline bool& EnableTutorialtesting = initially(false);     // the first start leads into the tutorial
  static inline bool& WinPercntageCalculationTest = initially(false);
  static inline bool& EnableArenaInputFieldForTesting = initially(false);
  static inline bool& AnimationTesting = initially(false);   // shows the fielders' clips
  static inline bool& Batting104Testing = initially(false);  // shows the shot message

  // shared run-time flags
  // a copy that whoever starts a match makes of GameLevelData's answer
  static inline bool& CAN_PLAY_WITH_VIRTUAL_SERVER = initially(false);
  static inline BotWinLossRatio& BOT_WIN_LOSS_RATIO = initially(BotHasToLoss);
  static inline bool& CAN_THROW_SUPER_BALL = each_match(false);  // armed for the next delivery
  static inline bool& IS_RIGHTY_BOWLER = initially(true);
  static inline int& IS_BOWLER_SPINNER = initially(1);  // of the current bowler
  static inline int& BOWLER_RELEASE_POINT = initially(1);
  static inline bool& IS_RIGHTY_BATSMAN = initially(true);  // the striker
  static inline bool& isAnimating = initially(false);       // cards are being swapped: taps on them are ignored
  static inline bool& Is_Migration_Happened = initially(false);
  static inline bool& Is_OnboardingSkipped = initially(false);
  static inline bool& CAN_USERPLAY_SECONDTUTORIAL = initially(false);  // may replay it
  static inline bool& IS_USERPLAY_SECONDTUTORIAL = initially(false);   // is replaying it
  static inline bool& CAN_SHOW_FIELDER_RESTRICTION_ALERT_POPUP = initially(false);

  // league season: epoch seconds
  static inline std::int64_t& WMQ_START_DATE = initially(1552559100);
  static inline std::int64_t& WMQ_END_DATE = initially(0);

  // compile-time constants
  static constexpr int TARGET_FRAME_RATE = 60;
  static constexpr const char* NORMAL_MODE_TOURNAMENT_ID = "5000";
  static constexpr const char* PLAY_WITH_FRIEND_MODE_TOURNAMENT_ID = "7000";
  static constexpr const char* COUNTRY_MODE_TOURNAMENT_ID = "7001";
  static constexpr int MATCHMAKING_SERVER_TIMEOUT = 50;
  static constexpr float Request_Delay_Time = 2;
  static constexpr int CHARACTER_REMAINING_CARDS = 5;
  static constexpr int CHARACTER_REMAINING_ENDTIME = -1;
  static constexpr int MAX_BADGE_COUNT = 26;
  static constexpr bool CanPlayWithSpecificServer = false;
  static constexpr int DIVE0 = 0;
  static constexpr int DIVE1 = 1;
  static constexpr int DIVE2 = 2;
};

}  // namespace game
