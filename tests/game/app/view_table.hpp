// Compares what is visible at several moments with a table of what always is and what never is.
#pragma once
#include <gtest/gtest.h>

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/render/mesh_renderer.hpp"
#include "engine/ui/interface.hpp"

namespace game {

// One character for each column: # always, . never, ? depends on the score, the characters or chance.
// A space stands for a column that doesn't exist.
struct Expectation {
  const char *bowling, *batting;  // whether the player bowls or bats
  std::vector<std::string> names;
};

struct Place {  // on the screen; elsewhere it isn't compared
  Vector3 middle, corner;
  float alpha = 1;
  bool is_near(const Place& other) const {
    constexpr float pixels = 20;
    return distance(middle, other.middle) < pixels && distance(corner, other.corner) < pixels &&
           std::abs(alpha - other.alpha) < 0.2f;
  }
  bool is_cut_off() const {
    constexpr float pixels = 8;
    const float width = std::abs(corner.x - middle.x), height = std::abs(corner.y - middle.y);
    return std::min(middle.x - width, middle.y - height) < -pixels || middle.x + width > canvas_size().x + pixels ||
           middle.y + height > canvas_size().y + pixels;
  }
};
using Seen = std::map<std::string, Place>;  // by name

class Tally {
 public:
  explicit Tally(std::size_t columns) : columns_(columns) {}
  void add(bool bats, std::size_t column, const Seen& seen) {
    ++counts_[{bats, column}];
    for (auto& [name, place] : seen) {
      ++seen_[name][{bats, column}];
      const Place& first = places_[name].try_emplace({bats, column}, place).first->second;
      if (!place.is_near(first)) moved_.insert(name);
      if (place.is_cut_off()) cut_off_.insert(name);
    }
  }
  const std::set<std::string>& moved() const { return moved_; }      // not always in the same place in a column
  const std::set<std::string>& cut_off() const { return cut_off_; }  // by an edge of the screen
  std::vector<std::string> names() const {
    std::vector<std::string> all;
    for (auto& [name, counts] : seen_) all.push_back(name);
    return all;
  }
  void expect(const std::string& name, const Expectation& expected) {
    for (const bool bats : {false, true}) {
      const std::string pattern = bats ? expected.batting : expected.bowling;
      std::string seen;
      for (std::size_t column = 0; column < columns_; ++column) {
        const int count = counts_[{bats, column}], times = seen_[name][{bats, column}];
        seen += pattern[column] == '?' || count == 0 ? pattern[column] : times == 0 ? '.' : times == count ? '#' : '?';
      }
      EXPECT_EQ(seen, pattern) << name << (bats ? ", batting" : ", bowling");
    }
  }

 private:
  using Column = std::pair<bool, std::size_t>;  // whether the player bats
  std::size_t columns_;
  std::map<Column, int> counts_;
  std::map<std::string, std::map<Column, int>> seen_;
  std::map<std::string, std::map<Column, Place>> places_;
  std::set<std::string> moved_, cut_off_;
};

struct VisibleElements : InterfaceWalk {
  Seen seen;
  bool is_in_world = false;
  bool canvas(const Canvas& canvas) override {
    is_in_world = canvas.in_world;
    return true;
  }
  void element(Node& node, const std::vector<Component*>&, InheritedState& inherited) override {
    if (const auto button = node.get<Button>(); button && button->usable && is_reachable(node))
      seen["button " + node.path()];
    constexpr float faint = 0.1f;
    const auto picture = node.get<Picture>();
    const auto label = node.get<Label>();
    const bool has_picture = picture && !picture->picture.empty() && inherited.alpha * picture->color.a > faint;
    const bool has_text = label && !label->text.empty() && inherited.alpha * label->color.a > faint;
    if (!has_picture && !has_text) return;
    const Rect& rect = picture ? picture->rect() : label->rect();
    const Vector2 size = rect.size(), to_middle = Vector2{0.5f, 0.5f} - rect.pivot();
    const Vector3 middle = inherited.transform.point({to_middle.x * size.x, to_middle.y * size.y, 0});
    const bool is_on_screen = middle.x > 0 && middle.y > 0 && middle.x < canvas_size().x && middle.y < canvas_size().y;
    const Vector2 to_corner = Vector2{1, 1} - rect.pivot();
    const Vector3 corner = inherited.transform.point({to_corner.x * size.x, to_corner.y * size.y, 0});
    if (is_in_world) seen[node.path()];
    else if (is_on_screen) seen[node.path()] = {middle, corner, inherited.alpha};
  }
  void add_meshes() {
    for (Node* node : every_node())
      if (const auto mesh = node->get<MeshRenderer>(); mesh && mesh->is_enabled() && node->shown())
        seen["mesh " + node->path()];
  }
};

// Nothing else is moved() or cut_off() than elements that contain one of these parts.
inline void expect_only(const std::set<std::string>& paths, const std::vector<std::string>& parts,
                        const char* problem) {
  for (auto& path : paths)
    EXPECT_TRUE(std::ranges::any_of(parts, [&](auto& part) { return path.find(part) != path.npos; }))
        << path << problem;
}

// A name is a part of a path, and includes what is below it, unless that is listed too. Other elements must be hidden;
// buttons and meshes may be visible.
inline void expect_views(Tally& views, const std::vector<Expectation>& expected) {
  const auto kind_of = [](const std::string& name) {
    return name.starts_with("mesh ") ? "mesh " : name.starts_with("button ") ? "button " : "";
  };
  std::set<std::string> found;
  for (auto& path : views.names()) {
    const Expectation* view = nullptr;
    std::string longest;
    std::size_t furthest = 0;
    for (auto& each : expected)
      for (auto& name : each.names) {
        const std::string kind = kind_of(name), part = name.substr(kind.size());
        const std::size_t at = path.rfind(part);
        if (kind != kind_of(path) || at == path.npos || at + part.size() <= furthest) continue;
        furthest = at + part.size();
        view = &each;
        longest = name;
      }
    if (view) views.expect(path, *view);
    else EXPECT_STRNE(kind_of(path), "") << path << " should be hidden, or listed here";
    found.insert(longest);
  }
  for (auto& view : expected)
    for (auto& name : view.names)
      if ((view.bowling + std::string(view.batting)).find('#') != std::string::npos)
        EXPECT_TRUE(found.contains(name)) << name << " was never visible";
}

}  // namespace game
