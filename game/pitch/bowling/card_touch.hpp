// DelivCardDetect_C: the touch handling of the card input. A pressed card appears as a small copy on a pad; dragging it
// there moves the marker on the pitch.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/touch.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Bowling_C;

class PalvTrackpad : public Component, public Touchable {
 public:
  static Ref<PalvTrackpad>& instance;
  Ref<Rect> background, handle;
  Ref<Bowling_C> bowling_C;
  bool isSelected = false;  // accepts drags
  float bgHalfSizeX = 0, bgHalfSizeY = 0;

  void Init(Ref<Bowling_C> view);
  void SetPositionOnBowlerCardSelect(int cardIndex);
  void SetAsSelected();
  void SetAsUnSelected();
  void SetAsHandlesChild(const Ref<Node>& card);
  void ResetHandlePosition() { handle->at({}); }
  void OnDrag(const Touch& touch);
  void OnPointerUp() { ResetHandlePosition(); }

  bool touch_down(const Touch& touch) override {
    OnDrag(touch);
    return isSelected;
  }
  bool touch_drag(const Touch& touch) override {
    OnDrag(touch);
    return isSelected;
  }
  void touch_up(const Touch&) override { OnPointerUp(); }

  SCENE_CLASS(PalvTrackpad)
};

class DelivCardDetect_C : public Component {
 public:
  std::vector<Ref<Rect>> cards;        // three
  std::vector<Ref<Group>> cardCanvas;  // the visible part of each card
  std::vector<Ref<Picture>> cardBackgrounds;
  Vector3 smallScale{0.5f, 0.5f, 0.5f};
  bool isCardSelected = false, isCardOverJoystick = false;  // promised: isCardOverJoystick is never read
  int selectedCardIndex = 0;
  Ref<Node> ghostCard;

  void OnCardDown(int cardIndex);
  void OnCardUp();
  void PrepareForNewDelivery();
  void StartOfNewOver() { ShowAllCards(); }
  void HideOtherCards();
  void ShowAllCards();

  SCENE_CLASS(DelivCardDetect_C)
};

// On each card: the finger that lifts the card also moves the pad's handle.
class GhostCardDrag : public Component, public Touchable {
 public:
  int card = 0;
  Ref<DelivCardDetect_C> cards;
  Ref<Bowling_C> view;

  bool touch_down(const Touch& touch) override;
  bool touch_drag(const Touch& touch) override;
  void touch_up(const Touch& touch) override;
  SCENE_CLASS(GhostCardDrag)
};

}  // namespace game
