// Plain-text scripts play the game: one step a line, # starts a comment. A step is declared beside the code it steers:
//   static Task<> tap(Words words) { press(words.at(1)); co_await delay(50ms); }
//   static const bool registered = script_step("tap", "NAME", "touches a widget", tap);
// It may take time (real time, so it goes on while the match stands still) and throws to stop the run.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/runtime/task.hpp"

namespace rt {

// The step's name first; "several words" in quotes are one, and so is {"any": "JSON"}.
using Words = std::vector<std::string>;

bool script_step(std::string name, std::string arguments, std::string help, Task<> (*run)(Words));
// `wait NAME`: whoever knows the name gives a condition, which is then tested in every frame.
bool script_wait(std::string help, std::function<std::function<bool()>(const std::string& name)> find);

Task<> run_script(std::string file);  // a bad step ends the program with file, line and reason
Task<> run_step(std::string line);
std::string steps_help();
void say(const std::string& text);  // a line on the standard output

}  // namespace rt
