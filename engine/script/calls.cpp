#include "engine/script/calls.hpp"

#include <map>

namespace rt {

static std::map<std::string, ScriptCall, std::less<>>& registered_calls() {
  static std::map<std::string, ScriptCall, std::less<>> all;
  return all;
}

void register_script_call(std::string class_name, std::string name, ScriptCall call) {
  registered_calls()[class_name + "::" + name] = call;
  registered_calls().emplace(name, call);  // the short name belongs to the first class that has it
}

static Task<> call(Words words) {
  auto found = registered_calls().find(words.at(1));
  if (found == registered_calls().end()) throw BadArgument(words[1], "Nothing of that name can be called");
  Words arguments(words.begin() + 2, words.end());
  auto answer = found->second(arguments);
  if (auto* task = std::get_if<Task<std::string>>(&answer)) answer = co_await std::move(*task);
  print_line(words[1] + " " + std::get<std::string>(answer));
}
static const bool registered =
    script_step("call", "NAME ARGUMENTS", "calls an operation, or reads or sets a field", call);

}  // namespace rt
