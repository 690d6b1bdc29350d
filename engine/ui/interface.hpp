// The engine's side of the interface: what is where, from back to front.
#pragma once
#include "engine/runtime/world.hpp"
#include "engine/ui/widgets.hpp"

namespace rt {

struct Seen {  // what an element inherits from all above it
  Matrix place;
  float alpha = 1, grey = 0;
  bool touchable = true, clipped = false;
  Vector2 clip_from, clip_to;
  float fades[4]{};   // like InterfaceCommand's
  bool cell = false;  // of a grid, whose content stays close to it
  bool row = false;   // of a scrolling list
  const Node* list = nullptr;
  bool away = false;  // nothing below needs a visit
};

// Visits everything that isn't covered, in drawing order: `element` for an element, then what is below it.
struct InterfaceWalk {
  virtual ~InterfaceWalk() = default;
  virtual bool canvas(const Canvas&) { return true; }  // false: skips this one
  virtual void element(Node& node, const std::vector<Component*>& components, Seen& seen) = 0;
  void run();

 private:
  void visit(Node& node, Seen seen, bool top);
  struct Later {
    Ref<Node> node;
    Seen seen;
  };
  std::multimap<int, Later> later_;  // canvases with their own order
};

bool takes_touches(Component* component);
bool reachable(const Node& node);  // shown, not covered, and its middle can be touched
// By the end of its path or its view's name; a shown one before hidden ones.
Ref<Node> find_element(std::string_view name);
Ref<Button> front_button(std::string_view tag);  // the frontmost usable one with this tag that a finger could press
std::string text_of(const Node& node);           // of its label, or the first one below it, without tags

}  // namespace rt
