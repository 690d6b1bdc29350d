#include "engine/ui/share_sheet.hpp"

#include "engine/input/touches.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/task.hpp"
#include "engine/runtime/world.hpp"
#include "engine/script/script.hpp"
#include "engine/ui/views.hpp"

namespace rt {

SCENE_FIELDS(ShareSheet, sheet, title, text, picture, copied, &ShareSheet::Copy, &ShareSheet::Close)

static Shared& shared = initially();
static void focus(World::Signal signal) {
  post([signal] { World::current().signal(signal); });
}

void share(const Shared& what) {
  close_pop_up("ShareSheet");
  shared = what;
  log(Level::info, "shared: " + what.text + what.picture);
  open_pop_up("ShareSheet");
}

// A link has no blanks at which its line could break.
static std::string in_lines(const std::string& text) {
  constexpr std::size_t longest = 34;
  std::string lines;
  std::size_t word = 0;
  for (const char c : text) {
    if (word >= longest) lines += '\n', word = 0;
    lines += c;
    word = c == '\n' || c == ' ' ? 0 : word + 1;
  }
  return lines;
}

void ShareSheet::created() {
  if (!shared.title.empty()) title->text = shared.title;
  text->text = plain(in_lines(shared.text));
  copied->activate(false);
  if (!shared.picture.empty()) {
    constexpr float height = 1500;  // room for it above the text
    sheet->size({sheet->size().x, height});
    picture->node().activate(true);
    auto content = std::make_shared<Texture>();
    if (read_png(shared.picture, *content)) picture->texture = content;
  }
  focus(World::Signal::focus_lost);
}
void ShareSheet::destroyed() { focus(World::Signal::focus_gained); }
void ShareSheet::Copy() {
  if (copy_text) copy_text(shared.text);
  copied->activate(true);
}
void ShareSheet::Close() { close_pop_up("ShareSheet"); }

// Prints what was shared last, for another process that a script controls.
static Task<> say_shared(Words) {
  say("shared: " + shared.text);
  co_return;
}
static const bool registered = script_step("shared", "", "prints what was last passed to the share sheet", say_shared);

}  // namespace rt
