// A clip moves nodes and sends events. Its length and its events are game data: the same with and without a window.
// Clips are made by code (game/pitch/clips) or from functions; none needs a file.
#pragma once
#include <functional>
#include <memory>
#include <span>

#include "engine/engine.hpp"

namespace rt {

struct ClipEvent {
  float frame = 0;
  std::string call;      // a method of a component on the animated node, listed in its SCENE_FIELDS
  std::string argument;  // for methods that take one
};

// Paths of the nodes that a clip moves, below the animated node; "" is that node itself. Equal lists are one object.
using NodeList = std::vector<std::string>;
const NodeList* node_list(NodeList paths);

class Clip {
 public:
  Clip(std::string name, int frames, std::vector<ClipEvent> events = {}, float rate = 30);
  virtual ~Clip();

  std::string name;
  int frames;    // an event on frame `frames` comes at the very end
  float length;  // seconds at speed 1
  std::vector<ClipEvent> events;

  const NodeList* nodes;
  // `placements` belong to `nodes`. They hold the rest pose, and the clip overwrites what it moves.
  virtual void pose(float seconds, std::span<Placement> placements) const {
    (void)seconds;
    (void)placements;
  }
  // For what isn't a placement, like pictures and colours. Called once per frame while the clip plays.
  std::function<void(Node& animated, float seconds)> on_frame;
  bool is_pose_lazy = false;     // its pose is computed only when it is needed
  bool starts_in_place = false;  // begins where the last clip left the figure, unless the game has moved it since
};
using ClipPtr = std::shared_ptr<const Clip>;

// A clip that moves one node along a function of time.
ClipPtr moving_clip(std::string name, int frames, std::vector<ClipEvent> events, std::string node,
                    std::function<Placement(float seconds)> place);
ClipPtr still_clip(std::string name, float seconds = 1);  // moves nothing

// Clips by name, for animator and scene files: "bowler/run-up pace". A bank makes all clips whose names begin with its
// own name and a slash. `make` gets the rest of the name when the clip is first requested.
bool register_clip_bank(std::string bank, std::function<ClipPtr(std::string_view name)> make);
ClipPtr find_clip(std::string_view name);  // null, and a warning, if there is no such clip
bool read_value(std::string_view text, ClipPtr& clip);

}  // namespace rt
