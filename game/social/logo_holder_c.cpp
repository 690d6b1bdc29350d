#include "game/social/logo_holder_c.hpp"
#include "game/characters/color_data.hpp"
#include "game/core/asset_provider.hpp"

namespace {
std::string flag_of(const std::string& country) {
  return AssetProvider::Instance ? AssetProvider::Instance->globalScriptable.countryData.GetCountryFlagSprite(country) : "ui/flag_IN";
}
}  // namespace

void LogoHolder_C::UpdateLogo(int jersey, int emblem, const std::string& country) {
  inset->color = ColorData::GetTeamColor(jersey);
  logo->picture = "ui/emblem_" + std::to_string(emblem);
  flag->picture = flag_of(country);
}
void LogoHolder_C::UpdateLogoRandomly(const std::string& picture, const std::string& country) {
  logo->picture = picture;
  flag->picture = flag_of(country);
}
