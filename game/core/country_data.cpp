#include "game/core/country_data.hpp"

namespace game {

CountryDataStruct CountryData::find(const std::string& code) const {
  const auto found = std::ranges::find(countryDataStructs, code, &CountryDataStruct::countryCodes);
  return found == countryDataStructs.end() ? CountryDataStruct() : *found;
}

std::string CountryData::GetCountryFlagSprite(const std::string& countryCode) const {
  const auto flag = find(countryCode).countryFlags;
  return flag.empty() ? GetDefaultCountry().countryFlags : flag;
}

std::string CountryData::GetCountryName(const std::string& countryCode) const {
  const auto name = find(countryCode).countryNames;
  return name.empty() ? GetDefaultCountry().countryNames : name;
}

}  // namespace game
