// The texts of labels in the player's language. Code, views and tables use English, and so does `label->text`; a label
// looks up its translation when it is drawn. data/tables/texts.tsv has one row per phrase:
//   Need 1 in 2 balls	2 गेंदों में 1 रन चाहिए	2个球内拿1分
// A number matches any number, and * matches anything else, which is then looked up by itself. Capitals, line breaks
// and tags around a phrase don't matter, but if two rows differ only in capitals or digits, the exact match wins. Text
// in escape_tags() is a name and isn't translated. Pictures that contain words have rows too, by their names.
#pragma once
#include <set>
#include <string>
#include <unordered_map>

namespace game::translation {

using Captions = std::unordered_map<std::string, std::string>;
// ENGLISH, HINDI, CHINESE. Labels may still hold captions in the previous language; `stale` translates those.
void set_language(const std::string& language, Captions stale = {});
// For texts that aren't just shown, such as letters that appear one by one.
std::string translate(const std::string& english);
// The place after the letter at `at`, in any script.
std::size_t next_letter_position(const std::string& text, std::size_t at);
const std::set<std::string>& missing();  // texts shown since set_language() that the table lacks

}  // namespace game::translation
