// Command-line options. Each is declared beside the code that it controls:
//    static const bool seed = option("--seed", "N", "chance repeats itself", [](const std::string& n) { ... });
#pragma once
#include <functional>
#include <string>
#include <vector>

namespace rt {

// `value` names the option's argument. Empty: it has none. In [brackets]: it may be left out, and is empty then.
// `use` throws BadArgument for an invalid value.
bool option(std::string name, std::string value, std::string help, std::function<void(const std::string&)> use);
// For options that players need, or whoever runs a server: the help begins with them.
bool everyday_option(std::string name, std::string value, std::string help,
                     std::function<void(const std::string&)> use);
void clear_options();  // for a program that doesn't support the engine's options, which are for games
void read_options(const std::vector<std::string>& words);  // throws BadArgument with a message for the player

struct Help {
  std::string everyday, for_developers;
  std::string text() const { return everyday + "\nFor developers\n" + for_developers; }
};
Help options_help();

void quit(int status = 0);  // ends the program after this frame
void quit_on_signals();     // a closed terminal or `kill` ends the game as if the player had left it
bool quitting();
int exit_status();

}  // namespace rt
