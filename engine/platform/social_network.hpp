// A social network in which the player may have an account, with a picture and friends. Until there is a real one, it
// has eight invented people who all know each other (data/settings/social_network.json). The player chooses one.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/storage/json.hpp"

namespace rt::social_network {

struct Person {
  std::string id, name, email, picture;
  JSON_FIELDS(id, name, email, picture)
};
const std::vector<Person>& people();

bool initialised();
void initialise(std::function<void()> done);
void activate_app();

bool logged_in();
std::string user_id();
const std::vector<std::string>& permissions();  // granted by the player
// Opens the network's own page. `done` is called when the player leaves it, in whatever way.
void log_in(std::vector<std::string> permissions, std::function<void()> done);
void on_user_chosen(const std::string& id);  // on that page; empty: cancelled
void log_out();

struct Reply {
  std::string error;  // empty if all went well
  std::string text;   // JSON, or the bytes of a PNG file
};
// "/me?fields=name,email", "/me/friends", "ID/picture?type=small&height=64&width=64"
void get(const std::string& path, std::function<void(const Reply&)> answer);

inline std::function<void()> open_login_page;  // opens the page; without it nobody can log in

}  // namespace rt::social_network
