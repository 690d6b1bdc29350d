// The visible texts of a screen, with its meaningful pictures in brackets. [portrait_02?] is a silhouette.
#pragma once
#include <array>
#include <string>

#include "engine/ui/interface.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

// A node's own label comes first, then its picture, then its children in order, each part set off
// by one space.
inline std::string visible_content(const Node& node) {
  const auto group = node.get<Group>();
  // Returning before the children are visited drops the whole subtree. A group with any alpha
  // other than 0 still counts as visible.
  if (!node.shown() || (group && (group->covered || group->alpha == 0))) return {};
  std::string content;
  const auto add = [&](const std::string& text) {
    if (!text.empty()) content += (content.empty() ? "" : " ") + text;
  };
  if (node.get<Label>()) add(text_of(node));
  // Kinds match as prefixes, so "ui/portrait_02" gives [portrait_02]. Without a break, a kind that
  // begins another would list its pictures twice.
  if (const auto picture = node.get<Picture>())
    for (const std::string kind :
         {"portrait_", "role_",  "flag_",  "arrow_",    "card_",    "bag_",      "coin",    "gem",
          "badge_",    "rank_",  "tick",   "lock",      "map_flag", "tab_open",  "switch_", "emblem_",
          "jersey_",   "shoes_", "power_", "xp_badge_", "quest_",   "tile_gold", "upgrade"})
      if (picture->picture.starts_with("ui/" + kind))
        add("[" + picture->picture.substr(3) + (picture->silhouette ? "?]" : "]"));
  for (const auto& child : node.children()) add(visible_content(*child));
  return content;
}

}  // namespace game
