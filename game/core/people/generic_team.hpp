// The look of a team by a small number: jersey, emblem and two colours.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/texture.hpp"

namespace game {

struct GenericTeamData {
  int index = 0;
  Color primaryColor, secondaryColor;
};

// Jerseys are 0 to 20; 0 is the default kit. With the character's number on it, if one is given.
TexturePtr jersey_texture(int jersey, int character = -1);
std::string shirt_number(int character);  // the picture that is put over a jersey

class GenericTeam : public Component {
 public:
  static Ref<GenericTeam>& instance;
  static const std::array<GenericTeamData, 10> genericTeamData;

  std::string GetTeamLogo(int index) const;  // a picture; empty if there is no such emblem
  const Color& GetPrimaryColor(int index) const { return genericTeamData.at(index).primaryColor; }
  const Color& GetSecondaryColor(int index) const { return genericTeamData.at(index).secondaryColor; }

  // ---- promised: the game itself calls none of these
  TexturePtr GetTeamJersy(int index) const { return jersey_texture(index); }

  SCENE_CLASS(GenericTeam)

 protected:
  void created() override;
};

}  // namespace game
