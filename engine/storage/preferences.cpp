#include "engine/storage/preferences.hpp"

#include <map>

#include "engine/runtime/errors.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/json.hpp"

namespace rt::preferences {

namespace {
struct Store {
  std::map<std::string, Json, std::less<>> values;
  std::string file;
  bool changed = false;
};
Store& store() {
  static Store all;
  return all;
}
const Json* find(std::string_view key) {
  auto found = store().values.find(key);
  return found == store().values.end() ? nullptr : &found->second;
}
void set(std::string_view key, Json value) {
  store().values.insert_or_assign(std::string(key), std::move(value));
  store().changed = true;
}
}  // namespace

bool has(std::string_view key) { return find(key); }
int get_int(std::string_view key, int otherwise) {
  auto* v = find(key);
  return v && v->is_number() ? int(v->whole()) : otherwise;
}
float get_float(std::string_view key, float otherwise) {
  auto* v = find(key);
  return v && v->is_number() ? float(v->number()) : otherwise;
}
std::string get_text(std::string_view key, std::string_view otherwise) {
  auto* v = find(key);
  return v && v->is_text() ? v->text() : std::string(otherwise);
}
void set_int(std::string_view key, int value) { set(key, value); }
void set_float(std::string_view key, float value) { set(key, value); }
void set_text(std::string_view key, std::string_view value) { set(key, value); }
void remove(std::string_view key) {
  auto found = store().values.find(key);
  if (found != store().values.end()) store().values.erase(found), store().changed = true;
}
void remove_all() { store().values.clear(), store().changed = true; }

void save() {
  if (store().file.empty() || !store().changed) return;
  if (replace_file(store().file, to_json(store().values).write(true) + "\n")) store().changed = false;
  else log(Level::error, "preferences: can't write " + store().file);
}

void open(const std::string& file, bool kept) {
  forget();
  if (kept) store().file = file;
  auto text = read_whole_file(file);
  if (!text) return;
  try {
    read_json(*text, store().values);
  } catch (const BadJson& e) {
    log(Level::error, "preferences: " + file + ": " + e.what() + "; it is kept as " + file + ".damaged");
    if (kept) replace_file(file + ".damaged", *text);  // the next save writes a new one
    store().values.clear();
  }
}
void forget() { store() = {}; }

}  // namespace rt::preferences
