// The leaderboard, and what others have achieved. While few players have played here, it also lists the bots' teams and
// more rivals.
#include <algorithm>

#include "engine/storage/table.hpp"
#include "records/social.hpp"
#include "server/master/answers.hpp"
#include "server/master/career.hpp"
#include "server/matchmaking/bot_teams.hpp"

namespace server {
namespace {

using namespace records;

// Ranks players by trophies and shows their profiles, mixing real accounts with invented rivals
// that exist only in memory. ranking builds the sorted list, rows_around_player and leaderboard
// cut pieces from it, and row turns a place into the phone's format. The sign of a number links
// the two worlds: rivals have negative ones, and rival() returns null for a real player, which
// sends row and profile to the database instead. A rival's figures are computed from its number
// and trophies, so they agree wherever they are shown and needn't be stored.
std::string text(std::int64_t number) { return std::to_string(number); }

// The table fills only the four fields in TABLE_ROW; rivals() sets look and leader. The order
// within look matters, as row() reads the jersey at 0 and the emblem at 4.
struct Rival {
  int id = 0;
  std::string name, country;
  int trophies = 0;
  std::vector<int> look;  // jersey, shoes, emoji, celebration, emblem
  int leader = 0;         // the character on the rival's card
  TABLE_ROW(id, name, country, trophies)

