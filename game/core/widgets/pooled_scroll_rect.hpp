// A long list with only as many rows as are visible. While it scrolls, the rows are moved and filled again.
#pragma once
#include "engine/engine.hpp"
#include "engine/storage/json.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

struct Card {
  std::string cardNumber, cardName, cardLogo;  // the last one is a picture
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
  float ElementSize = 100;  // a row's height, or its width in a horizontal list
  Ref<Scroll> scrollRect;
  std::vector<Card> scrollListData;
  std::vector<Ref<CardListElement>> activeElements;  // in visible order
  int lastCulledAbove = -1;                          // promised: never read

  void UpdateUI();
  SCENE_CLASS(PooledScrollRect)

 protected:
  void enabled() override;

 private:
  void on_scroll();
  int row_count() const { return int(scrollListData.size()); }
  void rebuild(int count);
  int last_row_count_ = -1;  // at the last update
};

}  // namespace game
