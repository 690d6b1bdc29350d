#include "game/core/sounds.hpp"

#include "engine/audio/audio.hpp"
#include "engine/script/calls.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/data_asset.hpp"
#include "game/core/game_constants.hpp"
#include "game/core/preference.hpp"
#include "game/core/small_helpers.hpp"

namespace game {

Ref<PalvSoundManager>& PalvSoundManager::instance = initially();

SCENE_FIELDS(PalvSoundManager, logoSound, mainMusic)

namespace {

enum Playback { effect, shot, music };  // a shot's sound never loops; music continues when the scene changes

struct SoundRow {
  std::string SoundHolder::* clip = nullptr;
  Playback playback = effect;
  float volume = 1;
};

constexpr SoundRow sound_rows[] = {
    {&SoundHolder::coinRewardCollected, effect},               // COIN_REWARD_COLLECTED
    {&SoundHolder::coinRewardPopup, effect},                   // COIN_REWARD_POPUP
    {&SoundHolder::gemRewardCollected, effect},                // GEM_REWARD_COLLECTED
    {&SoundHolder::gemRewardPopup, effect},                    // GEM_REWARD_POPUP
    {&SoundHolder::progressBarTally, effect},                  // PROGRESSBAR_TALLY
    {&SoundHolder::poweUpBounceIndicatorActive, effect},       // POWERUP_BOUNCEINDICATOR_ACTIVE
    {&SoundHolder::powerUpSuperShotActive, effect},            // POWERUP_SUPERSHOT_ACTIVE
    {&SoundHolder::powerUpSuperShotDeactive, effect},          // POWERUP_SUPERSHOT_DEACTIVE
    {&SoundHolder::summeryBoxAppear, effect},                  // SUMMERYBOX_APPEAR
    {&SoundHolder::playerLevelUpAppear, effect},               // PLAYER_LEVELUP_APPEAR
    {&SoundHolder::prizeReveal_01, effect},                    // PRIZE_REVEAL01
    {&SoundHolder::prizeReveal_02, effect},                    // PRIZE_REVEAL02
    {&SoundHolder::prizeReveal_03, effect},                    // PRIZE_REVEAL03
    {&SoundHolder::runs_1, shot},                              // RUNS_1
    {&SoundHolder::runs_2, shot},                              // RUNS_2
    {&SoundHolder::runs_3, shot},                              // RUNS_3
    {&SoundHolder::runs_4, shot},                              // RUNS_4
    {&SoundHolder::runs_6, shot},                              // RUNS_6
    {&SoundHolder::cut, shot},                                 // CUT
    {&SoundHolder::crowdSound1, effect},                       // CROWD_SOUND1
    {&SoundHolder::crowdSound2, music},                        // CROWD_SOUND2
    {&SoundHolder::crowdReactOn6, effect},                     // CROWD_REACT_ON6
    {&SoundHolder::ballMiss, effect},                          // BALL_MISS
    {&SoundHolder::lastBall, effect},                          // LAST_BALL
    {&SoundHolder::stump0, effect},                            // STUMP_0
    {&SoundHolder::stumps1, effect},                           // STUMP_1
    {&SoundHolder::stumps2, effect},                           // STUMP_2
    {&SoundHolder::deliveryPerfect, effect},                   // DELIVERY_PERFECT
    {&SoundHolder::deliveryWrong, effect},                     // DELIVERY_WRONG
    {&SoundHolder::bowlerFast, effect},                        // BOWLER_FAST
    {&SoundHolder::bowlerSpin, effect},                        // BOWLER_SPIN
    {&SoundHolder::crowdOnRuns, effect},                       // CROWD_ON_RUNS
    {&SoundHolder::catchOut1, effect},                         // CATCH_OUT
    {&SoundHolder::airHonk, effect},                           // AIR_HONK
    {&SoundHolder::opponentFound, effect, 0.5f},               // OPPONENT_FOUND
    {&SoundHolder::opponentFoundMultiplayer, effect, 0.5f},    // OPPONENT_FOUND_MULTIPLAYER
    {&SoundHolder::fireWorksExplode1, effect},                 // FIREWORKS_EXPLODE1
    {&SoundHolder::fireWorksExplode2, effect},                 // FIREWORKS_EXPLODE2
    {&SoundHolder::fireWorksExplode3, effect},                 // FIREWORKS_EXPLODE3
    {&SoundHolder::playerWonApplause, effect},                 // PLAYER_WON_APPLAUSE
    {&SoundHolder::playerLoseNegative, effect},                // PLAYER_LOSE_NEGATIVE
    {},                                                        // FORCED_OUT_SOUNDS
    {&SoundHolder::onBowlingStart, effect},                    // ON_BOWLING_START
    {},                                                        // FIRE_WORKS_SOUNDS
    {&SoundHolder::spinWheelSound, effect},                    // SPIN_WHEEL_SOUND
    {&SoundHolder::inventoryItemlocked, effect},               // INVENTORY_ITEM_LOCKED
    {&SoundHolder::inventoryItemUnlocked, effect},             // INVENTORY_ITEM_UNLOCKED
    {&SoundHolder::itemBuy, effect},                           // ITEM_BUY
    {&SoundHolder::cardTearSound, effect},                     // CARD_TEAR
    {&SoundHolder::cardTravelSound, effect},                   // CARD_TRAVEL
    {&SoundHolder::ball3EndSound, shot},                       // BALL3_END_SOUND
    {&SoundHolder::onboardingCoachAppearance, effect},         // ONBOARDING_COACH_APPEARANCE
    {&SoundHolder::onboardingCoachPositiveOutcome, effect},    // ONBOARDING_POSITIVE_OUTCOME
    {&SoundHolder::onboardingCoachNegativeOutcome, effect},    // ONBOARDING_NEGATIVE_OUTCOME
    {&SoundHolder::onboardingNextDialogueButtonTap, effect},   // ONBOARDING_NEXT_BUTTON_TAP
    {&SoundHolder::onboardingNextDialogue, effect},            // ONBOARDING_NEXT_DIALOGUE
    {},                                                        // ONBOARDING_LEVEL_MAP_POPUP_OPEN
    {&SoundHolder::onboardingObjectiveBoxAppearance, effect},  // ONBOARDING_OBJECTIVE_APPEARANCE
    {&SoundHolder::onboardingTypewriter, effect},              // ONBOARDING_TYPEWRITER
    {&SoundHolder::onboardingBatSwoosh, effect},               // ONBOARDING_BAT_SWOOSH
    {&SoundHolder::onboardingPositiveUserInput, effect},       // ONBOARDING_POSITIVE_USER_INPUT
    {&SoundHolder::onboardingnNegativeUserInput, effect},      // ONBOARDING_NEGATIVE_USER_INPUT
    {&SoundHolder::sagaGameOverWin, effect},                   // SAGA_GAMEOVER_WIN
    {&SoundHolder::sagaGameOverLoose, effect},                 // SAGA_GAMEOVER_LOOSE
    {&SoundHolder::sagaButtonLocked, effect},                  // SAGA_LEVEL_LOCKED
    {&SoundHolder::sagaButtonUnLocked, effect},                // SAGA_LEVEL_UNLOCKED
    {&SoundHolder::screenTransition, effect},                  // SCREEN_TRANSITION
    {&SoundHolder::overChanged, effect},                       // OVER_CHANGED
    {&SoundHolder::scoreBoard, effect},                        // SCORE_BOARD
    {&SoundHolder::selectionCountDown, effect, 0.5f},          // SELECTION_COUNTDOWN
    {&SoundHolder::ballAim, effect},                           // BALL_AIM
    {&SoundHolder::aimSet, effect},                            // AIM_SET
    {&SoundHolder::kitBagFall, effect},                        // KIT_BAG_FALL
    {&SoundHolder::kitBagOpen, effect},                        // KIT_BAG_OPEN
    {&SoundHolder::kitBagClick, effect},                       // KIT_BAG_CLICK
};
static_assert(std::size(sound_rows) == PalvSoundManager::sound_type_count,
              "each SoundType has its row, in the same order");

const std::string& random_clip(const std::vector<std::string>& clips) {
  return clips.at(random_cosmetic(int(clips.size())));
}

}  // namespace

void PalvSoundManager::created() {
  if (instance) return node().destroy_now();
  instance = this;
  node().keep_across_scenes();
  on_button_clicked() += {this, &PalvSoundManager::on_button_click};
}
void PalvSoundManager::on_button_click(Button& button) {
  if (soundHolder && !button.silent) PlaySound(soundHolder->buttonClick, false);
}

void PalvSoundManager::Init() {
  engine_log("Streaming Assets : " + installed_path("data/settings"));
  if (!soundHolder) start(LoadSounds());
}

Routine PalvSoundManager::LoadSounds() {
  co_await next_frame;
  const std::string file = "data/settings/soundsholder.json";
  if (!read_whole_file(installed_path(file))) {
    engine_log("Failed to load AssetBundle!");
    co_return;
  }
  soundHolder = load_asset<SoundHolder>(file);
  engine_log("SoundHolder : " + soundHolder->prizeReveal_01);
}

// ---- volume

bool PalvSoundManager::is_on() { return DevicePreference<int>{PalvenorConfig::SOUND_ON}.get(1) == 1; }
void PalvSoundManager::CheckVolumeStatus() { SetAudioVolume(is_on() ? 1 : 0); }
void PalvSoundManager::SetAudioVolume(float volume) { audio::set_master_volume(volume); }

// ---- playing

void PalvSoundManager::PlayLogoSound() { audio::play({logoSound}); }
void PalvSoundManager::PlayLogoSound(float seconds) {
  start(PalvenorUtils::DelayedCallback(seconds, [this] { PlayLogoSound(); }));
}

void PalvSoundManager::PlayMainMusic() { mainMusicId = audio::play_music({mainMusic}, 0.4f); }
void PalvSoundManager::PlayMainMusic(float seconds) {
  start(PalvenorUtils::DelayedCallback(seconds, [this] { PlayMainMusic(); }));
}

void PalvSoundManager::PlaySound(SoundType kind, bool canLoop) {
  if (!soundHolder || kind < 0 || kind > KIT_BAG_CLICK) return;
  if (kind == FORCED_OUT_SOUNDS) return PlayShotSound(random_clip(soundHolder->forcedOutSounds), 1, false);
  if (kind == FIRE_WORKS_SOUNDS) {
    StopAllSounds();
    mainMusicId = audio::play_music({mainMusic}, 0.2f);
    return every(0.5, {this, &PalvSoundManager::PlayFireWorksSound}, 1);
  }
  const SoundRow& row = sound_rows[kind];
  if (!row.clip) return;
  const auto& clip = (*soundHolder).*row.clip;
  if (row.playback == music) audio::play_music({clip}, row.volume, canLoop);
  else PlayShotSound(clip, row.volume, canLoop && row.playback == effect);
}

void PalvSoundManager::PlaySound(const std::string& clip, bool canLoop) { audio::play({clip}, canLoop); }
void PalvSoundManager::PlayShotSound(const std::string& clip, float volume, bool canLoop) {
  audio::play({clip}, canLoop, volume);
}
void PalvSoundManager::PlayFireWorksSound() { PlaySound(random_clip(soundHolder->gameOverFireWorksSounds), false); }

// ---- stopping

void PalvSoundManager::StopAllSounds() { audio::stop_effects(); }
void PalvSoundManager::StopMainMusic() { audio::stop_music(3); }
void PalvSoundManager::StopMainMusicimmediately() { audio::stop_music(0.5); }
void PalvSoundManager::StopAimSfx(SoundType) {
  if (soundHolder) audio::stop({soundHolder->ballAim});
}

Task<> PalvSoundManager::StopGameOverSounds(bool canStopMainMenuSound) {
  co_await delay(1ms);
  cancel({this, &PalvSoundManager::PlayFireWorksSound});
  audio::stop_effects();
  audio::stop_music();
  if (!canStopMainMenuSound) PlayMainMusic();
}

static void play_kind(int kind, bool canLoop) {
  PalvSoundManager::instance->PlaySound(PalvSoundManager::SoundType(kind), canLoop);
}
static void play_logo(float seconds) { PalvSoundManager::instance->PlayLogoSound(seconds); }
static const bool calls =
    detail::script_calls<PalvSoundManager>("PalvSoundManager", "PlaySound, PlayLogoSound", play_kind, play_logo);
SCRIPT_CALLS(PalvSoundManager, &PalvSoundManager::StopGameOverSounds, &PalvSoundManager::StopAllSounds,
             &PalvSoundManager::StopMainMusic, &PalvSoundManager::CheckVolumeStatus, &PalvSoundManager::SetAudioVolume)

}  // namespace game
