#include "game/core/widgets/forbidden_words.hpp"

#include <map>
#include <unordered_set>

#include "engine/runtime/text.hpp"
#include "engine/storage/files.hpp"

namespace game {

std::vector<std::string>& PalvProfanityManager::badWords = initially();

namespace {

constexpr std::size_t max_capitals = 14, max_marks = 2;

const std::vector<std::string>& word_list(const std::string& source) {
  static std::map<std::string, std::vector<std::string>> lists;
  auto [entry, is_new] = lists.try_emplace(source);
  if (is_new) {
    const auto text = read_whole_file(installed_path("data/forbidden_words/" + source + ".txt")).value();
    for (auto word : split(text, '\n')) entry->second.emplace_back(word);
  }
  return entry->second;
}

bool is_non_ascii(char c) { return static_cast<unsigned char>(c) >= 0x80; }
bool is_letter(char c) { return is_non_ascii(c) || std::isalnum(static_cast<unsigned char>(c)); }
bool is_punctuation(char c) { return !is_non_ascii(c) && std::ispunct(static_cast<unsigned char>(c)); }
// Chinese and emojis have no spaces between words.
bool matches_inside_words(std::string_view word) { return static_cast<unsigned char>(word[0]) >= 0xe3; }

bool contains_word(std::string_view text, std::string_view word) {  // as whole words: Cockburn is a real name
  for (std::size_t at = 0; (at = text.find(word, at)) != text.npos; ++at) {
    if (matches_inside_words(word)) return true;
    const auto end = at + word.size();
    if ((at == 0 || !is_letter(text[at - 1])) && (end == text.size() || !is_letter(text[end]))) return true;
  }
  return false;
}

void find_words(const std::string& text, std::vector<std::string>& found) {
  for (auto* source : {"english", "_global", "_emoji"})
    for (auto& word : word_list(source))
      if (contains_word(text, word)) found.push_back(word);
}

// "example.com", but neither "Dr. Das" nor "A.B.de Villiers".
void find_domains(const std::string& text, std::vector<std::string>& found) {
  static const std::unordered_set<std::string> domain_endings(word_list("iana").begin(), word_list("iana").end());
  for (auto word : split(text, ' '))
    for (std::size_t dot = 0; (dot = word.find('.', dot)) != word.npos; ++dot) {
      if (dot < 2 || !is_letter(word[dot - 1]) || !is_letter(word[dot - 2])) continue;
      const auto end = std::ranges::find_if_not(word.substr(dot + 1), is_letter) - word.begin();
      if (domain_endings.contains(std::string(word.substr(dot + 1, std::size_t(end) - dot - 1)))) {
        found.emplace_back(word);
        return;
      }
    }
}

void find_excess(const std::string& text, std::vector<std::string>& found) {
  std::string capitals, marks;
  for (char c : text) {
    if (c >= 'A' && c <= 'Z') capitals += c;
    if (!is_punctuation(c)) marks.clear();
    else if ((marks += c).size() > max_marks) return found.push_back(marks);
  }
  if (capitals.size() > max_capitals) found.push_back(capitals);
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
