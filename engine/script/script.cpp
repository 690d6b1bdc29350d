#include "engine/script/script.hpp"

#include <iostream>
#include <map>
#include <utility>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"
#include "engine/runtime/world.hpp"
#include "engine/script/options.hpp"
#include "engine/storage/files.hpp"

namespace rt {

namespace {
struct Step {
  std::string arguments, help;
  Task<> (*run)(Words);
};
std::map<std::string, Step>& steps() {
  static std::map<std::string, Step> all;
  return all;
}
struct WaitCondition {
  std::string help;
  std::function<std::function<bool()>(const std::string&)> find;
};
std::vector<WaitCondition>& wait_conditions() {
  static std::vector<WaitCondition> all;
  return all;
}

// {"a": "b}"} is one word, exactly as it stands. Returns its length.
std::size_t json_length(std::string_view text) {
  int depth = 0;
  bool quoted = false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '"') quoted = !quoted;
    else if (quoted) i += text[i] == '\\';
    else if (text[i] == '{') ++depth;
    else if (text[i] == '}' && --depth == 0) return i + 1;
  }
  throw BadArgument(std::string(text), "A brace isn't closed");
}

Words words_of(std::string_view line) {
  Words words;
  std::string word;
  bool quoted = false, has_word = false;
  for (std::size_t i = 0; i < line.size(); ++i) {
    const char c = line[i];
    if (c == '{' && !has_word) {
      const std::size_t length = json_length(line.substr(i));
      word = line.substr(i, length);
      has_word = true;
      i += length - 1;
    } else if (c == '"') {
      quoted = !quoted;
      has_word = true;
    } else if (c == '#' && !quoted && !has_word) {
      break;
    } else if (quoted || !std::isspace(static_cast<unsigned char>(c))) {
      word += c;
      has_word = true;
    } else if (has_word) {
      words.push_back(std::exchange(word, {}));
      has_word = false;
    }
  }
  if (quoted) throw BadArgument(std::string(line), "A quote isn't closed");
  if (has_word) words.push_back(word);
  return words;
}

Task<> run_words(Words words) {
  auto found = steps().find(words.at(0));
  if (found == steps().end()) throw BadArgument(words[0], "No such step");
  try {
    co_await found->second.run(words);
  } catch (const KeyNotFound&) { throw; } catch (const std::out_of_range&) {
    throw BadArgument(words[0] + " " + found->second.arguments, "A word is missing");
  }
}
}  // namespace

bool script_step(std::string name, std::string arguments, std::string help, Task<> (*run)(Words)) {
  // If this returned false instead, an && chain would skip the steps after it.
  if (steps().contains(name)) throw RefusedState("Two script steps are called " + name);
  return steps().emplace(std::move(name), Step{std::move(arguments), std::move(help), run}).second;
}
bool script_wait(std::string help, std::function<std::function<bool()>(const std::string&)> find) {
  wait_conditions().push_back({std::move(help), std::move(find)});
  return true;
}

Task<> run_step(std::string line) {
  Words words = words_of(line);
  if (!words.empty()) co_await run_words(words);
}

static std::string failure_picture;
static const bool pictured = option("--last-picture", "FILE", "saves the screen to FILE if a script step fails",
                                    [](const std::string& file) { failure_picture = file; });

Task<> run_script(std::string file) {
  auto text = read_whole_file(file);
  if (!text) {
    std::cerr << file << ": can't be read\n";
    quit(2);
    co_return;
  }
  int number = 0;
  for (std::size_t line_start = 0; line_start < text->size() && !quitting();) {
    std::size_t end = std::min(text->find('\n', line_start), text->size());
    std::string line = text->substr(line_start, end - line_start);
    line_start = end + 1;
    ++number;
    std::string error;
    try {
      co_await run_step(line);
      continue;
    } catch (const std::exception& e) { error = e.what(); }
    if (!failure_picture.empty()) co_await run_step("shot " + std::exchange(failure_picture, ""));
    std::cerr << file << ":" << number << ": " << error << '\n';
    quit(2);
  }
}

std::string steps_help() {
  std::string text;
  for (auto& [name, step] : steps()) {
    std::string step_text = "  " + name + " " + step.arguments;
    text += step_text + std::string(step_text.size() < 36 ? 36 - step_text.size() : 1, ' ') + step.help + "\n";
  }
  for (auto& wait : wait_conditions()) text += "  wait " + wait.help + "\n";
  return text;
}

void print_line(const std::string& text) { std::cout << text << std::endl; }

// ---- the steps of every game

namespace {
struct ScriptDelay {  // a wait that goes on while the game is minimised, or stands still beneath an advert
  RealTime length;
  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<> task) {
    World::current().script_sleepers.emplace(now().real + length, task);
  }
  void await_resume() const {}
};
Task<> wait(Words words) {
  double length = 0;
  if (read_value(words.at(1), length)) {
    if (length < 0 || length > 1e6) throw BadArgument(words[1], "Not a time to wait for");
    const auto time = std::chrono::duration_cast<RealTime>(std::chrono::duration<double>(length));
    if (World::current().minimised || World::current().overlay) co_await ScriptDelay{time};
    else co_await delay(time);
    co_return;
  }
  std::function<bool()> condition;
  for (auto& candidate : wait_conditions())
    if (!condition) condition = candidate.find(words[1]);
  if (!condition) throw BadArgument(words[1], "Nothing of that name can be waited for");
  double max_seconds = 600;
  if (words.size() > 2) read_value(words[2], max_seconds);
  RealTime begin = now().real;
  while (!condition()) {
    if (now().real - begin > std::chrono::duration<double>(max_seconds)) throw RefusedState(words[1] + " did not come");
    co_await delay(1ms);
  }
}
Task<> quit_game(Words) {
  quit();
  co_return;
}
Task<> minimise(Words) {
  World::current().signal(World::Signal::focus_lost);
  World::current().signal(World::Signal::paused);
  co_return;
}
Task<> restore(Words) {
  World::current().signal(World::Signal::resumed);
  World::current().signal(World::Signal::focus_gained);
  co_return;
}
Task<> set_time_scale(Words words) {
  double scale = 1;
  if (!read_value(words.at(1), scale) || scale < 0) throw BadArgument(words[1], "Not a time scale");
  time_scale(scale);
  co_return;
}
Task<> objects(Words words) {
  const auto nodes = every_node();
  std::string surviving;
  if (words.size() > 1)
    for (Node* node : nodes)
      if (!node->parent() && node->scene().empty()) surviving += ' ' + node->name;
  print_line("objects: " + (words.size() > 1 ? surviving : std::to_string(nodes.size())));
  co_return;
}
const bool registered =
    script_step("objects", "[kept]", "prints the number of nodes, or the nodes that outlive their scene", objects) &&
    script_step("wait", "SECONDS|NAME [MOST]", "waits for a time, or until something is there (see below)", wait) &&
    script_step("quit", "", "ends the game", quit_game) &&
    script_step("minimise", "", "minimises the game, as a player does to leave it", minimise) &&
    script_step("restore", "", "brings a minimised game back", restore) &&
    script_step("scale", "FACTOR", "sets the speed of game time; 0 freezes the match", set_time_scale);
}  // namespace

}  // namespace rt
