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
constexpr int frames_a_turn = 8;                // heard from a line in one frame of the server
constexpr std::size_t bytes_a_turn = 16 << 10;  // after this many, the line waits for the next frame
constexpr std::size_t most_unheard = 4 << 20;   // bytes of a line that still wait for their turn
constexpr std::size_t cost_of_a_frame = 64;     // added for every frame, even an empty one
// While more bytes than this wait for the client to read them, its line isn't heard.
constexpr std::size_t enough_unread = 64 << 10;
constexpr std::size_t most_waiting = 64 << 20;  // bytes of all lines of a link, unheard or unsent
constexpr std::size_t most_lines = 400;         // of a link

rt::Real seconds_of(double seconds) {
  return std::chrono::duration_cast<rt::Real>(std::chrono::duration<double>(seconds));
}

// A bad message affects nothing but itself.
template <class F>
void guarded(const Link& link, F&& work) {
  try {
    work();
  } catch (const std::exception& e) { rt::log(rt::Level::error, link.name + ": " + e.what()); }
}

}  // namespace

Line::Line(Link& link, net::Link wire) : link_(link), wire_(std::move(wire)) {}
bool Line::is_another_users() {
  if (!is_another_users_) is_another_users_ = wire_.is_another_users && wire_.is_another_users();
  return *is_another_users_;
}
void Line::send(net::Bytes frame) { link_.pass(*this, Way::goes, std::move(frame)); }

net::Accept Link::welcome() {
  return [this](net::Link wire) {
    const auto now = rt::now().real;
    std::erase_if(cuts_, [&](auto& cut) { return cut.until <= now; });
    if (std::ranges::any_of(cuts_, [](auto& cut) { return cut.account == 0; })) return;
    make_room();
    auto& line = *lines_.emplace_back(std::make_unique<Line>(*this, std::move(wire)));
    line.heard_at_ = now;
    line.wire_.on->data = [this, &line](net::Bytes bytes) { arrive(line, std::move(bytes)); };
    line.wire_.on->end = [&line](const net::End&) { line.gone_ = true; };
    guarded(*this, [&] { opened(line); });
  };
}

// If there are too many lines, closes one: first a line without an account, then one from the address with the most
// lines, and of those the one that has been silent for longest.
void Link::make_room() {
  std::vector<Line*> open;
  for (auto& line : lines_)
    if (!line->over_) open.push_back(line.get());
  if (open.size() < most_lines) return;
  std::unordered_map<std::string_view, int> from;
  for (auto* line : open) ++from[line->peer()];
  std::vector<std::tuple<bool, int, rt::Real, Line*>> all;  // one pass over all lines, since this may be a flood
  for (auto* line : open) all.emplace_back(line->account != 0, -from[line->peer()], line->heard_at_, line);
  end(*std::get<Line*>(std::ranges::min(all)));
}

void Link::arrive(Line& line, net::Bytes bytes) {
  if (line.over_) return;
  line.unheard_bytes_ += bytes.size() + cost_of_a_frame;
  line.unheard_.push_back(std::move(bytes));
  if (line.unheard_bytes_ <= most_unheard) return;
  rt::log(rt::Level::warning, name + ": " + line.peer() + " talks too much");
  end(line);
}

// If too many bytes wait, closes the line that has the most.
void Link::keep_memory() {
  const auto waiting = [](auto& line) { return line->over_ ? 0 : line->unheard_bytes_ + line->wire_.unsent(); };
  std::size_t all = 0;
  for (auto& line : lines_) all += waiting(line);
  while (all > most_waiting) {
    auto& worst = *std::ranges::max_element(lines_, {}, waiting);
    all -= waiting(worst);
    rt::log(rt::Level::warning, name + ": " + worst->peer() + " talks too much, or doesn't listen");
    end(*worst);
  }
}

void Link::hear(Line& line) {
  std::size_t heard = 0;
  for (int i = 0; i < frames_a_turn && heard < bytes_a_turn && !line.unheard_.empty() && !line.over_; ++i) {
    if (line.wire_.unsent() > enough_unread && !line.gone_) return;
    auto bytes = std::move(line.unheard_.front());
    line.unheard_.pop_front();
    line.unheard_bytes_ -= bytes.size() + cost_of_a_frame;
    heard += bytes.size();
    line.heard_at_ = rt::now().real;
    pass(line, Way::comes, std::move(bytes));
  }
  if (line.unheard_.empty() && std::exchange(line.gone_, false))
    hold(line, Way::comes, 0, [this, &line] { end(line); });
}

