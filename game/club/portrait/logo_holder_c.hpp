// Shows a player: an emblem in the side's colour or the player's picture, on the badge of a level, with the flag of the
// country.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class LogoHolder_C : public Component {
 public:
  Ref<Picture> logoBg, logoInset, logo, country, fbProfilePic;
  Ref<Rect> logoRt;
  Ref<Node> upgradeBadge;
  int widthHeight_100 = 100, widthHeight_50 = 50;

  // `picture`: the player's own, if there is one. An emblem that the player has chosen takes its place.
  void UpdateLogo(int jersey, int emblem, const std::string& countryCode, const TexturePtr& picture = {},
                  bool isOwn = false);
  void UpdateLogoRandomly(const std::string& picture, const std::string& countryCode);  // empty country: not known yet
  void IsBadgeVisible(bool visible) { upgradeBadge->activate(visible); }

  // ---- promised: the game itself calls none of these
  void UpdateLogoWithFBImage(int jersey, int emblem, const std::string& countryCode, const std::string& emblemPicture,
                             const TexturePtr& picture, bool isOwn);
  void UpdateLogoWithEmblem(int jersey, int emblem, const std::string& countryCode) {
    UpdateLogo(jersey, emblem, countryCode);
  }
  Node& logoObj() const { return logo->node(); }

  SCENE_CLASS(LogoHolder_C)

 private:
  void switch_to_picture(bool picture);
  void show_emblem(const std::string& picture, float size = 1);
  void show_picture(const TexturePtr& picture);
  void show_badge_and_flag(const std::string& countryCode);
};

}  // namespace game
