// Answers questions about the match's rules and tables; without arguments it lists them.
#include <iostream>

#include "game/core/extensions.hpp"
#include "tools/rules/rules.hpp"

using namespace game;

namespace {

struct Command {
  std::string arguments, help;
  void (*run)(const Arguments&);
};
std::map<std::string, Command>& commands() {
  static std::map<std::string, Command> all;
  return all;
}
std::map<std::string, Json::Members (*)()>& facts() {
  static std::map<std::string, Json::Members (*)()> all;
  return all;
}
int status = 0;

void tables(const Arguments&) {
  for (auto& [name, get_facts] : facts()) {
    Json::Members line{{"table", name}};
    for (auto& fact : get_facts()) line.push_back(fact);
    print(line);
  }
}
const bool registered = register_command("tables", "", "prints sizes and totals of the game's tables", tables);

}  // namespace

Arguments::Arguments(const std::vector<std::string>& words) {
  for (std::size_t i = 0; i < words.size(); ++i) {
    if (!words[i].starts_with("--")) {
      words_.push_back(words[i]);
    } else if (i + 1 < words.size() && !words[i + 1].starts_with("--")) {
      options_[words[i].substr(2)] = words[i + 1];
      ++i;
    } else {
      options_[words[i].substr(2)];
    }
  }
}
const std::string& Arguments::word(std::size_t index) const {
  if (index >= words_.size()) throw BadArgument("argument " + std::to_string(index + 1), "Something is missing");
  return words_[index];
}
int Arguments::number(std::size_t place) const { return value_of<int>(word(place)); }
std::string Arguments::text(const std::string& option, std::string fallback) const {
  const auto found = options_.find(option);
  return found == options_.end() ? fallback : found->second;
}
int Arguments::number(const std::string& option, int fallback) const {
  return has(option) ? value_of<int>(text(option)) : fallback;
}

bool register_command(std::string name, std::string arguments, std::string help, void (*run)(const Arguments&)) {
  return commands().emplace(std::move(name), Command{std::move(arguments), std::move(help), run}).second;
}
bool register_table_facts(std::string name, Json::Members (*get_facts)()) {
  return facts().emplace(std::move(name), get_facts).second;
}
void print(Json::Members line) { std::cout << Json(std::move(line)).write() << '\n'; }
void fail() { status = 1; }

Json rounded(Vector3 point) {
  auto to_cm = [](float value) { return Json(float(std::round(value * 100) / 100 + 0.0)); };
  return Json::List{to_cm(point.x), to_cm(point.y), to_cm(point.z)};
}

int main(int word_count, char** arguments) {
  const auto found = word_count > 1 ? commands().find(arguments[1]) : commands().end();
  if (found == commands().end()) {
    for (auto& [name, command] : commands()) {
      const std::string left = "  " + name + " " + command.arguments;
      std::cout << left << std::string(left.size() < 58 ? 58 - left.size() : 1, ' ') << command.help << '\n';
    }
    return word_count > 1 ? 2 : 0;
  }
  try {
    found->second.run(Arguments({arguments + 2, arguments + word_count}));
  } catch (const std::exception& e) {
    std::cerr << e.what() << '\n';
    return 2;
  }
  return status;
}
