// The menu's panels: a horizontal strip, the bottom bar that selects a panel, and the top bar. A panel's content is
// activated late, behind a placeholder, so that the strip scrolls smoothly.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/strip.hpp"

namespace game {

class MainMenuNavigationButton_C;

class MainMenu_C : public Component {
 public:
  enum Panel { cards = 1, dashboard, social, events };  // place 0 stays empty
  static Ref<MainMenu_C>& instance;
  static int& currentScreenIndex;
  static int& previousScreenIndex;

  Ref<Strip> scrollView;
  std::vector<Ref<Node>> paneltrasform;  // one for each panel; its second child is the content
  Ref<Node> dummy_CardScreenObj, dummy_DashboardObj, dummy_SocialhubObj, dummy_EventObject;  // placeholders
  Ref<Node> dummy_CardScreenLoadingObj, dummy_SoialHubScreenLoadingObj;                      // spinners
  Ref<Node> topBar, clickBlocker;  // clickBlocker only catches touches; it has nothing to do with ClickBlocker_C
  Ref<Canvas> bottomNavBarCanvas;
  Ref<Rect> HighlightImage;
  std::array<Ref<MainMenuNavigationButton_C>, 4> buttons;  // inventory, dashboard, leader board, events
  Template _InventoryCharacterController;
  Ref<Node> InventoryCharacterControllerObj;
  RealTime screenOpenWaitTime = 400ms;

  // ---- the bottom bar
  void GoToInventory();
  void GoToShop();      // the wardrobe, a tab of the cards panel
  void show_line_up();  // the other tab
  void leave_shop();
  void GoToDashboard();
  void GoToLeaderboard();
  void GoToEvents();

  // ---- after a swipe: the strip has moved already
  void swiped_to(int panel);
  void OnSwipedToInventory();
  void OnSwipeSocialHUb();
  void OnSwipedToEvents();

  // ---- back to the dashboard
  void ForceScrollToDashboardOnStart();
  void PrepareMainMenuScrollRect();
  void GetScrollBackToDashBoardpanel();
  void GoToDashboardFromPopUps();  // the strip doesn't move

  bool isCurrentScreenIsDashBoard() const { return currentScreenIndex == dashboard; }
  Ref<Node> GetPanelTrasform(int panel) const { return paneltrasform.at(std::size_t(panel - cards)); }
  Ref<Node> content(int panel) const { return GetPanelTrasform(panel)->child(1); }
  void SetBottomNavBarCanvasSortingOrder(bool overrides);
  void update_bar_order(bool is_panel_uncovered);  // in front of the cards, but behind a screen that covers the panel
  void UpdateClickBlockerState(bool shown) {
    clickBlocker->activate(shown);
    scrollView->draggable = !shown;
  }
  void UpdateTopBarState(bool shown) { topBar->activate(shown); }
  void UpdatePositionOfHighlightImage(float x);
  void CreateCharacterInventory();

  // ---- promised: the game itself calls none of these
  Ref<Node> GetScrollViewTransform() const { return &scrollView->node(); }

  SCENE_CLASS(MainMenu_C)

 protected:
  void created() override;
  void started() override;

 private:
  bool enter_panel(Panel panel);   // false if it was open already
  void select_panel(Panel panel);  // updates its button, the highlight and the top bar
  void jump_to_dashboard();        // without scrolling
  void OnScreenClose();
  void start_spinner(Tween& spinner, const Ref<Node>& node);
  Task<> ActivateTacticeScreenObject(bool shown, bool placeholder);
  Task<> ActivateSocialHubScreenObject(bool placeholder);
  Task<> show_dashboard_content(bool shown);
  std::stop_source cardScreenCancelationTokenSoure, socialHubCancelationTokenSoure;
  Tween dummy_CardScreenLoadingObjTween, dummy_SocialHubLoadingObjTween;
};

}  // namespace game
