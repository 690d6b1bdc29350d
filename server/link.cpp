#include "server/link.hpp"

#include <algorithm>
#include <tuple>
#include <unordered_map>
#include <utility>

#include "engine/runtime/errors.hpp"
#include "server/server.hpp"

namespace server {
namespace {

// Limits on what one caller may cost the others.
constexpr int max_frames_per_turn = 8;                      // heard from a line in one frame of the server
constexpr std::size_t max_bytes_per_turn = 16 << 10;        // after this many, the line waits for the next frame
constexpr std::size_t max_queued_bytes_per_line = 4 << 20;  // bytes of a line that still wait for their turn
constexpr std::size_t frame_overhead_bytes = 64;            // added for every frame, even an empty one
// While more bytes than this wait for the client to read them, its line isn't heard.
constexpr std::size_t max_unsent_bytes = 64 << 10;
constexpr std::size_t max_waiting_bytes_per_link = 64 << 20;  // received but not processed, or not sent yet
constexpr std::size_t max_lines_per_link = 400;

rt::RealTime to_real(double seconds) {
  return std::chrono::duration_cast<rt::RealTime>(std::chrono::duration<double>(seconds));
}

// A bad message affects nothing but itself.
template <class F>
void guarded(const Link& link, F&& work) {
  try {
    work();
  } catch (const std::exception& e) { rt::log(rt::Level::error, link.name + ": " + e.what()); }
}

}  // namespace

Line::Line(Link& link, net::Link connection) : link_(link), connection_(std::move(connection)) {}
bool Line::belongs_to_other_user() const {
  if (!belongs_to_other_user_)
    belongs_to_other_user_ = connection_.belongs_to_other_user && connection_.belongs_to_other_user();
  return *belongs_to_other_user_;
}
void Line::send(net::Bytes frame) { link_.pass_through_switches(*this, Direction::outgoing, std::move(frame)); }

net::Accept Link::acceptor() {
  return [this](net::Link connection) {
    const auto now = rt::now().real;
    std::erase_if(bans_, [&](auto& ban) { return ban.until <= now; });
    if (std::ranges::any_of(bans_, [](auto& ban) { return ban.account == 0; })) return;
    close_line_if_full();
    auto& line = *lines_.emplace_back(std::make_unique<Line>(*this, std::move(connection)));
    line.last_frame_at_ = now;
    line.connection_.on->data = [this, &line](net::Bytes bytes) { queue_frame(line, std::move(bytes)); };
    line.connection_.on->end = [&line](const net::End&) { line.peer_closed_ = true; };
    guarded(*this, [&] { on_open(line); });
  };
}

// If there are too many lines, closes one: first a line without an account, then one from the address with the most
// lines, and of those the one that has been silent for longest.
void Link::close_line_if_full() {
  std::vector<Line*> open_lines;
  for (auto& line : lines_)
    if (!line->is_closed_) open_lines.push_back(line.get());
  if (open_lines.size() < max_lines_per_link) return;
  std::unordered_map<std::string_view, int> lines_by_address;
  for (auto* line : open_lines) ++lines_by_address[line->peer()];
  // This takes one pass over all lines, because they may be a flood.
  std::vector<std::tuple<bool, int, rt::RealTime, Line*>> candidates;
  for (auto* line : open_lines)
    candidates.emplace_back(line->account != 0, -lines_by_address[line->peer()], line->last_frame_at_, line);
  close_line(*std::get<Line*>(std::ranges::min(candidates)));
}

void Link::queue_frame(Line& line, net::Bytes bytes) {
  if (line.is_closed_) return;
  line.queued_bytes_ += bytes.size() + frame_overhead_bytes;
  line.queued_frames_.push_back(std::move(bytes));
  if (line.queued_bytes_ <= max_queued_bytes_per_line) return;
  rt::log(rt::Level::warning, name + ": " + line.peer() + " talks too much");
  close_line(line);
}

// If too many bytes wait, closes the line that has the most.
void Link::limit_waiting_bytes() {
  const auto waiting_bytes = [](auto& line) {
    return line->is_closed_ ? 0 : line->queued_bytes_ + line->connection_.unsent();
  };
  std::size_t all_bytes = 0;
  for (auto& line : lines_) all_bytes += waiting_bytes(line);
  while (all_bytes > max_waiting_bytes_per_link) {
    auto& largest = *std::ranges::max_element(lines_, {}, waiting_bytes);
    all_bytes -= waiting_bytes(largest);
    rt::log(rt::Level::warning, name + ": " + largest->peer() + " talks too much, or doesn't listen");
    close_line(*largest);
  }
}

void Link::process_queued_frames(Line& line) {
  std::size_t processed_bytes = 0;
  for (int i = 0; i < max_frames_per_turn && processed_bytes < max_bytes_per_turn && !line.queued_frames_.empty() &&
                  !line.is_closed_;
       ++i) {
    if (line.connection_.unsent() > max_unsent_bytes && !line.peer_closed_) return;
    auto bytes = std::move(line.queued_frames_.front());
    line.queued_frames_.pop_front();
    line.queued_bytes_ -= bytes.size() + frame_overhead_bytes;
    processed_bytes += bytes.size();
    line.last_frame_at_ = rt::now().real;
    pass_through_switches(line, Direction::incoming, std::move(bytes));
  }
  if (line.queued_frames_.empty() && std::exchange(line.peer_closed_, false))
    run_after(line, Direction::incoming, 0, [this, &line] { close_line(line); });
}

void Link::pass_through_switches(Line& line, Direction direction, net::Bytes bytes) {
  if (line.is_closed_) return;
  if (bans_.empty() && server.switches.is_idle()) return deliver(line, direction, 0, std::move(bytes));
  guarded(*this, [&] {
    const Label label = this->label(line, bytes, direction);
    const int account = label.account ? label.account : line.account;
    server.switches.show_message(name, direction, label, account, bytes.size());
    const auto now = rt::now().real;
    const bool is_banned =
        account && std::ranges::any_of(bans_, [&](auto& ban) { return ban.account == account && ban.until > now; });
    const Action action = is_banned ? Action{Action::cut} : server.switches.next_action(name, label, account);
    const auto send_replacement = [&](net::Bytes other) {
      if (other.empty())
        throw rt::BadArgument(name + " " + label.message, "nothing can take the place of this message");
      run_after(line, direction, 0, [&line, other] { line.connection_.send(other); });  // in the order of the requests
    };
    switch (action.kind) {
      case Action::drop:
        return;
      case Action::cut:
        return close_line(line);
      case Action::refuse:
        return send_replacement(refusal(line, bytes, direction));
      case Action::empty:
      case Action::replace:
        return send_replacement(replacement(line, bytes, direction, action.content));
      case Action::split:
        for (auto& part : split_frame(bytes)) deliver(line, direction, 0, std::move(part));
        return;
      case Action::duplicate:
        deliver(line, direction, 0, bytes);
        [[fallthrough]];
      case Action::delay:
      case Action::nothing:
        deliver(line, direction, action.seconds, std::move(bytes));
    }
  });
}

void Link::deliver(Line& line, Direction direction, double seconds, net::Bytes bytes) {
  run_after(line, direction, seconds, [this, &line, direction, bytes = std::move(bytes)] {
    if (direction == Direction::incoming) on_frame(line, bytes);
    else line.connection_.send(bytes);
  });
}

// Runs the work at once, unless a switch delays it or the frames before it.
void Link::run_after(Line& line, Direction direction, double seconds, std::function<void()> work) {
  auto& queue = direction == Direction::incoming ? line.delayed_incoming_ : line.delayed_outgoing_;
  const auto now = rt::now().real;
  auto due_at = std::max(now + to_real(seconds), frozen_until_);
  if (keeps_order() && !queue.empty()) due_at = std::max(due_at, queue.back().at);
  if (due_at <= now && (queue.empty() || !keeps_order())) guarded(*this, work);
  else queue.push_back({due_at, std::move(work)});
}

std::set<int> Link::open_ports() const {
  std::set<int> ports;
  for (auto& listener : listeners_) ports.insert(listener->port);
  return ports;
}

void Link::run() {
  const auto now = rt::now().real;
  limit_waiting_bytes();
  for (std::size_t i = 0; i < lines_.size(); ++i) {
    Line& line = *lines_[i];
    for (auto* queue : {&line.delayed_outgoing_, &line.delayed_incoming_})
      for (std::size_t j = 0; j < queue->size() && !line.is_closed_;) {
        if ((*queue)[j].at > now) {
          ++j;
          continue;
        }
        const auto work = std::move((*queue)[j].work);
        queue->erase(queue->begin() + std::ptrdiff_t(j));
        guarded(*this, work);
      }
    process_queued_frames(line);  // last, so that no new frame overtakes one that a freeze has delayed
    if (line.closes_when_sent_ && line.delayed_outgoing_.empty()) line.connection_.close();
  }
  for (auto closed = lines_.begin(); (closed = std::ranges::find(lines_, true, &Line::is_closed_)) != lines_.end();) {
    const auto line = std::move(*closed);
    lines_.erase(closed);
    guarded(*this, [&] { on_close(*line); });
  }
  guarded(*this, [&] { step(); });
}

// `run` deletes the line later, because the caller may still be using it.
void Link::close_line(Line& line) {
  line.is_closed_ = true;
  line.connection_.close(net::abrupt);
}

void Link::disconnect_player(int account, double seconds) {
  bans_.push_back({account, rt::now().real + to_real(seconds)});
  for (std::size_t i = 0; i < lines_.size(); ++i)
    if (!account || lines_[i]->account == account) close_line(*lines_[i]);
}
void Link::freeze(double seconds) { frozen_until_ = rt::now().real + to_real(seconds); }

double Link::frozen_seconds_left() const {
  return std::max(0.0, std::chrono::duration<double>(frozen_until_ - rt::now().real).count());
}

int Link::send_to_player(int account, const std::string& message, const rt::Json& content) {
  int sent_count = 0;
  for (auto& line : lines_) {
    if (line->account != account || line->is_closed_) continue;
    const auto bytes = compose(*line, message, content);
    if (!bytes.empty()) {
      line->connection_.send(bytes);
      ++sent_count;
    }
  }
  return sent_count;
}

}  // namespace server
