#include "game/core/widgets/translation.hpp"

#include <algorithm>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/engine.hpp"
#include "engine/script/script.hpp"
#include "engine/ui/text_layout.hpp"
#include "game/core/table.hpp"

namespace game::translation {

namespace {

constexpr char number_symbol = '0', name_symbol = '*';

bool is_digit(char c) { return c >= '0' && c <= '9'; }
bool is_letter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
char to_lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

std::size_t tag_at(std::string_view text, std::size_t at) {  // length of the tag there; 0: none
  if (text[at] != '<' || at + 1 >= text.size()) return 0;
  if (!is_letter(text[at + 1]) && text[at + 1] != '/' && text[at + 1] != '>') return 0;
  const auto end = text.find('>', at);
  return end == text.npos ? 0 : end + 1 - at;
}

bool has_words(std::string_view text) {  // that could be translated
  while (!text.empty()) {
    if (text.starts_with("<plain>")) text.remove_prefix(std::min(text.find("</plain>"), text.size()));
    else if (const auto tag = tag_at(text, 0)) text.remove_prefix(tag);
    else if (is_letter(text[0])) return true;
    else text.remove_prefix(1);
  }
  return false;
}

// A text in the form in which it is compared with a row: one sign for each number and name, and one space between
// words.
struct Pattern {
  std::string symbols;
  std::vector<std::size_t> starts;  // where each sign begins in the text, and where the last one ends
  std::string_view text;

  explicit Pattern(std::string_view full_text) : text(full_text) {
    for (std::size_t at = 0; at < text.size();) {
      std::size_t length = 1;
      char sign = text[at];
      if (const auto tag = text.substr(at, tag_at(text, at)); !tag.empty()) {
        if (tag == "<plain>") {
          length = std::min(text.find("</plain>", at), text.size() - 8) + 8 - at;
          sign = name_symbol;
        } else if (tag == "<br>") {
          length = tag.size();
          sign = ' ';
        } else {
          for (std::size_t i = 0; i < tag.size(); ++i) add_symbol(tag[i], at + i);
          at += tag.size();
          continue;
        }
      } else if (is_digit(sign)) {
        while (at + length < text.size() &&
               (is_digit(text[at + length]) || (is_any_of(text[at + length], ".,") && at + length + 1 < text.size() &&
                                                is_digit(text[at + length + 1]))))
          ++length;
        sign = number_symbol;
      } else if (sign == '\n') sign = ' ';
      if (sign != ' ' || (!symbols.empty() && symbols.back() != ' ')) add_symbol(sign, at);
      at += length;
    }
    starts.push_back(text.size());
    if (symbols.ends_with(' ')) {
      symbols.pop_back();
      starts.erase(starts.end() - 2);
    }
  }
  std::string_view part(std::size_t begin, std::size_t end) const {
    return text.substr(starts[begin], starts[end] - starts[begin]);
  }

 private:
  static bool is_any_of(char c, std::string_view of) { return of.find(c) != of.npos; }
  void add_symbol(char sign, std::size_t at) {
    symbols += sign;
    starts.push_back(at);
  }
};

std::string lower_case(std::string text) {
  std::ranges::transform(text, text.begin(), to_lower);
  return text;
}

struct Row {
  std::string english, hindi, chinese;
  TABLE_ROW(english, hindi, chinese)
};
struct Phrase {
  std::vector<std::string> numbers;  // as the row has them
  std::string translation;
};

struct Language {
  std::unordered_map<std::string, Phrase> by_exact_text, by_pattern, by_lower_case_pattern;
  std::vector<std::pair<std::string, const Phrase*>> with_names;  // the most specific first
  std::unordered_map<std::string, std::string> recent, earlier;   // lookups of labels; empty: unchanged
  Captions stale;
  std::set<std::string> missing;
  bool english;

