// What a player sees of the interface: each text and picture, with its colours and its place. Two moments that should
// look the same can be compared without knowing what they show.
#pragma once
#include <algorithm>
#include <cctype>
#include <cmath>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/ui/interface.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

struct SeenPart {
  struct Box {
    Vector2 from, to;
    bool overlaps(const Box& other) const {
      return std::min(to.x, other.to.x) > std::max(from.x, other.from.x) + 1 &&
             std::min(to.y, other.to.y) > std::max(from.y, other.from.y) + 1;
    }
  };
  std::string look;  // "'1234' 20 20 20 20": a text or picture, with its colour and opacity
  Box box;
  std::optional<Box> letters;  // of a text
  bool moves = false, scrolls = false;
  bool operator==(const SeenPart& other) const {
    constexpr float tolerance = 4;
    return look == other.look && length(box.from - other.box.from) < tolerance &&
           length(box.to - other.box.to) < tolerance;
  }
};
using StillPicture = std::map<std::string, SeenPart>;  // by path

class PictureReader : InterfaceWalk {
 public:
  StillPicture parts;
  // Usable ones whose middle is visible, unless something in front of them fills the screen.
  std::vector<Node*> buttons;
  PictureReader() { run(); }

 private:
  static std::string without_times(const std::string& text) {  // "End in 3H 59M": "End in H M"
    std::string rest;
    for (const char letter : text) {
      if (std::string_view("DHMS").find(letter) != std::string_view::npos)
        while (!rest.empty() && std::isdigit(rest.back())) rest.pop_back();
      rest += letter;
    }
    return rest;
  }
  static SeenPart::Box letters_of(const Label& label) {
    constexpr float letter_height = 0.7f;  // of a line
    const Vector2 size = label.text_size(), room = label.rect().size();
    const Vector2 used{std::min(1.f, size.x / room.x), std::min(1.f, size.y / room.y)};
    const Vector2 start{(1 - used.x) * float(label.align) / 2, (1 - used.y) * (1 - float(label.upright) / 2)};
    const float gap = used.y * (1 - letter_height) / 2;
    return {label.rect().point(start + Vector2{0, gap}), label.rect().point(start + used - Vector2{0, gap})};
  }
  bool canvas(const Canvas& canvas) override { return !canvas.in_world; }
  void element(Node& node, const std::vector<Component*>&, InheritedState& state) override {
    if (!std::exchange(state.clipped, true)) state.clip_to = canvas_size();
    const auto rect = node.get<Rect>();
    const Vector2 from = rect->point({0, 0}), to = rect->point({1, 1});
    const Vector2 shown_from{std::max(from.x, state.clip_from.x), std::max(from.y, state.clip_from.y)},
        shown_to{std::min(to.x, state.clip_to.x), std::min(to.y, state.clip_to.y)};
    if (const auto mask = node.get<Mask>(); mask && mask->is_enabled()) {
      state.clip_from = shown_from;
      state.clip_to = shown_to;
    }
    if (shown_to.x < shown_from.x + 1 || shown_to.y < shown_from.y + 1) return;
    const bool fills_screen = from.x <= 0 && from.y <= 0 && to.x >= canvas_size().x && to.y >= canvas_size().y;
    SeenPart part{.box = {from, to}};
    const auto add = [&](const std::string& what, Color color) {
      if (color.a * state.alpha < 0.02f) return;
      part.look += what;
      for (const float share : {color.r, color.g, color.b, color.a * state.alpha})
        part.look += " " + std::to_string(std::lround(share * 20));
    };
    if (const auto picture = node.get<Picture>(); picture && picture->is_enabled()) {
      if (fills_screen && picture->color.a * state.alpha > 0.3f) {  // whatever is behind doesn't matter
        parts.clear();
        buttons.clear();
      }
      if (picture->color.a * state.alpha > 0.9f)
        for (auto& [name, other] : parts)
          if (other.letters && rect->contains((other.letters->from + other.letters->to) / 2)) other.letters.reset();
      add("[" + picture->picture + (picture->silhouette ? "?] " : "] ") +
              std::to_string(std::lround(picture->fill * 50)),
          picture->color);
    }
    if (const auto label = node.get<Label>(); label && label->is_enabled() && !label->text.empty()) {
      add("'" + without_times(label->text) + "'", label->color);
      part.letters = letters_of(*label);
      part.scrolls = bool(node.get_above<Scroll>());
    }
    if (part.look.empty()) return;
    if (const auto button = node.get<Button>(); button && !button->usable) part.look += " unusable";
    else if (const Vector2 middle = rect->center(); button && !fills_screen && middle.x > shown_from.x &&
                                                    middle.x < shown_to.x && middle.y > shown_from.y &&
                                                    middle.y < shown_to.y)
      buttons.push_back(&node);
    std::string name = node.path();
    while (parts.contains(name)) name += "'";  // the next row of a list
    parts[name] = part;
  }
};

