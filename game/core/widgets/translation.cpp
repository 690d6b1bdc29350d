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

constexpr char number = '0', name = '*';

bool digit(char c) { return c >= '0' && c <= '9'; }
bool letter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
char small(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

std::size_t tag_at(std::string_view text, std::size_t at) {  // length of the tag there; 0: none
  if (text[at] != '<' || at + 1 >= text.size()) return 0;
  if (!letter(text[at + 1]) && text[at + 1] != '/' && text[at + 1] != '>') return 0;
  const auto end = text.find('>', at);
  return end == text.npos ? 0 : end + 1 - at;
}

bool has_words(std::string_view text) {  // that could be translated
  while (!text.empty()) {
    if (text.starts_with("<plain>")) text.remove_prefix(std::min(text.find("</plain>"), text.size()));
    else if (const auto tag = tag_at(text, 0)) text.remove_prefix(tag);
    else if (letter(text[0])) return true;
    else text.remove_prefix(1);
  }
  return false;
}

// A text in the form in which it is compared with a row: one sign for each number and name, and one space between
// words.
struct Pattern {
  std::string signs;
  std::vector<std::size_t> from;  // where each sign begins in the text, and where the last one ends
  std::string_view text;

  explicit Pattern(std::string_view whole) : text(whole) {
    for (std::size_t at = 0; at < text.size();) {
      std::size_t length = 1;
      char sign = text[at];
      if (const auto tag = text.substr(at, tag_at(text, at)); !tag.empty()) {
        if (tag == "<plain>") {
          length = std::min(text.find("</plain>", at), text.size() - 8) + 8 - at, sign = name;
        } else if (tag == "<br>") length = tag.size(), sign = ' ';
        else {
          for (std::size_t i = 0; i < tag.size(); ++i) put(tag[i], at + i);
          at += tag.size();
          continue;
        }
      } else if (digit(sign)) {
        while (at + length < text.size() &&
               (digit(text[at + length]) ||
                (any(text[at + length], ".,") && at + length + 1 < text.size() && digit(text[at + length + 1]))))
          ++length;
        sign = number;
      } else if (sign == '\n') sign = ' ';
      if (sign != ' ' || (!signs.empty() && signs.back() != ' ')) put(sign, at);
      at += length;
    }
    from.push_back(text.size());
    if (signs.ends_with(' ')) signs.pop_back(), from.erase(from.end() - 2);
  }
  std::string_view part(std::size_t begin, std::size_t end) const {
    return text.substr(from[begin], from[end] - from[begin]);
  }

 private:
  static bool any(char c, std::string_view of) { return of.find(c) != of.npos; }
  void put(char sign, std::size_t at) { signs += sign, from.push_back(at); }
};

std::string in_small(std::string text) {
  std::ranges::transform(text, text.begin(), small);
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
  std::unordered_map<std::string, Phrase> to_the_digit, exact, any_case;
  std::vector<std::pair<std::string, const Phrase*>> with_names;  // the most specific first
  std::unordered_map<std::string, std::string> recent, earlier;   // lookups of labels; empty: unchanged
  Captions stale;
  std::set<std::string> missing;
  bool english;

  Language(std::string Row::* own, Captions stale) : stale(std::move(stale)), english(own == &Row::english) {
    if (english) return;
    for (auto& row : read_table<Row>("texts")) {
      if (row.english.starts_with("ui/")) {
        words_in_pictures[row.english] = row.*own;
        continue;
      }
      const Pattern pattern(row.english);
      Phrase phrase{.translation = row.*own};
      for (std::size_t i = 0; i < pattern.signs.size(); ++i)
        if (pattern.signs[i] == number) phrase.numbers.emplace_back(pattern.part(i, i + 1));
      to_the_digit.try_emplace(row.english, phrase);
      any_case.try_emplace(in_small(pattern.signs), phrase);
      exact.try_emplace(pattern.signs, std::move(phrase));
    }
    for (auto& [signs, phrase] : any_case)
      if (signs.find(name) != signs.npos) with_names.emplace_back(signs, &phrase);
    const auto letters = [](const std::string& signs) {
      return signs.size() - std::size_t(std::ranges::count(signs, name));
    };
    std::ranges::sort(with_names, [&](auto& a, auto& b) {
      return std::pair(letters(b.first), a.first) < std::pair(letters(a.first), b.first);
    });
  }

  // The phrase, with the text's own numbers and names.
  static std::string fill(const Phrase& phrase, const std::vector<std::string_view>& numbers,
                          const std::vector<std::string>& names) {
    std::string out;
    const Pattern wanted(phrase.translation);
    std::size_t next_name = 0;
    for (std::size_t i = 0; i < wanted.signs.size(); ++i) {
      const auto written = wanted.part(i, i + 1);
      if (wanted.signs[i] == name && next_name < names.size()) out += names[next_name++];
      else if (const auto found = std::ranges::find(phrase.numbers, written);
               wanted.signs[i] == number && found != phrase.numbers.end())
        out += numbers[std::size_t(found - phrase.numbers.begin())];
      else out += written;
    }
    return out;
  }

  std::optional<std::string> whole(const Pattern& text) {
    const auto small = in_small(text.signs);
    const Phrase* phrase = nullptr;
    if (auto found = to_the_digit.find(std::string(text.text)); found != to_the_digit.end()) phrase = &found->second;
    else if (found = exact.find(text.signs); found != exact.end()) phrase = &found->second;
    else if (found = any_case.find(small); found != any_case.end()) phrase = &found->second;
    if (phrase) {
      std::vector<std::string_view> numbers;
      std::vector<std::string> names;
      for (std::size_t i = 0; i < small.size(); ++i) {
        if (small[i] == number) numbers.push_back(text.part(i, i + 1));
        if (small[i] == name) names.emplace_back(text.part(i, i + 1));
      }
      return fill(*phrase, numbers, names);
    }
    for (auto& [row, with_names] : with_names)
      if (auto read = around_names(text, small, row, *with_names)) return read;
    constexpr std::string_view cut_off = "...";  // a long question that was cut off: shown whole, it shrinks to fit
    if (small.size() > 20 && small.ends_with(cut_off))
      for (auto& [row, phrase] : any_case)
        if (row.starts_with(std::string_view(small).substr(0, small.size() - cut_off.size())))
          return phrase.translation;
    return {};
  }

  std::optional<std::string> around_names(const Pattern& text, const std::string& small, std::string_view row,
                                          const Phrase& phrase) {
    std::vector<std::string_view> numbers, names;
    std::size_t at = 0;  // position in the text; `row` gets shorter
    const auto pass = [&](std::size_t length) {
      for (const auto end = at + length; at < end; ++at)
        if (small[at] == number) numbers.push_back(text.part(at, at + 1));
    };
    const auto first = row.find(name);
    if (!small.starts_with(row.substr(0, first))) return {};
    pass(first);
    for (row.remove_prefix(first); !row.empty();) {
      row.remove_prefix(1);  // the name
      const auto next = row.substr(0, row.find(name));
      const bool last = next.size() == row.size();
      const auto found = !last                                                      ? small.find(next, at + 1)
                         : small.size() > at + next.size() && small.ends_with(next) ? small.size() - next.size()
                                                                                    : small.npos;
      if (found == small.npos) return {};
      names.push_back(text.part(at, found));
      at = found;
      pass(next.size());
      row.remove_prefix(next.size());
    }
    std::vector<std::string> read_names;
    for (auto one : names) read_names.push_back(read(one));
    return fill(phrase, numbers, read_names);
  }

  // The whole text if the table has it; otherwise line by line, or part by part between tags.
  std::string read(std::string_view text) {
    if (english || !has_words(text)) return std::string(text);
    std::size_t begin = 0, end = text.size();  // without spaces and tags around it
    while (begin < end && (text[begin] == ' ' || text[begin] == '\n')) ++begin;
    while (end > begin && (text[end - 1] == ' ' || text[end - 1] == '\n')) --end;
    const auto core = text.substr(begin, end - begin);
    const auto around = [&](const std::string& inner) {
      return std::string(text.substr(0, begin)) + inner + std::string(text.substr(end));
    };
    if (auto known = whole(Pattern(core))) return around(*known);
    for (const bool lines : {true, false})
      for (std::size_t at = 0; at < core.size(); ++at) {
        const auto tag = core.substr(at, tag_at(core, at));
        const bool breaks = lines ? core[at] == '\n' || tag == "<br>" : !tag.empty() && tag != "<plain>";
        if (breaks) {
          const auto length = std::max<std::size_t>(tag.size(), 1);
          return around(read(core.substr(0, at)) + std::string(core.substr(at, length)) +
                        read(core.substr(at + length)));
        }
        if (tag == "<plain>") at = std::min(core.find("</plain>", at), core.size());
      }
    missing.insert(Pattern(core).signs);  // a countdown counts as one text, not one per second
    return std::string(text);
  }

  const std::string* shown(const std::string& text) {
    if (auto caption = stale.find(text); caption != stale.end()) return &caption->second;
    if (auto known = recent.find(text); known != recent.end()) return known->second.empty() ? nullptr : &known->second;
    if (recent.size() >= 2000) earlier = std::exchange(recent, {});  // scores and countdowns never end
    if (auto known = earlier.extract(text)) recent.insert(std::move(known));
    else {
      auto read_so = read(text);
      recent[text] = read_so == text ? "" : std::move(read_so);
    }
    const auto& made = recent[text];
    return made.empty() ? nullptr : &made;
  }
};

std::shared_ptr<Language>& language = initially();

const std::string* shown(const std::string& text) { return language->shown(text); }

Task<> untranslated(Words) {
  for (auto& text : missing()) say("untranslated: " + text);
  co_return;
}
const bool registered =
    script_step("untranslated", "", "lists texts shown so far that have no translation", untranslated);

}  // namespace

void speak(const std::string& name, Captions stale) {
  words_in_pictures.clear();
  const bool as_written = name == "ENGLISH" && stale.empty();
  const auto own = name == "HINDI" ? &Row::hindi : name == "CHINESE" ? &Row::chinese : &Row::english;
  language = as_written ? nullptr : std::make_shared<Language>(own, std::move(stale));
  in_players_language = language ? shown : nullptr;
}

std::string of(const std::string& english) {
  const auto* read = language ? language->shown(english) : nullptr;
  return read ? *read : english;
}

std::size_t behind_letter(const std::string& text, std::size_t at) {
  for (++at; at < text.size() && (text[at] & 0xc0) == 0x80;) ++at;
  return at;
}

const std::set<std::string>& missing() {
  static const std::set<std::string> none;
  return language ? language->missing : none;
}

}  // namespace game::translation
