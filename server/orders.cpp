/*
 * Takes a line of text, splits it into words and has it carried out, either by links of the server
 * or by an order from a table. Other code fills that table through the two register functions, and
 * the help is written from the same table. Whatever an order returns is the text for the caller,
 * and words that can't be used end in BadArgument.
 */
#include "server/orders.hpp"

#include <algorithm>
#include <cctype>
#include <map>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"
#include "server/server.hpp"
#include "server/switches.hpp"

namespace server {
namespace {

struct Order {
  std::string arguments, help;
  std::function<std::string(Server&, const Words&)> run;
  bool is_everyday = false;
};
// The table is made at its first use, because orders register from static initializers in other
// files, whose sequence isn't fixed. The map sorts by name, and so does the help.
std::map<std::string, Order>& orders() {
  static std::map<std::string, Order> all;
  return all;
}

// Splits at blanks, but not inside quotes or brackets.
Words words_of(std::string_view line) {
  Words words;
  std::string word;
  int depth = 0;
  char quote = 0;
  for (const char c : line) {
    if (!quote && !depth && std::isspace(static_cast<unsigned char>(c))) {
      if (!word.empty()) words.push_back(std::exchange(word, {}));
      continue;
    }
    // Quotes and brackets stay in the word for now: JSON needs them, and a word of two quotes only
    // must not look empty.
    word += c;
    // Inside a quote only the same sign ends it, so the bracket in {"a": "}"} doesn't count.
    if (quote) quote = c == quote ? 0 : quote;
    else if (c == '"' || c == '\'') quote = c;
    else if (c == '{' || c == '[') ++depth;
    else if (c == '}' || c == ']') --depth;
  }
  if (quote || depth > 0) throw rt::BadArgument(std::string(line), "A quote or bracket isn't closed");
  if (!word.empty()) words.push_back(word);
  // Only a pair around the whole word goes: "several words" loses its quotes, while {"a": "b c"}
  // begins with a bracket and stays as it is.
  for (auto& word_read : words)
    if (word_read.size() > 1 && (word_read[0] == '"' || word_read[0] == '\'') && word_read.back() == word_read[0])
      word_read = word_read.substr(1, word_read.size() - 2);
  return words;
}

}  // namespace

bool register_order(std::string name, std::string arguments, std::string help,
                    std::function<std::string(Server&, const Words&)> run) {
  // The first order of a name stays. A second one isn't stored, and the result is false.
  return orders().emplace(std::move(name), Order{std::move(arguments), std::move(help), std::move(run)}).second;
}

bool register_everyday_order(std::string name, std::string arguments, std::string help,
                             std::function<std::string(Server&, const Words&)> run) {
  return orders().emplace(std::move(name), Order{std::move(arguments), std::move(help), std::move(run), true}).second;
}

std::string run_order(Server& server, std::string_view line) {
  const Words words = words_of(line);
  if (words.empty() || words[0] == "help") return orders_help().text();
  std::string usage = words[0];
  try {
    // Links come before the table, so an order with the name of a link, or "all", would not be
    // reached as long as such a link exists.
    std::vector<Link*> links;
    for (auto& link : server.links)
      if (words[0] == "all" || words[0] == link->name) links.push_back(link.get());
    if (!links.empty()) return run_link_order(server, links, words);
    const auto found = orders().find(words[0]);
    if (found == orders().end()) throw rt::BadArgument(words[0], "No such order");
    // From here on, an error about a missing word also shows the arguments that the order takes.
    usage += " " + found->second.arguments;
    return found->second.run(server, words);
  } catch (const rt::KeyNotFound&) { throw; } catch (const std::out_of_range&) {
    // An order may read its words with at() and leave the check to this place: std::out_of_range
    // becomes a message with the usage. KeyNotFound passes unchanged, since it isn't about the
    // words.
    throw rt::BadArgument(usage, "A word is missing");
  }
}

rt::Help orders_help() {
  rt::Help help;
  // Orders to links aren't in the table, so their help is written out here.
  help.for_developers =
      "LINK MESSAGE WHAT [TIMES|always] [rid=N]\n"
      "    changes this message of the link: delay SECONDS, drop, double, refuse, empty, instead JSON, split, cut\n"
      "LINK cut [SECONDS] [rid=N]\n    ends its connections and refuses new ones for SECONDS\n"
      "LINK freeze SECONDS\n    stops all messages in both directions\n"
      "LINK send RID MESSAGE JSON\n    sends a message to a player\n"
      "    LINK may be all\n";
  for (auto& [name, order] : orders())
    (order.is_everyday ? help.everyday : help.for_developers) +=
        name + (order.arguments.empty() ? "" : " " + order.arguments) + "\n    " + order.help + "\n";
  return help;
}

std::int64_t whole_number(std::string_view word) {
  std::int64_t value = 0;
  if (!rt::read_value(word, value)) throw rt::BadArgument(std::string(word), "Not a whole number");
  return value;
}

rt::Json read_order_json(const std::string& word) {
  std::string text = word;
  // {'a': 1} becomes {"a": 1}. A word that has a double quote already is left alone, so that an
  // apostrophe in its texts survives.
  if (text.find('"') == text.npos) std::ranges::replace(text, '\'', '"');
  return rt::Json::read(text);
}

}  // namespace server
