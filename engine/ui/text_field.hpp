// A line that the player writes himself. Touched, it takes the keyboard, until he touches something else, confirms or
// leaves the screen:
//   <node name="Search" size="600, 90"> <Picture picture="ui/panel_white"/>
//     <TextField label="Search/Text" hint="Search/Hint" longest="20" confirmed="Friends.Search"/> ...
#pragma once
#include "engine/ui/widgets.hpp"

namespace rt {

class TextField : public Widget, public Touchable {
 public:
  std::string text;     // letters as they were typed; a label shows them through plain()
  int longest = 0;      // letters; 0: any number
  std::string refused;  // characters that never come in, however they are typed, composed or pasted
  Ref<Label> label;     // shows the text
  Ref<Node> hint;       // shown while there is none
  Event<> changed;      // by the player
  Event<> confirmed;    // with the return key

  void write(std::string_view utf8);  // as if the player typed it
  void set(std::string_view utf8);    // in place of what was there, unchecked; `changed` isn't told
  void begin();                       // gives it the keyboard
  void leave();
  bool focused() const;
  static Ref<TextField> writing();  // the one that has the keyboard, or none

  bool touch_click(const Touch&) override;
  SCENE_CLASS(TextField)

 private:
  void started() override { show(); }
  void update() override { show(); }
  void disabled() override { leave(); }
  void key(std::string_view name, bool control);
  void show();
};

// A choice that opens below its field. The rows are the children of `list`, in the order of their numbers; the field
// shows the chosen row's text.
class DropDown : public Widget, public Touchable {
 public:
  int chosen = 0;
  Ref<Label> label;
  Ref<Node> list;        // with a canvas of its own it lies over what comes after it
  Ref<Node> rows;        // in it
  Event<int> changed;    // by the player, also when he chooses the same again
  void set(int row);     // `changed` isn't told
  void choose(int row);  // as the player does
  void open(bool on);
  void close() { open(false); }

  bool touch_click(const Touch&) override;
  SCENE_CLASS(DropDown)

 private:
  void started() override;
  void disabled() override { close(); }
};

}  // namespace rt
