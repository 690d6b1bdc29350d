// Small movable windows over a match: its last messages, the batter's animation, the frame rate.
//    place DebugEventLogger        place BatsmanAnimUpdater        place HUDFPS
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class BatsmanController2;

class DebugWindow : public Component, public Touchable {
 public:
  struct ScreenRect {  // points from the upper left corner
    float x = 0, y = 0, width = 0, height = 0;
  } startRect;
  bool allowDrag = true;
  Color color;
  Ref<Label> style;

  bool touch_down(const Touch&) override { return allowDrag; }
  bool touch_drag(const Touch& touch) override;

 protected:
  DebugWindow(ScreenRect rect, int fontSize) : startRect(rect), fontSize_(fontSize) {}
  void created() override;
  void update() override;
  virtual std::string displayed_text() = 0;

 private:
  void apply_start_rect();
  int fontSize_;
};

class DebugEventLogger : public DebugWindow {
 public:
  std::string output102, output104;  // delivery and shot
  DebugEventLogger() : DebugWindow({400, 10, 100, 80}, 20) {}
  SCENE_CLASS(DebugEventLogger)

 protected:
  void enabled() override;
  std::string displayed_text() override { return "102: " + output102 + "\n104: " + output104; }

 private:
  void on_delivery_start(const std::vector<std::string>& message) { output102 = message.at(0); }
  void on_shot_received(const std::vector<std::string>& message);
};

class BatsmanAnimUpdater : public DebugWindow {
 public:
  BatsmanAnimUpdater() : DebugWindow({150, 10, 200, 80}, 20) {}
  SCENE_CLASS(BatsmanAnimUpdater)

 protected:
  std::string displayed_text() override;
};

class HUDFPS : public DebugWindow {
 public:
  bool updateColor = true;
  double frequency = 0.5;  // seconds
  int nbDecimal = 1;
  double accum = 0;  // sum of the rates of `frames` frames
  int frames = 0;
  std::string sFPS;
  HUDFPS() : DebugWindow({150, 10, 75, 50}, 13) {}
  static Color color_of(double rate);
  SCENE_CLASS(HUDFPS)

 protected:
  void started() override;
  void update() override;
  std::string displayed_text() override { return sFPS + " FPS"; }

 private:
  Routine FPS();
  RealTime last_frame_at_{0};
};

}  // namespace game
