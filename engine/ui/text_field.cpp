#include "engine/ui/text_field.hpp"

#include "engine/input/keys.hpp"
#include "engine/input/touches.hpp"
#include "engine/render/font.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/world.hpp"
#include "engine/ui/interface.hpp"

namespace rt {

SCENE_FIELDS(TextField, text, longest, refused, label, hint, changed, confirmed)
SCENE_FIELDS(DropDown, chosen, label, list, rows, changed, &DropDown::choose, &DropDown::close)

namespace {
Ref<TextField>& field = initially();
const bool joined = World::with_each([](World&) {
  on_text = [](std::string_view utf8) {
    if (field) field->write(utf8);
  };
});

int letters_in(std::string_view utf8) {
  int count = 0;
  for (; !utf8.empty(); ++count) next_letter(utf8);
  return count;
}
}  // namespace

Ref<TextField> TextField::writing() { return field; }
bool TextField::focused() const { return field.get() == this; }

void TextField::begin() {
  if (focused() || !enabled_now()) return;
  if (field) field->leave();
  field = this;
  take_keys([self = Ref<TextField>(this)](std::string_view name, bool control) {
    if (self) self->key(name, control);
  });
  show();
}
void TextField::leave() {
  if (!focused()) return;
  field = {};
  take_keys({});
  show();
}
bool TextField::touch_click(const Touch&) {
  begin();
  return true;
}

void TextField::write(std::string_view utf8) {
  const std::string before = text;
  int count = letters_in(text);
  while (!utf8.empty()) {
    auto rest = utf8;
    const char32_t letter = next_letter(rest);
    const auto bytes = utf8.substr(0, utf8.size() - rest.size());
    utf8 = rest;
    const bool printed = letter >= ' ' && letter != 0x7f && letter != 0xfffd && can_be_drawn(letter);
    if (!printed || refused.find(bytes) != refused.npos || (longest > 0 && count >= longest)) continue;
    text += bytes, ++count;
  }
  show();
  if (text != before) changed();
}
void TextField::set(std::string_view utf8) {
  text = utf8;
  show();
}

void TextField::key(std::string_view name, bool control) {
  if (name == "backspace" && !text.empty()) {
    while (text.size() > 1 && (text.back() & 0xc0) == 0x80) text.pop_back();  // the other bytes of a letter
    text.pop_back();
    show();
    changed();
  } else if (name == "v" && control && copied_text) write(copied_text());
  else if (name == "return") {
    leave();
    confirmed();
  }
}

void TextField::show() {
  if (hint) hint->activate(text.empty());
  if (!label) return;
  label->text = plain(text);
  if (!focused()) return;
  const bool lit = std::fmod(std::chrono::duration<double>(now().real).count(), 1) < 0.55;
  label->text += lit ? "|" : "<color=#00000000>|</color>";  // transparent, it still takes up its room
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
