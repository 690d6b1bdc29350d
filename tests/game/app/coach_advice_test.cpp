// Checks that the coach's advice is true and sufficient: a pupil that follows nothing else wins every level.
#include <random>

#include "engine/render/camera.hpp"
#include "engine/script/script.hpp"
#include "engine/ui/interface.hpp"
#include "game/app/harness/auto_player.hpp"
#include "game/core/event_bus.hpp"
#include "game/core/people/characters.hpp"
#include "game/core/people/delivery_type.hpp"
#include "game/match/flow/match_starter.hpp"
#include "game/pitch/ball/delivered_ball.hpp"
#include "game/pitch/batting/batting_swipe_input_handler.hpp"
#include "game/pitch/batting/crease.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/batting/timing_windows.hpp"
#include "game/pitch/bowling/blocking_sector_data.hpp"
#include "game/pitch/bowling/bounce_ring.hpp"
#include "game/pitch/bowling/bowlers_target.hpp"
#include "game/pitch/bowling/bowling_swipe_input_handler.hpp"
#include "game/pitch/bowling/delivery_card.hpp"
#include "game/pitch/bowling/delivery_data.hpp"
#include "game/pitch/bowling/swipe_deliveries.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/stadium/camera_controller.hpp"
#include "game/tutorial/lessons/lesson.hpp"
#include "game/tutorial/lessons/onboarding_game_logic.hpp"
#include "game/tutorial/lessons/onboarding_sector_highlighter.hpp"
#include "game/tutorial/onboarding_narration_controller.hpp"
#include "game/tutorial/onboarding_tutorial_level_m.hpp"
#include "tests/game/game_test.hpp"

namespace game {

namespace {

enum class Side { left, middle, right };  // as the player sees it

// The side on which a player sees the ring in half a second: beside the strip in front of the stumps, or on it.
Side side_of_ring(float metres_left_of_strip) {
  // Metres to each side of the strip's middle: 0.1 is still on the strip, 0.2 is left and -0.2
  // right.
  constexpr float half_width = 0.17f;
  return metres_left_of_strip > half_width    ? Side::left
         : metres_left_of_strip < -half_width ? Side::right
                                              : Side::middle;
}
// The strip's middle on the x axis for a right-handed batter; to_ring() mirrors it for a
// left-hander. A larger x lies further left for the player.
constexpr float strip_x = 0.16f;

// Counts clockwise, with y pointing up: {0, 1} turned by 90 degrees becomes {1, 0}. The sector
// angles and the arrow below rely on this direction.
Vector2 rotated(Vector2 direction, float clockwise_degrees) {
  const float a = clockwise_degrees * pi / 180;
  return {direction.x * std::cos(a) + direction.y * std::sin(a), direction.y * std::cos(a) - direction.x * std::sin(a)};
}

// Plays as a person would who knows just the coach's text and the screen. follow() turns a new
// text into remembered intentions, such as where to aim and when; update() acts on them frame by
// frame through simulated swipes. The intentions stay from level to level and into a match, where
// no new text is read. With follows_advice off, the swipes go anywhere at any time, which gives
// the comparison.
class Pupil : public Component {
 public:
  bool follows_advice = true;  // or swipes anywhere, at any time
  bool level_is_over = false;
  int right_swipes = 0, wrong_swipes = 0;  // swipes at balls
  std::minstd_rand random;

 protected:
  void enabled() override {
    // A match and a lesson announce the release with different events; listening to both lets the
    // same pupil play either.
    for (EventID release :
         {ONBOARDING_EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME, EVENT_BOWLER_ANIMATION_AT_RELEASE_FRAME})
      PalvEventHandler::while_enabled(release, {this, &Pupil::on_ball_release});
    PalvEventHandler::while_enabled(EVENT_RECEIVED_SHOT_SELECTED, {this, &Pupil::on_shot});
    PalvEventHandler::while_enabled(ONBOARDING_EVENT_ON_GAME_COMPLETED, {this, &Pupil::on_level_end});
  }
  void update() override {
    if (level_is_over) return;
    // In a match there is nothing to read and the bowling is left to others, so the pupil does no
    // more than bat.
    if (DevarurAduStarter::instance) return now().game < busy_until_ ? void() : bat();
    const auto& coach = OnboardingNarrationController::instance;
    if (!coach) return;
    // Reads a text once, when it changes. While bowling, the pause after it keeps the pupil from
    // swiping on a text just shown.
    if (coach->dialogueText->text != last_advice_) {
      follow(last_advice_ = coach->dialogueText->text);
      if (!the_match().player_bats()) busy_until_ = now().game + 0.2;  // reads to the end
    }
    if (coach->continueButton->active()) coach->ContinueToNextDialogue();
    if (now().game < busy_until_) return;
    if (the_match().player_bats() || lesson_mode() == LessonMode::battingIntro) bat();
    else bowl();
  }

