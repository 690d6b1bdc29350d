// The steps of a script, and the lines that print each message.
#include <cstdio>
#include <list>
#include <map>
#include <set>

#include "engine/engine.hpp"
#include "engine/runtime/text.hpp"
#include "engine/script/script.hpp"
#include "tools/link/link.hpp"

namespace {

std::map<std::string, Language>& languages() {
  static std::map<std::string, Language> all;
  return all;
}

struct Connection {
  net::Link link;
  std::string unread;  // of a stream: an incomplete frame
};

struct Line {  // one name in the script: a link that it opened, or all connections to a port that it listens on
  std::string name;
  const Language* language;
  Side side;
  std::unique_ptr<net::Listener> listener;
  std::list<Connection> connections;
  bool silent = false;
  std::map<std::string, Json> answers;  // by the name of the frame
  std::size_t piece = 0;                // bytes that are sent at once; 0: all
  std::set<std::string> seen;           // "open", "end" and the names of frames, for `wait`
};
std::map<std::string, std::unique_ptr<Line>>& lines() {
  static std::map<std::string, std::unique_ptr<Line>> all;
  return all;
}
Line& line(const std::string& name) {
  auto found = lines().find(name);
  if (found == lines().end()) throw BadArgument(name, "No such link has been opened");
  return *found->second;
}
Connection& newest(Line& line) {
  if (line.connections.empty()) throw RefusedState(line.name + " has no connection");
  return line.connections.back();
}

void print(const Line& line, const std::string& what) {
  char time[32];
  std::snprintf(time, sizeof time, "%9.3f ", std::chrono::duration<double>(now().real).count());
  say(time + line.name + " " + what);
}
std::string hex(const std::string& bytes) {
  std::string text;
  for (const char& byte : bytes) text += (text.empty() ? "" : " ") + in_hex({&byte, 1});
  return text;
}
std::string words_for(const Line& line, const std::string& frame, Side speaker) {
  std::string text = line.language->show ? line.language->show(frame, speaker) : "";
  return text.empty() ? hex(frame) : text;
}
std::string first_word(const std::string& text) { return text.substr(0, text.find(' ')); }

Task<> leave(std::weak_ptr<net::Events> alive, net::Link* link, std::string bytes, std::size_t piece) {
  for (std::size_t at = 0; at < bytes.size() && !alive.expired(); at += piece) {
    link->send(bytes.substr(at, piece));
    co_await delay(1ms);
  }
}
std::string framed(const std::string& frame) {
  const auto length = std::uint32_t(frame.size());
  std::string head;
  for (int shift = 24; shift >= 0; shift -= 8) head += char(length >> shift);
  return head + frame;
}
void send_raw(Line& line, Connection& to, std::string bytes) {
  if (line.piece) leave(to.link.on, &to.link, std::move(bytes), line.piece);
  else to.link.send(std::move(bytes));
}
void send(Line& line, Connection& to, const std::string& frame) {
  print(line, "-> " + std::to_string(frame.size()) + " " + words_for(line, frame, line.side));
  send_raw(line, to, line.language->stream ? framed(frame) : frame);
}

void heard(Line& line, Connection& from, const std::string& frame) {
  const Side speaker = line.side == Side::game ? Side::server : Side::game;
  const std::string text = words_for(line, frame, speaker), name = first_word(text);
  print(line, "<- " + std::to_string(frame.size()) + " " + text);
  line.seen.insert(name);
  if (line.side == Side::game || line.silent || !line.language->answer) return;
  auto content = line.answers.find(name);
  if (auto answer = line.language->answer(frame, content == line.answers.end() ? Json() : content->second))
    send(line, from, *answer);
}
void take(Line& line, Connection& from, net::Bytes bytes) {
  if (!line.language->stream) return heard(line, from, bytes);
  from.unread += bytes;
  while (from.unread.size() >= 4) {
    std::size_t length = 0;
    for (int i = 0; i < 4; ++i) length = length << 8 | static_cast<unsigned char>(from.unread[i]);
    if (from.unread.size() < 4 + length) break;
    const std::string frame = from.unread.substr(4, length);
    from.unread.erase(0, 4 + length);
    heard(line, from, frame);
  }
}

void attach(Line& line, net::Link link) {
  Connection& made = line.connections.emplace_back();
  made.link = std::move(link);
  made.link.on->data = [&line, &made](net::Bytes bytes) { take(line, made, std::move(bytes)); };
  if (line.side == Side::game)
    made.link.on->open = [&line] {
      print(line, "open");
      line.seen.insert("open");
    };
  made.link.on->end = [&line, &made](const net::End& end) {
    print(line,
          std::string("end, ") + (end.clean ? "orderly " : "broken ") + std::to_string(end.code) + " " + end.text);
    line.seen.insert("end");
    line.connections.remove_if([&](auto& each) { return &each == &made; });
  };
}

// "127.0.0.12:47001", "127.0.0.12", "47001" or nothing
std::pair<std::string, int> address(const Words& words, std::size_t place, const Language& language) {
  std::pair<std::string, int> where{"127.0.0.1", language.port};
  if (place >= words.size()) return where;
  const std::string& text = words[place];
  const auto colon = text.find(':');
  if (colon == text.npos && read_value(text, where.second)) return where;
  where.first = text.substr(0, colon);
  if (colon != text.npos && !read_value(text.substr(colon + 1), where.second))
    throw BadArgument(text, "Not an address");
  return where;
}
Line& begin(const Words& words, Side side) {
  auto found = languages().find(words.at(1));
  if (found == languages().end()) throw BadArgument(words[1], "No such kind of link");
  const std::string& name = words.size() > 3 ? words[3] : words[1];
  lines().erase(name);
  return *(lines()[name] = std::make_unique<Line>(Line{name, &found->second, side}));
}
Json content_of(const Words& words, std::size_t place) {
  if (place >= words.size()) return {};
  return words[place].starts_with('{') ? Json::read(words[place]) : Json(words[place]);
}

// ---- steps

Task<> open(Words words) {
  Line& opened = begin(words, Side::game);
  const auto [host, port] = address(words, 2, *opened.language);
  attach(opened, opened.language->call(host, port));
  while (opened.seen.empty()) co_await delay(1ms);
}
Task<> listen(Words words) {
  Line& opened = begin(words, Side::server);
  const auto [host, port] = address(words, 2, *opened.language);
  opened.listener = opened.language->listen(host, port, [&opened](net::Link link) {
    print(opened, "accepted " + link.peer);
    opened.seen.insert("open");
    attach(opened, std::move(link));
  });
  print(opened, "listens on " + host + ":" + std::to_string(opened.listener->port));
  co_return;
}
Task<> send_by_name(Words words) {
  Line& on = line(words.at(1));
  if (!on.language->say) throw BadArgument(on.name, "It knows no names, only bytes");
  send(on, newest(on), on.language->say(words.at(2), content_of(words, 3), on.side));
  co_return;
}
Task<> send_bytes(Words words) {
  Line& on = line(words.at(1));
  std::string digits, bytes;
  for (std::size_t i = 2; i < words.size(); ++i) digits += words[i];
  if (digits.size() % 2 || digits.find_first_not_of("0123456789abcdefABCDEF") != digits.npos)
    throw BadArgument(digits, "Not pairs of hexadecimal digits");
  for (std::size_t i = 0; i < digits.size(); i += 2) bytes += char(std::stoi(digits.substr(i, 2), nullptr, 16));
  print(on, "-> " + std::to_string(bytes.size()) + " bytes " + hex(bytes));
  send_raw(on, newest(on), bytes);
  co_return;
}
Task<> answer(Words words) {
  Line& on = line(words.at(1));
  on.silent = false;
  if (words.size() > 2) on.answers[words[2]] = content_of(words, 3);
  co_return;
}
Task<> silent(Words words) {
  line(words.at(1)).silent = true;
  co_return;
}
Task<> split(Words words) {
  Line& on = line(words.at(1));
  int piece = 0;
  if (!read_value(words.at(2), piece) || piece < 0) throw BadArgument(words[2], "Not a number of bytes");
  if (!on.language->stream) throw BadArgument(on.name, "Its frames can't be split");
  on.piece = piece;
  co_return;
}
Task<> close(Words words) {
  for (auto& each : line(words.at(1)).connections) each.link.close(1000, "Bye!");
  co_return;
}
Task<> cut(Words words) {
  for (auto& each : line(words.at(1)).connections) each.link.close(net::cut);
  co_return;
}
Task<> stop(Words words) {
  line(words.at(1)).listener.reset();
  co_return;
}
Task<> identify(Words words) {
  if (!read_value(words.at(1), identity().rid)) throw BadArgument(words[1], "Not a number");
  identity().user = words.size() > 2 ? words[2] : words[1];
  identity().room = words.size() > 3 ? words[3] : "";
  co_return;
}

Task<> set_device(Words words) {
  identity().device = words.at(1);
  co_return;
}

std::function<bool()> seen(const std::string& name) {
  const auto dot = name.find('.');
  if (dot == name.npos || !lines().contains(name.substr(0, dot))) return {};
  return [&on = line(name.substr(0, dot)), what = name.substr(dot + 1)] { return on.seen.erase(what) > 0; };
}

const bool registered =
    script_step("connect", "KIND [HOST:PORT [NAME]]", "connects to a server; waits until the link is open or refused",
                open) &&
    script_step("listen", "KIND [HOST:PORT [NAME]]", "plays the server, and answers with records of zeros", listen) &&
    script_step("send", "LINK NAME [JSON]", "sends a request, event or call, or as the server a message",
                send_by_name) &&
    script_step("bytes", "LINK HEX...", "sends just these bytes; a stream gets no length before them", send_bytes) &&
    script_step("answer", "LINK [NAME JSON]", "sets the answer to requests of this name; without a name, answers again",
                answer) &&
    script_step("silent", "LINK", "stops answering", silent) &&
    script_step("split", "LINK BYTES", "splits what is sent on a stream into pieces of this size; 0: whole", split) &&
    script_step("close", "LINK", "closes the link properly", close) &&
    script_step("cut", "LINK", "cuts the link as if the process had died", cut) &&
    script_step("stop", "LINK", "accepts no more connections", stop) &&
    script_step("identity", "RID [USER [ROOM]]", "sets the player for the next messages", identify) &&
    script_step("device", "ID", "sets the device id that the next links show to the server", set_device) &&
    script_wait("LINK.open|end|NAME           until it has opened, ended, or received this message", seen);

}  // namespace

bool language(Language language) {
  std::string name = language.name;
  return languages().emplace(std::move(name), std::move(language)).second;
}
Identity& identity() {
  static Identity who;
  return who;
}
