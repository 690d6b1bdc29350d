// Values that the game keeps between two starts. Each is declared once, together with its owner. Values of an account
// are invisible to other accounts on the same device.
//   static const OfAccount<int> last_rank{"OldRank"};  // kept as "42OldRank"
//   static const OfDevice<int> sound{"SOUND", 1};      // 1 until it is changed
#pragma once
#include <string>
#include <type_traits>
#include <utility>

#include "engine/storage/preferences.hpp"

namespace game {

struct SignedIn {  // the account that is signed in
  int account = 0;
  std::string guest_at;  // "@5f0a1c77" on a friend's server, where the player has a different account
  std::string key(const std::string& name) const { return std::to_string(account) + guest_at + name; }
};
SignedIn& signed_in();

struct Secret {  // a text that is kept encrypted, so that players can't edit it
  static std::string read(const std::string& key, const std::string& otherwise);
  static void keep(const std::string& key, const std::string& value);
};

enum class Owner { device, account };

template <class T, Owner owner>  // T: int, std::string or Secret
class Preference {
  static constexpr bool secret = std::is_same_v<T, Secret>, whole = std::is_same_v<T, int>;

 public:
  using Value = std::conditional_t<secret, std::string, T>;

  Preference(std::string name, Value otherwise = {}) : name_(std::move(name)), otherwise_(std::move(otherwise)) {}

  std::string key() const { return owner == Owner::account ? signed_in().key(name_) : name_; }
  bool exists() const { return rt::preferences::has(key()); }
  Value get() const { return get(otherwise_); }
  Value get(const Value& otherwise) const {
    if constexpr (secret) return Secret::read(key(), otherwise);
    else if constexpr (whole) return rt::preferences::get_int(key(), otherwise);
    else return rt::preferences::get_text(key(), otherwise);
  }
  void set(const Value& value) const {
    if constexpr (secret) Secret::keep(key(), value);
    else if constexpr (whole) rt::preferences::set_int(key(), value);
    else rt::preferences::set_text(key(), value);
  }
  void remove() const { rt::preferences::remove(key()); }

 private:
  std::string name_;
  Value otherwise_;
};
template <class T>
using OfDevice = Preference<T, Owner::device>;
template <class T>
using OfAccount = Preference<T, Owner::account>;

// Older versions kept some values of an account for all accounts. They now go to the account that signed in last.
void take_over_shared_preferences();

}  // namespace game
