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

static SharedContent& last_shared = initially();
static std::string message() {
  return last_shared.text + (last_shared.advice.empty() ? "" : "\n" + last_shared.advice);
}
static void signal_later(World::Signal signal) {
  post([signal] { World::current().signal(signal); });
}

void share(const SharedContent& content) {
  close_pop_up("ShareSheet");
  last_shared = content;
  log(Level::info, "shared: " + content.text + content.picture);
  open_pop_up("ShareSheet");
}

// A link has no blanks at which its line could break.
static std::string break_lines(const std::string& text) {
  constexpr std::size_t max_line_bytes = 40;
  std::string lines;
  std::size_t word = 0;
  for (const char c : text) {
    if (word >= max_line_bytes) {
      lines += '\n';
      word = 0;
    }
    lines += c;
    word = c == '\n' || c == ' ' ? 0 : word + 1;
  }
  return lines;
}

void ShareSheet::created() {
  if (!last_shared.title.empty()) title->text = last_shared.title;
  text->text = escape_tags(break_lines(message()));
  copied->activate(false);
  if (!last_shared.picture.empty()) {
    constexpr float height = 1500;  // room for it above the text
    sheet->size({sheet->size().x, height});
    picture->node().activate(true);
    auto content = std::make_shared<Texture>();
    if (read_png(last_shared.picture, *content)) picture->texture = content;
  }
  signal_later(World::Signal::focus_lost);  // a phone's own share sheet takes the focus, too
}
void ShareSheet::destroyed() { signal_later(World::Signal::focus_gained); }
void ShareSheet::Copy() {
  if (set_clipboard) set_clipboard(message());
  copied->activate(true);
}
void ShareSheet::Close() { close_pop_up("ShareSheet"); }

// Prints what was shared last, for another process that a script controls.
static Task<> print_shared(Words) {
  print_line("shared: " + last_shared.text);
  co_return;
}
static const bool registered =
    script_step("shared", "", "prints what was last passed to the share sheet", print_shared);

}  // namespace rt
