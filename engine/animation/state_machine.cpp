#include "engine/animation/state_machine.hpp"

#include <pugixml.hpp>

#include "engine/storage/files.hpp"

namespace rt {

namespace {
std::map<std::string, StateHook* (*)(), std::less<>>& hook_classes() {
  static std::map<std::string, StateHook* (*)(), std::less<>> all;
  return all;
}

struct MachineReader {
  StateMachine& machine;
  static pugi::xml_parse_result open(const std::string& name, pugi::xml_document& file) {
    return file.load_file(installed_path("data/animators/" + name + ".xml").c_str());
  }
  void report_problem(const std::string& text) { machine.problems.push_back(text); }

  StateMachine::Condition condition(std::string_view text) {
    if (text.starts_with('!')) return {Animator::id(text.substr(1)), StateMachine::Condition::not_set, 0};
    const auto sign = text.find_first_of("<>");
    if (sign == text.npos) return {Animator::id(text), StateMachine::Condition::is_set, 0};
    const auto name = split(text.substr(0, sign)), number = split(text.substr(sign + 1));
    float threshold = 0;
    if (name.empty() || number.empty() || !read_value(number[0], threshold)) {
      report_problem("can't read '" + std::string(text) + "'");
      return StateMachine::Condition();
    }
    return {Animator::id(name[0]), text[sign] == '>' ? StateMachine::Condition::above : StateMachine::Condition::below,
            threshold};
  }

  StateMachine::Rule rule(pugi::xml_node element) {
    StateMachine::Rule rule;
    if (auto on = element.attribute("on")) rule.trigger = Animator::id(on.value());
    for (auto text : split(element.attribute("when").value())) rule.conditions.push_back(condition(text));
    rule.min_progress = element.attribute("at").as_double(rule.trigger || !rule.conditions.empty() ? -1 : 1);
    rule.blend = element.attribute("blend").as_double();
    rule.target_state = machine.find(element.attribute("to").value());
    if (rule.target_state < 0) {
      report_problem("no state '" + std::string(element.attribute("to").value()) + "'");
      rule.target_state = 0;
    }
    return rule;
  }

  void read(pugi::xml_node top, std::string_view bank = {}) {
    if (auto original =
            top.attribute("same_as")) {  // with clips of the same names from another bank, and without hooks
      pugi::xml_document file;
      if (!open(original.value(), file)) return report_problem("no animator '" + std::string(original.value()) + "'");
      return read(file.document_element(), top.attribute("clips").value());
    }
    for (auto element : top.children("state")) {
      StateMachine::State state;
      state.name = element.attribute("name").value();
      state.slot = element.attribute("slot").value();
      if (bank.empty()) state.hook = element.attribute("hook").value();
      state.loop = element.attribute("loop").as_bool();
      state.staggered = element.attribute("staggered").as_bool();
      state.resets_pose = element.attribute("rest").as_bool();
      std::string clip = element.attribute("clip").value();
      if (!bank.empty() && !clip.empty()) clip.replace(0, clip.find('/'), bank);
      if (!clip.empty() && !(state.clip = find_clip(clip))) report_problem("no clip '" + clip + "'");
      if (!state.clip) state.clip = still_clip(state.slot.empty() ? state.name : state.slot);
      if (state.slot.empty()) state.slot = state.clip->name;
      if (!state.hook.empty() && !hook_classes().contains(state.hook))
        report_problem("no state hook '" + state.hook + "'");
      machine.states.push_back(std::move(state));
    }
    auto state = machine.states.begin();
    for (auto element : top.children("state")) {
      for (auto go : element.children("go")) state->rules.push_back(rule(go));
      ++state;
    }
    for (auto go : top.children("go")) machine.from_any.push_back(rule(go));
    if (machine.states.empty()) {
      report_problem("no states");
      machine.states.push_back({"", "", "", still_clip("")});
    }
  }
};

std::shared_ptr<const StateMachine> load_machine(const std::string& name) {
  static std::map<std::string, std::shared_ptr<const StateMachine>> machines;
  auto& machine = machines[name];
  if (machine) return machine;
  auto loaded = std::make_shared<StateMachine>();
  MachineReader reader{*loaded};
  pugi::xml_document file;
  if (auto result = MachineReader::open(name, file); !result) reader.report_problem(result.description());
  reader.read(file.document_element());
  for (auto& text : loaded->problems) log(Level::error, "animators/" + name + ": " + text);
  return machine = loaded;
}
}  // namespace

StateHook* make_hook(const std::string& name) {
  const auto hook = hook_classes().find(name);
  return hook == hook_classes().end() ? nullptr : hook->second();
}

bool state_hook(std::string name, StateHook* (*make)()) { return hook_classes().emplace(std::move(name), make).second; }
bool read_value(std::string_view text, AnimatorFile& file) {
  file = {std::string(text), text.empty() ? nullptr : load_machine(std::string(text))};
  return text.empty() || file.machine->problems.empty();
}
std::vector<std::string> check_animator_file(const std::string& name) { return load_machine(name)->problems; }

}  // namespace rt
