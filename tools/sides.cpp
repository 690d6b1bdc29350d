// Generates the bots' sides, each with its own way of playing.
// It writes the table bot_teams; running it again changes nothing.
//
// There are twelve levels of six sides. A side has four traits: who bowls, where the fielders stand, how its batters
// hit, and how it chases. Two sides that a player can meet at the same time share at most three of them. Within its
// traits, each side gets the characters that make it as strong as its level. `levels` describes the twelve sides
// against which matches were measured.
#include <fstream>
#include <iostream>
#include <set>

#include "game/core/people/characters.hpp"
#include "game/core/people/delivery_type.hpp"
#include "game/pitch/ball/struck_ball.hpp"
#include "game/pitch/batting/shot_rules.hpp"
#include "game/pitch/bowling/blocking_sector_data.hpp"
#include "game/pitch/bowling/catalogue_ball.hpp"
#include "game/pitch/bowling/delivery_data.hpp"
#include "game/pitch/context/delivery_result.hpp"
#include "game/pitch/context/match_context.hpp"
#include "game/pitch/fielding/fielder_data.hpp"
#include "server/master/first_side.hpp"

using namespace game;

namespace {

using Characters = std::vector<int>;
constexpr int sides_per_level = 6, country_count = 9;
constexpr std::size_t keeper = 4;

// ---- the captains: invented people, with names that fit a row of the leaderboard

struct Country {
  const char* code;
  int jersey;
  std::array<const char*, 5> men;
  std::array<const char*, 3> women;
};
constexpr std::array<Country, country_count> countries{{
    {"EN",
     18,
     {"Ned Garside", "Will Hebden", "Tom Ormery", "Joss Keld", "Sam Thwaite"},
     {"Edith Pask", "Nell Udall", "Ruth Pickup"}},
    {"IN",
     9,
     {"Arun Bhide", "Kunal Apte", "Dev Joglekar", "Rohan Gupte", "Manav Kamat"},
     {"Ila Barve", "Tara Nene", "Lata Sethi"}},
    {"PK",
     17,
     {"Tariq Lone", "Omar Soomro", "Bilal Bugti", "Daud Mirani", "Yawar Kayani"},
     {"Hina Qazi", "Zoya Kazmi", "Saba Lodhi"}},
    {"AU",
     15,
     {"Mitch Tully", "Jed Maddock", "Gus Yabsley", "Cody Quirk", "Shay Rourke"},
     {"Bree Callan", "Kirra Teale", "Tess Brandt"}},
    {"LK",
     12,
     {"Ruwan Hettige", "Sahan Gamage", "Kavin Peiris", "Nuwan Alwis", "Tharu Kotte"},
     {"Ishara Lokuge", "Piumi Dias", "Dilki Fonseka"}},
    {"WI",
     16,
     {"Delroy Pinder", "Jevon Cuffy", "Curtis Gittens", "Kemar Sobie", "Troy Ramdeen"},
     {"Renee Lashley", "Marva Quashie", "Asha Polo"}},
    {"NZ",
     14,
     {"Hamish Croy", "Finn Mowat", "Ewan Leckie", "Wiremu Tane", "Tama Horo"},
     {"Aroha Tipene", "Mere Ngata", "Isla Grieve"}},
    {"BD",
     10,
     {"Arif Biswas", "Rakib Munshi", "Habib Sikder", "Imon Talukdar", "Sajal Akand"},
     {"Rina Sarkar", "Shila Dewan", "Lamia Kazi"}},
    {"ZA",
     13,
     {"Pieter Vos", "Sipho Zwane", "Themba Radebe", "Kobus Louw", "Ayanda Dube"},
     {"Lerato Moloi", "Thandi Nkosi", "Anneke Brits"}},
}};
struct Captain {
  const char* name;
  bool is_woman;
};
Captain captain_of(const Country& country, int number) {  // 0 to 7
  const int women_before = (number + 1) / 3;
  return number % 3 == 1 ? Captain{country.women.at(std::size_t(women_before)), true}
                         : Captain{country.men.at(std::size_t(number - women_before)), false};
}
bool is_drawn_as_woman(int character) {  // as tools/art/people.py draws them
  return character % 10 == 3 || character % 10 == 7 || character == 16 || character == 42 || character == 58;
}

// ---- how they play

enum class Bowling { fast, swinging, straight, turning, mixed };
enum class Field { in_front, square, leg_side, off_side, behind, even };
enum class Batting { lofts, along, grows, fades, even };
enum class Chase { even, early, late };
constexpr std::array bowling_names{"fast", "swinging", "straight", "turning", "mixed"};
constexpr std::array field_names{"in front", "square", "leg side", "off side", "behind", "even"};
constexpr std::array batting_names{"lofts", "along the ground", "along the ground, then lofts",
                                   "lofts, then along the ground", "even"};
constexpr std::array chase_names{"even", "early", "late"};

struct Style {
  Bowling bowling = Bowling::mixed;
  Field field = Field::even;
  Batting batting = Batting::even;
  Chase chase = Chase::even;
  int variant = 0;  // of eight; only keeps the sides as they were tuned
  auto traits() const { return std::array{int(bowling), int(field), int(batting), int(chase), variant}; }
};
int shared_traits(const Style& one, const Style& other) {
  int same = 0;
  for (std::size_t i = 0; i < one.traits().size(); ++i) same += one.traits()[i] == other.traits()[i];
  return same;
}

// Three inside the circle and three outside, as for every side; places are for a right-hander.
std::vector<int> positions_of(Field field) {
  switch (field) {
    case Field::in_front:
      return {3, 4, 6, 14, 16, 17};
    case Field::square:
      return {3, 7, 8, 12, 17, 18};
    case Field::leg_side:
      return {2, 3, 4, 12, 13, 14};
    case Field::off_side:
      return {6, 7, 8, 16, 17, 18};
    case Field::behind:
      return {2, 8, 22, 11, 12, 19};
    default:
      return {3, 7, 22, 12, 14, 18};
  }
}
const char* distance_at(int place) {
  static const std::map<int, const char*> all{
      {2, "0.31"},  {3, "0.40"},  {4, "0.47"},  {6, "0.47"},  {7, "0.40"},  {8, "0.31"},  {11, "0.60"}, {12, "0.69"},
      {13, "0.86"}, {14, "0.97"}, {16, "0.97"}, {17, "0.86"}, {18, "0.69"}, {19, "0.60"}, {22, "0.16"}, {23, "0.16"}};
  return all.at(place);
}

// ---- how strong they are

struct Side {
  Characters characters;  // in batting order: place 4 keeps wicket, and 5 to 7 bowl, beginning with 7
  std::vector<int> positions;
};
struct Strength {
  double fielding = 0, batting = 0;  // runs in an innings, minus the cost of wickets
  double bowling = 0;                // from the directions that miss, and the bowlers' levels
};

Strength operator+(const Strength& a, const Strength& b) {
  return {a.fielding + b.fielding, a.batting + b.batting, a.bowling + b.bowling};
}
Strength operator-(const Strength& a, const Strength& b) {
  return {a.fielding - b.fielding, a.batting - b.batting, a.bowling - b.bowling};
}

// The twelve original sides, which set the strength of each level. The first three are still in use.
struct Level {
  int trophies;
  Side side;
};
const std::vector<Level> levels{
    {12, {{19, 24, 40, 23, 49, 53, 71, 55}, {2, 4, 13, 17, 18, 22}}},
    {45, {{76, 39, 5, 45, 49, 12, 53, 71}, {2, 8, 11, 13, 18, 23}}},
    {160, {{79, 76, 48, 7, 49, 12, 53, 9}, {3, 8, 13, 14, 19, 23}}},
    {320, {{46, 13, 76, 74, 49, 65, 61, 9}, {2, 4, 11, 12, 19, 23}}},
    {520, {{24, 29, 13, 40, 49, 61, 53, 58}, {3, 7, 12, 14, 19, 23}}},
    {780, {{27, 46, 13, 29, 49, 66, 61, 57}, {3, 4, 13, 14, 18, 22}}},
    {1100, {{47, 30, 46, 29, 49, 8, 15, 66}, {2, 6, 13, 18, 19, 23}}},
    {1500, {{25, 30, 16, 43, 49, 18, 60, 73}, {3, 8, 12, 17, 19, 23}}},
    {1950, {{16, 21, 17, 43, 49, 44, 56, 60}, {6, 7, 11, 18, 19, 22}}},
    {2500, {{6, 2, 31, 78, 5, 69, 70, 0}, {2, 8, 14, 16, 17, 23}}},
    {3200, {{10, 32, 6, 51, 5, 44, 70, 64}, {6, 8, 11, 14, 19, 22}}},
    {4100, {{32, 51, 48, 50, 35, 72, 52, 64}, {2, 7, 14, 16, 17, 22}}},
};

int mirrored_position(int place) { return place >= 20 ? place : place / 10 * 10 + (10 - place % 10) % 10; }

constexpr double wicket_cost = 4;
double value_of(const std::string& row) {
  const auto& candidates = FielderData::row(row);
  const int runs = candidates.runs[std::size_t(first_able_candidate(candidates))];
  return runs == wicket ? -wicket_cost : runs;
}
void set_field(const std::vector<std::pair<int, int>>& field, bool right_handed) {  // character and place
  // Returns the index of the fielder who stands at this place and can dive that far, or -1.
  the_match().able_fielder = [field, right_handed](int place, int dive) {
    if (place >= 20 && place < 22) return 6;
    for (std::size_t i = 0; i < field.size(); ++i)
      if ((right_handed ? field[i].second : mirrored_position(field[i].second)) == place)
        return CharacterSystem4_Data::GetDiveType(field[i].first) >= dive ? int(i) : -1;
    return -1;
  };
}
std::vector<std::pair<int, int>> field_of(const Side& side) {
  std::vector<std::pair<int, int>> field;
  for (std::size_t place = 0; place + 1 < side.characters.size(); ++place)
    if (place != keeper) field.emplace_back(side.characters[place], side.positions[field.size()]);
  return field;
}

double fielding(const Side& side) {  // the runs of good hits against it
  double value = 0;
  int hits = 0;
  for (const bool right_handed : {true, false}) {
    set_field(field_of(side), right_handed);
    for (int level = 0; level < 3; ++level)
      for (int window : {2, 3})
        for (int half = 0; half < 20; ++half, ++hits)
          value += value_of(allocation_key(OutType::Runs, level, window, float(half) / 2));
  }
  return value / hits;
}

double batting(const Side& side) {  // against a new player's field
  static const auto field = [] {
    std::vector<std::pair<int, int>> all;
    for (auto& placed : server::first_side().field) all.emplace_back(std::stoi(*placed.id), std::stoi(*placed.p));
    return all;
  }();
  static std::map<int, double> runs_by_kind;
  constexpr std::array innings_shares{0.3, 0.3, 0.2, 0.1, 0.1};
  double value = 0;
  for (std::size_t place = 0; place < innings_shares.size(); ++place) {
    const int character = side.characters[place], level = CharacterSystem4_Data::GetCharacterBall3Level(character);
    const bool right_handed = CharacterSystem4_Data::IsCharacterRightHanded(character);
    if (const int batter_kind = level * 2 + right_handed; !runs_by_kind.contains(batter_kind)) {
      set_field(field, right_handed);
      double runs = 0;
      for (int cell = 0; cell < 24; ++cell)
        for (int lateral = 0; lateral < 3; ++lateral) {
          const auto sector = float(CharactersBattingLogic3::GetShotSectorForBot(lateral, true, cell));
          runs +=
              3 * value_of(allocation_key(OutType::Runs, level, 3, sector)) +
              value_of(allocation_key(OutType::Runs, level, 2, sector));  // the bot wants one to three runs, or four
        }
      runs_by_kind[batter_kind] = runs / (24 * 3 * 5);
    }
    value += innings_shares[place] * runs_by_kind[level * 2 + right_handed];
  }
  return value;
}

double bowling(const Side& side) {
  double value = 0;
  for (std::size_t place = 5; place < side.characters.size(); ++place) {
    const int character = side.characters[place];
    for (const bool right_handed : {true, false})
      for (int sector = 0; sector < 6; ++sector) {
        const auto& ball = DeliveryData::asset().GetDeliverylogicAsset(
            BlockingSectorData::GetKeyForBatsman(character, sector, right_handed));
        const int line = ball.GetCorrectedCpLine();
        const int type = DeliveryType::GetInvertedDeliveryType(DeliveryKey::read(ball.key).type, right_handed);
        const BallAtBat ball_at_bat{line, ball.GetRawCpLength(),
                                    lateral_index(CharacterSystem4_Data::GetRp(character), type, line)};
        for (int direction = 0; direction < 10; ++direction) value += !ball_at_bat.is_right_sector(direction);
      }
    value += 12 * double(server::initial_level(character));  // a level is worth as much as a direction
  }
  return value / 36;
}
Strength strength_of(const Side& side) { return {fielding(side), batting(side), bowling(side)}; }

// ---- the characters of each side

bool is_players_own(int character) { return std::ranges::count(server::first_side().tmChar, character) > 0; }

Bowling bowling_kind(int character) {
  int fast = 0, swinging = 0, turning = 0;
  for (int sector = 0; sector < 6; ++sector) {
    const int type = DeliveryKey::read(BlockingSectorData::GetKeyForBatsman(character, sector, true)).type;
    turning += DeliveryType::turns(type), fast += DeliveryType::is_fast(type);
    swinging += DeliveryType::movement(type) != 0;
  }
  return turning ? Bowling::turning : fast ? Bowling::fast : swinging ? Bowling::swinging : Bowling::straight;
}
Characters bowlers(Bowling kind) {
  Characters result;
  for (int character = 0; character < CharacterSystem4_Data::GetTotalCharCount(); ++character)
    if (!is_players_own(character) && CharacterSystem4_Data::GetBowlerType(character) != 40 &&
        bowling_kind(character) == kind)
      result.push_back(character);
  return result;
}
Characters batters(int level) {
  Characters result;
  for (int character = 0; character < CharacterSystem4_Data::GetTotalCharCount(); ++character)
    if (!is_players_own(character) && CharacterSystem4_Data::GetCharacterRole(character) == Role::BATSMAN &&
        CharacterSystem4_Data::GetCharacterBall3Level(character) == level)
      result.push_back(character);
  return result;
}
Characters keepers() {
  Characters result;
  for (int character = 0; character < CharacterSystem4_Data::GetTotalCharCount(); ++character)
    if (!is_players_own(character) && CharacterSystem4_Data::GetCharacterRole(character) == Role::KEEPER)
      result.push_back(character);
  return result;
}

Side draw_side(const Style& style, bool with_legends, bool led_by_woman) {
  constexpr int ground = 0, air = 1, both = 2;
  static const std::map<Batting, std::array<int, 4>> orders{{Batting::lofts, {air, air, air, both}},
                                                            {Batting::along, {ground, ground, ground, both}},
                                                            {Batting::grows, {ground, ground, air, air}},
                                                            {Batting::fades, {air, air, ground, ground}},
                                                            {Batting::even, {both, both, both, both}}};
  static const std::array<Characters, 3> hitters{batters(0), batters(1), batters(2)};
  static const std::array<Characters, 4> by_kind{bowlers(Bowling::fast), bowlers(Bowling::swinging),
                                                 bowlers(Bowling::straight), bowlers(Bowling::turning)};
  static const Characters all_keepers = keepers();
  Side side{{}, positions_of(style.field)};
  const auto add_random = [&](const Characters& characters) {
    Characters available;
    std::ranges::copy_if(characters, std::back_inserter(available), [&](int character) {
      return !std::ranges::count(side.characters, character) &&
             (!side.characters.empty() || is_drawn_as_woman(character) == led_by_woman) &&
             (with_legends || CharacterSystem4_Data::GetCharacterRarity(character) != Rarity::Legendary);
    });
    side.characters.push_back(available.at(std::size_t(random_int(0, int(available.size())))));
  };
  for (int level : orders.at(style.batting)) add_random(hitters[std::size_t(level)]);
  add_random(all_keepers);
  for (const Bowling kind : {Bowling::swinging, Bowling::turning, Bowling::fast})
    add_random(by_kind[std::size_t(style.bowling == Bowling::mixed ? kind : style.bowling)]);
  shuffle(side.positions);
  return side;
}

struct Team {
  int id = 0, level = 0, trophies = 0;
  std::string name, country;
  bool is_woman = false;
  Style style;
  Side side;
  std::array<int, 5> look{};  // jersey, shoes, emoji, celebration, emblem
};

// The characters that players remember: the first batter and the first bowler are on the card before the match.
int shared_key_players(const Side& one, const Side& other) {
  return (one.characters.front() == other.characters.front()) + (one.characters.back() == other.characters.back());
}

Side choose_side(const Style& style, const Strength& target, const Strength& missing, bool with_legends,
                 bool led_by_woman, const std::vector<const Team*>& rivals) {
  Side best;
  double min_error = 1e9;
  constexpr int tries = 200;
  for (int i = 0; i < tries; ++i) {
    const Side side = draw_side(style, with_legends, led_by_woman);
    const Strength difference = strength_of(side) - target;
    double error = 6 * std::abs(difference.fielding - missing.fielding) +
                   6 * std::abs(difference.batting - missing.batting) + 3 * std::abs(difference.batting) +
                   std::abs(difference.bowling - missing.bowling);
    error += is_drawn_as_woman(side.characters.back()) != led_by_woman;
    for (auto* other : rivals) error += shared_key_players(side, other->side);
    if (error < min_error) min_error = error, best = side;
  }
  return best;
}

// ---- all of them

Style random_style() {
  const auto one = [](const auto& names) { return random_int(0, int(names.size())); };
  return {Bowling(one(bowling_names)), Field(one(field_names)), Batting(one(batting_names)), Chase(one(chase_names)),
          random_int(0, 8)};
}
Style choose_style(const std::vector<const Team*>& rivals) {
  Style best;
  double min_similarity = 1e9;
  for (int i = 0; i < 2000; ++i) {
    const Style style = random_style();
    double similarity = 0;
    for (auto* other : rivals) similarity += std::pow(8, shared_traits(style, other->style));
    if (similarity < min_similarity) min_similarity = similarity, best = style;
  }
  return best;
}

struct GeneratedLevel {
  std::vector<Team> teams;
  Strength missing;  // the sum by which the sides are too strong or too weak
  double error() const {
    return 6 * std::abs(missing.fielding) + 12 * std::abs(missing.batting) + std::abs(missing.bowling);
  }
};

GeneratedLevel make_level(int level, const std::vector<Team>& before) {
  constexpr int first_new = 101;                              // rivals.tsv uses 13 to 100
  constexpr std::array trophy_offsets{0, 8, -8, 16, -16, 4};  // in hundredths of the level's trophies
  constexpr int clubs = 9, emblems = 10, packs = 3, best_shoes = 9, still_play = 3;
  const auto& [trophies, model_side] = levels[std::size_t(level)];
  const Strength target = strength_of(model_side);
  GeneratedLevel result;
  result.teams.reserve(sides_per_level);
  for (int i = 0; i < sides_per_level; ++i) {
    std::vector<const Team*> rivals;
    for (auto& other : before)
      if (other.level + 3 >= level) rivals.push_back(&other);
    for (auto& other : result.teams) rivals.push_back(&other);
    const int number = level * sides_per_level + i;
    const auto& country = countries[std::size_t(number % country_count)];
    const Captain captain = captain_of(country, (number / country_count + number % country_count) % 8);
    Team team{i ? first_new + number - level - 1 : level + 1,
              level,
              trophies + trophies * trophy_offsets[std::size_t(i)] / 100,
              captain.name,
              country.code,
              captain.is_woman};
    team.style = choose_style(rivals);
    if (i || level >= still_play)
      team.side = choose_side(team.style, target, result.missing, trophies > 1000, team.is_woman, rivals);
    else
      team.side = model_side, team.style.bowling = Bowling::mixed, team.style.field = Field::even,
      team.style.batting = Batting::even;
    result.missing = result.missing + (target - strength_of(team.side));
    team.look = {i % 2 ? country.jersey : (number * 5 + level) % clubs, std::min(level, best_shoes),
                 (i + level) % packs, 0, (number * 3 + level) % emblems};
    result.teams.push_back(std::move(team));
  }
  return result;
}

std::vector<Team> make_teams() {
  std::vector<Team> teams;
  for (int level = 0; level < int(levels.size()); ++level) {
    GeneratedLevel best = make_level(level, teams);
    constexpr int tries = 10;
    for (int i = 1; i < tries; ++i)
      if (GeneratedLevel other = make_level(level, teams); other.error() < best.error()) best = std::move(other);
    std::ranges::move(best.teams, std::back_inserter(teams));
  }
  std::ranges::sort(teams, {}, &Team::id);
  return teams;
}

template <class List>
std::string joined(const List& list) {
  std::string text;
  for (auto& value : list) text += (text.empty() ? "" : " ") + std::to_string(value);
  return text;
}

// The fielders of a beginner's opponents. Beginners swipe roughly left, right or down, as they are shown. Such strokes
// hardly ever fly to these places, also for left-handers, nor do those along a slanting arrow, so nobody catches a
// perfect hit. Inside the circle, nobody dives far.
void open_beginner_directions(Side& side) {
  auto& places = side.positions;
  const auto is_taken = [&](int place) { return std::ranges::count(places, place) > 0; };
  const std::vector inside{6, 3, 8, 22, 4, 23}, outside{11, 19, 13};
  const auto is_outside = [](int place) { return place / 10 == 1; };
  for (int& place : places)
    if (const auto& allowed = is_outside(place) ? outside : inside; !std::ranges::count(allowed, place))
      place = *std::ranges::find_if_not(allowed, is_taken);
  const auto dives_far = [&](std::size_t i) {
    return CharacterSystem4_Data::GetDiveType(side.characters[i < keeper ? i : i + 1]) == 2;
  };
  for (std::size_t i = 0; i < places.size(); ++i)
    for (std::size_t other = 0; other < places.size(); ++other)
      if (dives_far(i) && !is_outside(places[i]) && !dives_far(other) && is_outside(places[other]))
        std::swap(places[i], places[other]);
}

// The only sides in the first arena. A perfect hit is always a six, and against most bowlers a swipe in time is a
// perfect hit. Balls that turn also bring fours, twos and ones. Each of these sides bowls some, the first three most.
void adapt_to_beginners(std::vector<Team>& teams) {
  constexpr int first_arena = 4;  // levels
  constexpr std::array<std::array<int, 3>, 3> first_three{{{12, 71, 15}, {66, 59, 12}, {12, 71, 66}}};
  for (std::size_t i = 0; i < teams.size(); ++i) {
    if (teams[i].level >= first_arena) continue;
    Characters& characters = teams[i].side.characters;
    const auto third_over_bowler = characters.begin() + keeper + 1;
    if (i < first_three.size()) std::ranges::copy(first_three[i], third_over_bowler);
    else if (const int slow = teams[i].is_woman ? 67 : i % 2 ? 12 : 66; !std::ranges::count(characters, slow))
      *third_over_bowler = slow;
    open_beginner_directions(teams[i].side);
  }
}

int max_shared_traits(const std::vector<Team>& teams) {  // of two sides that one player can meet
  int max_shared = 0;
  for (auto& one : teams)
    for (auto& other : teams) {
      Style style = one.style;
      style.variant = -1;
      if (&one != &other && std::abs(one.level - other.level) <= 3)
        max_shared = std::max(max_shared, shared_traits(style, other.style));
    }
  return max_shared;
}

}  // namespace

