// The items that a player wears, one for each category. A missing entry is logged and read as item 0.
#pragma once
#include <vector>

#include "engine/storage/json.hpp"

namespace game {

struct CustomizationSetting {
  enum Slot { Jersey, Shoes, Emoji, Celebration, Emblems };
  std::vector<int> selectedId;
  JSON_FIELDS(selectedId)

  int GetSelectedJerseyId() const { return selected(Jersey, "GetSelectedJerseyId,exception "); }
  int GetSelectedShoesId() const { return selected(Shoes, "GetSelectedShoesId exception "); }
  int GetSelectedEmblemsId() const { return selected(Emblems, "GetSelectedEmblemsId,exception "); }

  void reset_unknown_items();  // call for data of another player; unknown IDs become 0

  // ---- promised: the game itself calls none of these
  int GetSelectedEmojiId() const { return selected(Emoji, "GetSelectedEmojiIdexception "); }
  int GetSelectedCelebrationId() const { return selected(Celebration, "GetSelectedCelebrationId,exception "); }

 private:
  int selected(Slot slot, const char* caller) const;
};

}  // namespace game
