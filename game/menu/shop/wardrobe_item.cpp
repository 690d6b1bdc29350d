#include "game/menu/shop/wardrobe_item.hpp"

#include "game/core/people/card_pictures.hpp"
#include "game/menu/cards/inventory_character_controller.hpp"
#include "game/menu/social/profile_holder_c.hpp"

namespace game {

SCENE_FIELDS(GenereicCategoryHolder, itemCanvas, BGImage, itemImage, highlightImage, selectedImage, lockedImage,
             BuyButton, equipButton, priceText, &GenereicCategoryHolder::OnClick, &GenereicCategoryHolder::BuyItem,
             &GenereicCategoryHolder::EquipItem)
SCENE_FIELDS(EmojiCustomizationPrefab, emojiImages)

const std::string& Category::GetRaritySprite(Rarity rarity) const {
  constexpr std::size_t rarity_indices[]{0, 3, 1, 2};  // indexed by Rarity
  return RarityBGImage.at(rarity_indices[std::size_t(rarity)]);
}

void GenereicCategoryHolder::AssignDataToHolder(const PurchasableItemStruct& item, const std::string& picture) {
  customizationCategoryType = item.category;
  ItemtID = item.itemID;
  rarity = item.rarity;
  resourceType = item.resourceType;
  price = item.Cost;
  itemImage->picture = picture;
  if (!item.name.empty()) node().name = item.name;
  if (item.category != PurchasableType::Emoji) BGImage->picture = rarity_card(rarity);
  priceText->text = std::to_string(price);
  CheckingStateOfItems();
}

bool GenereicCategoryHolder::isUnlocked() const {
  return std::ranges::count(
      CustomizationScreen_C::GetUnlockedCategoryListFromPurchasableType(customizationCategoryType), ItemtID);
}
bool GenereicCategoryHolder::is_in_welcome_pack() const {
  struct {
    PurchasableType category;
    int item;
  } constexpr pack[]{{PurchasableType::Character, 21}, {PurchasableType::Jersey, 0}, {PurchasableType::Shoes, 9}};
  return std::ranges::any_of(pack, [&](auto& item_in_pack) {
    return item_in_pack.category == customizationCategoryType && item_in_pack.item == ItemtID;
  });
}
bool GenereicCategoryHolder::ValidateEquipedItem() const {
  using enum PurchasableType;
  const auto type = customizationCategoryType;
  return (type == Jersey || type == Shoes || type == Emblems) && CustomizationScreen_C::selected_of(type) == ItemtID;
}

void GenereicCategoryHolder::CheckingStateOfItems() {
  lockedImage->activate(!isUnlocked());
  selectedImage->activate(customizationCategoryType != PurchasableType::Character &&
                          CustomizationScreen_C::selected_of(customizationCategoryType) == ItemtID);
}

// ---- touches

void GenereicCategoryHolder::OnClick() {
  auto screen = CustomizationScreen_C::instance;
  if (!screen) return;
  CustomizationScreen_C::clickedItemID = ItemtID;
  screen->UpdateCustomizationListItemsState();
  screen->rewardPackPurchaseButton->node().activate(false);
  using enum PurchasableType;
  if (customizationCategoryType == Emblems) screen->SetHighlightImage(itemImage->picture);
  else if (customizationCategoryType == Emoji) screen->SetHighlightImageForEmoji(ItemtID);
  else if (auto figure = InventoryCharacterController::instance)
    figure->UpdateModelCharacter(customizationCategoryType, ItemtID);
  update_screen_buttons();
  screen->DisableButtonsForItemCards();
  if (customizationCategoryType == Emblems) {  // the emblem replaces the player's profile picture
    PlayerDataInfo::SetPlayerClickedEmblem(false);
    if (ProfileHolder_C::instance) ProfileHolder_C::instance->UpdateProfileHolderLocally();
  }
  if (customizationCategoryType == Emoji) return highlightImage->activate(true);
  if (!equipButton->shown() || !BuyButton->shown()) SetButtonsState();
  const bool was_highlighted = CustomizationScreen_C::highlighterID == ItemtID;
  CustomizationScreen_C::highlighterID = was_highlighted ? -1 : ItemtID;
  UpdateCanvasState(!was_highlighted);
}

void GenereicCategoryHolder::update_screen_buttons() const {
  auto screen = CustomizationScreen_C::instance;
  if (CustomizationScreen_C::GetUnlockedCategoryListFromPurchasableType(customizationCategoryType).empty()) return;
  const bool is_owned = isUnlocked(), is_character = customizationCategoryType == PurchasableType::Character;
  if (!is_character && CustomizationScreen_C::selectedItemID == ItemtID) {
    screen->SetDataToEquipButton(customizationCategoryType, ItemtID);
    screen->ClosePriceButton();
    screen->UpdateEquipButton(true);
  } else if (is_owned) {
    screen->UpdateEquipButton(is_character);
    if (!is_character) screen->SetDataToEquipButton(customizationCategoryType, ItemtID);
    screen->ClosePriceButton();
  } else {
    screen->UpdateEquipButton(false);
    screen->EquipButton->node().activate(false);
    if (is_in_welcome_pack()) screen->OnClickRewardpackItems();
    else screen->SetDataToPriceButton(price, resourceType, customizationCategoryType, ItemtID, rarity);
  }
}

void GenereicCategoryHolder::SetButtonsState() {
  isButtonClicked = !isButtonClicked;
  if (isUnlocked()) equipButton->activate(!ValidateEquipedItem() && isButtonClicked);
  else
    BuyButton->activate(!BuyButton->shown() && isButtonClicked && !is_in_welcome_pack() &&
                        CustomizationScreen_C::is_loaded());
}

// ---- the tile's own buttons do the same as the screen's

void GenereicCategoryHolder::BuyItem() { CustomizationScreen_C::instance->OnClickPriceButton(); }
void GenereicCategoryHolder::EquipItem() {
  CustomizationScreen_C::instance->OnClickEquipButton();
  equipButton->activate(false);
}

void GenereicCategoryHolder::OnClickOtherItem() {
  lockedImage->activate(true);
  selectedImage->activate(false);
  BuyButton->activate(false);
  highlightImage->activate(false);
  UpdateCanvasState(false);
}
void GenereicCategoryHolder::DisableButtons() {
  BuyButton->activate(false);
  equipButton->activate(false);
  UpdateCanvasState(false);
  if (CustomizationScreen_C::clickedItemID != ItemtID) isButtonClicked = false;
}
void GenereicCategoryHolder::UpdateCanvasState(bool is_highlighted) {
  if (customizationCategoryType == PurchasableType::Emoji) return;
  isHighlighterOn = is_highlighted;
  highlightImage->activate(is_highlighted);
  itemCanvas->order = is_highlighted ? 2 : 0;
}

void EmojiCustomizationPrefab::SetSpritesToImages(const std::vector<std::string>& pictures) {
  for (std::size_t i = 0; i < std::min(pictures.size(), emojiImages.size()); ++i) emojiImages[i]->picture = pictures[i];
}

}  // namespace game