 private:
  float random_between(float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); }
  float random_near(float middle, float spread) { return std::normal_distribution<float>(middle, spread)(random); }

  void on_level_end() { level_is_over = true; }
  void on_shot() {
    // Counts real balls of the player's own innings; practice and dummy shots would distort the
    // share of right swipes.
    if (!the_match().player_bats() || the_match().practice() || the_match().shot().dummy) return;
    ++(CharactersBattingLogic3::hasPlayedCorrectShot ? right_swipes : wrong_swipes);
  }
  // Fixes the moment of the swipe when the ball leaves the hand; bat() then waits for it. An
  // obedient pupil errs by a spread of 0.05 s, the other picks a moment within 0.8 s.
  void on_ball_release() {
    next_swipe_time_ =
        now().game + (follows_advice ? seconds_after_release_ + random_near(0, 0.05f) : random_between(0, 0.8f));
  }

  // Looks for key words in the text, so a changed line of the coach may need a change here. A text
  // without a word on timing or arrows leaves the earlier intention in place; the aim at gold is
  // the exception and lasts until the next text.
  void follow(const std::string& advice) {
    const auto mentions = [&](const char* words) { return advice.find(words) != advice.npos; };
    const float reaction_seconds = 0.2f;  // before the swipe begins
    if (mentions("leaves his hand")) seconds_after_release_ = reaction_seconds;
    else if (mentions("bounce") || mentions("reaches")) seconds_after_release_ = 0.6f + reaction_seconds;

    if (mentions("along the arrow")) follows_arrows_ = true;
    // The order matters: a text on the ring may also name a side, as in "The ring was on the
    // right: swipe right!", and the ring must win.
    if (mentions("ring")) swipe_target_ = to_the_ring;
    else if (mentions("green arrow")) swipe_target_ = into_green;
    else if (mentions("left") || mentions("right")) {
      swipe_target_ = to_told_side;
      // A slanted direction has y = 1.7 for x = 1, about 30 degrees from the vertical. The words
      // lack their first letter to match a capital as well.
      told_direction_ = {mentions("left") ? -1.f : 1.f, mentions("own to") ? -1.7f : mentions("p to") ? 1.7f : 0};
    }
    if (mentions("onto the far stumps")) aims_at_stumps_ = true;
    aims_at_gold_ = mentions("on gold");
  }

  // ---- what the pupil sees

  static Vector2 along_arrow(auto&& sectors) {  // the middle of the lit sectors
    // Degrees clockwise from up, indexed by sector.
    constexpr std::array middle_of_sector{10, 40, 90, 140, 172, 195, 232, 282, 330, 355};
    std::vector<int> lit;
    for (std::size_t i = 0; i < sectors.size(); ++i)
      if (sectors[i]->active()) lit.push_back(middle_of_sector.at(i));
    // Takes the middle entry: with sectors 2, 3 and 4 lit it is sector 3 at 140 degrees. With none
    // lit the pupil swipes down.
    return lit.empty() ? Vector2{0, -1} : rotated({0, 1}, float(lit[lit.size() / 2]));
  }
  Vector2 to_ring() {
    const auto help = find_any<BpLengthIndicator>();
    // The arrow beats the ring, but not before the coach has spoken of it.
    if (follows_arrows_ && help->way->active()) return rotated({0, 1}, help->arrow->local_euler().y + 15);
    const auto& ring = *help->bounceIndicatorRing;
    if (!ring.active() || help->middle->active()) return {0, -1};
    const float middle = the_match().right_handed() ? strip_x : -strip_x;
    // Judges the side with an error of some centimetres, so a ring close to the middle may be
    // misread.
    return {ring.position().x + random_near(0, 0.05f) > middle ? -1.f : 1.f, 0};
  }
  static Vector2 to_green() {
    std::vector<Ref<Node>> sectors;
    for (auto& sector : find_any<OnboardingSectorHighlighter>()->sectorObjects) sectors.push_back(&sector->node());
    return along_arrow(sectors);
  }

