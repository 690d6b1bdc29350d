// How a player is shown: his emblem on his side's colour, and his country's flag.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

class LogoHolder_C : public Component {
 public:
  Ref<Picture> inset, logo, flag;

  void UpdateLogo(int jersey, int emblem, const std::string& country);
  void UpdateLogoWithEmblem(int jersey, int emblem, const std::string& country) { UpdateLogo(jersey, emblem, country); }
  void UpdateLogoRandomly(const std::string& picture, const std::string& country);  // no country: none is known yet

  SCENE_CLASS(LogoHolder_C)

 private:
  void show(const std::string& picture, const std::string& country, float size);
};
