// The look of a team by a small number: jersey, emblem and two colours.
#pragma once
#include "engine/engine.hpp"
#include "engine/render/texture.hpp"

struct GenericTeamData {
  int index = 0;
  Color primaryColor, secondaryColor;
};

TexturePtr jersey_texture(int jersey);  // 0 to 20; 0 is the default kit

class GenericTeam : public Component {
 public:
  static inline Ref<GenericTeam>& instance = initially();
  static const std::array<GenericTeamData, 10> genericTeamData;

  std::string GetTeamLogo(int index) const;  // a picture; an emblem that there isn't reads as the first
  TexturePtr GetTeamJersy(int index) const { return jersey_texture(index); }
  const Color& GetPrimaryColor(int index) const { return genericTeamData.at(index).primaryColor; }
  const Color& GetSecondaryColor(int index) const { return genericTeamData.at(index).secondaryColor; }

  SCENE_CLASS(GenericTeam)

 protected:
  void created() override;
};