  // ---- what the pupil does

  void bat() {
    const auto& input = BattingSwipeInputHandler::instance;
    if (!input || !input->is_awaiting_swipe()) return;
    const bool is_practice = lesson_mode() == LessonMode::battingIntro;
    // Practice and a paused ball have no moment to hit. Waiting for next_swipe_time_ might never
    // end there, because game time can stand still.
    if (!is_practice && !Ball2Controller2_C::instance->is_paused() && now().game < next_swipe_time_) return;
    const Vector2 direction = !follows_advice                 ? rotated({0, 1}, random_between(0, 360))
                              : swipe_target_ == to_told_side ? told_direction_
                              : swipe_target_ == to_the_ring  ? to_ring()
                                                              : to_green();
    // Starts in the middle of the screen and misses the wanted direction by a spread of 8 degrees,
    // as a thumb would.
    swipe(canvas_size() / 2, rotated(direction, random_near(0, 8)) * 250);
  }
  void bowl() {
    const auto input = find_any<BowlingSwipeInputHandler>();
    if (!input || input->isDeliveryUpdated || !input->bowlerCardsPanel->active()) return;
    const Vector3 place = input->currentDelivery->node().position();
    const Vector2 card{place.x, place.y}, stumps = canvas_position({0, 0.35f, 0.16f});
    // The way from the card to a spot near the stumps. Until the coach mentions the stumps, a
    // short straight push of 130 must do.
    const Vector2 aimed =
        aims_at_stumps_ ? stumps + Vector2{random_near(0, 20), random_near(0, 40)} - card : Vector2{0, 130};
    if (follows_advice && aims_at_gold_) return swipe(card, to_gold(*input));
    swipe(card, follows_advice ? aimed : Vector2{random_between(-300, 300), random_between(60, 900)});
  }
  // Guesses drags until one ends in the glowing area. After 100 misses the last guess is used, so
  // the search can't hang.
  Vector2 to_gold(const BowlingSwipeInputHandler& input) {  // the ring follows the finger
    Vector2 direction;
    for (int tries = 0; tries < 100; ++tries) {
      direction = {random_between(-200, 200), random_between(100, 600)};
      // ball_of() takes screen pixels, while swipes are in canvas units, hence the factor.
      if (BowlersTarget::instance->is_glowing(input.ball_of(direction * (screen_size().y / canvas_size().y)))) break;
    }
    return direction;
  }
  void swipe(Vector2 from, Vector2 direction) {
    busy_until_ = now().game + 0.5;
    const auto text = [](Vector2 v, const char* gap) {
      return std::to_string(int(v.x)) + gap + std::to_string(int(v.y));
    };
    run_step("swipe " + text(from, ",") + " " + text(direction, " ") + " 0.12");
  }

  std::string last_advice_;
  enum { to_told_side, into_green, to_the_ring } swipe_target_ = to_told_side;
  Vector2 told_direction_{0, -1};
  bool aims_at_stumps_ = false, aims_at_gold_ = false, follows_arrows_ = false;
  float seconds_after_release_ = 0.5f;
  double next_swipe_time_ = 0, busy_until_ = 0;
};

struct CoachAdvice : GameTest {
  Ref<Pupil> pupil(bool follows_advice, int seed) {
    auto node = spawn("Pupil");
    node->keep_across_scenes();
    const auto pupil = node->add<Pupil>();
    pupil->follows_advice = follows_advice;
    // minstd_rand starts with similar numbers for neighbouring seeds; the factor pulls 1, 2 and 3
    // apart.
    pupil->random.seed(unsigned(seed) * 7919);
    seed_random(seed);
    return pupil;
  }
  // Plays the levels in order, and returns those that were won.
  std::string won_levels(Pupil& pupil, int last_level = 6) {
    std::string won;
    for (int level = 0; level <= last_level; ++level) {
      run_step("lesson " + std::to_string(level));
      world.run(100ms);
      // Cleared after the level has started, so the end of the one before can't count for this
      // one.
      pupil.level_is_over = false;
      // The result of until() is ignored: a level still running after five minutes is judged by
      // its score like the others.
      until([&] { return pupil.level_is_over; }, 5min);
      using Score = OnboardingGameLogic;
      if (level < 4 ? Score::pHasTargetAchieved() : Score::pHasTargetAchievedForBowlingTut())
        won += std::to_string(level);
    }
    return won;
  }

