#include "engine/animation/clip.hpp"

#include <map>
#include <set>

namespace rt {

const NodeList* node_list(NodeList paths) {
  static std::set<NodeList> lists;
  return &*lists.insert(std::move(paths)).first;
}

Clip::Clip(std::string name, int frames, std::vector<ClipEvent> events, float rate)
    : name(std::move(name)),
      frames(frames),
      length(float(frames) / rate),
      events(std::move(events)),
      nodes(node_list({})) {}
Clip::~Clip() = default;

namespace {
struct MovingClip : Clip {
  using Clip::Clip;
  std::function<Placement(float)> place;
  void pose(float seconds, std::span<Placement> placements) const override { placements[0] = place(seconds); }
};

struct Bank {
  std::function<ClipPtr(std::string_view)> make;
  std::map<std::string, ClipPtr, std::less<>> clips;
};
std::map<std::string, Bank, std::less<>>& banks() {
  static std::map<std::string, Bank, std::less<>> all;
  return all;
}
}  // namespace

ClipPtr moving_clip(std::string name, int frames, std::vector<ClipEvent> events, std::string node,
                    std::function<Placement(float)> place) {
  auto clip = std::make_shared<MovingClip>(std::move(name), frames, std::move(events));
  clip->nodes = node_list({std::move(node)});
  clip->place = std::move(place);
  return clip;
}

ClipPtr still_clip(std::string name, float seconds) {
  auto clip = std::make_shared<Clip>(std::move(name), int(seconds * 30 + .5f));
  clip->length = seconds;
  return clip;
}

bool register_clip_bank(std::string bank, std::function<ClipPtr(std::string_view)> make) {
  return banks().emplace(std::move(bank), Bank{std::move(make), {}}).second;
}

ClipPtr find_clip(std::string_view name) {
  const auto slash = name.find('/');
  if (auto bank = banks().find(name.substr(0, slash)); bank != banks().end() && slash != name.npos) {
    auto& [make, clips] = bank->second;
    const std::string_view clip_name = name.substr(slash + 1);
    if (auto cached = clips.find(clip_name); cached != clips.end()) return cached->second;
    if (ClipPtr clip = make(clip_name)) return clips[std::string(clip_name)] = clip;
  }
  log(Level::warning, "no clip '" + std::string(name) + "'");
  return {};
}

bool read_value(std::string_view text, ClipPtr& clip) {
  clip = text.empty() ? ClipPtr() : find_clip(text);
  return text.empty() || clip;
}

}  // namespace rt
