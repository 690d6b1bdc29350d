// A match India v Pakistan. The button is only shown to players from these two countries.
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
  Ref<Label> price;    // the entry fee, as on the PLAY button
  Ref<Label> against;  // opponent's country

  void CheckForCountryMode();
  void OnReceivedMyCountry();
  void OnClickCountryMode();
  SCENE_CLASS(CountryMode_C)

 protected:
  void created() override;
  void update() override;

 private:
  void show_for_country(const std::string& country);
};

}  // namespace game