  // Starts a level and dismisses the coach's dialogue until the bowling cards appear, for at most
  // 30 s at 60 frames a second. Returns the input with the cards shown, or whatever was found when
  // the time ran out.
  Ref<BowlingSwipeInputHandler> first_card(int level) {
    run_step("lesson " + std::to_string(level));
    const auto& coach = OnboardingNarrationController::instance;
    Ref<BowlingSwipeInputHandler> input;
    for (int frame = 0; frame < 60 * 30 && !(input && input->bowlerCardsPanel->active()); ++frame) {
      world.step(RealTime(1s) / 60);
      input = find_any<BowlingSwipeInputHandler>();
      if (coach && coach->continueButton->active()) coach->ContinueToNextDialogue();
    }
    return input;
  }
  static Vector2 card_position(const BowlingSwipeInputHandler& input) {
    const Vector3 card = input.currentDelivery->node().position();
    return {card.x, card.y};
  }
  static Vector2 to_pixels(Vector2 direction) { return direction * (screen_size().y / canvas_size().y); }
  // Looks up in the delivery data which stump the ball chosen by this drag would hit; a negative
  // index is a miss. The direction is in canvas units.
  static bool hits_stumps(const BowlingSwipeInputHandler& input, Vector2 direction) {
    return DeliveryData::asset().GetDeliverylogicAsset(input.ball_of(to_pixels(direction))).stumpIndex >= 0;
  }
};

}  // namespace

TEST_F(CoachAdvice, IsEnoughForEveryLevel) {
  for (int seed : {1, 2, 3}) EXPECT_EQ(won_levels(*pupil(true, seed)), "0123456") << seed;
}

TEST_F(CoachAdvice, IsNeeded) {  // three levels can't be lost
  // At most four of seven levels: the three that can't be lost and one lucky win.
  for (int seed : {1, 2, 3}) EXPECT_LT(won_levels(*pupil(false, seed)).size(), 5u) << seed;
}

TEST_F(CoachAdvice, IsRightForNineOfTenBallsInAMatch) {
  int right = 0, wrong = 0;
  for (int seed : {1, 2, 3, 4, 5, 6}) {
    const auto player = pupil(true, seed);
    // Batting lessons come first; what the pupil remembers from them is all the advice it has in
    // the match.
    won_levels(*player, 3);
    player->level_is_over = false;
    load_scene(0);
    world.step(1ms);
    AutoPlayer::start_playing(AutoPlayer::BattingMode::none);
    run_step("match offline");
    // The starter's instance is also null before the match, so its absence means the end only
    // after a swipe was counted.
    for (int frame = 0;
         frame < 60 * 600 && !(player->right_swipes + player->wrong_swipes && !DevarurAduStarter::instance); ++frame)
      world.step(RealTime(1s) / 60);
    right += player->right_swipes;
    wrong += player->wrong_swipes;
    AutoPlayer::stop_playing();
    player->node().destroy();
  }
  // Nine right for one wrong: 54 to 6 would just pass.
  EXPECT_GE(right, 9 * wrong);
}

// The game registers a swipe at the ball's release a third of a second later.
TEST_F(CoachAdvice, OneMomentSuitsEveryBall) {
  constexpr float swipe_seconds = 0.32f;
  Ball2Controller2_C ball;
  struct {
    const char* what;
    float speed;
    bool is_spin;
  } kinds[]{{"spin", ball.resetSpeedSpin * 1.3f, true},
            {"medium", ball.resetSpeedMedium * 1.2f, false},
            {"fast", ball.resetSpeedFast * 1.2f, false}};
  for (auto& kind : kinds)
    for (float speed_bonus : {-0.2f, 0.f, 0.2f})  // the bowler's strength or weakness
      for (int level = 1; level <= 6; ++level) {
        // Time from release to contact. The swipe's share of it is its place on the timing bar:
        // 0.32 s of a 0.8 s flight would be 0.4. Window 1 must come out for all 54 mixes of ball,
        // speed bonus and level.
        const float flight_seconds = ball.contactFrameDuration / (kind.speed + speed_bonus);
        EXPECT_EQ(shot_window(bar_window(timing_bar(level, kind.is_spin), swipe_seconds / flight_seconds)), 1)
            << kind.what << " " << speed_bonus << ", level " << level;
      }
}

