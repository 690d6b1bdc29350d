// A long list that has no more rows than can be seen: while it scrolls, they are moved and filled anew.
#pragma once
#include "engine/engine.hpp"
#include "engine/storage/json.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

struct Card {
  std::string cardNumber, cardName, cardLogo;  // the last: a picture
  SCENE_RECORD(cardNumber, cardName, cardLogo)
  JSON_FIELDS(cardNumber, cardName, cardLogo)
};

class CardListElement : public Component {  // a row
 public:
  Ref<Label> cardNumber, cardName;
  Ref<Picture> cardLogo;
  int index = -1;
  void Setup(int row, const std::vector<Card>& data);
  SCENE_CLASS(CardListElement)
};

class PooledScrollRect : public Component {
 public:
  float ElementSize = 100;  // a row's height, or width in a list that goes sideways
  Ref<Scroll> scrollRect;
  std::vector<Card> scrollListData;
  std::vector<Ref<CardListElement>> activeElements;  // in the order in which they are seen
  int lastCulledAbove = -1;

  void UpdateUI();
  SCENE_CLASS(PooledScrollRect)

 protected:
  void enabled() override;

 private:
  void scrolled();
  int rows() const { return int(scrollListData.size()); }
  void rebuild(int count);
  int rows_then_ = -1;  // at the last update
};

}  // namespace game
