// Plays a film in the Picture of its node. It runs in real time, so also while the game stands still.
#pragma once
#include <optional>

#include "engine/render/gif.hpp"
#include "engine/ui/widgets.hpp"

namespace rt {

class MovingPicture : public Widget {
 public:
  std::string film;    // "lessons/batting": assets/lessons/batting.gif
  bool begins = true;  // whenever it is shown; otherwise it waits for play()
  bool loops = true;
  float pace = 0;                      // frames of the film per frame of the game; 0: the film's own speed
  void load(const std::string& film);  // shows its first frame
  void play();                         // from where it stands; an ended film starts again
  void restart();
  void stop() { playing_ = false; }
  bool ready() const { return gif_ && gif_->is_valid(); }
  bool playing() const { return playing_; }
  double seconds() const { return gif_ ? gif_->seconds() : 0; }
  SCENE_CLASS(MovingPicture)

 protected:
  void enabled() override;
  void update() override;
  void disabled() override;

 private:
  void show_next();
  std::optional<Gif> gif_;
  double frame_left_ = 0;  // of the present frame: seconds, or a part of it
  bool playing_ = false;
};

}  // namespace rt
