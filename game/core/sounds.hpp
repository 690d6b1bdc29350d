// PalvSoundManager: plays all sounds of the game. SoundTypes are silent until the sound settings are loaded; music
// plays from the start.
#pragma once
#include <memory>

#include "engine/engine.hpp"
#include "game/core/sound_holder.hpp"

namespace rt {
class Button;
}

namespace game {

class PalvSoundManager : public Component {
 public:
  enum SoundType {
    COIN_REWARD_COLLECTED,
    COIN_REWARD_POPUP,
    GEM_REWARD_COLLECTED,
    GEM_REWARD_POPUP,
    PROGRESSBAR_TALLY,
    POWERUP_BOUNCEINDICATOR_ACTIVE,
    POWERUP_SUPERSHOT_ACTIVE,
    POWERUP_SUPERSHOT_DEACTIVE,
    SUMMERYBOX_APPEAR,
    PLAYER_LEVELUP_APPEAR,
    PRIZE_REVEAL01,
    PRIZE_REVEAL02,
    PRIZE_REVEAL03,
    RUNS_1,
    RUNS_2,
    RUNS_3,
    RUNS_4,
    RUNS_6,
    CUT,
    CROWD_SOUND1,
    CROWD_SOUND2,
    CROWD_REACT_ON6,
    BALL_MISS,
    LAST_BALL,
    STUMP_0,
    STUMP_1,
    STUMP_2,
    DELIVERY_PERFECT,
    DELIVERY_WRONG,
    BOWLER_FAST,
    BOWLER_SPIN,
    CROWD_ON_RUNS,
    CATCH_OUT,
    AIR_HONK,
    OPPONENT_FOUND,
    OPPONENT_FOUND_MULTIPLAYER,
    FIREWORKS_EXPLODE1,
    FIREWORKS_EXPLODE2,
    FIREWORKS_EXPLODE3,
    PLAYER_WON_APPLAUSE,
    PLAYER_LOSE_NEGATIVE,
    FORCED_OUT_SOUNDS,
    ON_BOWLING_START,
    FIRE_WORKS_SOUNDS,
    SPIN_WHEEL_SOUND,
    INVENTORY_ITEM_LOCKED,
    INVENTORY_ITEM_UNLOCKED,
    ITEM_BUY,
    CARD_TEAR,
    CARD_TRAVEL,
    BALL3_END_SOUND,
    ONBOARDING_COACH_APPEARANCE,
    ONBOARDING_POSITIVE_OUTCOME,
    ONBOARDING_NEGATIVE_OUTCOME,
    ONBOARDING_NEXT_BUTTON_TAP,
    ONBOARDING_NEXT_DIALOGUE,
    ONBOARDING_LEVEL_MAP_POPUP_OPEN,
    ONBOARDING_OBJECTIVE_APPEARANCE,
    ONBOARDING_TYPEWRITER,
    ONBOARDING_BAT_SWOOSH,
    ONBOARDING_POSITIVE_USER_INPUT,
    ONBOARDING_NEGATIVE_USER_INPUT,
    SAGA_GAMEOVER_WIN,
    SAGA_GAMEOVER_LOOSE,
    SAGA_LEVEL_LOCKED,
    SAGA_LEVEL_UNLOCKED,
    SCREEN_TRANSITION,
    OVER_CHANGED,
    SCORE_BOARD,
    SELECTION_COUNTDOWN,
    BALL_AIM,
    AIM_SET,
    KIT_BAG_FALL,
    KIT_BAG_OPEN,
    KIT_BAG_CLICK,
    sound_type_count  // must stay last: the number of sounds
  };

  static Ref<PalvSoundManager>& instance;
  std::string logoSound = "logoSound", mainMusic = "mainMusic";
  std::shared_ptr<SoundHolder> soundHolder;
  int mainMusicId = 0;  // promised: never read

  void Init();
  static bool is_on();       // the player's setting
  void CheckVolumeStatus();  // applies that setting
  void SetAudioVolume(float volume);
  void PlayLogoSound();
  void PlayLogoSound(float seconds);  // after a delay in game time
  void PlayMainMusic();
  void PlayMainMusic(float seconds);
  void PlaySound(SoundType kind, bool canLoop);
  void PlaySound(const std::string& clip, bool canLoop);
  void PlayShotSound(const std::string& clip, float volume, bool canLoop);
  void PlayFireWorksSound();
  void StopAllSounds();  // music continues
  void StopMainMusic();
  void StopMainMusicimmediately();
  void StopAimSfx(SoundType kind);
  Task<> StopGameOverSounds(bool canStopMainMenuSound);  // false: the menu's music starts again

  void created() override;
  void started() override { CheckVolumeStatus(); }
  SCENE_CLASS(PalvSoundManager)

 private:
  Routine LoadSounds();
  void on_button_click(rt::Button& button);
};

inline void play_sound(PalvSoundManager::SoundType kind) {  // once; silent without a manager
  if (PalvSoundManager::instance) PalvSoundManager::instance->PlaySound(kind, false);
}
inline void play_sound(const std::string& clip, float volume = 1) {
  if (PalvSoundManager::instance) PalvSoundManager::instance->PlayShotSound(clip, volume, false);
}

}  // namespace game
