// EmojiManager_M: the emojis that the two players of a match send each other.
#pragma once
#include <string>

#include "game/pitch/context/innings_game_state.hpp"

namespace game {

class EmojiManager_M : public InningsGameState {
 public:
  static Ref<EmojiManager_M>& instance;
  static int& emojiPackIndex;                                    // the player's own, from the wardrobe
  static constexpr Vector2 emojiInstantiatePosition{-25, -560};  // position of the opponent's emoji

  static void SendEmojiToOpponent(const std::string& message);
  static void OnReceivedEmojiFromOpponent(const std::string& message);
  void DeactivateEmojiOnOut();

  void OnInningsStart() override;
  void OnUpdatingScores() override;
  void OnInningsCompleted() override;
  SCENE_CLASS(EmojiManager_M)

 protected:
  void created() override;
  void enabled() override;
};

}  // namespace game