inline std::string blocked_buttons() {
  std::string names;
  for (const Node* button : PictureReader().buttons)
    if (!is_reachable(*button)) names += "\n" + button->path();
  return names;
}

template <class Run>
StillPicture still_picture(Run run) {
  StillPicture all = PictureReader().parts;
  for (const RealTime pause : {200ms, 400ms, 1000ms}) {
    run(pause);
    StillPicture now = PictureReader().parts;
    for (auto& [name, part] : all) part.moves |= !now.contains(name) || now[name] != part;
    for (auto& [name, part] : now)
      if (const auto [entry, is_new] = all.try_emplace(name, part); is_new) entry->second.moves = true;
  }
  return all;
}

// What moves in either of them isn't compared.
inline std::string differences(const StillPicture& actual, const StillPicture& expected) {
  std::string text;
  const auto compare = [&](const std::string& name, const SeenPart* part, const SeenPart* other) {
    if ((part && part->moves) || (other && other->moves) || (part && other && *part == *other)) return;
    const auto describe = [](const SeenPart* one) {
      if (!one) return std::string("nothing");
      const auto [x, y] = (one->box.from + one->box.to) / 2;
      return one->look + " at " + std::to_string(int(x)) + ", " + std::to_string(int(y));
    };
    text += "\n" + name + ": " + describe(part) + " instead of " + describe(other);
  };
  const auto find = [](const StillPicture& picture, const std::string& name) {
    const auto found = picture.find(name);
    return found == picture.end() ? nullptr : &found->second;
  };
  for (auto& [name, part] : expected) compare(name, find(actual, name), &part);
  for (auto& [name, part] : actual)
    if (!expected.contains(name)) compare(name, &part, nullptr);
  return text;
}

// Texts that lie over each other, or are cut off by the edge of the screen.
inline std::string unreadable_texts(const StillPicture& picture) {
  std::string all;
  for (auto entry = picture.begin(); entry != picture.end(); ++entry) {
    const auto& [name, part] = *entry;
    if (!part.letters || part.moves) continue;
    if (!part.scrolls && (part.letters->from.x < 0 || part.letters->to.x > canvas_size().x))
      all += "\n" + name + " is cut off";
    for (auto other = std::next(entry); other != picture.end(); ++other)
      if (other->second.letters && !other->second.moves && part.letters->overlaps(*other->second.letters))
        all += "\n" + name + " lies over " + other->first;
  }
  return all;
}

// Entries of a list or row that lie over each other: "Slot0" and "Slot1", or two rows of one name.
inline std::string stacked_entries(const StillPicture& picture) {
  std::map<std::string, std::vector<SeenPart::Box>> boxes;
  std::string all;
  for (auto& [name, part] : picture) {
    if (part.moves || part.look.starts_with("[ui/glow")) continue;
    std::string series = name;
    std::erase_if(series, [](char letter) { return std::isdigit(letter) || letter == '\''; });
    const Vector2 size = part.box.to - part.box.from;
    for (auto& other : boxes[series])
      if (const Vector2 distance = other.from - part.box.from;
          std::abs(distance.x) < size.x / 2 && std::abs(distance.y) < size.y / 2)
        all += "\n" + name + " lies over another one";
    boxes[series].push_back(part.box);
  }
  return all;
}

}  // namespace game
