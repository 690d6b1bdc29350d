#include "game/app/harness/auto_player.hpp"

#include "engine/script/script.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/touch.hpp"
#include "engine/ui/views.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/present_scene.hpp"
#include "game/core/timing_bar.hpp"
#include "game/match/first_match/swipe_tutorial_c.hpp"
#include "game/match/flow/match_starter.hpp"
#include "game/match/screens/batsman_selection_c.hpp"
#include "game/match/screens/game_client_dialogs.hpp"
#include "game/match/screens/game_over_c.hpp"
#include "game/match/screens/lobby_popup.hpp"
#include "game/match/screens/match_interface_bridge.hpp"
#include "game/match/screens/match_summary.hpp"
#include "game/match/screens/player_selection_c.hpp"
#include "game/match/screens/rematch_c.hpp"
#include "game/match/screens/super_over_manager_c.hpp"
#include "game/pitch/ball/delivered_ball.hpp"
#include "game/pitch/batting/batting_swipe_input_handler.hpp"
#include "game/pitch/batting/crease.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/bowling/bounce_ring.hpp"
#include "game/pitch/bowling/bowlers_memory.hpp"
#include "game/pitch/bowling/bowlers_target.hpp"
#include "game/pitch/bowling/bowling_swipe_input_handler.hpp"
#include "game/pitch/bowling/delivery_data.hpp"
#include "game/pitch/bowling/present_delivery.hpp"
#include "game/pitch/bowling/temptation.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/tutorial/lessons/lesson.hpp"
#include "game/tutorial/lessons/onboarding_innings_manager_m.hpp"
#include "game/tutorial/onboarding_level_map_controller_c.hpp"
#include "game/tutorial/onboarding_narration_controller.hpp"
#include "game/tutorial/onboarding_sign_in_pop_up_c.hpp"
#include "game/tutorial/onboarding_tutorial_level_m.hpp"
#include "game/tutorial/onboarding_victory_defeat_anim_c.hpp"

