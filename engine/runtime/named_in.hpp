// What a scene will need, before it begins.
#pragma once
#include <optional>
#include <set>
#include <string>
#include <string_view>

namespace rt {

// All that a file and the files it needs say under an attribute, as material="grass", but for hidden nodes; `also` is
// the name of one that counts though it is hidden. Nothing: not all of the files have been read yet.
std::optional<std::set<std::string>> named_in(const std::string& file, const char* attribute, std::string_view also);

}  // namespace rt
