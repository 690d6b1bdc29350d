/*
 * Shows the jerseys as tiles and the chosen one on a figure. The tiles are made once from the
 * pictures and the item data; each opening then sets the tab, marks the tiles and dresses the
 * figure in what is in use. Selection, open tab and tile list are class-wide, so they outlive a
 * single opening, and the tiles call back into this class to change the buttons and the highlight.
 */
#include "game/cards/customization_screen_c.hpp"

#include "engine/script/calls.hpp"
#include "game/cards/custom_category_object.hpp"
#include "game/cards/genereic_category_holder.hpp"
#include "game/cards/inventory_character_controller.hpp"

SCENE_FIELDS(CustomizationScreen_C, ScrollViewContents, categoryHolder, HighlightImage, PriceButton, EquipButton,
             priceText, EquipButtonText, PriceButtonResourceTypeImage, figure,
             &CustomizationScreen_C::OnClickPriceButton, &CustomizationScreen_C::OnClickEquipButton)
SCRIPT_CALLS(CustomizationScreen_C, &CustomizationScreen_C::jerseySelectedID, &CustomizationScreen_C::shoesSelectedID,
             &CustomizationScreen_C::emojiSelectedID, &CustomizationScreen_C::emblemsSelectedID,
             &CustomizationScreen_C::jerseyUnlockedItemsList, &CustomizationScreen_C::clickedItemID)

void CustomizationScreen_C::created() {
  // The first screen stays the instance; a later one doesn't replace it.
  if (!instance) instance = this;
}

// ---- tiles, once for each menu

void CustomizationScreen_C::PopulateAllItems() {
  // Runs on each call, even without a screen, because the selected ids are needed elsewhere too.
  take_inventory();
  // Children in the holder mean that the tiles were made before; a second run would double them.
  if (!instance || instance->ScrollViewContents[0]->child_count()) return;
  // The list is class-wide and may still hold references to tiles that are gone.
  std::erase_if(PurchasableItemList, [](auto& tile) { return !tile; });
  const auto& pictures = CustomCategoryObject::asset();
  const auto& items = PlayerCustomizationData::instance().JerseyDataList;
  for (int i = 0; i < pictures.GetCardLength(int(PurchasableType::Jersey)); ++i) {
    auto tile =
        make(instance->categoryHolder, instance->ScrollViewContents[0])->find("Item")->get<GenereicCategoryHolder>();
    // Picture and item are paired by index, so there must be an item for each picture.
    tile->AssignDataToHolder(items.at(std::size_t(i)), pictures.GetCardImage(int(PurchasableType::Jersey), i));
    PurchasableItemList.push_back(tile);
  }
}

// Calls back for the living tiles of one category; tiles of other tabs are left alone.
template <class Call>
static void each_tile(PurchasableType category, Call call) {
  for (auto& tile : CustomizationScreen_C::PurchasableItemList)
    if (tile && tile->customizationCategoryType == category) call(*tile);
}

// ---- open and closed

void CustomizationScreen_C::PrepareCustomizationScreen() {
  // Set first, since the tile updates and the equip button below go by the open tab.
  purchasableTypeTabOpened = PurchasableType::Jersey;
  // Begins with the jersey in use as both selected and clicked, so the screen opens on what is
  // worn.
  selectedItemID = clickedItemID = jerseySelectedID;
  highlighterID = -1;
  HighlightImage->node().activate(false);
  UpdateCustomizationListItemsState();
  DisableButtonsForItemCards();
  ClosePriceButton();
  UpdateEquipButton(true);
  // Without a controller the screen still opens, only the figure isn't renewed.
  if (auto worn = InventoryCharacterController::instance) {
    worn->ShowCharacterModel();
    worn->SHowGroundModel(true);
    worn->UpdateCharacterShoeMesh(shoesSelectedID);
    worn->UpdateCharacterJerseyTexture(jerseySelectedID);
    // Taken after shoes and jersey are put on the model.
    figure->texture = worn->picture();
  }
  AnalyticsManager::RecordEvent("Shop_Open");
}
void CustomizationScreen_C::OnCloseCustomizationScreen() {
  clickedItemID = 0;
  if (auto worn = InventoryCharacterController::instance) worn->HideCharacterModel(), worn->SHowGroundModel(false);
}
void CustomizationScreen_C::EventShopClose() { AnalyticsManager::RecordEvent("Shop_Close"); }

// ---- what its tiles ask for

void CustomizationScreen_C::UpdateCustomizationListItemsState() {
  each_tile(purchasableTypeTabOpened, [](GenereicCategoryHolder& tile) {
    tile.OnClickOtherItem();
    tile.CheckingStateOfItems();
  });
}
void CustomizationScreen_C::DisableButtonsForItemCards() {
  // Emoji tiles are left as they are.
  if (purchasableTypeTabOpened == PurchasableType::Emoji) return;
  each_tile(purchasableTypeTabOpened, [](GenereicCategoryHolder& tile) { tile.DisableButtons(); });
}
void CustomizationScreen_C::SetHighlightImage(const std::string& picture) {
  HighlightImage->picture = picture;
  HighlightImage->node().activate(true);
}

void CustomizationScreen_C::UpdateEquipButton(bool equipped) {
  const bool characters = purchasableTypeTabOpened == PurchasableType::Character;
  // Hidden in one case only: a character who isn't owned. For a jersey the button shows either
  // way, reading "Equipped" or "Equip".
  EquipButton->node().activate(equipped || !characters);
  EquipButton->usable = false;  // nothing can be chosen yet
  EquipButtonText->text = !equipped ? "Equip" : characters ? "Purchased" : "Equipped";
}

// ---- buying and choosing come with the shop

void CustomizationScreen_C::SetHighlightImageForEmoji(int) {}
// Only price and currency are used. Whatever isn't COIN gets the gem picture.
void CustomizationScreen_C::SetDataToPriceButton(int price, ResourceType currency, PurchasableType, int, Rarity) {
  priceText->text = std::to_string(price);
  PriceButtonResourceTypeImage->picture = currency == ResourceType::COIN ? "ui/coin" : "ui/gem";
}
void CustomizationScreen_C::ClosePriceButton() { PriceButton->activate(false); }
void CustomizationScreen_C::SetDataToEquipButton(PurchasableType, int) {}
void CustomizationScreen_C::OnClickPriceButton() {}
void CustomizationScreen_C::OnClickEquipButton() {}
void CustomizationScreen_C::OnClickRewardpackItems() { ClosePriceButton(); }
