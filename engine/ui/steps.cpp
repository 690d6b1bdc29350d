// Script steps that use the interface as a player does.
#include <filesystem>

#include "engine/input/keys.hpp"
#include "engine/input/touches.hpp"
#include "engine/render/font.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/files.hpp"
#include "engine/ui/interface.hpp"
#include "engine/ui/text_field.hpp"
#include "engine/ui/text_layout.hpp"

namespace rt {

std::string text_of(const Node& node) {
  if (auto field = node.get<TextField>()) return field->text;
  auto labels = node.get_all<Label>();
  if (labels.empty()) return "";
  std::string text;
  bool inside = false;
  for (char c : labels.front()->text) {
    if (c == '<') inside = true;
    if (!inside) text += c;
    if (c == '>') inside = false;
  }
  return text;
}

namespace {

constexpr int script_finger = 1;  // not the player's

Node& element(const std::string& name) {
  auto found = find_element(name);
  if (!found) throw BadArgument(name, "There is no such element");
  return *found;
}

Vector2 place_of(const std::string& name) {  // an element, or X,Y
  if (Vector2 at; name.find(',') != name.npos && read_value(std::string_view(name), at)) return at;
  auto rect = element(name).get<Rect>();
  if (!rect || !rect->node().active()) throw BadArgument(name, "It isn't shown");
  return rect->center();
}

std::string word(const Words& words, std::size_t index) {
  if (index >= words.size()) throw BadArgument(words[0], "Something is missing after it");
  return words[index];
}
template <class T>
T value(const Words& words, std::size_t index) {
  T value{};
  if (!read_value(std::string_view(word(words, index)), value)) throw BadArgument(words[index], "It can't be read");
  return value;
}

Task<> tap(Words words) {
  Node& node = element(word(words, 1));
  if (!node.active()) throw BadArgument(words[1], "It isn't shown");
  if (!reachable(node)) {
    auto front = element_at(node.get<Rect>()->center());
    throw BadArgument(words[1],
                      front ? "It can't be touched: " + front->path() + " is in front of it" : "It can't be touched");
  }
  Vector2 at = node.get<Rect>()->center();
  touch(TouchEvent::down, at, script_finger);
  co_await delay(50ms);
  touch(TouchEvent::up, at, script_finger);
}

Task<> move_finger(Vector2 from, Vector2 way, double seconds) {
  touch(TouchEvent::down, from, script_finger);
  Real begin = now().real;
  for (double part = 0; part < 1;) {
    co_await delay(1ms);  // the next frame
    double passed = std::chrono::duration<double>(now().real - begin).count();
    part = seconds > 0 ? std::min(1.0, passed / seconds) : 1;
    touch(TouchEvent::drag, from + way * float(part), script_finger);
  }
  touch(TouchEvent::up, from + way, script_finger);
}
Task<> swipe(Words words) {
  return move_finger(place_of(word(words, 1)), {value<float>(words, 2), value<float>(words, 3)},
                     value<double>(words, 4));
}
Task<> drag(Words words) {
  Vector2 from = place_of(word(words, 1)), to = place_of(word(words, 2));
  return move_finger(from, to - from, value<double>(words, 3));
}

Task<> press(Words words) {
  press_key(word(words, 1));
  co_await delay(1ms);  // the next frame
  press_key(word(words, 1), false);
}

Task<> type(Words words) {  // like a keyboard: each letter is a key and a text input
  std::string_view text = words.at(1);
  if (!keys_taken()) throw BadArgument(words[1], "Nothing is being written: touch a text field first");
  while (!text.empty()) {
    auto rest = text;
    next_letter(rest);
    const std::string letter(text.substr(0, text.size() - rest.size()));
    const std::string key = letter == " " ? "space" : std::string(1, char(std::tolower(letter[0])));
    if (letter.size() == 1) press_key(key);
    on_text(letter);
    if (letter.size() == 1) press_key(key, false);
    text = rest;
  }
  co_await delay(1ms);  // the next frame
}

bool can_be_seen(const Ref<Node>& node) {  // active, and not covered by anything above it
  for (Ref<Node> above = node; above; above = above->parent())
    if (auto group = above->get<Group>(); group && group->covered) return false;
  return node && node->active();
}

bool may_come(std::string_view name) {  // some file of the game defines an element of that name
  if (find_element(name)) return true;
  std::string wanted = "name=\"" + std::string(name.substr(name.rfind('/') + 1)) + "\"";
  for (auto& file : std::filesystem::recursive_directory_iterator(shipped("data")))
    if (file.path().extension() == ".xml" &&
        read_whole_file(file.path().string()).value_or("").find(wanted) != std::string::npos)
      return true;
  return false;
}

Task<> expect(Words words) {
  std::string name = word(words, 1), what = word(words, 2), wanted = words.size() > 3 ? words[3] : "true", found;
  auto node = find_element(name);
  if (what == "shown") found = can_be_seen(node) ? "true" : "false";
  else if (what == "text") found = text_of(element(name));
  else if (what == "usable") {
    auto button = element(name).get<Button>();
    found = button && button->usable && reachable(*node) ? "true" : "false";
  } else throw BadArgument(what, "Only text, shown and usable can be expected");
  if (found != wanted) throw BadArgument(name, "Its " + what + " is '" + found + "', not '" + wanted + "'");
  co_return;
}

struct SmallTexts : InterfaceWalk {
  float least = 24;
  bool canvas(const Canvas& canvas) override { return !canvas.in_world; }
  void element(Node& node, const std::vector<Component*>& components, Seen& seen) override {
    for (Component* c : components) {
      const auto* label = detail::as<Label>(c);
      if (!label || !c->enabled_now() || label->color.a * seen.alpha <= 0) continue;
      float size = label->size;
      const float unit = distance(seen.place.point({0, 1, 0}), seen.place.point({}));
      const auto text = lay_out_in(label->rect().size(), *label, size);
      const auto smallest = std::ranges::min_element(text.letters, {}, &PlacedLetter::size);
      if (smallest == text.letters.end()) continue;
      const float drawn = smallest->size * unit;
      if (drawn >= least || drawn < least / 6) continue;  // so small that it must still be growing
      say(std::to_string(std::lround(drawn)) + " " + node.path() + ": " + label->text);
    }
  }
};
Task<> small_texts(Words words) {
  SmallTexts walk;
  if (words.size() > 1) walk.least = value<float>(words, 1);
  walk.run();
  co_return;
}

const bool registered =
    script_step("tap", "NAME", "touches an element of the interface", tap) &&
    script_step("swipe", "FROM DX DY SECONDS", "moves a finger; FROM is an element or X,Y in canvas units, y up",
                swipe) &&
    script_step("drag", "FROM TO SECONDS", "moves a finger from one element or point to another", drag) &&
    script_step("key", "NAME", "presses a key: escape is also a phone's back key", press) &&
    script_step("type", "TEXT", "writes into the text field that was touched last", type) &&
    script_step("small", "[UNITS]", "lists texts drawn with smaller letters than this (default 24)", small_texts) &&
    script_step("expect", "NAME text|shown|usable VALUE", "stops the run unless this is true", expect) &&
    script_wait("NAME: this element of the interface is shown", [](const std::string& name) -> std::function<bool()> {
      if (!may_come(name)) return {};
      return [name] { return can_be_seen(find_element(name)); };
    });

}  // namespace
}  // namespace rt
