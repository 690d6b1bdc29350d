// Fills scenes/cards and scenes/recovery_slot, which show all cards, rows and tiles in each of their states.
#pragma once
#include "engine/engine.hpp"

namespace game {

class CharacterListEntry;
class CharCardGeneric_C;
class CharCardTeam_C;
class ChestCharCard_C;
class ChestCharCardSelected_C;
class GenereicCategoryHolder;
class RecoverySlot_C;

class CardParts : public Component {
 public:
  std::vector<Ref<ChestCharCard_C>> cards, chosenCards;
  std::vector<Ref<ChestCharCardSelected_C>> overlays;  // one for each chosen card
  std::vector<Ref<CharCardGeneric_C>> matchCards;
  std::vector<Ref<CharCardTeam_C>> teamCards;
  std::vector<Ref<CharacterListEntry>> rows;
  std::vector<Ref<GenereicCategoryHolder>> tiles;
  SCENE_CLASS(CardParts)

 protected:
  void started() override;

 private:
  void show_overlays();  // call when the cards have their places
};

class RecoverySlotParts : public Component {
 public:
  std::vector<Ref<RecoverySlot_C>> slots;  // the last one stays free
  SCENE_CLASS(RecoverySlotParts)

 protected:
  void started() override;
};

}  // namespace game
