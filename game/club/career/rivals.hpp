// What the server says of its sides that the player has met, and of his rival among them. Without a server there is
// nobody.
#pragma once
#include <string>

#include "records/rivals.hpp"

namespace game {

struct Rivals {
  static records::ProtoRivals& told;
  static void ask();  // whenever he comes home: his last match counts, too
  static std::string first_name(const std::string& name) { return name.substr(0, name.find(' ')); }
  static const records::Acquaintance* met(const std::string& rid);  // nobody: they haven't
  static std::string standing(const records::Acquaintance& with, const std::string& whole_name);  // "You lead 2:1"
};

}  // namespace game