  int account() const { return -id - 1; }  // negative, like those of the bots' teams
  int wins() const { return trophies / 24 + 1; }
  // With 480 trophies and id 2 there are 21 wins and 42 - 21 / 5 = 38 matches. The divisor is at
  // least 3, so matches never fall below wins, and with at least one win career_of can divide by
  // them.
  int matches() const { return wins() * 2 - wins() / (id % 5 + 3); }
  // The second limit slows the rise: 900 trophies give level 6, but 3000 give 9 and not 20.
  int level() const { return std::min(trophies / 150, 7 + trophies / 1500); }  // as real players with these trophies
};

// The length is the position of the first space plus two, which takes in the space and the initial
// after it. The name has to contain a space for this.
std::string short_name(const std::string& name) { return name.substr(0, name.find(' ') + 2) + "."; }  // "Tariq L."

const std::vector<Rival>& rivals() {
  static const auto all = [] {
    auto list = rt::read_table<Rival>("rivals");
    // This runs before the bots' teams are added, because they bring their own look and leader.
    // For id 100 it gives jersey 5, shoes 0, emblem 0 and leader 20.
    for (Rival& entry : list) {
      entry.look = {entry.id % 19, entry.id % 10, 0, 0, entry.id % 10};
      entry.leader = entry.id % 80;
    }
    // Team numbers mustn't repeat those of the table, since rival() returns the first match. A
    // team needs at least one character, whose first becomes its leader.
    for (const BotTeam& team : bot_teams())
      list.push_back({std::stoi(team.id),
                      short_name(team.name),
                      team.country,
                      team.trophies,
                      {team.look.begin(), team.look.end()},
                      team.side.tmChar.front()});
    return list;
  }();
  return all;
}
// The pointer stays valid, because the list is built once and never changes afterwards.
const Rival* rival(int rid) {
  const auto found = std::ranges::find(rivals(), rid, &Rival::account);
  return found == rivals().end() ? nullptr : &*found;
}

// ---- ranks

struct Place {
  int trophies = 0, rid = 0;
};

std::vector<Place> ranking(Account& account) {  // best first; among equals, the lower number
  constexpr int enough_real_players = 12;       // players with a match; then the invented teams are left out
  std::vector<Place> places;
  int players_with_match = 0;
  for (auto& [rid, trophies, matches] :
       account.db.rows<int, int, int>("SELECT rid, ranked_trophies, matches FROM players JOIN statistics USING(rid)")) {
    places.push_back({trophies, rid});
    players_with_match += matches > 0;
  }
  // With 11 such players the rivals are still added, with 12 they disappear. Real players without
  // a match are listed in both cases but don't count towards the limit.
  if (players_with_match < enough_real_players)
    for (const Rival& entry : rivals()) places.push_back({entry.trophies, entry.account()});
  // Trophies alone would leave the order of equals open, and ranks could change between requests.
  // Rivals have negative numbers, so they stand before real players with equal trophies.
  std::ranges::sort(places, [](const Place& a, const Place& b) {
    return a.trophies != b.trophies ? a.trophies > b.trophies : a.rid < b.rid;
  });
  return places;
}

ProtoLeaderboard row(Account& account, int rid, int rank) {
  // Both branches fill the answer by position, so a change to its fields has to be made in both.
  if (const Rival* entry = rival(rid))
    return {text(rid),
            text(rank),
            entry->name,
            entry->country,
            text(entry->trophies),
            text(entry->matches()),
            text(entry->look[4]),
            text(entry->look[0]),
            text(entry->level())};
  const auto [name, country, trophies, matches, emblem, jersey, level] =
      account.db
          .row<std::string, std::string, int, int, int, int, int>(
              "SELECT name, country, ranked_trophies, matches,"
              " (SELECT item FROM items_in_use i WHERE i.rid = players.rid AND category = 'Emblems'),"
              " (SELECT item FROM items_in_use i WHERE i.rid = players.rid AND category = 'Jersey'), level"
              " FROM players JOIN statistics USING(rid) JOIN xp USING(rid) WHERE rid = ?",
              rid)
          .value();
  return {text(rid), text(rank), name, country, text(trophies), text(matches), text(emblem), text(jersey), text(level)};
}

// `count` rows around the player, shifted near an end.
ProtoMiniLeaderboardInfo rows_around_player(Account& account, int count, const std::vector<Place>& all) {
  // The player has to be in the list, because MyRank is taken from the rows by this index.
  const int own_index = int(std::ranges::find(all, account.rid, &Place::rid) - all.begin());
  // With 30 places and 11 rows, index 2 would begin at -3 and is moved to 0, while index 28 would
  // begin at 23 and is moved to 19, showing ranks 20 to 30. If there are fewer places than rows,
  // it begins at 0 and the loop stops at the end of the list.
  const int begin = std::clamp(own_index - count / 2, 0, std::max(int(all.size()) - count, 0));
  ProtoMiniLeaderboardInfo board;
  for (int i = begin; i < std::min(begin + count, int(all.size())); ++i)
    board.ArroundMeRank.push_back(row(account, all[std::size_t(i)].rid, i + 1));
  board.MyRank = board.ArroundMeRank[std::size_t(own_index - begin)];
  return board;
}

ProtoBigLeaderboardInfo leaderboard(Account& account) {
  const auto all = ranking(account);
  auto [own_row, nearby_rows] = rows_around_player(account, 21, all);
  ProtoBigLeaderboardInfo board{std::move(own_row), {}, std::move(nearby_rows)};
  // The top three are added even if they are also among the nearby rows.
  for (int i = 0; i < std::min(3, int(all.size())); ++i)
    board.TopRanks.push_back(row(account, all[std::size_t(i)].rid, i + 1));
  return board;
}

// ---- what a rival has achieved

ProtoRespPlayerStats career_of(const Rival& entry) {  // figures that fit the rival's trophies
  // With 480 trophies and id 2, 38 matches give 38 * 21 = 798 runs from 570 balls. The rates below
  // follow from these: an average of 21, a strike rate of 140 and an economy rate of 8.
  const int matches = entry.matches(), runs = matches * (18 + entry.id % 9 + entry.trophies / 300);
  const int high_score = 20 + entry.id % 12 + entry.trophies / 90, balls = matches * 15;
  ProtoRespPlayerStats all;
  all.TotalMatchPlayed = text(matches);
  all.TotalWins = text(entry.wins());
  all.TotalLoses = text(matches - entry.wins());
  all.CurrentWinStreak = text(entry.id % 3);
  all.WinStreak = text(2 + entry.trophies / 600 + entry.id % 3);
  all.HighestScore = text(high_score);
  all.TotalRuns = text(runs);
  all.TotalBallsFaced = text(balls);
  all.Total4s = text(runs / 12);
  all.Total6s = text(runs / 14);
  all.TotalDucks = text(matches / 9);
  all.Total30s = text(matches / 5);
  // Fifties and hundreds depend on the highest score, so that a profile can't list an innings
  // above its own record.
  all.Total50s = text(high_score >= 50 ? matches / 20 : 0);
  all.Total100s = text(high_score >= 100 ? 1 : 0);
  all.TotalWickets = text(matches * 2);
  all.TotalRunsGiven = text(runs - matches);
  all.TotalBallsBowled = text(balls);
  all.TotalMaidens = text(matches / 30);
  all.TotalHattrick = text(matches / 40);
  all.Average = text(runs / matches);
  all.TotalStrikeRate = text(runs * 100 / balls);
  all.TotalEconomyRate = text((runs - matches) * 6 / balls);
  return all;
}

ProtoResponsePlayerProfile profile(Account& account, const RequestUserProfile& request) {
  ProtoResponsePlayerProfile all;
  if (const Rival* entry = rival(request.Rid)) {
    all.MaxUseCharacter = text(entry->leader);
    all.playerStats = career_of(*entry);
    all.PlayerXp = {"0", text(entry->level()), "20"};
  } else {
    Account other{account.db, request.Rid, account.now};
    const auto xp = other.db.row<int, int, int>("SELECT xp, level, target FROM xp WHERE rid = ?", other.rid);
    // A row in xp is what makes a number a player here; unknown numbers stop before the other
    // queries.
    check(xp.has_value(), "there is no such player");
    // The most used character comes first. Among equals, one in the line-up goes before one
    // outside it, then the earlier place and the lower number decide. Without characters the
    // answer is 0.
    all.MaxUseCharacter = text(
        other.db
            .scalar<int>("SELECT character FROM characters LEFT JOIN line_up_places USING(rid, character) WHERE rid = ?"
                         " ORDER BY used DESC, place IS NULL, place, character",
                         other.rid)
            .value_or(0));
    all.playerStats = career(other);
    all.PlayerXp = {text(std::get<0>(*xp)), text(std::get<1>(*xp)), text(std::get<2>(*xp))};
  }
  // Badges are worked out from the statistics, so this has to follow both branches.
  all.Achivementbadges = badges(all.playerStats);
  return all;
}

const bool registered = handle(ApiEventID::LEADERBOARD, leaderboard) &&
                        handle(ApiEventID::MINI_LEADERBOARD,
                               [](Account& account) { return rows_around_player(account, 11, ranking(account)); }) &&
                        handle<RequestUserProfile>(ApiEventID::USER_PROFILE_DETAILS, profile);

}  // namespace
}  // namespace server
