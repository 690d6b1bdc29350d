// The engine's side of the interface: what is where, from back to front.
#pragma once
#include "engine/runtime/world.hpp"
#include "engine/ui/widgets.hpp"

namespace rt {

struct InheritedState {  // what an element inherits from all above it
  Matrix transform;
  float alpha = 1, grey = 0;
  bool touchable = true, clipped = false;
  Vector2 clip_from, clip_to;
  float fades[4]{};           // like InterfaceCommand's
  bool is_grid_cell = false;  // of a grid, whose content stays close to it
  bool is_list_row = false;   // of a scrolling list
  const Node* list = nullptr;
  bool skips_children = false;  // nothing below needs a visit
};

// Visits everything that isn't covered, in drawing order: `element` for an element, then what is below it.
struct InterfaceWalk {
  virtual ~InterfaceWalk() = default;
  virtual bool canvas(const Canvas&) { return true; }  // false: skips this one
  virtual void element(Node& node, const std::vector<Component*>& components, InheritedState& state) = 0;
  void run();

 private:
  void visit(Node& node, InheritedState state, bool is_top);
  struct DeferredCanvas {
    Ref<Node> node;
    InheritedState state;
  };
  std::multimap<int, DeferredCanvas> deferred_;  // canvases with their own order
};

bool takes_touches(Component* component);
bool is_reachable(const Node& node);  // shown, not covered, and its middle can be touched
// By the end of its path or its view's name; a shown one before hidden ones.
Ref<Node> find_element(std::string_view name);
Ref<Button> front_button(std::string_view tag);  // the frontmost usable one with this tag that a finger could press
std::string text_of(const Node& node);           // of its label, or the first one below it, without tags

}  // namespace rt
