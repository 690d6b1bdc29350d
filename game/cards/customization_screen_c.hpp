// What the player owns to wear and to show, and which of it is in use: known here class-wide, with or without a screen.
// The screen itself lets him look at the items on a figure.
#pragma once
#include <map>

#include "engine/ui/widgets.hpp"
#include "game/analytics/services.hpp"
#include "game/characters/player_customization_data.hpp"
#include "game/player/player_data_info.hpp"

class GenereicCategoryHolder;

struct WelcomePackStruct {
  std::string EmailId, WelcomePack;  // the latter "0": not bought
};

class CustomizationScreen_C : public Component {
 public:
  static inline Ref<CustomizationScreen_C>& instance = initially();

  // ---- what he owns. These are the lists of the player data store, under another name: add only what is missing.
  // Who is in the collection, the roster knows; the characters here are those that the shop counts as sold.
  static inline std::vector<int>& characterUnlockedItemsList = initially();
  static inline std::vector<int>& jerseyUnlockedItemsList = PlayerDataInfo::respPurchaseItem.jersey.id;
  static inline std::vector<int>& shoesUunlockedItemsList = PlayerDataInfo::respPurchaseItem.shoes.id;
  static inline std::vector<int>& emojiUnlockedItemsList = PlayerDataInfo::respPurchaseItem.emoji.id;
  static inline std::vector<int>& celebrationUnlockedItemsList = PlayerDataInfo::respPurchaseItem.celebration.id;
  static inline std::vector<int>& emblemsUnlockedItemsList = PlayerDataInfo::respPurchaseItem.emblems.id;
  static std::vector<int>& unlockedItemsList() {  // of the open tab
    return GetUnlockedCategoryListFromPurchasableType(purchasableTypeTabOpened);
  }

  // ---- what is in use
  static inline int& characterSelectedID = initially(0);
  static inline int& jerseySelectedID = initially(0);
  static inline int& shoesSelectedID = initially(0);
  static inline int& emojiSelectedID = initially(0);
  static inline int& celebrationSelectedID = initially(0);
  static inline int& emblemsSelectedID = initially(0);
  static inline int& selectedItemID = initially(0);  // in the open tab, like the next two
  static inline int& clickedItemID = initially(0);
  static inline int& highlighterID = initially(-1);  // none
  static inline PurchasableType& purchasableTypeTabOpened = initially(PurchasableType::Character);

  static inline std::vector<Ref<GenereicCategoryHolder>>& PurchasableItemList = initially();  // all tiles there are
  static inline WelcomePackStruct& welcomePackStruct = initially();
  static inline bool& wasInfiniteCardsPurchased = initially(false);
  static inline bool& wasDoubleXPPurchased = initially(false);
  static inline std::map<std::string, std::string>& parameters = initially();  // of the event that is told next

  static void ResetAllList();
  static std::vector<int>& GetUnlockedCategoryListFromPurchasableType(PurchasableType category);
  static int& selected_of(PurchasableType category);
  static void SetSelectedCategoryItemFromPurchasableType(PurchasableType category) {
    selected_of(category) = selectedItemID;
  }
  static void SetDataToPlayerDataInfo(PurchasableType category);  // after the server has confirmed a change
  static bool GetPurchaseStatusOfCharacter(int character);
  static PurchasableType GetPurchasableTypeFromString(const std::string& text);
  static const char* GetResourceTypeStringFromEnum(ResourceType type) {
    return type == ResourceType::COIN ? "coin" : "gem";
  }
  static void own(PurchasableType category, int item);  // adds it if it is missing
  static void take_inventory();                         // what is in use, as the player data store has it

  // ---- the screen
  std::vector<Ref<Node>> ScrollViewContents;  // the tiles' holders, by tab
  Template categoryHolder;
  Ref<Picture> HighlightImage, figure;  // the second: what the figure's camera sees
  Ref<Node> PriceButton;
  Ref<Button> EquipButton;
  Ref<Label> priceText, EquipButtonText;
  Ref<Picture> PriceButtonResourceTypeImage;

  static void PopulateAllItems();
  void PrepareCustomizationScreen();
  void OnCloseCustomizationScreen();
  static void EventShopClose();

  // for its tiles
  void UpdateCustomizationListItemsState();
  void DisableButtonsForItemCards();
  void SetHighlightImage(const std::string& picture);
  void SetHighlightImageForEmoji(int pack);
  void SetDataToPriceButton(int price, ResourceType currency, PurchasableType category, int item, Rarity rarity);
  void ClosePriceButton();
  void UpdateEquipButton(bool equipped);
  void SetDataToEquipButton(PurchasableType category, int item);
  void OnClickPriceButton();
  void OnClickEquipButton();
  void OnClickRewardpackItems();

  SCENE_CLASS(CustomizationScreen_C)

 protected:
  void created() override;
};