void Link::pass(Line& line, Way way, net::Bytes bytes) {
  if (line.over_) return;
  if (cuts_.empty() && server.switches.at_rest()) return deliver(line, way, 0, std::move(bytes));
  guarded(*this, [&] {
    const Label label = this->label(line, bytes, way);
    const int account = label.account ? label.account : line.account;
    server.switches.show(name, way, label, account, bytes.size());
    const auto now = rt::now().real;
    const bool refused =
        account && std::ranges::any_of(cuts_, [&](auto& cut) { return cut.account == account && cut.until > now; });
    const Deed deed = refused ? Deed{Deed::cut} : server.switches.next(name, label, account);
    const auto in_its_place = [&](net::Bytes other) {
      if (other.empty())
        throw rt::BadArgument(name + " " + label.message, "nothing can take the place of this message");
      hold(line, Way::goes, 0, [&line, other] { line.wire_.send(other); });
    };
    switch (deed.kind) {
      case Deed::drop:
        return;
      case Deed::cut:
        return end(line);
      case Deed::refuse:
        return in_its_place(refusal(line, bytes, way));
      case Deed::empty:
      case Deed::instead:
        return in_its_place(instead(line, bytes, way, deed.content));
      case Deed::split:
        for (auto& piece : pieces(bytes)) deliver(line, way, 0, std::move(piece));
        return;
      case Deed::twice:
        deliver(line, way, 0, bytes);
        [[fallthrough]];
      case Deed::delay:
      case Deed::nothing:
        deliver(line, way, deed.seconds, std::move(bytes));
    }
  });
}

void Link::deliver(Line& line, Way way, double seconds, net::Bytes bytes) {
  hold(line, way, seconds, [this, &line, way, bytes = std::move(bytes)] {
    if (way == Way::comes) frame(line, bytes);
    else line.wire_.send(bytes);
  });
}

// Runs the work at once, unless a switch delays it or the frames before it.
void Link::hold(Line& line, Way way, double seconds, std::function<void()> work) {
  auto& waiting = way == Way::comes ? line.coming_ : line.going_;
  const auto now = rt::now().real;
  auto due = std::max(now + seconds_of(seconds), frozen_until_);
  if (keeps_order() && !waiting.empty()) due = std::max(due, waiting.back().at);
  if (due <= now && (waiting.empty() || !keeps_order())) guarded(*this, work);
  else waiting.push_back({due, std::move(work)});
}

std::set<int> Link::open_ports() const {
  std::set<int> all;
  for (auto& listener : listeners_) all.insert(listener->port);
  return all;
}

void Link::run() {
  const auto now = rt::now().real;
  keep_memory();
  for (std::size_t i = 0; i < lines_.size(); ++i) {
    Line& line = *lines_[i];
    hear(line);
    for (auto* waiting : {&line.coming_, &line.going_})
      for (std::size_t j = 0; j < waiting->size() && !line.over_;) {
        if ((*waiting)[j].at > now) {
          ++j;
          continue;
        }
        const auto work = std::move((*waiting)[j].work);
        waiting->erase(waiting->begin() + std::ptrdiff_t(j));
        guarded(*this, work);
      }
    if (line.closing_ && line.going_.empty()) line.wire_.close();
  }
  for (auto over = lines_.begin(); (over = std::ranges::find(lines_, true, &Line::over_)) != lines_.end();) {
    const auto line = std::move(*over);
    lines_.erase(over);
    guarded(*this, [&] { ended(*line); });
  }
  guarded(*this, [&] { step(); });
}

// `run` deletes the line later, because the caller may still be using it.
void Link::end(Line& line) {
  line.over_ = true;
  line.wire_.close(net::cut);
}

void Link::cut(int account, double seconds) {
  cuts_.push_back({account, rt::now().real + seconds_of(seconds)});
  for (std::size_t i = 0; i < lines_.size(); ++i)
    if (!account || lines_[i]->account == account) end(*lines_[i]);
}
void Link::freeze(double seconds) { frozen_until_ = rt::now().real + seconds_of(seconds); }

double Link::frozen() const {
  return std::max(0.0, std::chrono::duration<double>(frozen_until_ - rt::now().real).count());
}

int Link::say(int account, const std::string& message, const rt::Json& content) {
  int told = 0;
  for (auto& line : lines_) {
    if (line->account != account || line->over_) continue;
    const auto bytes = compose(*line, message, content);
    if (!bytes.empty()) line->wire_.send(bytes), ++told;
  }
  return told;
}

}  // namespace server
