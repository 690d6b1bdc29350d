// Plain-text scripts that play the game: one step per line, # starts a comment. Each step is declared beside the code
// that it controls:
//    static Task<> tap(Words words) { press(words.at(1)); co_await delay(50ms); }
//    static const bool registered = script_step("tap", "NAME", "touches a widget", tap);
// A step may take time (real time, so it goes on while the match stands still), and throws to stop the run.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/runtime/task.hpp"

namespace rt {

// The step's name first. "Several words" in quotes are one, and so is {"any": "JSON"}.
using Words = std::vector<std::string>;

bool script_step(std::string name, std::string arguments, std::string help, Task<> (*run)(Words));
// For `wait NAME`. If `find` knows the name, it returns a condition, which is then tested in every frame.
bool script_wait(std::string help, std::function<std::function<bool()>(const std::string& name)> find);

Task<> run_script(std::string file);  // a bad step ends the program with file, line and reason
Task<> run_step(std::string line);
std::string steps_help();
void print_line(const std::string& text);  // writes a line to stdout

}  // namespace rt
