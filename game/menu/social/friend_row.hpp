// ElementScript: a friend's row with name, status and a button that invites the friend to a match. Touching the row
// shows further actions.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/portrait/logo_holder_c.hpp"

namespace game {

class SocialHub_M;

class ElementScript : public Component {
 public:
  Ref<Label> serialNumberText, nameText, rankText, stateText;
  Ref<Picture> statusImage;
  Ref<LogoHolder_C> logoHolder;
  Ref<Node> normalView, selectedView;
  Ref<Button> playButton;
  Ref<Picture> quiet;  // background of the closed row; darker while the friend is away
  Ref<Mask> Main_mask;

  // promised: PlayerRank and playerExpLevel are never read
  std::string Name, PlayerRank, country_flag, Status, playerExpLevel;
  int rID = 0, Emblem = 0, jersey_id = 0;
  Ref<Node> row_node() const { return node().parent(); }  // the node that the list holds
  int RID() const { return rID; }
  void RID(int rid) { rID = rid; }

  void SetDetails(const Ref<SocialHub_M>& model, int serialNumber, const std::string& playerRank,
                  const std::string& name, int rid, const std::string& country, int emblem, const std::string& status,
                  int jersey, const std::string& experience, const std::string& fbID, int medium);
  void SetStatus(const std::string& status);
  void UpdateSerielNumber(int serialNumber);
  void ScaleMask();
  void show_selected(bool is_selected);

  void OnClickFriendBg();
  void OnClose();
  void OnPlayButtonClick();
  void OnRemoveButtonClick();  // opens a confirmation
  void OnRemove();
  void OnViewProfileButtonClick();

  SCENE_CLASS(ElementScript)

 private:
  Ref<SocialHub_M> socialHub_M;
};

}  // namespace game
