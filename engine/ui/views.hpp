// Screens, pop-ups and toasts. Each is a file in data/views.
#pragma once
#include "engine/runtime/task.hpp"
#include "engine/ui/widgets.hpp"

namespace rt {

// A part of the interface that is shown and hidden by name.
class View : public Component {
 public:
  std::string category, name;
  // When hidden, it is only covered: not drawn and not touchable, but active. Otherwise it is inactive.
  bool covers = false;
  float fade = 0.15f;  // seconds; needs a Group on the node
  Event<> shown;       // each time it is shown
  Event<> hidden;
  void show(bool at_once = false);
  void hide(bool at_once = false);
  void open() { show(); }
  void close() { hide(); }
  bool is_shown() const;  // also true if only its node was activated
  SCENE_CLASS(View)

 private:
  void created() override;
  void set_covered(bool on);
  Task<> cover_after_fade();
  bool is_fading_out_ = false;
};
Ref<View> find_view(std::string_view category, std::string_view name);  // none if there is no such view
void show_view(std::string_view category, std::string_view name, bool at_once = false);
void hide_view(std::string_view category, std::string_view name, bool at_once = false);
std::vector<Ref<View>> open_views(std::string_view category);  // those that can be seen, from back to front

// Pop-ups: data/views/popups/NAME.xml, above all scenes. `created` has run when the call returns.
Ref<Node> open_pop_up(std::string_view name);  // none if there is no such file
// Opens when the ones before it are closed, and is then passed to `on_opened`. False: there is no such file.
bool queue_pop_up(std::string_view name, std::function<void(const Ref<Node>&)> on_opened = {});
bool unqueue_pop_up(std::string_view name);  // removes one that is still waiting
void close_pop_up(std::string_view name);
void close_all_pop_ups();  // including those that wait
void close_pop_ups_except(std::initializer_list<std::string_view> names);
Ref<Node> find_pop_up(std::string_view name);  // an open one, or none
Ref<Node> top_pop_up();                        // the last opened one that is still open

void show_toast(std::string text, double seconds = 2);  // a short message above everything
void remove_toasts();                                   // when they have nothing more to do with the screen

// The parts of the interface that survive scenes, from back to front.
enum class Layer { pop_ups, toasts, blockers };
Ref<Node> interface_layer(Layer layer);

}  // namespace rt
