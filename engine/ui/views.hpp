// Screens, pop-ups and toasts, each a file of data/views.
#pragma once
#include "engine/runtime/task.hpp"
#include "engine/ui/widgets.hpp"

namespace rt {

// A part of the interface that is shown and hidden by name.
class View : public Component {
 public:
  std::string category, name;
  bool covers = false;  // hidden means covered: not drawn, no touches, but all in it goes on. Else it is inactive.
  float fade = 0.15f;   // seconds, where it isn't at once and the node has a Group
  Event<> shown;        // at every showing
  Event<> hidden;
  void show(bool at_once = false);
  void hide(bool at_once = false);
  void open() { show(); }
  void close() { hide(); }
  bool showing() const;  // looked up: whoever activates its node shows it, too
  SCENE_CLASS(View)

 private:
  void created() override;
  void cover(bool on);
  Task<> cover_when_faded();
  bool fades_away_ = false;
};
Ref<View> find_view(std::string_view category, std::string_view name);  // none if there is no such view
void show_view(std::string_view category, std::string_view name, bool at_once = false);
void hide_view(std::string_view category, std::string_view name, bool at_once = false);
std::vector<Ref<View>> open_views(std::string_view category);  // that can be seen, from the back to the front

// Pop-ups: data/views/popups/NAME.xml, above all scenes. Its `created` has run when the call returns.
Ref<Node> open_pop_up(std::string_view name);  // none if there is no such file
// Opens when the ones before it are gone, and is then handed to `opened`. False: there is no such file.
bool queue_pop_up(std::string_view name, std::function<void(const Ref<Node>&)> opened = {});
bool withdraw_pop_up(std::string_view name);  // one that still waits for its turn
void close_pop_up(std::string_view name);
void close_all_pop_ups();  // those that wait, too
void close_pop_ups_but(std::initializer_list<std::string_view> names);
Ref<Node> pop_up(std::string_view name);  // an open one, or none
Ref<Node> top_pop_up();                   // the one opened last that is still open

void toast(std::string text, double seconds = 2);  // a short message above everything
void end_toasts();                                 // what is seen now has nothing to do with them

// The parts of the interface that survive scenes, from the back to the front.
enum class Above { pop_ups, toasts, blockers };
Ref<Node> interface_layer(Above layer);

}  // namespace rt
