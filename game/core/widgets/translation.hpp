// What labels show in the player's language. Code, views and tables speak English, and so does `label->text`; a label
// looks up how that reads when it is drawn. data/tables/texts.tsv holds a row a phrase:
//   Need 1 in 2 balls	2 गेंदों में 1 रन चाहिए	2个球内拿1分
// Numbers stand for any number, * for anything else, which is looked up by itself. Neither capitals nor line breaks and
// tags around a phrase matter; but where two rows differ only in capitals or digits, the one written like the text
// counts. What stands in plain() is a name and stays. Pictures that hold words have rows, too, by their names.
#pragma once
#include <set>
#include <string>
#include <unordered_map>

namespace game::translation {

using Captions = std::unordered_map<std::string, std::string>;
// ENGLISH, HINDI, CHINESE. Labels may still hold captions in the language before: those read as `stale` says.
void speak(const std::string& language, Captions stale = {});
std::string of(const std::string& english);  // for what isn't just shown: letters that appear one by one
std::size_t behind_letter(const std::string& text, std::size_t at);  // of any script
const std::set<std::string>& missing();                              // texts shown since then that the table lacks

}  // namespace game::translation
