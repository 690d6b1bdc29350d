#include "game/pitch/bowling/card_touch.hpp"

#include <algorithm>

#include "game/pitch/bowling/bowling_c.hpp"

namespace game {

Ref<PalvTrackpad>& PalvTrackpad::instance = initially();

SCENE_FIELDS(PalvTrackpad, background, handle)
SCENE_FIELDS(DelivCardDetect_C, cards, cardCanvas, cardBackgrounds)
SCENE_FIELDS(GhostCardDrag, card, cards, view)

// ---- the pad

void PalvTrackpad::Init(Ref<Bowling_C> view) {
  instance = this;
  bowling_C = view;
  bgHalfSizeX = background->size().x * 0.5f;
  bgHalfSizeY = background->size().y * 0.5f;
  node().activate(false);
}

// The positions of the cards are in a canvas 405 units high.
void PalvTrackpad::SetPositionOnBowlerCardSelect(int cardIndex) {
  constexpr float unit = 1920 / 405.f;
  const float x = cardIndex == 0 ? -71 : cardIndex == 1 ? 0 : 71;
  node().local.position = {x * unit, -7.6f * unit, 0};
}

void PalvTrackpad::SetAsSelected() {
  node().activate(true);
  isSelected = true;
}
void PalvTrackpad::SetAsUnSelected() {
  node().activate(false);
  isSelected = false;
}
void PalvTrackpad::SetAsHandlesChild(const Ref<Node>& card) {
  card->parent(&handle->node(), false);
  rect_of(card)->at({});
}

void PalvTrackpad::OnDrag(const Touch& touch) {
  if (!isSelected) return;
  const Vector2 at = background->local(touch.at);
  const Vector2 inside{std::clamp(at.x, -bgHalfSizeX, bgHalfSizeX), std::clamp(at.y, -bgHalfSizeY, bgHalfSizeY)};
  handle->at(inside);
  bowling_C->JoystickExecuted(inside.x / bgHalfSizeX, inside.y / bgHalfSizeY);
}

// ---- the cards

void DelivCardDetect_C::OnCardDown(int cardIndex) {
  if (std::exchange(isCardSelected, true)) return;
  selectedCardIndex = cardIndex;
  HideOtherCards();
  ghostCard = copy(&cards.at(cardIndex)->node());
  cardCanvas.at(cardIndex)->covered = true;
  isCardOverJoystick = true;
  PalvTrackpad::instance->SetAsSelected();
  PalvTrackpad::instance->SetAsHandlesChild(ghostCard);
  ghostCard->local.scale = smallScale;
}

void DelivCardDetect_C::OnCardUp() {
  if (!std::exchange(isCardSelected, false)) return;
  PalvTrackpad::instance->SetAsUnSelected();
}

void DelivCardDetect_C::PrepareForNewDelivery() {
  isCardSelected = isCardOverJoystick = false;
  if (ghostCard) ghostCard->destroy();
  for (auto& canvas : cardCanvas) canvas->covered = false;
  PalvTrackpad::instance->ResetHandlePosition();
  ShowAllCards();
}

void DelivCardDetect_C::HideOtherCards() {
  for (std::size_t i = 0; i < cards.size(); ++i)
    if (int(i) != selectedCardIndex) cards[i]->node().activate(false);
}
void DelivCardDetect_C::ShowAllCards() {
  for (auto& card : cards) card->node().activate(true);
}

// ---- the finger

bool GhostCardDrag::touch_down(const Touch& touch) {
  view->OnDeliveryCardSelected(card);
  if (!view->isCardSelected) return false;
  cards->OnCardDown(card);
  PalvTrackpad::instance->OnDrag(touch);
  return true;
}
bool GhostCardDrag::touch_drag(const Touch& touch) {
  PalvTrackpad::instance->OnDrag(touch);
  return true;
}
void GhostCardDrag::touch_up(const Touch&) {
  PalvTrackpad::instance->OnPointerUp();
  view->OnDeliveryCardReleased();
  cards->OnCardUp();
}

}  // namespace game