// "The ring shows where the ball lands. Swipe to its side. Swipe down only if it lies on a white strip."
static double ring_accuracy(const std::string& key, bool right_handed = true) {
  const auto& ball = DeliveryData::asset().GetDeliverylogicAsset(key);
  const DeliveryKey parts = DeliveryKey::read(key);
  const int line = std::clamp(ball.GetCorrectedCpLine(), 1, 6);
  const BallAtBat ball_at_bat{line, ball.GetRawCpLength(),
                              lateral_index(the_match().release_point(), parts.type, line)};
  const float aside = DeliveryData::asset().GetLineXCoords(parts.line) - strip_x;
  const Side side = side_of_ring(right_handed ? aside : -aside);  // mirrored for left-handers
  // Gives 0.5 if just one of the two lower sectors is right.
  if (side == Side::middle)
    return (ball_at_bat.is_right_sector(4) + ball_at_bat.is_right_sector(5)) / 2.;  // straight down lies between them
  // Left is sector 7 and right is 2 for a right-hander. Sectors are mirrored for a left-hander, so
  // left becomes 2.
  return ball_at_bat.is_right_sector((side == Side::left) == right_handed ? 7 : 2);
}

TEST_F(CoachAdvice, TheRingIsRightForMostBallsOfAMatch) {
  the_match().player_arena = 2;  // earlier arenas show an arrow
  double right = 0, balls = 0;
  for (int bowler = 0; bowler < 80; ++bowler) {
    if (CharacterSystem4_Data::GetCharacterRole(bowler) == Role::BATSMAN) continue;
    the_match().release_point = CharacterSystem4_Data::GetRp(bowler);  // the bowler's own, also against left-handers
    for (int sector = 0; sector < 6; ++sector)
      for (bool right_handed : {true, false}) {
        const auto ball = BlockingSectorData::GetKeyForBatsman(bowler, sector, right_handed);
        const double share = ring_accuracy(ball, right_handed);
        right += share;
        ++balls;
        if (share < 1)
          EXPECT_TRUE(BpLengthIndicator::is_ring_misleading(ball)) << ball << ": no arrow warns a beginner";
        EXPECT_EQ(BpLengthIndicator::ring_advice(ball),
                  share < 1 ? "It bends: don't trust the ring!" : "Bends a little: trust the ring!");
      }
  }
  EXPECT_GT(right / balls, 0.75);
}

TEST_F(CoachAdvice, TheRingOrAnArrowIsRightInLessons) {
  the_match().tutorial = true;
  const OnboardingLevelsSO levels = read_levels();
  for (auto* set : {&levels.battingLevelsScriptableObjects, &levels.retryBattingLevelsScriptableObjects})
    for (std::size_t level : {2u, 3u}) {
      int bent_balls = 0;
      for (auto& bowler : (*set)[level].bowlers)
        for (auto& swipe : bowler.deliveries) {
          const std::string ball = SwipeToBpcMapping::GetBpcKeyForDelivery(swipe);
          bent_balls += BpLengthIndicator::is_ring_misleading(ball);
          EXPECT_TRUE(ring_accuracy(ball) == 1 || BpLengthIndicator::has_arrow(ball)) << swipe;
          EXPECT_TRUE(CharacterSystem4_Data::IsCharacterBowlerSpinner(bowler.bowlerID) ||
                      !DeliveryType::turns(DeliveryKey::read(ball).type))
              << swipe << ": the keeper stands too far back for it";
        }
      // Level 3 must hold exactly four balls with a misleading ring, in the first set and the
      // retry set alike; level 2 none.
      EXPECT_EQ(bent_balls, level == 3 ? 4 : 0) << "the ring is taught before the arrow";
    }
}