int main() {
  seed_random(5);
  auto teams = make_teams();
  adapt_to_beginners(teams);
  std::ofstream file("data/tables/bot_teams.tsv", std::ios::binary);
  if (!file) throw std::runtime_error("data/tables/bot_teams.tsv can't be written");
  file
      << "# Written by ./dev sides. Who plays when nobody else is there. Place 4 keeps wicket, 5 to 7 bowl, the last "
         "of them\n"
         "# first; the others stand on `positions`. `look` is jersey, shoes, emoji, celebration and emblem. `chase`: 1 "
         "early,\n"
         "# 2 late.\n"
         "id\tname\tcountry\ttrophies\tcharacters\tpositions\tdistances\tlook\tchase\n";
  for (auto& team : teams) {
    std::string distances;
    for (int place : team.side.positions) distances += (distances.empty() ? "" : " ") + std::string(distance_at(place));
    file << team.id << '\t' << team.name << '\t' << team.country << '\t' << team.trophies << '\t'
         << joined(team.side.characters) << '\t' << joined(team.side.positions) << '\t' << distances << '\t'
         << joined(team.look) << '\t' << int(team.style.chase) << '\n';
    const auto [fielding_runs, batting_runs, bowling_score] = strength_of(team.side);
    std::printf("%4d %-15s %s %5d  %-9s %-9s %-29s %-6s %5.2f %5.2f %5.2f\n", team.id, team.name.c_str(),
                team.country.c_str(), team.trophies, bowling_names[std::size_t(team.style.bowling)],
                field_names[std::size_t(team.style.field)], batting_names[std::size_t(team.style.batting)],
                chase_names[std::size_t(team.style.chase)], fielding_runs, batting_runs, bowling_score);
  }
  std::cout << "Two whom one player can meet share " << max_shared_traits(teams) << " of four traits at most\n";
}
