// Now and then, after a victory, the player is asked how he likes the game. Five stars lead to the store, and he is
// never asked again.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class RatingPopup_M : public Component {  // decides; it also listens while the menu sleeps under a match
 public:
  int levelCounter = 2;  // every so many starts of the game
  static bool showReviewPopup();

  bool ShouldShowReviewPopup(bool won) const;
  static bool CheckForOnlineMatch();
  bool SessionNumberCheck() const;
  void ShowReviewPopup();
  void OnUserRatingGiven();
  SCENE_CLASS(RatingPopup_M)

 protected:
  void enabled() override;

 private:
  void match_completed(bool won);
};

class RatingPopup_C : public Component {
 public:
  static Event<>& OnRatingGiven;  // he is on his way to the store
  std::vector<Ref<Node>> stars;   // lit ones
  Ref<Node> starsHolder, thankyouHolder, notNowButton;
  int maxStarsToGotoPlayStore = 4, starsGiven = 0;  // indices: 4 is the fifth star
  Wait wts = real_seconds(0.5);

  void AssignStars(int index, bool show);
  void ShowThankyouText(bool show);
  void OnStarsClicked(int index);
  void HideRatingPopup();
  void GoToPlayStore();
  SCENE_CLASS(RatingPopup_C)

 protected:
  void enabled() override;

 private:
  Routine thank_and_go(int index);
};

}  // namespace game