  Language(std::string Row::* column, Captions stale) : stale(std::move(stale)), english(column == &Row::english) {
    if (english) return;
    for (auto& row : read_table<Row>("texts")) {
      if (row.english.starts_with("ui/")) {
        translated_pictures[row.english] = row.*column;
        continue;
      }
      const Pattern pattern(row.english);
      Phrase phrase{.translation = row.*column};
      for (std::size_t i = 0; i < pattern.symbols.size(); ++i)
        if (pattern.symbols[i] == number_symbol) phrase.numbers.emplace_back(pattern.part(i, i + 1));
      by_exact_text.try_emplace(row.english, phrase);
      by_lower_case_pattern.try_emplace(lower_case(pattern.symbols), phrase);
      by_pattern.try_emplace(pattern.symbols, std::move(phrase));
    }
    for (auto& [symbols, phrase] : by_lower_case_pattern)
      if (symbols.find(name_symbol) != symbols.npos) with_names.emplace_back(symbols, &phrase);
    const auto letters = [](const std::string& symbols) {
      return symbols.size() - std::size_t(std::ranges::count(symbols, name_symbol));
    };
    std::ranges::sort(with_names, [&](auto& a, auto& b) {
      return std::pair(letters(b.first), a.first) < std::pair(letters(a.first), b.first);
    });
  }

  // The phrase, with the text's own numbers and names.
  static std::string fill(const Phrase& phrase, const std::vector<std::string_view>& numbers,
                          const std::vector<std::string>& names) {
    std::string result;
    const Pattern wanted(phrase.translation);
    std::size_t next_name = 0;
    for (std::size_t i = 0; i < wanted.symbols.size(); ++i) {
      const auto written = wanted.part(i, i + 1);
      if (wanted.symbols[i] == name_symbol && next_name < names.size()) result += names[next_name++];
      else if (const auto found = std::ranges::find(phrase.numbers, written);
               wanted.symbols[i] == number_symbol && found != phrase.numbers.end())
        result += numbers[std::size_t(found - phrase.numbers.begin())];
      else result += written;
    }
    return result;
  }

  std::optional<std::string> translate_whole(const Pattern& text) {
    const auto lower_text = lower_case(text.symbols);
    const Phrase* phrase = nullptr;
    if (auto found = by_exact_text.find(std::string(text.text)); found != by_exact_text.end()) phrase = &found->second;
    else if (found = by_pattern.find(text.symbols); found != by_pattern.end()) phrase = &found->second;
    else if (found = by_lower_case_pattern.find(lower_text); found != by_lower_case_pattern.end())
      phrase = &found->second;
    if (phrase) {
      std::vector<std::string_view> numbers;
      std::vector<std::string> names;
      for (std::size_t i = 0; i < lower_text.size(); ++i) {
        if (lower_text[i] == number_symbol) numbers.push_back(text.part(i, i + 1));
        if (lower_text[i] == name_symbol) names.emplace_back(text.part(i, i + 1));
      }
      return fill(*phrase, numbers, names);
    }
    for (auto& [row, candidate] : with_names)
      if (auto translated = translate_around_names(text, lower_text, row, *candidate)) return translated;
    constexpr std::string_view cut_off = "...";  // a long question that was cut off: shown whole, it shrinks to fit
    if (lower_text.size() > 20 && lower_text.ends_with(cut_off))
      for (auto& [row, candidate] : by_lower_case_pattern)
        if (row.starts_with(std::string_view(lower_text).substr(0, lower_text.size() - cut_off.size())))
          return candidate.translation;
    return {};
  }

