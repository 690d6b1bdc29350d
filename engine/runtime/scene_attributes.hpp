// Finds out what a scene will need, before it begins.
#pragma once
#include <optional>
#include <set>
#include <string>
#include <string_view>

namespace rt {

// All values of an attribute, as in material="grass", in a file and the files that it needs. Hidden nodes are left out,
// except one named `hidden_name`. Nothing: some of the files haven't been read yet.
std::optional<std::set<std::string>> attribute_values_in(const std::string& file, const char* attribute,
                                                         std::string_view hidden_name);

}  // namespace rt