// After a wrong swipe, the coach names a side. It must be the side of the ring.
TEST_F(CoachAdvice, NamesTheSideOfTheRing) {
  the_match().tutorial = true;
  constexpr int up = 9;
  const CoachLines lines = read_coach_lines();
  const OnboardingLevelsSO levels = read_levels();
  // The place in this list picks the coach's line: type 14 is the third. An unlisted type gives 4,
  // past the end of the list, and at() throws unless there is a fifth line.
  constexpr std::array types{4, 5, 14, 15};
  for (auto& bowler : levels.battingLevelsScriptableObjects[2].bowlers)
    for (auto& swipe : bowler.deliveries) {
      const std::string ball = SwipeToBpcMapping::GetBpcKeyForDelivery(swipe);
      const auto key = DeliveryKey::read(ball);
      const auto line = std::size_t(std::ranges::find(types, key.type) - types.begin());
      std::string advice = lines.OnboardingShotOutcomeDialogues.GameplayOutcomeDialogues[2].sectorMissMatch.at(line);
      // A star asks for advice made from the ball instead of a fixed line.
      if (advice == "*") advice = BpLengthIndicator::wrong_swipe_advice(ball, up);
      // In the order of Side, which serves as the index.
      constexpr const char* sides[]{"left", "strip", "right"};
      const Side side = side_of_ring(DeliveryData::asset().GetLineXCoords(key.line) - strip_x);
      EXPECT_NE(advice.find(sides[int(side)]), advice.npos) << swipe << ": " << advice;
    }
}

TEST_F(CoachAdvice, SaysWhenASwipeWasNearlyRight) {
  // The sector is the one that was swiped. A neighbour of the right sector earns a "Nearly!"; for
  // the first ball sector 6 does, while 5 is too far off and gets an empty text.
  constexpr struct {
    const char* swipe;
    int sector;
    const char* expected;
  } cases[]{{"14_1_13", 6, "Nearly! Swipe straight left!"},
            {"14_1_13", 5, ""},
            {"15_1_63", 1, "Nearly! Swipe straight right!"},
            {"4_1_47", 6, "Nearly! Swipe straight down!"}};
  for (auto& [swipe, sector, expected] : cases)
    EXPECT_EQ(BpLengthIndicator::near_miss_advice(SwipeToBpcMapping::GetBpcKeyForDelivery(swipe), sector), expected)
        << swipe;
}

// Many rings lie near the stumps, but few balls have to be hit down the pitch.
TEST_F(CoachAdvice, ExplainsWhenToSwipeDown) {
  constexpr int to_the_left = 7, down = 4, down_too = 5;
  constexpr const char* rule = "Swipe down only if the ring lies on a white strip!";
  // The mistake decides the answer: a swipe to the wrong side is told where the ring was, a wrong
  // swipe down gets the rule.
  constexpr struct {
    const char* swipe;
    int sector;
    const char* expected;
  } cases[]{{"15_1_63", to_the_left, "The ring was on the right: swipe right!"},
            {"15_1_63", down, rule},
            {"14_1_13", down_too, rule},
            {"0_1_65", down, rule},  // the ring lies in the middle
            {"4_1_47", to_the_left, "The ring was on the white strip: swipe down!"}};
  the_match().player_arena = 2;
  for (auto& [swipe, sector, expected] : cases)
    EXPECT_EQ(BpLengthIndicator::wrong_swipe_advice(SwipeToBpcMapping::GetBpcKeyForDelivery(swipe), sector), expected)
        << swipe;
  EXPECT_EQ(read_coach_lines().battingNarrationData.at(2).at(1).dialouge, rule) << "the same words as in the lesson";
}

// The ring seems to lie in the middle, but on no strip. The arrow on the grass is clearer than a side.
TEST_F(CoachAdvice, NamesNoSideForANearlyCentralRing) {
  constexpr auto ball = "0_1_1419";
  constexpr int away = 7;
  the_match().player_arena = 1;
  EXPECT_EQ(BpLengthIndicator::wrong_swipe_advice(ball, away), "Swipe along the arrow!");
  the_match().player_arena = 2;
  EXPECT_EQ(BpLengthIndicator::wrong_swipe_advice(ball, away), "The ring was on the right: swipe right!")
      << "there is no arrow";
}

