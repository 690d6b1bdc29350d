#include "game/social/logo_holder_c.hpp"

#include "game/characters/color_data.hpp"
#include "game/core/asset_provider.hpp"

SCENE_FIELDS(LogoHolder_C, inset, logo, flag)

namespace {
std::string flag_of(const std::string& country) {
  return AssetProvider::Instance ? AssetProvider::Instance->globalScriptable.countryData.GetCountryFlagSprite(country)
                                 : "ui/flag_IN";
}
}  // namespace

void LogoHolder_C::UpdateLogo(int jersey, int emblem, const std::string& country) {
  show("ui/emblem_" + std::to_string(emblem), country, 1);
  inset->color = ColorData::GetTeamColor(jersey);
}
void LogoHolder_C::UpdateLogoRandomly(const std::string& picture, const std::string& country) {
  show(picture, country, country.empty() ? 1 : 1.4f);  // a face fills the badge
}
void LogoHolder_C::show(const std::string& picture, const std::string& country, float size) {
  logo->picture = picture;
  logo->node().local.scale = {size, size, 1};
  flag->node().activate(!country.empty());
  flag->picture = flag_of(country);
}
