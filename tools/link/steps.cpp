// The steps of a script, and the lines that print each message.
#include <cstdio>
#include <list>
#include <map>
#include <set>

#include "engine/engine.hpp"
#include "engine/runtime/text.hpp"
#include "engine/script/script.hpp"
#include "tools/link/link.hpp"

using namespace rt;

namespace {

std::map<std::string, Protocol>& protocols() {
  static std::map<std::string, Protocol> all;
  return all;
}

struct Connection {
  net::Link link;
  std::string unread;  // of a stream: an incomplete frame
};

struct NamedLink {  // one name in the script: a link that it opened, or all connections to a port that it listens on
  std::string name;
  const Protocol* protocol;
  Side side;
  std::unique_ptr<net::Listener> listener;
  std::list<Connection> connections;
  bool never_answers = false;
  std::map<std::string, Json> answers;  // by the name of the frame
  std::size_t piece_bytes = 0;          // bytes that are sent at once; 0: all
  std::set<std::string> received;       // "open", "end" and the names of frames, for `wait`
};
std::map<std::string, std::unique_ptr<NamedLink>>& named_links() {
  static std::map<std::string, std::unique_ptr<NamedLink>> all;
  return all;
}
NamedLink& find_link(const std::string& name) {
  auto found = named_links().find(name);
  if (found == named_links().end()) throw BadArgument(name, "No such link has been opened");
  return *found->second;
}
Connection& newest_connection(NamedLink& line) {
  if (line.connections.empty()) throw RefusedState(line.name + " has no connection");
  return line.connections.back();
}

void print(const NamedLink& line, const std::string& what) {
  char time[32];
  std::snprintf(time, sizeof time, "%9.3f ", std::chrono::duration<double>(now().real).count());
  print_line(time + line.name + " " + what);
}
std::string hex(const std::string& bytes) {
  std::string text;
  for (const char& byte : bytes) text += (text.empty() ? "" : " ") + to_hex({&byte, 1});
  return text;
}
std::string frame_as_text(const NamedLink& line, const std::string& frame, Side sender) {
  std::string text = line.protocol->describe ? line.protocol->describe(frame, sender) : "";
  return text.empty() ? hex(frame) : text;
}
std::string first_word(const std::string& text) { return text.substr(0, text.find(' ')); }

Task<> send_in_pieces(std::weak_ptr<net::Events> events, net::Link* link, std::string bytes, std::size_t piece_bytes) {
  for (std::size_t at = 0; at < bytes.size() && !events.expired(); at += piece_bytes) {
    link->send(bytes.substr(at, piece_bytes));
    co_await delay(1ms);
  }
}
std::string framed(const std::string& frame) {
  const auto length = std::uint32_t(frame.size());
  std::string head;
  for (int shift = 24; shift >= 0; shift -= 8) head += char(length >> shift);
  return head + frame;
}
void send_raw(NamedLink& line, Connection& to, std::string bytes) {
  if (line.piece_bytes) send_in_pieces(to.link.on, &to.link, std::move(bytes), line.piece_bytes);
  else to.link.send(std::move(bytes));
}
void send(NamedLink& line, Connection& to, const std::string& frame) {
  print(line, "-> " + std::to_string(frame.size()) + " " + frame_as_text(line, frame, line.side));
  send_raw(line, to, line.protocol->is_stream ? framed(frame) : frame);
}

void on_frame(NamedLink& line, Connection& from, const std::string& frame) {
  const Side sender = line.side == Side::game ? Side::server : Side::game;
  const std::string text = frame_as_text(line, frame, sender), name = first_word(text);
  print(line, "<- " + std::to_string(frame.size()) + " " + text);
  line.received.insert(name);
  if (line.side == Side::game || line.never_answers || !line.protocol->make_answer) return;
  auto content = line.answers.find(name);
  if (auto answer = line.protocol->make_answer(frame, content == line.answers.end() ? Json() : content->second))
    send(line, from, *answer);
}
void on_data(NamedLink& line, Connection& from, net::Bytes bytes) {
  if (!line.protocol->is_stream) return on_frame(line, from, bytes);
  from.unread += bytes;
  while (from.unread.size() >= 4) {
    std::size_t length = 0;
    for (int i = 0; i < 4; ++i) length = length << 8 | static_cast<unsigned char>(from.unread[i]);
    if (from.unread.size() < 4 + length) break;
    const std::string frame = from.unread.substr(4, length);
    from.unread.erase(0, 4 + length);
    on_frame(line, from, frame);
  }
}

void attach(NamedLink& line, net::Link link) {
  Connection& connection = line.connections.emplace_back();
  connection.link = std::move(link);
  connection.link.on->data = [&line, &connection](net::Bytes bytes) { on_data(line, connection, std::move(bytes)); };
  if (line.side == Side::game)
    connection.link.on->open = [&line] {
      print(line, "open");
      line.received.insert("open");
    };
  connection.link.on->end = [&line, &connection](const net::End& end) {
    print(line,
          std::string("end, ") + (end.clean ? "orderly " : "broken ") + std::to_string(end.code) + " " + end.text);
    line.received.insert("end");
    line.connections.remove_if([&](auto& each) { return &each == &connection; });
  };
}

// "127.0.0.12:47001", "127.0.0.12", "47001" or nothing
std::pair<std::string, int> parse_address(const Words& words, std::size_t place, const Protocol& protocol) {
  std::pair<std::string, int> result{"127.0.0.1", protocol.port};
  if (place >= words.size()) return result;
  const std::string& text = words[place];
  const auto colon = text.find(':');
  if (colon == text.npos && read_value(text, result.second)) return result;
  result.first = text.substr(0, colon);
  if (colon != text.npos && !read_value(text.substr(colon + 1), result.second))
    throw BadArgument(text, "Not an address");
  return result;
}
NamedLink& create_link(const Words& words, Side side) {
  auto found = protocols().find(words.at(1));
  if (found == protocols().end()) throw BadArgument(words[1], "No such kind of link");
  const std::string& name = words.size() > 3 ? words[3] : words[1];
  named_links().erase(name);
  return *(named_links()[name] = std::make_unique<NamedLink>(NamedLink{name, &found->second, side}));
}
Json content_of(const Words& words, std::size_t place) {
  if (place >= words.size()) return {};
  return words[place].starts_with('{') ? Json::read(words[place]) : Json(words[place]);
}

// ---- steps

Task<> open(Words words) {
  NamedLink& target = create_link(words, Side::game);
  const auto [host, port] = parse_address(words, 2, *target.protocol);
  attach(target, target.protocol->connect(host, port));
  while (target.received.empty()) co_await delay(1ms);
}
Task<> listen(Words words) {
  NamedLink& target = create_link(words, Side::server);
  const auto [host, port] = parse_address(words, 2, *target.protocol);
  target.listener = target.protocol->listen(host, port, [&target](net::Link link) {
    print(target, "accepted " + link.peer);
    target.received.insert("open");
    attach(target, std::move(link));
  });
  print(target, "listens on " + host + ":" + std::to_string(target.listener->port));
  co_return;
}
Task<> send_by_name(Words words) {
  NamedLink& target = find_link(words.at(1));
  if (!target.protocol->make_frame) throw BadArgument(target.name, "It knows no names, only bytes");
  send(target, newest_connection(target), target.protocol->make_frame(words.at(2), content_of(words, 3), target.side));
  co_return;
}
Task<> send_bytes(Words words) {
  NamedLink& target = find_link(words.at(1));
  std::string digits, bytes;
  for (std::size_t i = 2; i < words.size(); ++i) digits += words[i];
  if (digits.size() % 2 || digits.find_first_not_of("0123456789abcdefABCDEF") != digits.npos)
    throw BadArgument(digits, "Not pairs of hexadecimal digits");
  for (std::size_t i = 0; i < digits.size(); i += 2) bytes += char(std::stoi(digits.substr(i, 2), nullptr, 16));
  print(target, "-> " + std::to_string(bytes.size()) + " bytes " + hex(bytes));
  send_raw(target, newest_connection(target), bytes);
  co_return;
}
Task<> answer(Words words) {
  NamedLink& target = find_link(words.at(1));
  target.never_answers = false;
  if (words.size() > 2) target.answers[words[2]] = content_of(words, 3);
  co_return;
}
Task<> silent(Words words) {
  find_link(words.at(1)).never_answers = true;
  co_return;
}
Task<> split(Words words) {
  NamedLink& target = find_link(words.at(1));
  int piece = 0;
  if (!read_value(words.at(2), piece) || piece < 0) throw BadArgument(words[2], "Not a number of bytes");
  if (!target.protocol->is_stream) throw BadArgument(target.name, "Its frames can't be split");
  target.piece_bytes = piece;
  co_return;
}
Task<> close(Words words) {
  for (auto& each : find_link(words.at(1)).connections) each.link.close(1000, "Bye!");
  co_return;
}
Task<> cut(Words words) {
  for (auto& each : find_link(words.at(1)).connections) each.link.close(net::abrupt);
  co_return;
}
Task<> stop(Words words) {
  find_link(words.at(1)).listener.reset();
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

std::function<bool()> condition_for(const std::string& name) {
  const auto dot = name.find('.');
  if (dot == name.npos || !named_links().contains(name.substr(0, dot))) return {};
  return [&target = find_link(name.substr(0, dot)), what = name.substr(dot + 1)] {
    return target.received.erase(what) > 0;
  };
}

const bool is_registered =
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
    script_wait("LINK.open|end|NAME           until it has opened, ended, or received this message", condition_for);

}  // namespace

bool register_protocol(Protocol protocol) {
  std::string name = protocol.name;
  return protocols().emplace(std::move(name), std::move(protocol)).second;
}
Identity& identity() {
  static Identity current;
  return current;
}
