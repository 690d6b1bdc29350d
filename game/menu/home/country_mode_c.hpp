// A match of one country against another. Only players of two countries have it.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class CountryMode_C : public Component {
 public:
  static Ref<CountryMode_C>& instance;
  std::string myCountry;
  bool IsCountryModeTesting = false;
  Ref<Node> button;
  Ref<Label> price;    // as PLAY has it
  Ref<Label> against;  // whom

  void CheckForCountryMode();
  void OnReceivedMyCountry();
  void OnClickCountryMode();
  SCENE_CLASS(CountryMode_C)

 protected:
  void created() override;
  void update() override;

 private:
  void show_for(const std::string& country);
};

}  // namespace game
