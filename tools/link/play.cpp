// `play`: players without a game, who sign in, find an opponent and play whole matches.
#include <algorithm>
#include <memory>

#include "engine/engine.hpp"
#include "engine/script/script.hpp"
#include "server/second_player/second_player.hpp"

using namespace rt;

namespace {

using server::Behaviour;
using server::SecondPlayer;

struct Options {
  SecondPlayer::Plan plan;
  int players = 1;
  bool quiet = false;
};

template <class T>
T number(const std::string& text) {
  T value{};
  if (!read_value(text, value)) throw BadArgument(text, "Not a number");
  return value;
}

Behaviour::Rematch rematch(const std::string& text) {
  const std::pair<const char*, Behaviour::Rematch> choices[] = {{"ask", Behaviour::Rematch::asks},
                                                                {"accept", Behaviour::Rematch::accepts},
                                                                {"refuse", Behaviour::Rematch::refuses}};
  for (auto& [name, choice] : choices)
    if (text == name) return choice;
  throw BadArgument(text, "rematch=ask, accept or refuse");
}

server::InvitationReply invited(const std::string& text) {
  const std::pair<const char*, server::InvitationReply> choices[] = {{"accept", server::InvitationReply::accepts},
                                                                     {"refuse", server::InvitationReply::refuses},
                                                                     {"silent", server::InvitationReply::silent}};
  for (auto& [name, choice] : choices)
    if (text == name) return choice;
  throw BadArgument(text, "invited=accept, refuse or silent");
}

void read_option(Options& options, const std::string& argument) {
  auto& plan = options.plan;
  const std::size_t equals = argument.find('=');
  const std::string key = argument.substr(0, equals),
                    value = equals == argument.npos ? "" : argument.substr(equals + 1);
  if (key == "host") plan.host = value;
  else if (key == "device") plan.device = value;
  else if (key == "players") options.players = number<int>(value);
  else if (key == "matches") plan.matches = number<int>(value);
  else if (key == "seed") seed_random(std::uint64_t(number<std::int64_t>(value)));
  else if (key == "outcomes")
    for (auto outcome : split(value, ',')) plan.outcomes.push_back(number<int>(std::string(outcome)));
  else if (key == "late") plan.delay = number<double>(value);
  else if (key == "pace") plan.slowness = number<double>(value);
  else if (key == "silent") plan.silent_from = number<int>(value);
  else if (key == "leaves") plan.leaves_at = number<int>(value);
  else if (key == "returns") plan.returns_after = number<double>(value);
  else if (key == "rematch") plan.rematch = rematch(value);
  else if (key == "invite") plan.invited_friend = number<int>(value);
  else if (key == "invited") plan.invitation_reply = invited(value);
  else if (key == "open") plan.opened_link = value;
  else if (key == "quiet") options.quiet = true;
  else throw BadArgument(argument, "What is that?");
}

Task<> play(Words words) {
  Options options;
  for (std::size_t i = 1; i < words.size(); ++i) read_option(options, words[i]);
  std::vector<std::unique_ptr<SecondPlayer>> players;
  for (int i = 0; i < options.players; ++i) {
    auto plan = options.plan;
    if (i > 0) plan.device += " " + std::to_string(i + 1);
    players.push_back(std::make_unique<SecondPlayer>(plan, [i, quiet = options.quiet](const std::string& line) {
      if (!quiet) print_line("player " + std::to_string(i + 1) + " " + line);
    }));
  }
  const auto are_all_done = [&] { return std::ranges::all_of(players, [](auto& player) { return player->done(); }); };
  while (!are_all_done()) {
    for (auto& player : players) player->step(std::chrono::duration<double>(now().real).count());
    co_await delay(1ms);
  }
  int won = 0, lost = 0, played_out = 0;
  for (auto& player : players)
    for (auto& match : player->results()) {
      (match.won ? won : lost) += 1;
      played_out += match.is_played_out;
    }
  print_line(std::to_string(won) + " won, " + std::to_string(lost) + " lost, " + std::to_string(played_out) +
             " played out");
}

const bool step = script_step("play",
                              "[host=H] [device=NAME] [players=N] [matches=N] [seed=N] [outcomes=4,1,10] [late=S] "
                              "[silent=BALL] [leaves=BALL] [returns=S] [rematch=ask|accept|refuse] [pace=X] "
                              "[invite=RID] [invited=accept|refuse|silent] [open=LINK] [quiet]",
                              "plays matches as clients do, without a game", play);

}  // namespace
