// The router of the menu's screens. For now it starts matches and takes the player back.
#pragma once
#include "engine/engine.hpp"

enum class ScreenType { None, Dashboard = 3, MatchMaking = 4 };

class NavigationManager : public Component {
 public:
  static inline Ref<NavigationManager>& instance = initially();
  ScreenType currentScreen = ScreenType::Dashboard;
  ScreenType previousScreen = ScreenType::None;
  Ref<Node> loadingView;  // covers the menu while a match is loading

  void StartMatchKrt(bool showLoadingScreen = false);
  void FinishLoadingNextScene();
  void JoinZoneServer();
  void GoToMainMenu();
  bool IsComingFromdevarurAduScene() const;  // after a match or the tutorial
  void ShowLoadingScreen();
  void ShowNomralLoadingScreen(bool isComingFromGameOver);
  void SetCurrectScreen(ScreenType screen);

  void created() override { instance = this; }
  SCENE_CLASS(NavigationManager)
};
