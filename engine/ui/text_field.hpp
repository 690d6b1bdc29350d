// A line of text that the player can edit. When touched, it takes the keyboard, until the player touches something
// else, confirms or leaves the screen:
//    <node name="Search" size="600, 90"> <Picture picture="ui/panel_white"/>
//      <TextField label="Search/Text" hint="Search/Hint" longest="20" confirmed="Friends.Search"/> ...
#pragma once
#include "engine/ui/widgets.hpp"

namespace rt {

class TextField : public Widget, public Touchable {
 public:
  std::string text;     // as typed; a label shows it through escape_tags()
  int longest = 0;      // letters; 0: any number
  std::string refused;  // characters that are never accepted, whether typed, composed or pasted
  Ref<Label> label;     // shows the text
  Ref<Node> hint;       // shown while there is no text
  Event<> confirmed;    // with the return key

  void write(std::string_view utf8);  // as if the player had typed it
  void set(std::string_view utf8);    // replaces the text without checks
  void take_focus();                  // gives it the keyboard
  void release_focus();
  bool has_focus() const;
  static Ref<TextField> focused_field();  // the one that has the keyboard, or none

  bool touch_click(const Touch&) override;
  SCENE_CLASS(TextField)

 private:
  void started() override { update_label(); }
  void update() override { update_label(); }
  void disabled() override { release_focus(); }
  void on_key(std::string_view name, bool control);
  void update_label();
};

// A choice that opens below its field. Its options are the children of `rows`, in the order of their numbers. The field
// shows the text of the chosen one.
class DropDown : public Widget, public Touchable {
 public:
  int chosen = 0;
  Ref<Label> label;
  Ref<Node> list;        // with its own canvas it covers what comes after it
  Ref<Node> rows;        // inside `list`
  Event<int> changed;    // by the player, even if they choose the same one again
  void set(int row);     // `changed` isn't sent
  void choose(int row);  // as the player does it
  void open(bool on);
  void close() { open(false); }

  bool touch_click(const Touch&) override;
  SCENE_CLASS(DropDown)

 private:
  void started() override;
  void disabled() override { close(); }
};

}  // namespace rt
