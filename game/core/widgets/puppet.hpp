// A figure of pictures that plays named clips, such as a kit bag that drops and breathes or an emoji that laughs. A
// clip runs on a numbered track and replaces the clip there. If two tracks move the same part, the newer one wins.
//   <Puppet body="Body"/>
//   bag->play(2, "bag/2-open");
#pragma once
#include <functional>
#include <map>
#include <string>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class Puppet : public Component {
 public:
  using Clip = std::function<Sequence(Puppet&)>;
  static bool register_clip(std::string name, Clip moves);  // defined beside what it moves

  Ref<Picture> body;

  // Stands still if there is no such clip.
  void play(int track, const std::string& name, bool loops = false, double speed = 1);
  void stop(int track);
  void set_picture(const std::string& picture);  // "ui/bag_gold"; when open it shows "ui/bag_gold_open"
  void set_open(bool is_open);
  SCENE_CLASS(Puppet)

 private:
  std::string picture_;
  std::map<int, Tween> tracks_;
};

}  // namespace game
