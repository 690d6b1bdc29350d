// Values that the game keeps between two starts. Each is declared once, together with its owner. Values of an account
// are invisible to other accounts on the same device.
//   static const AccountPreference<int> last_rank{"OldRank"};  // kept as "42OldRank"
//   static const DevicePreference<int> sound{"SOUND", 1};      // 1 until it is changed
#pragma once
#include <string>
#include <type_traits>
#include <utility>

#include "engine/storage/preferences.hpp"

namespace game {

struct SignedInAccount {
  int id = 0;
  std::string guest_suffix;  // "@5f0a1c77" on a friend's server, where the player has a different account
  std::string key(const std::string& name) const { return std::to_string(id) + guest_suffix + name; }
};
SignedInAccount& signed_in_account();

struct Secret {  // a text that is kept encrypted, so that players can't edit it
  static std::string read(const std::string& key, const std::string& default_value);
  static void write(const std::string& key, const std::string& value);
};

enum class Owner { device, account };

template <class T, Owner owner>  // T: int, std::string or Secret
class Preference {
  static constexpr bool is_secret = std::is_same_v<T, Secret>, is_integer = std::is_same_v<T, int>;

 public:
  using Value = std::conditional_t<is_secret, std::string, T>;

  Preference(std::string name, Value default_value = {})
      : name_(std::move(name)), default_value_(std::move(default_value)) {}

  std::string key() const { return owner == Owner::account ? signed_in_account().key(name_) : name_; }
  bool exists() const { return rt::preferences::has(key()); }
  Value get() const { return get(default_value_); }
  Value get(const Value& default_value) const {
    if constexpr (is_secret) return Secret::read(key(), default_value);
    else if constexpr (is_integer) return rt::preferences::get_int(key(), default_value);
    else return rt::preferences::get_text(key(), default_value);
  }
  void set(const Value& value) const {
    if constexpr (is_secret) Secret::write(key(), value);
    else if constexpr (is_integer) rt::preferences::set_int(key(), value);
    else rt::preferences::set_text(key(), value);
  }
  void remove() const { rt::preferences::remove(key()); }

 private:
  std::string name_;
  Value default_value_;
};
template <class T>
using DevicePreference = Preference<T, Owner::device>;
template <class T>
using AccountPreference = Preference<T, Owner::account>;

// Older versions kept some values of an account for all accounts. They now go to the account that signed in last.
void migrate_shared_preferences();

}  // namespace game
