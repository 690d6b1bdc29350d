// The countries of the players. An unknown code means the default country, IN.
#pragma once
#include <string>
#include <vector>

#include "game/core/table.hpp"

namespace game {

struct CountryDataStruct {
  std::string countryCodes, countryFlags, countryNames;  // "IN", its flag's picture, "India"
  TABLE_ROW(countryCodes, countryFlags, countryNames)
};

struct CountryData {
  std::vector<CountryDataStruct> countryDataStructs;
  std::string GetCountryFlagSprite(const std::string& countryCode) const;
  std::string GetCountryName(const std::string& countryCode) const;
  CountryDataStruct GetDefaultCountry() const { return find("IN"); }

 private:
  CountryDataStruct find(const std::string& code) const;  // empty if there is none
};

}  // namespace game