namespace game {

Ref<AutoPlayer>& AutoPlayer::instance = initially();

void AutoPlayer::start_playing(BattingMode batting_mode, BowlingMode bowling_mode, bool is_hurried,
                               float practised_fraction) {
  if (!instance) {
    auto node = spawn("Hands");
    node->keep_across_scenes();
    instance = node->add<AutoPlayer>();
    instance->last_button_search_frame_ = now().frame;
  }
  instance->batting_mode_ = batting_mode;
  instance->bowling_mode_ = bowling_mode;
  instance->skips_pauses_ = is_hurried;
  instance->practised_fraction_ = practised_fraction;
}
void AutoPlayer::stop_playing() {
  if (instance) instance->node().destroy_now();  // at once, so that another instance can take over
}

void AutoPlayer::update() {
  const bool in_match = DevarurAduStarter::instance || OnboardingInningsManager_M::instance;
  if (std::exchange(was_in_match_, in_match) != in_match) touch_path_.clear();
  if (next_touch_ < touch_path_.size()) {
    touch(next_touch_ == 0                        ? TouchEvent::down
          : next_touch_ + 1 == touch_path_.size() ? TouchEvent::up
                                                  : TouchEvent::drag,
          touch_path_[next_touch_]);
    ++next_touch_;
  } else if (!in_match) press_start_button();
  else if (!press_continue_button() && !press_review_button()) {
    if (the_match().player_bats() || lesson_mode() == LessonMode::battingIntro) bat();
    else bowl();
    constexpr int frames_between_taps = 20;
    const auto& batting_handler = BattingSwipeInputHandler::instance;  // here a tap would be a shot
    if (!skips_pauses_ || next_touch_ < touch_path_.size() || now().frame % frames_between_taps ||
        (batting_handler && batting_handler->is_awaiting_swipe()) || press_first_usable({"Pace/Finish"}))
      return;
    touch_path_.assign(2, canvas_size() / 2);
    next_touch_ = 0;
  }
}

void AutoPlayer::start_swipe(Vector2 from, Vector2 swipe) {
  constexpr int frames = 4;
  touch_path_ = {from};
  for (int i = 1; i <= frames; ++i) touch_path_.push_back(from + swipe * (float(i) / frames));
  touch_path_.insert(touch_path_.end(), 2,
                     from + swipe);  // for code that reads the finger once a frame and would miss the end
  next_touch_ = 0;
}

// ---- buttons

// Plays one match, ignores adverts and doesn't add friends. A question about another match may get either answer.
static bool is_ignored_button(const Ref<Button>& button) {
  const std::string& name = button->node().name;
  return (GameOver_C::instance && button == GameOver_C::instance->rematchButton) || name == "Anywhere" ||
         name == "Advert" || button->node().get_above<MatchSummary>();
}
static bool is_on_screen(Vector2 point) {
  return point.x > 0 && point.y > 0 && point.x < canvas_size().x && point.y < canvas_size().y;
}
static Ref<Button> find_usable_button(const Ref<Component>& view) {
  std::vector<Ref<Button>> usable_buttons;
  if (view && view->node().active())
    for (auto& button : view->node().get_all<Button>())
      if (button->node().active() && button->usable && !is_ignored_button(button) &&
          is_on_screen(rect_of(&button->node())->center()) && is_reachable(button->node()))
        usable_buttons.push_back(button);
  if (usable_buttons.empty()) return nullptr;
  // Without random numbers here, because the frame in which the coach is answered may vary and must not influence the
  // balls.
  return usable_buttons.size() == 1 && the_match().tutorial ? usable_buttons[0]
                                                            : usable_buttons[random_int(0, int(usable_buttons.size()))];
}

void AutoPlayer::press(const Ref<Component>& button) {
  const Vector2 center = rect_of(&button->node())->center();
  touch_path_ = {center, center};
  next_touch_ = 0;
}

bool AutoPlayer::press_first_usable(std::initializer_list<const char*> names) {
  for (const char* name : names)
    if (const auto element = find_element(name); element && element->active() && is_reachable(*element))
      if (const auto button = element->get<Button>(); button && button->usable) {
        press(button);
        return true;
      }
  return false;
}
void AutoPlayer::press_start_button() {
  if (now().frame % 10 == 0 && PalvenorSceneManager::currentSceneMode != MainMenu_Scene)
    press_first_usable({"TermsUpdated/Panel/Accept", "SignIn/Guest", "ForceRestart/Panel/Restart"});
}

static Ref<Component> coach_button() {
  const auto& coach = OnboardingNarrationController::instance;
  return coach ? Ref<Component>(coach->continueButton->get<Button>()) : nullptr;
}

static Ref<Component> next_lesson_card() {
  const auto& map = OnboardingLevelMapController_C::instance;
  const auto next_lesson = std::size_t(OnboardingTutorialLevel_M::GetCurrentTutorialLevelNumber());
  return map && next_lesson < map->levelButtons.size() ? Ref<Component>(map->levelButtons[next_lesson]->popUpCG)
                                                       : nullptr;
}

bool AutoPlayer::press_continue_button() {
  // Looks for buttons every tenth frame. After 60 frames without a look it doesn't wait for that frame.
  if (now().frame % 10 && now().frame < last_button_search_frame_ + 60) return false;
  last_button_search_frame_ = now().frame;
  if (find_pop_up("RatingPopup") && press_first_usable({"RatingPopup/Panel/Later"})) return true;
  const Ref<Component> super_over = MainMenuToDevarurAduStaticUIBridge::parts.superOverManager_C;
  const auto& map = OnboardingLevelMapController_C::instance;
  const Ref<Component> map_button = map ? Ref<Component>(map->continueButtonRect) : nullptr;
  for (const Ref<Component>& view :
       {Ref<Component>(LobbyPopup::instance), Ref<Component>(Rematch_C::instance), Ref<Component>(GameOver_C::instance),
        super_over, coach_button(), Ref<Component>(OnboardingVictoryDefeatAnim_C::instance), map_button,
        skips_pauses_ ? next_lesson_card() : nullptr, Ref<Component>(OnboardingSignInPopUp_C::instance),
        Ref<Component>(MainMenuToDevarurAduStaticUIBridge::parts.sessionExpired)})
    if (auto button = find_usable_button(view)) {
      press(button);
      return true;
    }
  return false;
}

// Uses the review of a batter who is out at any moment of the choice, or lets it pass.
bool AutoPlayer::press_review_button() {
  const auto& match = DevarurAduStarter::instance;
  const auto& choice = match && match->playerSelection ? match->playerSelection->batsmanSelection : nullptr;
  if (!choice || !choice->saveBatButton->active()) {
    review_moment_.reset();
    return false;
  }
  constexpr float choice_seconds = 7;
  if (!review_moment_) review_moment_ = now().game + random_float(0, 1.5f * choice_seconds);
  if (now().game < *review_moment_ || !is_reachable(*choice->saveBatButton)) return false;
  press(choice->saveBatButton->get<Button>());
  return true;
}

// ---- balls

static std::string ball_of(const BowlingSwipeInputHandler& handler, Vector2 swipe) {
  return handler.ball_of(swipe * (screen_size().y / canvas_size().y));
}

static float random_around(float middle, float max_offset) {
  return middle + max_offset * (random_float(-1, 1) + random_float(-1, 1) + random_float(-1, 1)) / 3;
}

void AutoPlayer::bowl() {
  if (!bowling_) bowling_ = find_any<BowlingSwipeInputHandler>();
  const auto& handler = bowling_;
  if (!handler || handler->locked || handler->isDeliveryUpdated || !handler->bowlerCardsPanel->active()) return;
  if (bowling_mode_ == BowlingMode::none && !the_match().tutorial)
    return;  // the time runs out, and a default ball is bowled
  // The cards are still visible when a lesson is over or waits for an answer. Stop bowling then, to press the button.
  if (find_usable_button(Ref<Component>(OnboardingVictoryDefeatAnim_C::instance)) || find_usable_button(coach_button()))
    return;
  const Vector3 card = handler->currentDelivery->node().position();
  Vector2 swipe;
  const float min_length = lesson_mode() == LessonMode::bowlingIntro ? 60 : 250;
  const float scale = handler->bowlingInputRefLength->size().y / 179;
  const auto choose_swipe = [&] { swipe = Vector2{random_float(-160, 160), random_float(min_length, 700)} * scale; };
  choose_swipe();
  if (the_match().tutorial) {
    for (int tries = 0; tries < 200 && !meets_lesson_goal(*handler, swipe); ++tries) choose_swipe();
  } else if (bowling_mode_ == BowlingMode::at_stumps) {
    swipe = Vector2{70, 700} * scale;
  } else if (bowling_mode_ == BowlingMode::at_glow && BowlersTarget::instance) {
    const Vector2 glow_swipe = BowlersTarget::instance->direction_to_glow();
    if (glow_swipe.y <= 0 && !the_match().practice()) return;  // retry in the next frame; practice nets have no glow
    constexpr float max_error = 100;  // largest error; two of three errors are less than a third of it
    if (glow_swipe.y > 0 && BowlersTarget::instance->is_glowing(ball_of(*handler, glow_swipe)))
      swipe = glow_swipe + Vector2{random_around(0, max_error), random_around(0, max_error)};
  } else if (bowling_mode_ == BowlingMode::at_remembered_glow && BowlersTarget::instance) {
    swipe = swipe_to_last_glow(*handler, [&] { return choose_swipe(), swipe; });
  } else if (bowling_mode_ == BowlingMode::beside_glow && !the_match().practice()) {
    swipe = swipe_beside_best(*handler, [&] { return choose_swipe(), swipe; });
  }
  start_swipe({card.x, card.y}, swipe);
}

Vector2 AutoPlayer::swipe_to_last_glow(const BowlingSwipeInputHandler& handler, std::function<Vector2()> choose_swipe) {
  const int batter = the_match().striker();
  Vector2 best_swipe = choose_swipe();
  float min_distance = 100;
  for (int tries = 0; tries < 200; ++tries) {
    const Vector2 swipe = choose_swipe();
    const std::string ball = ball_of(handler, swipe);
    if (BowlersTarget::instance->is_glowing(ball)) {
      last_glow_by_batter_[batter] = landing_of(ball);
      return swipe;
    }
    const float landing_distance =
        last_glow_by_batter_.contains(batter) ? distance(landing_of(ball), last_glow_by_batter_[batter]) : min_distance;
    if (landing_distance < min_distance) {
      min_distance = landing_distance;
      best_swipe = swipe;
    }
  }
  return best_swipe;
}

// A place from which the batter hits better than from the best one, if there is any.
Vector2 AutoPlayer::swipe_beside_best(const BowlingSwipeInputHandler& handler, std::function<Vector2()> choose_swipe) {
  std::vector<std::pair<Vector2, Temptation>> places;
  for (int tries = 0; tries < 60; ++tries) {
    const Vector2 swipe = choose_swipe();
    places.emplace_back(swipe, temptation_of(ball_of(handler, swipe)));
  }
  const auto best = std::ranges::min_element(
      places, [](auto& first, auto& second) { return first.second.better_than(second.second); });
  const auto worse = std::ranges::find_if(places, [&](auto& place) { return place.second.worse_than(best->second); });
  return (worse == places.end() ? *best : *worse).first;
}

bool AutoPlayer::meets_lesson_goal(const BowlingSwipeInputHandler& handler, Vector2 swipe) {
  using enum OnboardingBowlingSuccessCondition;
  const float length_fraction = swipe.y * screen_size().y / canvas_size().y / float(handler.totalSwipeLength);
  if (lesson_mode() == LessonMode::bowlingIntro) {
    const auto goal = OnboardingNarrationController::instance->GetBowlingIntroSuccessCondition();
    if (goal == fullBall) return length_fraction > 0.5f;
    if (goal == shortBall) return length_fraction < 0.28f;
    if (goal == offSide) return BowlersTarget::instance->is_glowing(ball_of(handler, swipe));
  }
  return hits_stumps(handler, swipe);
}

bool AutoPlayer::hits_stumps(const BowlingSwipeInputHandler& handler, Vector2 swipe) {
  return DeliveryData::asset().GetDeliverylogicAsset(ball_of(handler, swipe)).stumpIndex >= 0;
}

static Vector2 choose_practice_direction() {  // the direction that the coach asks for
  const auto wanted_sectors =
      GetSuccessSectorsAsPerSuccessCondition(OnboardingNarrationController::instance->GetCurrentSuccessCondition());
  Vector2 direction;
  for (int tries = 0; tries < 200; ++tries) {
    const float angle = random_float(0, 6.2831853f);
    direction = {std::cos(angle), std::sin(angle)};
    if (std::ranges::find(wanted_sectors, std::floor(sector_of_swipe(int(swipe_bearing(direction))))) !=
        wanted_sectors.end())
      break;
  }
  return direction;
}

// The line on which the batter meets the present ball from this position in the crease, or `out_of_reach`.
static int contact_line_at(int position) {
  return contact_line_from(position, std::clamp(AllDeliveries2::GetSelectedDelivery().GetCorrectedCpLine(), 1, 6));
}

// Unless `wants_correct` is set, three of four shots go in a right direction for the ball.
static Vector2 choose_direction(std::optional<bool> wants_correct) {
  const DeliveryLogicAsset2 ball = AllDeliveries2::GetSelectedDelivery();
  const int line_after_steps = contact_line_at(BattingSwipeInputHandler::instance->GetdefaultPositionIndex());
  const int line = line_after_steps == out_of_reach ? contact_line_at(0) : line_after_steps;
  const BallAtBat ball_at_bat{line, ball.GetRawCpLength(),
                              lateral_index(the_match().release_point(), AllDeliveries2::GetDeliveryType(), line)};
  const bool picks_correct = wants_correct ? *wants_correct : random_int(0, 4) > 0;
  Vector2 direction;
  for (int tries = 0; tries < 50; ++tries) {
    const float angle = random_float(0, 6.2831853f);
    direction = {std::cos(angle), std::sin(angle)};
    const float sector =
        CharactersBattingLogic3::GetSectorBasedOnRightLeftHandedBatsman(sector_of_swipe(int(swipe_bearing(direction))));
    if (ball_at_bat.is_right_sector(int(sector)) ? wants_correct != false : !picks_correct) break;
  }
  return direction;
}

// Swipes to the ring's side or along the arrow, with the accuracy of a thumb: at the release, as the lessons teach, or
// in the gold part of the timing bar.
void AutoPlayer::play_taught_shot() {
  const auto& ball = *Ball2Controller2_C::instance;
  if (shot_moment_ < 0) {
    const float seconds_to_bat = ball.GetTotalTimeTillCp();
    if (batting_mode_ == BattingMode::well_timed) {
      constexpr float max_error = 0.12f, swipe_seconds = 0.1f;
      const auto& bar = timing_bar(CharactersBattingLogic3::currentTimingWindowLevel, the_match().bowler_spins());
      const float gold = (bar[1] + bar[2]) / 2 * seconds_to_bat;
      shot_moment_ = std::max(0.01f, gold - swipe_seconds + random_around(0, max_error)) / seconds_to_bat;
    } else {
      shot_moment_ = random_around(0.22f, 0.25f) / seconds_to_bat;
    }
  }
  if (!ball.is_paused() && ball.GetNormalizedElapsedTime() < shot_moment_) return;
  const Vector2 direction = BpLengthIndicator::swipe_direction(AllDeliveries2::GetDeliveryKey());
  const float bearing = std::atan2(direction.x, direction.y) + random_around(0, 45) * pi / 180;
  start_swipe(canvas_size() / 2, Vector2{std::sin(bearing), std::cos(bearing)} * 260);
}

// Takes up another position before one ball of four. Once the ring shows that the ball would be out of reach there,
// goes back towards it.
void AutoPlayer::step_across_crease(const BattingSwipeInputHandler& handler) {
  if (!handler.buttonsParent || !handler.buttonsParent->active()) return wanted_position_.reset();
  if (!wanted_position_) {
    wanted_position_ = random_int(0, 4) ? 0 : random_int(1, crease_positions);
    step_moment_ = now().game + random_float(0, 3);
  }
  const int position = handler.GetdefaultPositionIndex();
  if (now().game < step_moment_ || (!position && !*wanted_position_)) return;
  if (!ring_) ring_ = find_any<BpLengthIndicator>();
  if (ring_ && ring_->bounceIndicatorRing->active())
    while (contact_line_at(*wanted_position_) == out_of_reach) --*wanted_position_;
  if (position == *wanted_position_) return;
  const bool goes_left = (position < *wanted_position_) == the_match().right_handed();
  const auto button = (goes_left ? handler.leftMovementBtn : handler.rightMovementBtn)->node().get<Button>();
  if (button->is_enabled() && is_reachable(button->node())) press(button);  // not during a step
}

void AutoPlayer::bat() {
  const auto& handler = BattingSwipeInputHandler::instance;
  if (batting_mode_ == BattingMode::none || !handler || !handler->is_awaiting_swipe()) {
    wants_correct_shot_.reset();
    shot_moment_ = -1;
    // The lessons teach no steps, and their marks on the grass disappear after one.
    if (handler && batting_mode_ != BattingMode::none && !follows_arrow()) step_across_crease(*handler);
    return;
  }
  if (lesson_mode() == LessonMode::battingIntro)
    return start_swipe(canvas_size() / 2, choose_practice_direction() * 260);
  if (batting_mode_ >= BattingMode::all_correct && !wants_correct_shot_)
    wants_correct_shot_ = batting_mode_ == BattingMode::all_correct || random_int(0, 3) > 0;
  if (SwipeTutorial_C::isInputGiven)  // the ball is held for the swipe
    return start_swipe(canvas_size() / 2, wants_correct_shot_ == false ? choose_direction(false) * 260
                                                                       : SwipeTutorial_C::instance->shown_direction());
  if (follows_arrow()) return play_taught_shot();
  const auto& ball = *Ball2Controller2_C::instance;
  if (shot_moment_ < 0) {
    if (practised_fraction_ > 0 && random_float(0, 1) < practised_fraction_) wants_correct_shot_ = true;
    const bool is_left_alone =
        !wants_correct_shot_ && batting_mode_ == BattingMode::two_of_three && random_int(0, 3) == 0;
    constexpr float well_timed_moment = 0.2f;
    shot_moment_ = is_left_alone ? 2 : wants_correct_shot_ == true ? well_timed_moment : random_float(0, 0.7f);
  }
  if (!ball.is_paused() && ball.GetNormalizedElapsedTime() < shot_moment_) return;
  start_swipe(canvas_size() / 2, choose_direction(wants_correct_shot_) * 260);
  if (ball.is_paused()) wants_correct_shot_.reset();  // the ball stays in the air until a better swipe
}

// ---- scripts

AutoPlayer::Style AutoPlayer::style_of(const std::vector<std::string>& words) {
  static const std::map<std::string, BattingMode> bats{{"bat=none", BattingMode::none},
                                                       {"bat=some", BattingMode::two_of_three},
                                                       {"bat=taught", BattingMode::as_taught},
                                                       {"bat=timed", BattingMode::well_timed},
                                                       {"bat=learns", BattingMode::two_of_three_correct},
                                                       {"bat=right", BattingMode::all_correct}};
  static const std::map<std::string, BowlingMode> bowls{{"bowl=none", BowlingMode::none},
                                                        {"bowl=stumps", BowlingMode::at_stumps},
                                                        {"bowl=glow", BowlingMode::at_glow},
                                                        {"bowl=beside", BowlingMode::beside_glow},
                                                        {"bowl=remembers", BowlingMode::at_remembered_glow}};
  Style style;
  for (const auto& word : words)
    if (const auto bat = bats.find(word); bat != bats.end()) style.bats = bat->second;
    else if (const auto bowl = bowls.find(word); bowl != bowls.end()) style.bowls = bowl->second;
    else if (word == "hurries") style.is_hurried = true;
    else throw BadArgument(word, "Not a way to bat or bowl");
  return style;
}

static Task<> hands(Words words) {
  if (words.at(1) == "off") AutoPlayer::stop_playing();
  else if (words[1] == "auto") {
    const auto style = AutoPlayer::style_of({words.begin() + 2, words.end()});
    AutoPlayer::start_playing(style.bats, style.bowls, style.is_hurried);
  } else throw BadArgument(words[1], "Not an order to the hands");
  co_return;
}
static const bool registered = script_step(
    "hands", "auto|off [bat=none|some|taught|timed|right|learns] [bowl=none|stumps|glow|remembers|beside] [hurries]",
    "plays the player's part by touches. bat: no swipes, one ball of three left alone, as the lessons teach, the "
    "same with better timing, always right, or right two of three times. bowl: no drags, always at the stumps, where "
    "the pitch glows, also where it glowed for this batter, or beside it. hurries: taps through",
    hands);

}  // namespace game
