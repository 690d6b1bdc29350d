// Orders to the running server: ./dev server LINE. Each is declared beside what it controls, like options and script
// steps:
//    static const bool registered = register_order("opponent", "any|person|bot|none", "whom searching players get",
//                                                  [](Server& server, const Words& words) { ...; return
//                                                  std::string("done"); });
// An order that begins with the name of a link goes to that link: see server/switches.hpp.
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/script/options.hpp"
#include "engine/storage/json.hpp"

namespace server {

class Server;
using Words = std::vector<std::string>;  // the order's name first; JSON and "several words" count as one

// Returns what is shown to the caller. Throws BadArgument for words that it can't use.
bool register_order(std::string name, std::string arguments, std::string help,
                    std::function<std::string(Server&, const Words&)> run);
// For orders that whoever runs a server needs: the help begins with them.
bool register_everyday_order(std::string name, std::string arguments, std::string help,
                             std::function<std::string(Server&, const Words&)> run);
std::string run_order(Server& server, std::string_view line);
rt::Help orders_help();

std::int64_t whole_number(std::string_view word);  // throws BadArgument if it is none
// 'single quotes' work too, because shells and scripts remove the others.
rt::Json read_order_json(const std::string& word);

}  // namespace server
