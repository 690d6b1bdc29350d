// Keeps the clocks of several programs in step: none runs ahead of the slowest. So a match through a server can be as
// fast as the machine allows, and a busy machine doesn't delay single messages. The programs meet in a file that all of
// them name.
#pragma once
#include <cstdint>
#include <string>

namespace rt {

class ClockSync {
 public:
  explicit ClockSync(const std::string& file);
  ~ClockSync();
  ClockSync(const ClockSync&) = delete;

  // The file may begin with two numbers of four bytes: how many programs there will be, and how many frames of 1/60 s a
  // round has. Messages travel between rounds, so a long round acts like a slow link. To add a program later, raise the
  // first number.
  void wait_for_all();
  void expect_another();         // announces a program: no time passes until it is there
  int frames_per_round() const;  // per round; 4 by default
  bool has_peers() const;        // all have joined, and at least one other is still there
  // Call it after each round. A program that is two rounds ahead of the slowest sleeps until all have caught up,
  // because switching programs costs more than a round. Ended and stopped programs delay nobody. Returns how many
  // rounds this program missed while it was stopped.
  int end_round();

 private:
  struct Member;
  struct Shared;
  bool have_all_joined() const;
  bool is_another_running() const;
  bool is_none_behind(const Member& member, int max_rounds) const;
  void wake_waiting_programs();
  void sleep();
  Shared* shared_ = nullptr;
  Member* own_member_ = nullptr;
};

}  // namespace rt
