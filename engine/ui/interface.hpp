// The engine's own side of the interface: what is where, from the back to the front.
#pragma once
#include "engine/runtime/world.hpp"
#include "engine/ui/widgets.hpp"

namespace rt {

struct Seen {  // what an element takes over from all above it
  Matrix place;
  float alpha = 1, grey = 0;
  bool touchable = true, clipped = false;
  Vector2 clip_from, clip_to;
  float fades[4]{};   // as InterfaceCommand's
  bool cell = false;  // of a grid: what is in it stays near it
  bool row = false;   // of a list that scrolls
  const Node* list = nullptr;
  bool away = false;  // nothing below needs a visit
};

// Walks all that isn't covered, in the order in which it is drawn: first `enter` for an element, then what is below it.
struct InterfaceWalk {
  virtual ~InterfaceWalk() = default;
  virtual bool canvas(const Canvas&) { return true; }  // false: not this one
  virtual void element(Node& node, const std::vector<Component*>& components, Seen& seen) = 0;
  void run();

 private:
  void visit(Node& node, Seen seen, bool top);
  struct Later {
    Ref<Node> node;
    Seen seen;
  };
  std::multimap<int, Later> later_;  // canvases with an order of their own
};

bool takes_touches(Component* component);
bool reachable(const Node& node);  // shown, not covered, and nothing in front of its middle takes its touches
Ref<Node> find_element(std::string_view name);   // by a path's end or its view's name: a shown one before hidden ones
Ref<Button> front_button(std::string_view tag);  // the foremost usable one with this tag that a finger could press
std::string text_of(const Node& node);           // of its label, or the first below it, without tags

}  // namespace rt