// "Drag the card onto the far stumps" must work anywhere on the stumps, and with every card.
TEST_F(CoachAdvice, TheCardHitsAllThreeStumps) {
  for (int level : {4, 5}) {
    const auto input = first_card(level);
    const int balls = level == 4 ? 1 : 6;  // level 4 repeats the first card
    // The loop variable is the game's own counter, so each round aims with the next card. Nine
    // points on the stumps, each reached with three parts of the card, make 27 drags a ball.
    for (input->currentBallNumber = 0; input->currentBallNumber < balls; ++input->currentBallNumber)
      for (float aside : {0.11f, 0.f, -0.11f})
        for (float height : {0.f, 0.35f, 0.7f})
          for (float card_offset :
               {0.f, 68.f, 135.f})  // the finger, the card's middle or its lower edge is at the stumps
            EXPECT_TRUE(hits_stumps(
                *input, canvas_position({aside, height, 0}) + Vector2{0, card_offset} - card_position(*input)))
                << "level " << level << ", ball " << input->currentBallNumber << " at " << aside << ", " << height
                << " + " << card_offset;
  }
}

// A thumb isn't exact, and swipes are longer on tall phones.
TEST_F(CoachAdvice, FollowingTheFingerHitsTheStumps) {
  for (const char* window : {"1080,1920", "1080,2340", "1080,2520"})
    for (int level : {5, 6}) {
      run_step(std::string("resize ") + window);
      const auto input = first_card(level);
      const Node& guide = input->bowlingGuide->node();
      const Vector3 up = guide.matrix().up;
      // The swipe that the finger demonstrates: the guide's own up axis, as long as the finger
      // travels.
      const Vector2 shown_swipe = Vector2{up.x, up.y} * guide.child(0)->get<SwipeFinger>()->distance;
      for (float offset : {-20.f, 0.f, 20.f})
        EXPECT_TRUE(hits_stumps(*input, shown_swipe + Vector2{offset, 0}))
            << window << ", level " << level << ", " << offset;
    }
}

// "The ball turns! The ring must lie on gold."
TEST_F(CoachAdvice, ATurningBallHitsFromTheGlowingArea) {
  const auto input = first_card(6);
  for (input->currentBallNumber = 0; input->currentBallNumber < 6; ++input->currentBallNumber) {
    EXPECT_FALSE(hits_stumps(*input, canvas_position({0, 0.35f, 0}) - card_position(*input)))
        << "a straight aim misses";
    // 31 x 41 = 1271 drags for each ball. Glow and hit must agree on every one, so the glow may
    // neither promise too much nor leave out a winning spot.
    for (float x = -300; x <= 300; x += 20)
      for (float y = 100; y <= 900; y += 20)
        EXPECT_EQ(BowlersTarget::instance->is_glowing(input->ball_of(to_pixels({x, y}))), hits_stumps(*input, {x, y}));
  }
}

TEST_F(CoachAdvice, TheAimingLineEndsInTheRing) {
  const auto input = first_card(6);
  const Vector2 card = card_position(*input);
  input->touch_down({.at = card, .from = card});
  for (const float aside : {-80.f, 0.f, 80.f}) {
    input->touch_drag({.at = card + Vector2{aside, 560}});
    world.step(20ms);
    const Vector2 ring = canvas_position(BowlersTarget::instance->landing->position());
    // In the line's own coordinates {0.5, 1} is the middle of its far end.
    EXPECT_LT(distance(input->lineRender->point({0.5f, 1}), ring), 1) << aside;
    EXPECT_FALSE(BowlersTarget::instance->plan->node().active()) << "nobody bats, so no fielder waits for a catch";
  }
}

TEST_F(CoachAdvice, TheRingOfTheAimStaysForTheBall) {
  for (const int level : {4, 6}) {
    const auto input = first_card(level);
    run_step("swipe CurrentDelivery 0 560 0.3");
    ASSERT_TRUE(until([&] { return input->isDeliveryUpdated; }));
    world.run(1s);  // the bowler runs up
    // Two rings exist: the bowler's target and the one for a batting player. One second into the
    // run-up just the first may show.
    EXPECT_TRUE(BowlersTarget::instance->landing->active()) << level;
    EXPECT_FALSE(find_any<BpLengthIndicator>()->bounceIndicatorRing->active())
        << level << ": the batting player's ring";
  }
}

}  // namespace game
