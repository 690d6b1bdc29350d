// Sets a flag for its own lifetime. In a routine or task, this clears the flag however it ends:
//   Routine Wheel::turn() { const Raised turning(is_turning); co_await until(it_stands); }
#pragma once

namespace game {

class Raised {
 public:
  explicit Raised(bool& flag) : flag_(flag) { flag_ = true; }
  ~Raised() { flag_ = false; }
  Raised(const Raised&) = delete;

 private:
  bool& flag_;
};

}  // namespace game
