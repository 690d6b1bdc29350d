// Orders to the running server: ./dev server LINE. Each is declared beside what it steers, as options and script steps
// are:
//   static const bool registered = order("opponent", "any|person|bot|none", "whom searching players get",
//                                        [](Server& server, const Words& words) { ...; return std::string("done"); });
// The name of a link begins an order to that link: see server/switches.hpp.
#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/storage/json.hpp"

namespace server {

class Server;
using Words = std::vector<std::string>;  // the order's name first; JSON and "several words" are one

// What it returns is shown to whoever gave the order. It throws BadArgument for words that it can't use.
bool order(std::string name, std::string arguments, std::string help,
           std::function<std::string(Server&, const Words&)> run);
std::string obey(Server& server, std::string_view line);
std::string orders_help();

std::int64_t whole_number(std::string_view word);   // throws BadArgument if it is none
rt::Json read_order_json(const std::string& word);  // 'single quotes' do too, where a shell or a script eats the others

}  // namespace server
