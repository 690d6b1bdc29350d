// Script steps that use the interface as a player does.
#include <filesystem>

#include "engine/input/keys.hpp"
#include "engine/input/touches.hpp"
#include "engine/render/font.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/runtime/text.hpp"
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
  bool is_in_tag = false;
  for (char c : labels.front()->text) {
    if (c == '<') is_in_tag = true;
    if (!is_in_tag) text += c;
    if (c == '>') is_in_tag = false;
  }
  return text;
}

namespace {

constexpr int script_finger = 1;  // not the player's

std::string buttons_in_reach() {
  std::string names;
  for (const auto& button : find_all<Button>())
    if (const Node& node = button->node(); button->usable && is_reachable(node))
      names += (names.empty() ? ". In reach: " : ", ") + (node.parent() ? node.parent()->name + "/" : "") + node.name;
  return names;
}

Node& element(const std::string& name) {
  auto found = find_element(name);
  if (!found) throw BadArgument(name, "There is no such element" + buttons_in_reach());
  return *found;
}

Vector2 point_of(const std::string& name) {  // an element, or X,Y
  if (Vector2 at; name.find(',') != name.npos && read_value(std::string_view(name), at)) return at;
  auto rect = element(name).get<Rect>();
  if (!rect || !rect->node().active()) throw BadArgument(name, "It isn't shown" + buttons_in_reach());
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
  if (!node.active()) throw BadArgument(words[1], "It isn't shown" + buttons_in_reach());
  if (!is_reachable(node)) {
    auto covering = element_at(node.get<Rect>()->center());
    throw BadArgument(
        words[1], covering ? "It can't be touched: " + covering->path() + " is in front of it" : "It can't be touched");
  }
  Vector2 at = node.get<Rect>()->center();
  touch(TouchEvent::down, at, script_finger);
  co_await delay(50ms);
  touch(TouchEvent::up, at, script_finger);
}

Task<> move_finger(Vector2 from, Vector2 movement, double seconds) {
  touch(TouchEvent::down, from, script_finger);
  RealTime begin = now().real;
  for (double fraction = 0; fraction < 1;) {
    co_await delay(1ms);  // the next frame
    double elapsed = std::chrono::duration<double>(now().real - begin).count();
    fraction = seconds > 0 ? std::min(1.0, elapsed / seconds) : 1;
    touch(TouchEvent::drag, from + movement * float(fraction), script_finger);
  }
  touch(TouchEvent::up, from + movement, script_finger);
}
Task<> swipe(Words words) {
  return move_finger(point_of(word(words, 1)), {value<float>(words, 2), value<float>(words, 3)},
                     value<double>(words, 4));
}
Task<> drag(Words words) {
  Vector2 from = point_of(word(words, 1)), to = point_of(word(words, 2));
  return move_finger(from, to - from, value<double>(words, 3));
}

Task<> press_step(Words words) {
  press_key(word(words, 1));
  co_await delay(1ms);  // the next frame
  press_key(word(words, 1), false);
}

Task<> type(Words words) {  // like a keyboard: each letter is a key and a text input
  std::string_view text = words.at(1);
  if (!are_keys_redirected()) throw BadArgument(words[1], "Nothing is being written: touch a text field first");
  while (!text.empty()) {
    auto remaining = text;
    next_letter(remaining);
    const std::string letter(text.substr(0, text.size() - remaining.size()));
    const std::string key = letter == " " ? "space" : lower(letter);
    if (letter.size() == 1) press_key(key);
    on_text(letter);
    if (letter.size() == 1) press_key(key, false);
    text = remaining;
  }
  co_await delay(1ms);  // the next frame
}

bool is_visible(const Ref<Node>& node) {  // active, and not covered by anything above it
  for (Ref<Node> ancestor = node; ancestor; ancestor = ancestor->parent())
    if (auto group = ancestor->get<Group>(); group && group->covered) return false;
  return node && node->active();
}

bool is_defined_in_files(std::string_view name) {  // some file of the game defines an element of that name
  if (find_element(name)) return true;
  std::string name_attribute = "name=\"" + std::string(name.substr(name.rfind('/') + 1)) + "\"";
  for (auto& file : std::filesystem::recursive_directory_iterator(installed_path("data")))
    if (file.path().extension() == ".xml" &&
        read_whole_file(file.path().string()).value_or("").find(name_attribute) != std::string::npos)
      return true;
  return false;
}

Task<> expect(Words words) {
  std::string name = word(words, 1), property = word(words, 2), expected = words.size() > 3 ? words[3] : "true", actual;
  auto node = find_element(name);
  if (property == "shown") actual = is_visible(node) ? "true" : "false";
  else if (property == "text") actual = text_of(element(name));
  else if (property == "usable") {
    auto button = element(name).get<Button>();
    actual = button && button->usable && is_reachable(*node) ? "true" : "false";
  } else throw BadArgument(property, "Only text, shown and usable can be expected");
  if (actual != expected) throw BadArgument(name, "Its " + property + " is '" + actual + "', not '" + expected + "'");
  co_return;
}

struct SmallTexts : InterfaceWalk {
  float min_size = 24;
  bool canvas(const Canvas& canvas) override { return !canvas.in_world; }
  void element(Node& node, const std::vector<Component*>& components, InheritedState& state) override {
    for (Component* c : components) {
      const auto* label = detail::as<Label>(c);
      if (!label || !c->is_enabled() || label->color.a * state.alpha <= 0) continue;
      float size = label->size;
      const float unit = distance(state.transform.point({0, 1, 0}), state.transform.point({}));
      const auto text = lay_out_to_fit(label->rect().size(), *label, size);
      const auto smallest_letter = std::ranges::min_element(text.letters, {}, &PlacedLetter::size);
      if (smallest_letter == text.letters.end()) continue;
      const float drawn_size = smallest_letter->size * unit;
      if (drawn_size >= min_size || drawn_size < min_size / 6) continue;  // so small that it must still be growing
      print_line(std::to_string(std::lround(drawn_size)) + " " + node.path() + ": " + label->text);
    }
  }
};
Task<> small_texts(Words words) {
  SmallTexts walk;
  if (words.size() > 1) walk.min_size = value<float>(words, 1);
  walk.run();
  co_return;
}

const bool registered =
    script_step("tap", "NAME", "touches an element of the interface", tap) &&
    script_step("swipe", "FROM DX DY SECONDS", "moves a finger; FROM is an element or X,Y in canvas units, y up",
                swipe) &&
    script_step("drag", "FROM TO SECONDS", "moves a finger from one element or point to another", drag) &&
    script_step("key", "NAME", "presses a key: escape is also a phone's back key", press_step) &&
    script_step("type", "TEXT", "writes into the text field that was touched last", type) &&
    script_step("small", "[UNITS]", "lists texts drawn with smaller letters than this (default 24)", small_texts) &&
    script_step("expect", "NAME text|shown|usable VALUE", "stops the run unless this is true", expect) &&
    script_wait("NAME: this element of the interface is shown", [](const std::string& name) -> std::function<bool()> {
      if (!is_defined_in_files(name)) return {};
      return [name] { return is_visible(find_element(name)); };
    });

}  // namespace
}  // namespace rt
