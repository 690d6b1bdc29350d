/*
 * Decodes a film frame by frame into one texture, which the node's Picture shows. play() and
 * update() both get their frames from show_next(), and they share frame_left_: above 0 while a
 * frame is on show, 0 or less once the film has ended.
 */
#include "engine/ui/moving_picture.hpp"

#include "engine/storage/files.hpp"

namespace rt {

SCENE_FIELDS(MovingPicture, film, begins, loops, pace, &MovingPicture::play, &MovingPicture::stop,
             &MovingPicture::restart)

void MovingPicture::load(const std::string& name) {
  film = name;
  gif_.emplace(installed_path("assets/" + film + ".gif"));
  playing_ = false;
  if (!gif_->is_valid()) return;
  node().get<Picture>()->texture = make_texture(gif_->width(), gif_->height());
  show_next();
}

void MovingPicture::enabled() {
  if (!film.empty()) load(film);
  if (begins) play();
}
void MovingPicture::disabled() {  // a film takes a megabyte or two, and is quickly read again
  stop();
  gif_.reset();
  node().get<Picture>()->texture.reset();
}

void MovingPicture::play() {
  if (!ready()) return;
  if (frame_left_ <= 0) {
    gif_->rewind();
    show_next();
  }
  playing_ = frame_left_ > 0;
}
void MovingPicture::restart() {
  frame_left_ = 0;
  play();
}

void MovingPicture::show_next() {
  frame_left_ = gif_->next(*node().get<Picture>()->texture);
  // With a pace, a frame counts as 1 and update() takes pace from it: at 0.5 it stays for two
  // updates.
  if (frame_left_ > 0 && pace > 0) frame_left_ = 1;
}

void MovingPicture::update() {
  if (!playing_ || (frame_left_ -= pace > 0 ? pace : now().real_delta) > 0) return;
  const double overrun = frame_left_;  // carried over, so that the film keeps its speed
  show_next();
  if (frame_left_ <= 0 && loops) {
    gif_->rewind();
    show_next();
  }
  playing_ = frame_left_ > 0;
  // The lower bound keeps a long hitch from looking like the film's end.
  if (playing_) frame_left_ = std::max(frame_left_ + overrun, 0.001);
}

}  // namespace rt
