// What a player wears and shows: the item in use of each kind. A missing one reads as the first item.
#pragma once
#include <vector>

#include "engine/storage/json.hpp"

struct CustomizationSetting {
  enum Slot { Jersey, Shoes, Emoji, Celebration, Emblems };
  std::vector<int> selectedId;
  JSON_FIELDS(selectedId)

  int selected(Slot slot) const { return std::size_t(slot) < selectedId.size() ? selectedId[slot] : 0; }
  int GetSelectedJerseyId() const { return selected(Jersey); }
  int GetSelectedShoesId() const { return selected(Shoes); }
  int GetSelectedEmojiId() const { return selected(Emoji); }
  int GetSelectedCelebrationId() const { return selected(Celebration); }
  int GetSelectedEmblemsId() const { return selected(Emblems); }
};
