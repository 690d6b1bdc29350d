// GenereicCategoryHolder: a tile of the wardrobe, with a picture on the colour of its rarity and a price or a mark.
// CustomizationScreen_C handles touches and knows what the player owns.
#pragma once
#include "game/menu/shop/customization_screen_c.hpp"

namespace game {

class GenereicCategoryHolder : public Component {
 public:
  PurchasableType customizationCategoryType = PurchasableType::Jersey;
  Ref<Canvas> itemCanvas;
  Ref<Picture> BGImage, itemImage;
  Ref<Node> highlightImage, selectedImage, lockedImage, BuyButton, equipButton;
  Ref<Label> priceText;
  int ItemtID = 0, price = 0;
  Rarity rarity{};
  ResourceType resourceType = ResourceType::GEM;
  bool isButtonClicked = false, isHighlighterOn = false;  // promised: isHighlighterOn is never read
  bool isUnlocked() const;                                // read from the list of owned items

  void AssignDataToHolder(const PurchasableItemStruct& item, const std::string& picture);
  void CheckingStateOfItems();  // updates lock and mark
  void OnClick();
  void OnClickOtherItem();
  void BuyItem();
  void EquipItem();
  void DisableButtons();
  void UpdateCanvasState(bool is_highlighted);
  bool ValidateEquipedItem() const;

  // ---- promised: the game itself calls none of these
  void ResetBuyButton() { BuyButton->activate(false); }

  SCENE_CLASS(GenereicCategoryHolder)

 private:
  bool is_in_welcome_pack() const;
  void update_screen_buttons() const;
  void SetButtonsState();
};

class EmojiCustomizationPrefab : public Component {  // a tile with a pack of emojis
 public:
  std::vector<Ref<Picture>> emojiImages;
  void SetSpritesToImages(const std::vector<std::string>& pictures);
  SCENE_CLASS(EmojiCustomizationPrefab)
};

struct Category {  // a list of tiles: their template, parent and backgrounds
  Template categoryHolder;
  Ref<Node> ScrollViewContents;
  std::vector<std::string> RarityBGImage;  // common, epic, legendary, rare
  const std::string& GetRaritySprite(Rarity rarity) const;
};

}  // namespace game
