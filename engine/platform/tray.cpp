#include "engine/platform/tray.hpp"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <list>
#include <mutex>
#include <thread>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/statics.hpp"
#include "engine/runtime/values.hpp"
#include "engine/runtime/world.hpp"
#include "engine/script/options.hpp"
#include "engine/script/script.hpp"

namespace rt::tray {
namespace {

struct ScheduledNote {
  Note note;
  RealTime due_time;
  int number;
};
struct Tray {
  std::vector<Channel> channels;
  std::list<ScheduledNote> scheduled;
  std::vector<Note> shown;
  std::optional<int> tapped;
  int last_number = 0;
};
Tray& state = initially();

// Desktops read tags in a note's text, but other players write these texts.
std::string escape_markup(const std::string& text) {
  std::string escaped;
  for (const char c : text) escaped += c == '&' ? "&amp;" : c == '<' ? "&lt;" : std::string(1, c);
  return escaped;
}

// The processes that show notes on the desktop, the oldest first. Other players' texts are shown too, so there is a
// limit: a new note closes the oldest.
class OpenNotes {
 public:
  void add(pid_t process) {
    const std::lock_guard lock(mutex_);
    processes_.push_back(process);
    if (processes_.size() <= max_count) return;
    ::kill(processes_.front(), SIGINT);  // notify-send then closes its note
    processes_.pop_front();
  }
  void remove(pid_t process) {
    const std::lock_guard lock(mutex_);
    processes_.remove(process);
  }

 private:
  static constexpr std::size_t max_count = 10;
  std::mutex mutex_;
  std::list<pid_t> processes_;
};

// Shows a note on the desktop. This lasts until the note is tapped or gone, so it has its own thread and process.
void show_on_desktop(const Note& note) {
  static OpenNotes& open_notes = *new OpenNotes;  // never destroyed: the threads outlive the program's last line
  if (!bring_to_front) return;                    // without a window nobody is looking
  std::thread([note, text = escape_markup(note.text)] {
    int out[2];
    if (::pipe2(out, O_CLOEXEC) != 0) return;
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, out[1], 1);
    posix_spawn_file_actions_addclosefrom_np(&files, 3);  // otherwise connections would outlive the game
    const char* const words[]{
        "notify-send", "--app-name=Cricket", "--action=default=Play", "--wait", "--", note.title.c_str(), text.c_str(),
        nullptr};
    pid_t process = 0;
    const bool is_started =
        ::posix_spawnp(&process, words[0], &files, nullptr, const_cast<char**>(words), environ) == 0;
    posix_spawn_file_actions_destroy(&files);
    ::close(out[1]);
    if (is_started) open_notes.add(process);
    char answer = 0;
    const bool tapped = is_started && ::read(out[0], &answer, 1) == 1;  // notify-send prints the name of the button
    ::close(out[0]);
    if (is_started) {
      open_notes.remove(process);  // before its id can be used again
      ::waitpid(process, nullptr, 0);
    }
    if (tapped) post_even_minimised([id = note.id] { tap(id); });
  }).detach();
}

struct WaitForDelivery {  // resumes once it is due and the game is minimised
  RealTime due_time;
  bool await_ready() const { return false; }
  void await_suspend(std::coroutine_handle<> task) { World::current().script_sleepers.emplace(due_time, task); }
  void await_resume() const {}
};
Task<> deliver(int number, RealTime due_time) {
  co_await WaitForDelivery{due_time};
  const auto found = std::ranges::find(state.scheduled, number, &ScheduledNote::number);
  if (found == state.scheduled.end()) co_return;
  const Note note = found->note;
  state.scheduled.erase(found);
  show(note);
}

void print(const Note& note, const std::string& when) {
  print_line("tray: " + std::to_string(note.id) + " " + when + ": " + note.title + " | " + note.text);
}
Task<> tray_step(Words words) {
  if (words.size() > 2 && words[1] == "open") {
    int id = 0;
    if (!read_value(std::string_view(words[2]), id)) throw BadArgument(words[2], "Not the number of a note");
    tap(id);
    co_return;
  }
  for (auto& entry : state.scheduled)
    print(entry.note,
          "in " + std::to_string(std::chrono::round<std::chrono::seconds>(entry.due_time - now().real).count()) + " s");
  for (auto& note : state.shown) print(note, "shown");
}
const bool registered =
    script_step("tray", "[open ID]", "lists planned and shown notifications, or taps one", tray_step) &&
    option("--tray", "ID", "starts as if a tap on this notification had opened the game", [](const std::string& id) {
      int number = 0;
      if (!read_value(std::string_view(id), number)) throw BadArgument(id, "Not the number of a note");
      state.tapped = number;
    });

}  // namespace

void open_channels(std::vector<Channel> channels) { state.channels = std::move(channels); }
void schedule(Note note, RealTime wait) {
  if (std::ranges::find(state.channels, note.channel, &Channel::id) == state.channels.end()) return;
  const int number = ++state.last_number;
  state.scheduled.push_back({std::move(note), now().real + wait, number});
  deliver(number, state.scheduled.back().due_time);
}
void cancel_scheduled() { state.scheduled.clear(); }

void show(const Note& note) {
  constexpr std::size_t max_listed = 100;
  if (state.shown.size() >= max_listed) state.shown.erase(state.shown.begin());
  state.shown.push_back(note);
  show_on_desktop(note);
}

std::optional<int> take_opened_note() { return std::exchange(state.tapped, std::nullopt); }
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
