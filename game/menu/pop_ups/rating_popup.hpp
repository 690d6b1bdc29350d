// Asks for a rating after some victories. Five stars lead to the store, and the player is never asked again.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class RatingPopup_M : public Component {  // decides when to ask; stays active while the menu is hidden during a match
 public:
  int levelCounter = 2;  // only one session in this many may ask
  static bool showReviewPopup();

  bool ShouldShowReviewPopup(bool has_won) const;
  static bool CheckForOnlineMatch();
  bool SessionNumberCheck() const;
  void ShowReviewPopup();
  void OnUserRatingGiven();
  SCENE_CLASS(RatingPopup_M)

 protected:
  void enabled() override;

 private:
  void on_match_completed(bool has_won);
};

class RatingPopup_C : public Component {
 public:
  static Event<>& OnRatingGiven;  // the player has given five stars
  std::vector<Ref<Node>> stars;   // the lit stars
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
  void disabled() override;

 private:
  Routine thank_and_close(int index);
};

}  // namespace game
