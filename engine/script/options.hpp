// What the program is told on the command line. An option is declared beside the code that it steers:
//   static const bool seed = option("--seed", "N", "chance repeats itself", [](const std::string& n) { ... });
#pragma once
#include <functional>
#include <string>
#include <vector>

namespace rt {

// `value` names what follows the option; empty: nothing does; in [brackets]: it may be left out, and is empty then.
// `use` throws BadArgument for a value that can't be used.
bool option(std::string name, std::string value, std::string help, std::function<void(const std::string&)> use);
void read_options(const std::vector<std::string>& words);  // throws BadArgument with a message for the player
std::string options_help();

void quit(int status = 0);  // ends the program after this frame
void end_on_signals();      // a closed terminal, `kill`: the game ends as if it were left
bool quitting();
int exit_status();

}  // namespace rt
