// The frame of `./dev rules`: calls the game's own rules and prints one JSON object a line. Each file declares its own
// commands:
//   void speed(const Arguments& a) { print({{"bowler", a.number(0)}}); }
//   const bool registered = register_command("speed", "BOWLER", "prints when this bowler is quicker or slower", speed);
#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/engine.hpp"
#include "engine/storage/json.hpp"

class Arguments {  // words first, then options with or without a value: 0_1_47 --sector 3 --left
 public:
  explicit Arguments(const std::vector<std::string>& words);
  std::size_t size() const { return words_.size(); }
  const std::string& word(std::size_t index) const;  // BadArgument if it is missing
  int number(std::size_t place) const;
  bool has(const std::string& option) const { return options_.contains(option); }
  std::string text(const std::string& option, std::string fallback = {}) const;
  int number(const std::string& option, int fallback) const;

 private:
  std::vector<std::string> words_;
  std::map<std::string, std::string> options_;
};

bool register_command(std::string name, std::string arguments, std::string help, void (*run)(const Arguments&));
void print(rt::Json::Members line);
void fail();  // makes the program end with status 1 after the command, because a check failed

// Printed by `rules tables`: sizes of tables, and totals that must hold.
bool register_table_facts(std::string name, rt::Json::Members (*facts)());

rt::Json rounded(rt::Vector3 point);  // [x, y, z], rounded to centimetres
