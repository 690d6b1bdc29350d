// Sets a flag for its own lifetime. In a routine or task, this clears the flag however it ends:
//   Routine Wheel::turn() { const ScopedFlag turning(is_turning); co_await until(has_stopped); }
#pragma once

namespace game {

class ScopedFlag {
 public:
  explicit ScopedFlag(bool& flag) : flag_(flag) { flag_ = true; }
  ~ScopedFlag() { flag_ = false; }
  ScopedFlag(const ScopedFlag&) = delete;

 private:
  bool& flag_;
};

}  // namespace game
