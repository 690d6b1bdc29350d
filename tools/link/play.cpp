// `play`: players without a game, who sign in, find an opponent and play whole matches.
#include <algorithm>
#include <memory>

#include "engine/engine.hpp"
#include "engine/script/script.hpp"
#include "server/second_player/second_player.hpp"

namespace {

using server::Manner;
using server::SecondPlayer;

struct Wishes {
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

Manner::Rematch rematch(const std::string& text) {
  const std::pair<const char*, Manner::Rematch> choices[] = {
      {"ask", Manner::Rematch::asks}, {"accept", Manner::Rematch::accepts}, {"refuse", Manner::Rematch::refuses}};
  for (auto& [name, choice] : choices)
    if (text == name) return choice;
  throw BadArgument(text, "rematch=ask, accept or refuse");
}

server::Invited invited(const std::string& text) {
  const std::pair<const char*, server::Invited> choices[] = {
      {"accept", server::Invited::accepts}, {"refuse", server::Invited::refuses}, {"silent", server::Invited::silent}};
  for (auto& [name, choice] : choices)
    if (text == name) return choice;
  throw BadArgument(text, "invited=accept, refuse or silent");
}

void read(Wishes& wishes, const std::string& word) {
  auto& plan = wishes.plan;
  const std::size_t equals = word.find('=');
  const std::string key = word.substr(0, equals), value = equals == word.npos ? "" : word.substr(equals + 1);
  if (key == "host") plan.host = value;
  else if (key == "device") plan.device = value;
  else if (key == "players") wishes.players = number<int>(value);
  else if (key == "matches") plan.matches = number<int>(value);
  else if (key == "seed") seed_random(std::uint64_t(number<std::int64_t>(value)));
  else if (key == "outcomes")
    for (auto outcome : split(value, ',')) plan.outcomes.push_back(number<int>(std::string(outcome)));
  else if (key == "late") plan.late = number<double>(value);
  else if (key == "pace") plan.pace = number<double>(value);
  else if (key == "silent") plan.silent_from = number<int>(value);
  else if (key == "leaves") plan.leaves_at = number<int>(value);
  else if (key == "returns") plan.returns_after = number<double>(value);
  else if (key == "rematch") plan.rematch = rematch(value);
  else if (key == "invite") plan.invites = number<int>(value);
  else if (key == "invited") plan.invited = invited(value);
  else if (key == "open") plan.opens = value;
  else if (key == "quiet") wishes.quiet = true;
  else throw BadArgument(word, "What is that?");
}

Task<> play(Words words) {
  Wishes wishes;
  for (std::size_t i = 1; i < words.size(); ++i) read(wishes, words[i]);
  std::vector<std::unique_ptr<SecondPlayer>> players;
  for (int i = 0; i < wishes.players; ++i) {
    auto plan = wishes.plan;
    if (i > 0) plan.device += " " + std::to_string(i + 1);
    players.push_back(std::make_unique<SecondPlayer>(plan, [i, quiet = wishes.quiet](const std::string& line) {
      if (!quiet) say("player " + std::to_string(i + 1) + " " + line);
    }));
  }
  const auto all_done = [&] { return std::ranges::all_of(players, [](auto& player) { return player->done(); }); };
  while (!all_done()) {
    for (auto& player : players) player->step(std::chrono::duration<double>(now().real).count());
    co_await delay(1ms);
  }
  int won = 0, lost = 0, played_out = 0;
  for (auto& player : players)
    for (auto& match : player->results()) (match.won ? won : lost) += 1, played_out += match.played_out;
  say(std::to_string(won) + " won, " + std::to_string(lost) + " lost, " + std::to_string(played_out) + " played out");
}

const bool step = script_step("play",
                              "[host=H] [device=NAME] [players=N] [matches=N] [seed=N] [outcomes=4,1,10] [late=S] "
                              "[silent=BALL] [leaves=BALL] [returns=S] [rematch=ask|accept|refuse] [pace=X] "
                              "[invite=RID] [invited=accept|refuse|silent] [open=LINK] [quiet]",
                              "plays matches as clients do, without a game", play);

}  // namespace
