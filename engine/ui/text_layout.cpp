#include "engine/ui/text_layout.hpp"

#include <optional>

#include "engine/runtime/statics.hpp"

namespace rt {

namespace {

bool has_indic_letters(std::string_view utf8) {  // U+0900 to U+0DFF, where vowels stand above and below the letters
  for (std::size_t at = 0; (at = utf8.find('\xe0', at)) != utf8.npos; ++at)
    if (at + 1 < utf8.size() && utf8[at + 1] >= '\xa4' && utf8[at + 1] <= '\xb7') return true;
  return false;
}

struct LayoutBuilder {
  const Label& label;
  Font& font;
  float width;
  TextLayout out{};
  std::vector<Color> colors{label.color};
  std::vector<float> sizes;
  std::size_t line_begin = 0, word_begin = 0;
  float x = 0, word_x = 0, top = 0, max_letter_size = 0, indent = 0;
  float extra_line_gap = 0;  // more room below the line, for signs above and below the letters
  std::vector<std::pair<std::size_t, float>> lines{};  // where each begins, and its width

  void tag(std::string_view tag) {
    auto value = tag.substr(std::min(tag.find('='), tag.size() - 1) + 1);
    if (tag == "br") end_line();
    else if (tag.starts_with("color=")) {
      Color color = colors.back();
      if (value == "grey") color = Color::hex(0x9a9a9a);
      else read_value(value, color);
      colors.push_back(color.with_alpha(color.a * label.color.a));
    } else if (tag == "/color" && colors.size() > 1) colors.pop_back();
    else if (tag.starts_with("size=")) {
      float size = sizes.back();
      if (value.ends_with('%')) {
        if (read_value(value.substr(0, value.size() - 1), size)) size *= sizes.front() / 100;
      } else if (read_value(value, size)) size *= sizes.front() / label.size;
      sizes.push_back(size);
    } else if (tag == "/size" && sizes.size() > 1) sizes.pop_back();
    else if (tag.starts_with("indent=")) {
      float amount = 0;
      if (value.ends_with('%') && read_value(value.substr(0, value.size() - 1), amount)) indent = width * amount / 100;
      else if (read_value(value, amount)) indent = amount * sizes.front() / label.size;
      x = std::max(x, indent);
    } else if (tag == "/indent") indent = 0;
  }

  void end_line(bool at_word = false) {
    std::size_t next = at_word ? word_begin : out.letters.size();
    float end = at_word ? word_x : x;
    lines.emplace_back(line_begin, end);
    out.size.x = std::max(out.size.x, end);
    float height = std::max(max_letter_size, sizes.back()) * label.line_height + extra_line_gap;
    top -= height;
    for (std::size_t i = next; i < out.letters.size(); ++i) {
      out.letters[i].x += indent - word_x;
      out.letters[i].y -= height;
    }
    x = at_word ? x - word_x + indent : indent;
    line_begin = word_begin = next;
    word_x = indent;
    max_letter_size = 0;
  }

  void add_text(std::string_view piece) {
    const float size = sizes.back();
    if (has_indic_letters(piece)) extra_line_gap = 0.2f * size;
    for (const PlacedGlyph& glyph : font.shape(piece)) {
      if (glyph.may_begin_line) {
        word_begin = out.letters.size();
        word_x = x;
      }
      out.letters.push_back({glyph.glyph, x + glyph.shift.x * size, top + (glyph.shift.y - font.ascent) * size, size,
                             colors.back(), glyph.blank});
      x += glyph.advance * size;
      max_letter_size = std::max(max_letter_size, size);
      if (glyph.blank) {
        word_begin = out.letters.size();
        word_x = x;
      } else if (width > 0 && x > width && word_begin > line_begin) {
        end_line(true);
      }
    }
  }

  void add_tagged_text(std::string_view text);  // including its tags

