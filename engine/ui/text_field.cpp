#include "engine/ui/text_field.hpp"

#include "engine/input/keys.hpp"
#include "engine/input/touches.hpp"
#include "engine/render/font.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/world.hpp"
#include "engine/ui/interface.hpp"

namespace rt {

SCENE_FIELDS(TextField, text, longest, refused, label, hint, confirmed)
SCENE_FIELDS(DropDown, chosen, label, list, rows, changed, &DropDown::choose, &DropDown::close)

namespace {
Ref<TextField>& active_field = initially();
const bool joined = World::on_create([](World&) {
  on_text = [](std::string_view utf8) {
    if (active_field) active_field->write(utf8);
  };
});

int count_letters(std::string_view utf8) {
  int count = 0;
  for (; !utf8.empty(); ++count) next_letter(utf8);
  return count;
}
}  // namespace

Ref<TextField> TextField::focused_field() { return active_field; }
bool TextField::has_focus() const { return active_field.get() == this; }

void TextField::take_focus() {
  if (has_focus() || !is_enabled()) return;
  if (active_field) active_field->release_focus();
  active_field = this;
  redirect_keys([self = Ref<TextField>(this)](std::string_view name, bool control) {
    if (self) self->on_key(name, control);
  });
  update_label();
}
void TextField::release_focus() {
  if (!has_focus()) return;
  active_field = {};
  redirect_keys({});
  update_label();
}
bool TextField::touch_click(const Touch&) {
  take_focus();
  return true;
}

void TextField::write(std::string_view utf8) {
  int count = count_letters(text);
  while (!utf8.empty()) {
    auto remaining = utf8;
    const char32_t letter = next_letter(remaining);
    const auto bytes = utf8.substr(0, utf8.size() - remaining.size());
    utf8 = remaining;
    const bool is_printable = letter >= ' ' && letter != 0x7f && letter != 0xfffd && has_glyph(letter);
    if (!is_printable || refused.find(bytes) != refused.npos || (longest > 0 && count >= longest)) continue;
    text += bytes;
    ++count;
  }
  update_label();
}
void TextField::set(std::string_view utf8) {
  text = utf8;
  update_label();
}

void TextField::on_key(std::string_view name, bool control) {
  if (name == "backspace" && !text.empty()) {
    while (text.size() > 1 && (text.back() & 0xc0) == 0x80) text.pop_back();  // the other bytes of a letter
    text.pop_back();
    update_label();
  } else if (name == "v" && control && get_clipboard) write(get_clipboard());
  else if (name == "return") {
    release_focus();
    confirmed();
  }
}

void TextField::update_label() {
  if (hint) hint->activate(text.empty());
  if (!label) return;
  label->text = escape_tags(text);
  if (!has_focus()) return;
  const bool is_cursor_visible = std::fmod(now().real_seconds(), 1) < 0.55;
  label->text += is_cursor_visible ? "|" : "<color=#00000000>|</color>";  // transparent, it still takes up its room
}

// ---- drop-down

void DropDown::started() {
  set(chosen);
  close();
}
void DropDown::set(int row) {
  chosen = row;
  if (label && rows && row >= 0 && row < int(rows->child_count())) label->text = text_of(*rows->child(row));
}
void DropDown::choose(int row) {
  set(row);
  close();
  changed(row);
}
void DropDown::open(bool on) {
  if (list) list->activate(on);
}
bool DropDown::touch_click(const Touch&) {
  open(list && !list->shown());
  return true;
}

}  // namespace rt
