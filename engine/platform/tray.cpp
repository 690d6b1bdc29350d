#include "engine/platform/tray.hpp"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <list>
#include <thread>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/values.hpp"
#include "engine/runtime/world.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"

namespace rt::tray {
namespace {

struct Planned {
  Note note;
  Real due;
  int number;
};
struct Tray {
  std::vector<Channel> channels;
  std::list<Planned> planned;
  std::vector<Note> shown;
  std::optional<int> tapped;
  int last = 0;
};
Tray& state = initially();

// Shows a note on the desktop. This lasts until the note is tapped or gone, so it has its own thread.
void hand_to_desktop(const Note& note) {
  if (!bring_to_front) return;  // without a window nobody is looking
  std::thread([note] {
    int out[2];
    if (::pipe2(out, O_CLOEXEC) != 0) return;
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, out[1], 1);
    const char* const words[]{"notify-send", "--app-name=Cricket", "--action=default=Play", "--wait",
                              "--",          note.title.c_str(),   note.text.c_str(),       nullptr};
    pid_t process = 0;
    const bool runs = ::posix_spawnp(&process, words[0], &files, nullptr, const_cast<char**>(words), environ) == 0;
    posix_spawn_file_actions_destroy(&files);
    ::close(out[1]);
    char answer = 0;
    const bool tapped = runs && ::read(out[0], &answer, 1) == 1;  // notify-send prints the name of the button
    ::close(out[0]);
    if (runs) ::waitpid(process, nullptr, 0);
    if (tapped) post_also_minimised([id = note.id] { tap(id); });
  }).detach();
}

struct Asleep {  // resumes once it is due and the game is minimised
  Real due;
  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<> task) { World::current().dozing.emplace(due, task); }
  void await_resume() const {}
};
Task<> deliver(int number, Real due) {
  co_await Asleep{due};
  const auto found = std::ranges::find(state.planned, number, &Planned::number);
  if (found == state.planned.end()) co_return;
  const Note note = found->note;
  state.planned.erase(found);
  show(note);
}

void print(const Note& note, const std::string& when) {
  say("tray: " + std::to_string(note.id) + " " + when + ": " + note.title + " | " + note.text);
}
Task<> list_or_open(Words words) {
  if (words.size() > 2 && words[1] == "open") {
    int id = 0;
    if (!read_value(std::string_view(words[2]), id)) throw BadArgument(words[2], "Not the number of a note");
    tap(id);
    co_return;
  }
  for (auto& one : state.planned)
    print(one.note,
          "in " + std::to_string(std::chrono::round<std::chrono::seconds>(one.due - now().real).count()) + " s");
  for (auto& note : state.shown) print(note, "shown");
}
const bool registered =
    script_step("tray", "[open ID]", "lists planned and shown notifications, or taps one", list_or_open) &&
    option("--tray", "ID", "starts as if a tap on this notification had opened the game", [](const std::string& id) {
      int number = 0;
      if (!read_value(std::string_view(id), number)) throw BadArgument(id, "Not the number of a note");
      state.tapped = number;
    });

}  // namespace

void open_channels(std::vector<Channel> channels) { state.channels = std::move(channels); }
void plan(Note note, Real in) {
  if (std::ranges::find(state.channels, note.channel, &Channel::id) == state.channels.end()) return;
  const int number = ++state.last;
  state.planned.push_back({std::move(note), now().real + in, number});
  deliver(number, state.planned.back().due);
}
void cancel_planned() { state.planned.clear(); }

void show(const Note& note) {
  state.shown.push_back(note);
  hand_to_desktop(note);
}

std::optional<int> opened() { return std::exchange(state.tapped, std::nullopt); }
void tap(int id) {
  state.tapped = id;
  std::erase_if(state.shown, [id](auto& note) { return note.id == id; });
  World& world = World::current();
  if (!world.minimised) return;
  if (bring_to_front) return bring_to_front();
  world.signal(World::Signal::resumed);
  world.signal(World::Signal::focus_gained);
}

}  // namespace rt::tray