  std::optional<std::string> translate_around_names(const Pattern& text, const std::string& lower_text,
                                                    std::string_view row, const Phrase& phrase) {
    std::vector<std::string_view> numbers, names;
    std::size_t at = 0;  // position in the text; `row` gets shorter
    const auto skip = [&](std::size_t length) {
      for (const auto end = at + length; at < end; ++at)
        if (lower_text[at] == number_symbol) numbers.push_back(text.part(at, at + 1));
    };
    const auto first = row.find(name_symbol);
    if (!lower_text.starts_with(row.substr(0, first))) return {};
    skip(first);
    for (row.remove_prefix(first); !row.empty();) {
      row.remove_prefix(1);  // the name
      const auto next = row.substr(0, row.find(name_symbol));
      const bool last = next.size() == row.size();
      const auto found = !last ? lower_text.find(next, at + 1)
                         : lower_text.size() > at + next.size() && lower_text.ends_with(next)
                             ? lower_text.size() - next.size()
                             : lower_text.npos;
      if (found == lower_text.npos) return {};
      names.push_back(text.part(at, found));
      at = found;
      skip(next.size());
      row.remove_prefix(next.size());
    }
    std::vector<std::string> read_names;
    for (auto found_name : names) read_names.push_back(translate_text(found_name));
    return fill(phrase, numbers, read_names);
  }

  // The whole text if the table has it; otherwise line by line, or part by part between tags.
  std::string translate_text(std::string_view text) {
    if (english || !has_words(text)) return std::string(text);
    std::size_t begin = 0, end = text.size();  // without spaces and tags around it
    while (begin < end && (text[begin] == ' ' || text[begin] == '\n')) ++begin;
    while (end > begin && (text[end - 1] == ' ' || text[end - 1] == '\n')) --end;
    const auto core = text.substr(begin, end - begin);
    const auto around = [&](const std::string& inner) {
      return std::string(text.substr(0, begin)) + inner + std::string(text.substr(end));
    };
    if (auto known = translate_whole(Pattern(core))) return around(*known);
    for (const bool lines : {true, false})
      for (std::size_t at = 0; at < core.size(); ++at) {
        const auto tag = core.substr(at, tag_at(core, at));
        const bool breaks = lines ? core[at] == '\n' || tag == "<br>" : !tag.empty() && tag != "<plain>";
        if (breaks) {
          const auto length = std::max<std::size_t>(tag.size(), 1);
          return around(translate_text(core.substr(0, at)) + std::string(core.substr(at, length)) +
                        translate_text(core.substr(at + length)));
        }
        if (tag == "<plain>") at = std::min(core.find("</plain>", at), core.size());
      }
    missing.insert(Pattern(core).symbols);  // a countdown counts as one text, not one per second
    return std::string(text);
  }

  const std::string* label_text(const std::string& text) {
    if (auto caption = stale.find(text); caption != stale.end()) return &caption->second;
    if (auto known = recent.find(text); known != recent.end()) return known->second.empty() ? nullptr : &known->second;
    if (recent.size() >= 2000) earlier = std::exchange(recent, {});  // scores and countdowns never end
    if (auto known = earlier.extract(text)) recent.insert(std::move(known));
    else {
      auto translated = translate_text(text);
      recent[text] = translated == text ? "" : std::move(translated);
    }
    const auto& entry = recent[text];
    return entry.empty() ? nullptr : &entry;
  }
};

std::shared_ptr<Language>& language = initially();

const std::string* label_text(const std::string& text) { return language->label_text(text); }

Task<> untranslated(Words) {
  for (auto& text : missing()) print_line("untranslated: " + text);
  co_return;
}
const bool registered =
    script_step("untranslated", "", "lists texts shown so far that have no translation", untranslated);

}  // namespace

void set_language(const std::string& name, Captions stale) {
  translated_pictures.clear();
  const bool as_written = name == "ENGLISH" && stale.empty();
  const auto column = name == "HINDI" ? &Row::hindi : name == "CHINESE" ? &Row::chinese : &Row::english;
  language = as_written ? nullptr : std::make_shared<Language>(column, std::move(stale));
  translate_label = language ? label_text : nullptr;
}

std::string translate(const std::string& english) {
  const auto* translated = language ? language->label_text(english) : nullptr;
  return translated ? *translated : english;
}

std::size_t next_letter_position(const std::string& text, std::size_t at) {
  for (++at; at < text.size() && (text[at] & 0xc0) == 0x80;) ++at;
  return at;
}

const std::set<std::string>& missing() {
  static const std::set<std::string> none;
  return language ? language->missing : none;
}

}  // namespace game::translation
