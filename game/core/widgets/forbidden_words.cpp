#include "game/core/widgets/forbidden_words.hpp"

#include <map>
#include <unordered_set>

#include "engine/storage/files.hpp"

namespace game {

std::vector<std::string>& PalvProfanityManager::badWords = initially();

namespace {

constexpr std::size_t most_capitals = 14, most_marks = 2;

const std::vector<std::string>& list(const std::string& source) {
  static std::map<std::string, std::vector<std::string>> lists;
  auto [known, is_new] = lists.try_emplace(source);
  if (is_new) {
    const auto text = read_whole_file(shipped("data/forbidden_words/" + source + ".txt")).value();
    for (auto word : split(text, '\n')) known->second.emplace_back(word);
  }
  return known->second;
}

bool outside_ascii(char c) { return static_cast<unsigned char>(c) >= 0x80; }
bool letter(char c) { return outside_ascii(c) || std::isalnum(static_cast<unsigned char>(c)); }
bool mark(char c) { return !outside_ascii(c) && std::ispunct(static_cast<unsigned char>(c)); }
// Chinese and emojis have no spaces between words.
bool stands_anywhere(std::string_view word) { return static_cast<unsigned char>(word[0]) >= 0xe3; }

std::string lower(std::string text) {
  for (char& c : text)
    if (!outside_ascii(c)) c = char(std::tolower(static_cast<unsigned char>(c)));
  return text;
}

bool holds(std::string_view text, std::string_view word) {  // as whole words: Cockburn is a real name
  for (std::size_t at = 0; (at = text.find(word, at)) != text.npos; ++at) {
    if (stands_anywhere(word)) return true;
    const auto end = at + word.size();
    if ((at == 0 || !letter(text[at - 1])) && (end == text.size() || !letter(text[end]))) return true;
  }
  return false;
}

void find_words(const std::string& text, std::vector<std::string>& found) {
  for (auto* source : {"english", "_global", "_emoji"})
    for (auto& word : list(source))
      if (holds(text, word)) found.push_back(word);
}

// "example.com", but neither "Dr. Das" nor "A.B.de Villiers".
void find_domains(const std::string& text, std::vector<std::string>& found) {
  static const std::unordered_set<std::string> ends(list("iana").begin(), list("iana").end());
  for (auto word : split(text, ' '))
    for (std::size_t dot = 0; (dot = word.find('.', dot)) != word.npos; ++dot) {
      if (dot < 2 || !letter(word[dot - 1]) || !letter(word[dot - 2])) continue;
      const auto end = std::ranges::find_if_not(word.substr(dot + 1), letter) - word.begin();
      if (ends.contains(std::string(word.substr(dot + 1, std::size_t(end) - dot - 1))))
        return found.emplace_back(word), void();
    }
}

void find_excess(const std::string& text, std::vector<std::string>& found) {
  std::string capitals, marks;
  for (char c : text) {
    if (c >= 'A' && c <= 'Z') capitals += c;
    if (!mark(c)) marks.clear();
    else if ((marks += c).size() > most_marks) return found.push_back(marks);
  }
  if (capitals.size() > most_capitals) found.push_back(capitals);
}

}  // namespace

std::vector<std::string> PalvProfanityManager::GetBadWordList(const std::string& text) {
  std::vector<std::string> found;
  const auto plain = lower(text);
  find_words(plain, found);
  find_domains(plain, found);
  find_excess(text, found);
  return found;
}
bool PalvProfanityManager::IsBadWord(const std::string& text) { return !(badWords = GetBadWordList(text)).empty(); }

}  // namespace game