  void align() {
    for (std::size_t i = 0; i < lines.size(); ++i) {
      std::size_t end = i + 1 < lines.size() ? lines[i + 1].first : out.letters.size();
      float spare = out.size.x - lines[i].second;
      float shift = label.align == Align::left ? 0 : label.align == Align::right ? spare : spare / 2;
      for (std::size_t k = lines[i].first; k < end; ++k) out.letters[k].x += shift;
    }
  }
};

// Where a number with its unit ends, if another number follows: without a gap, 3H0M would read like a word. The whole
// word must consist of such pairs, because a link that somebody copies by hand must not show gaps.
std::size_t unit_end(std::string_view text) {
  const auto is_in_range = [&](std::size_t index, char from, char to) {
    return index < text.size() && text[index] >= from && text[index] <= to;
  };
  const auto after_unit = [&](std::size_t index) {  // the position after a unit, or 0
    const std::size_t begin = index;
    while (is_in_range(index, '0', '9')) ++index;
    return index > begin && is_in_range(index, 'A', 'Z') ? index + 1 : 0;
  };
  for (std::size_t at = 0; at < text.size(); at = std::min(text.find(' ', at), text.size() - 1) + 1) {
    const std::size_t first = after_unit(at);
    std::size_t end = first;
    while (const std::size_t next = end ? after_unit(end) : 0) end = next;
    if (end > first && (end == text.size() || text[end] == ' ' || text[end] == '<' || text[end] == '\n')) return first;
  }
  return text.npos;
}

bool is_known_tag(std::string_view tag) {
  for (auto name : {"color=", "size=", "indent="})
    if (tag.starts_with(name)) return true;
  return tag == "br" || tag == "b" || tag == "/b" || tag == "/color" || tag == "/size" || tag == "/indent" ||
         tag == "plain" || tag == "/plain" || tag.empty();
}

void LayoutBuilder::add_tagged_text(std::string_view text) {
  while (!text.empty()) {
    const auto end = text.front() == '<' ? text.find('>') : text.npos;
    if (end != text.npos && is_known_tag(text.substr(1, end - 1))) {
      tag(text.substr(1, end - 1));
      text.remove_prefix(end + 1);
    } else if (text.front() == '\n') {
      end_line();
      text.remove_prefix(std::min(text.find_first_not_of(' ', 1), text.size()));
    } else if (label.brackets_below && text.starts_with(" (")) {
      end_line();
      text.remove_prefix(1);
    } else {
      const auto unit = unit_end(text), bracket = label.brackets_below ? text.find(" (", 1) : text.npos,
                 next = std::min({text.find_first_of("<\n", 1), text.size(), unit, bracket});
      std::string_view piece = text.substr(0, next);
      // A blank next to the line break would move the line off the middle.
      if (next < text.size() && text[next] == '\n')
        while (piece.ends_with(' ')) piece.remove_suffix(1);
      add_text(piece);
      if (next == unit) x += 0.28f * sizes.back();
      text.remove_prefix(next);
    }
  }
}

}  // namespace

Translator& translate_label = initially();
std::map<std::string, std::string>& translated_pictures = initially();

static std::string_view full_text(const Label& label, std::string& buffer) {
  if (!label.untyped_text.empty()) return buffer = label.text + label.untyped_text;  // already in the player's language
  const std::string* translated = translate_label ? translate_label(label.text) : nullptr;
  return translated ? *translated : label.text;
}

static TextLayout lay_out(const Label& label, float size, float width, std::string_view text) {
  LayoutBuilder builder{.label = label, .font = font(label.font), .width = width, .sizes = {size}};
  builder.add_tagged_text(text);
  builder.end_line();
  builder.align();
  builder.out.size.y = -builder.top - builder.extra_line_gap;
  return std::move(builder.out);
}
TextLayout lay_out(const Label& label, float size, float width) {
  std::string buffer;
  return lay_out(label, size, width, full_text(label, buffer));
}

// The places where a line may end without interrupting a phrase.
static std::vector<std::size_t> phrase_ends(std::string_view text) {
  std::vector<std::size_t> found;
  for (std::size_t at = 1; at < text.size(); ++at) {
    const auto ends_with_any = [&](auto... signs) { return (text.substr(0, at).ends_with(signs) || ...); };
    const bool latin = text[at] == ' ' && ends_with_any(".", "!", "?", ":", ",", "।");
    if (latin || ends_with_any("。", "！", "？", "：", "，")) found.push_back(at);
  }
  return found;
}

// Makes lines of about equal length, or better, if there is room, one line for each phrase.
static TextLayout balance_lines(const Label& label, float size, float width, TextLayout layout) {
  std::string buffer, broken;
  const std::string_view complete_text = full_text(label, buffer);
  std::optional<TextLayout> best;
  for (const std::size_t phrase_end : phrase_ends(complete_text)) {
    std::string text =
        std::string(complete_text.substr(0, phrase_end)) + "\n" + std::string(complete_text.substr(phrase_end));
    auto candidate = lay_out(label, size, width, text);
    const bool fits = candidate.size.y < layout.size.y + 0.5f && candidate.size.x < width + 0.5f;
    if (fits && (!best || candidate.size.x < best->size.x)) {
      best = std::move(candidate);
      broken = std::move(text);
    }
  }
  if (best) layout = std::move(*best);
  const std::string_view text = best ? broken : complete_text;
  float too_narrow = layout.size.x / 2;  // for the same number of lines
  for (int tries = 0; tries < 6; ++tries) {
    const float middle = (too_narrow + layout.size.x) / 2;
    auto narrower = lay_out(label, size, middle, text);
    if (narrower.size.x <= middle && narrower.size.y <= layout.size.y) layout = std::move(narrower);
    else too_narrow = middle;
  }
  return layout;
}

// In some scripts letters join, so half a text has other letters than the whole. So the whole text is laid out, and the
// part to come is made transparent. Blanks don't count, because those at the end of a line may have been dropped.
static void hide_untyped(const Label& label, TextLayout& layout) {
  auto typed_count = std::ranges::count(lay_out(label, label.size, 0, label.text).letters, false, &PlacedLetter::blank);
  for (auto& letter : layout.letters)
    if (!letter.blank && typed_count-- <= 0) letter.color.a = 0;
}

TextLayout lay_out_to_fit(Vector2 available, const Label& label, float& size) {
  float width = label.wraps ? available.x : 0;
  auto layout = lay_out(label, size, width);
  for (int tries = 0;
       label.fits && tries < 8 && (layout.size.x > available.x + 0.5f || layout.size.y > available.y + 0.5f); ++tries) {
    float factor =
        std::min({available.x / std::max(layout.size.x, 1.f), available.y / std::max(layout.size.y, 1.f), 0.98f});
    size *= label.wraps ? std::max(std::sqrt(factor), 0.8f) : factor;
    layout = lay_out(label, size, width);
  }
  if (label.wraps && label.even) layout = balance_lines(label, size, width, std::move(layout));
  if (!label.untyped_text.empty()) hide_untyped(label, layout);
  return layout;
}

Vector2 Label::text_size() const { return lay_out(*this, size, wraps ? rect().size().x : 0).size; }

std::string escape_tags(std::string_view text) {  // an empty tag after each '<' keeps it from starting a tag
  if (text.empty()) return "";
  std::string out = "<plain>";
  for (char c : text) {
    out += c;
    if (c == '<') out += "<>";
  }
  return out + "</plain>";
}

}  // namespace rt
