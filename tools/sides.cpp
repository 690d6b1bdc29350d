// Generates the bots' sides, each with its own way of playing.
// It writes the table bot_teams; running it again changes nothing.
//
// There are twelve levels of six sides. A side has three traits: who bowls, where the fielders stand, and how it
// chases. Sides that a player can meet at the same time differ in as many as possible.
//
// All batters hit some balls along the ground and some into the air. Nobody could catch the others in each over: balls
// along the ground are never caught, and high ones only by a fielder who dives far and stands outside the circle.
//
// Levels are steps of trophies. How strong a side is depends on whom it meets (server::Opponent):
//   anybody        bowls kindly, in every arena. Most players don't hit well.
//   strong batter  has the best bowlers of those who turn the ball, and fielders who catch mistakes. All of these sides
//                  chase in the same way, without hurry. Three sides of each level.
//   beaten player  has left-handers, who score little against the player's first field. One side of each level.
#include <cstdio>
#include <fstream>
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
#include "records/match/messages.hpp"
#include "server/master/first_side.hpp"
#include "server/matchmaking/bot_teams.hpp"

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

enum class Bowling {
  fast,
  swinging,
  straight,
  turning,
  mixed,
  any,
  hardest  // hold_strong_batters() replaces these
};
enum class Field { in_front, square, leg_side, off_side, behind, even, wide, spread };
enum class Chase { even, early, late, patient };
using server::Opponent;
constexpr std::array bowling_names{"fast", "swinging", "straight", "turning", "mixed", "any", "hardest"};
constexpr std::array field_names{"in front", "square", "leg side", "off side", "behind", "even", "wide", "spread"};
constexpr std::array chase_names{"even", "early", "late", "patient"};

struct Style {
  Bowling bowling = Bowling::mixed;
  Field field = Field::even;
  Chase chase = Chase::even;
  int variant = 0;  // of eight; only keeps the sides as they were tuned
  Opponent meets = Opponent::anybody;
  auto traits() const { return std::array{int(bowling), int(field), int(chase), variant}; }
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
    case Field::wide:
      return {2, 6, 8, 12, 16, 18};
    case Field::spread:
      return {2, 6, 7, 12, 13, 18};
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

// The trophies of each level, and the sides that a new player meets first.
constexpr std::array levels{12, 45, 160, 320, 520, 780, 1100, 1500, 1950, 2500, 3200, 4100};
const std::array<Side, 3> first_sides{{{{19, 24, 40, 27, 49, 12, 71, 15}, {2, 4, 13, 17, 18, 22}},
                                       {{76, 39, 5, 78, 49, 66, 59, 12}, {2, 8, 11, 13, 18, 23}},
                                       {{79, 76, 4, 7, 49, 12, 71, 66}, {3, 8, 13, 14, 19, 23}}}};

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
      for (const int window : {records::Shot::good, records::Shot::ok})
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
              3 * value_of(allocation_key(OutType::Runs, level, records::Shot::ok, sector)) +  // for one to three runs
              value_of(allocation_key(OutType::Runs, level, records::Shot::good, sector));     // for four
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

// ---- the characters of each side

bool is_players_own(int character) { return std::ranges::count(server::first_side().tmChar, character) > 0; }

Bowling bowling_kind(int character) {
  int fast = 0, swinging = 0, turning = 0;
  for (int sector = 0; sector < 6; ++sector) {
    const int type = DeliveryKey::read(BlockingSectorData::GetKeyForBatsman(character, sector, true)).type;
    turning += DeliveryType::turns(type);
    fast += DeliveryType::is_fast(type);
    swinging += DeliveryType::movement(type) != 0;
  }
  return turning ? Bowling::turning : fast ? Bowling::fast : swinging ? Bowling::swinging : Bowling::straight;
}
Characters bowlers(Bowling kind) {
  if (kind == Bowling::hardest) return {14, 25, 43, 46, 60, 64, 73};
  Characters result;
  for (int character = 0; character < CharacterSystem4_Data::GetTotalCharCount(); ++character)
    if (!is_players_own(character) && CharacterSystem4_Data::GetBowlerType(character) != 40 &&
        (kind == Bowling::any || bowling_kind(character) == kind))
      result.push_back(character);
  return result;
}
Characters batters() {
  constexpr int along_the_ground_and_into_the_air = 2;
  Characters result;
  for (int character = 0; character < CharacterSystem4_Data::GetTotalCharCount(); ++character) {
    const Role role = CharacterSystem4_Data::GetCharacterRole(character);
    if (!is_players_own(character) && (role == Role::BATSMAN || role == Role::ALL_ROUNDER) &&
        CharacterSystem4_Data::GetCharacterBall3Level(character) == along_the_ground_and_into_the_air)
      result.push_back(character);
  }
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
  static const std::map<Bowling, Characters> by_kind{
      {Bowling::fast, bowlers(Bowling::fast)},         {Bowling::swinging, bowlers(Bowling::swinging)},
      {Bowling::straight, bowlers(Bowling::straight)}, {Bowling::turning, bowlers(Bowling::turning)},
      {Bowling::any, bowlers(Bowling::any)},           {Bowling::hardest, bowlers(Bowling::hardest)}};
  static const Characters all_batters = batters(), all_keepers = keepers();
  Side side{{}, positions_of(style.field)};
  const auto has_suitable_hand = [&](int character) {
    return style.meets != Opponent::beaten_player || !CharacterSystem4_Data::IsCharacterRightHanded(character);
  };
  const auto add_random = [&](const Characters& characters) {
    Characters available;
    std::ranges::copy_if(characters, std::back_inserter(available), [&](int character) {
      return !std::ranges::count(side.characters, character) &&
             (!side.characters.empty() || is_drawn_as_woman(character) == led_by_woman) &&
             (with_legends || CharacterSystem4_Data::GetCharacterRarity(character) != Rarity::Legendary) &&
             has_suitable_hand(character);
    });
    side.characters.push_back(available.at(std::size_t(random_int(0, int(available.size())))));
  };
  while (side.characters.size() < keeper) add_random(all_batters);
  add_random(all_keepers);
  for (const Bowling kind : {Bowling::swinging, Bowling::turning, Bowling::fast})
    add_random(by_kind.at(style.bowling == Bowling::mixed ? kind : style.bowling));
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

double shared_batters(const Side& one, const Side& other) {  // as a share of all
  const auto end = one.characters.begin() + keeper;
  return double(std::count_if(one.characters.begin(), end,
                              [&](int character) { return std::ranges::count(other.characters, character) > 0; })) /
         double(keeper);
}

// The smaller, the better it suits its opponents.
double unfit(const Side& side, Opponent meets) {
  constexpr double usual_batting = 1.1;
  switch (meets) {
    case Opponent::strong_batter:
      return 3 * fielding(side);
    case Opponent::beaten_player:
      return 3 * batting(side) + bowling(side);
    default:
      return 9 * std::abs(batting(side) - usual_batting) + bowling(side);
  }
}

Side choose_side(const Style& style, bool with_legends, bool led_by_woman, const std::vector<const Team*>& rivals) {
  Side best;
  double min_error = 1e9;
  constexpr int tries = 500;
  for (int i = 0; i < tries; ++i) {
    const Side side = draw_side(style, with_legends, led_by_woman);
    double error = unfit(side, style.meets) + (is_drawn_as_woman(side.characters.back()) != led_by_woman);
    for (auto* other : rivals) error += shared_key_players(side, other->side) + 2 * shared_batters(side, other->side);
    if (error < min_error) {
      min_error = error;
      best = side;
    }
  }
  return best;
}

// ---- all of them

Style random_style(Opponent meets) {
  const auto one_of = [](const auto& all) { return all[std::size_t(random_int(0, int(all.size())))]; };
  Style style{.chase = Chase(random_int(0, int(Chase::patient))), .variant = random_int(0, 8), .meets = meets};
  switch (meets) {
    case Opponent::anybody:  // these players also meet the sides below, which are all late
      style.bowling = Bowling(random_int(0, int(Bowling::any)));
      style.field = Field(random_int(0, int(Field::spread)));
      style.chase = one_of(std::array{Chase::even, Chase::early});
      break;
    case Opponent::strong_batter:
      style.bowling = Bowling::hardest;
      style.field = one_of(std::array{Field::square, Field::wide, Field::spread});  // guard_mistakes() replaces these
      break;
    case Opponent::beaten_player:
      style.bowling = Bowling::any;
      style.field = Field(random_int(0, int(Field::spread)));
      style.chase = Chase::late;
  }
  return style;
}
Style choose_style(Opponent meets, const std::vector<const Team*>& rivals) {
  Style best;
  double min_similarity = 1e9;
  for (int i = 0; i < 2000; ++i) {
    const Style style = random_style(meets);
    double similarity = 0;
    for (auto* other : rivals) similarity += std::pow(8, shared_traits(style, other->style));
    if (similarity < min_similarity) {
      min_similarity = similarity;
      best = style;
    }
  }
  return best;
}

Opponent opponent_of(int number) {  // of the six sides of a level
  return number % 2 ? Opponent::strong_batter : number == 4 ? Opponent::beaten_player : Opponent::anybody;
}

Team make_team(int level, int i, const std::vector<Team>& before) {
  constexpr int first_new = 101;                              // rivals.tsv uses 13 to 100
  constexpr std::array trophy_offsets{0, 8, -8, 16, -16, 4};  // in hundredths of the level's trophies
  constexpr int clubs = 9, emblems = 10, packs = 3, best_shoes = 9;
  std::vector<const Team*> rivals;
  for (auto& other : before)
    if (other.level + 3 >= level) rivals.push_back(&other);
  const int number = level * sides_per_level + i, trophies = levels[std::size_t(level)];
  const auto& country = countries[std::size_t(number % country_count)];
  const Captain captain = captain_of(country, (number / country_count + number % country_count) % 8);
  Team team{i ? first_new + number - level - 1 : level + 1,
            level,
            trophies + trophies * trophy_offsets[std::size_t(i)] / 100,
            captain.name,
            country.code,
            captain.is_woman};
  if (i == 0 && std::size_t(level) < first_sides.size()) {
    team.style = {.chase = Chase(level)};
    team.side = first_sides[std::size_t(level)];
  } else {
    team.style = choose_style(opponent_of(i), rivals);
    team.side = choose_side(team.style, trophies > 1000, team.is_woman, rivals);
  }
  team.look = {i % 2 ? country.jersey : (number * 5 + level) % clubs, std::min(level, best_shoes), (i + level) % packs,
               0, (number * 3 + level) % emblems};
  return team;
}

std::vector<Team> make_teams() {
  std::vector<Team> teams;
  for (int level = 0; level < int(levels.size()); ++level)
    for (int i = 0; i < sides_per_level; ++i) teams.push_back(make_team(level, i, teams));
  std::ranges::sort(teams, {}, &Team::id);
  return teams;
}

template <class List>
std::string joined(const List& list) {
  std::string text;
  for (auto& value : list) text += (text.empty() ? "" : " ") + std::to_string(value);
  return text;
}

int dive_of(const Side& side, std::size_t fielder) {
  return CharacterSystem4_Data::GetDiveType(side.characters[fielder < keeper ? fielder : fielder + 1]);
}

// The fielders of all sides that don't meet strong batters. Beginners swipe roughly left, right or down, as they are
// shown. Such strokes hardly ever fly to these places, also for left-handers, nor do those along a slanting arrow, so
// nobody catches a perfect hit. Inside the circle, nobody dives far.
void open_beginner_directions(Side& side) {
  auto& places = side.positions;
  const auto is_taken = [&](int place) { return std::ranges::count(places, place) > 0; };
  const std::vector inside{6, 3, 8, 22, 4, 23}, outside{11, 19, 13};
  const auto is_outside = [](int place) { return place / 10 == 1; };
  for (int& place : places)
    if (const auto& allowed = is_outside(place) ? outside : inside; !std::ranges::count(allowed, place))
      place = *std::ranges::find_if_not(allowed, is_taken);
  const auto dives_far = [&](std::size_t i) { return dive_of(side, i) == 2; };
  for (std::size_t i = 0; i < places.size(); ++i)
    for (std::size_t other = 0; other < places.size(); ++other)
      if (dives_far(i) && !is_outside(places[i]) && !dives_far(other) && is_outside(places[other]))
        std::swap(places[i], places[other]);
}

// A perfect hit is always a six, and against most bowlers a swipe in time is a perfect hit. Balls that turn also bring
// fours, twos and ones. So each side of the first arena bowls some.
void be_kind_to_weak_batters(std::vector<Team>& teams) {
  constexpr int first_arena = 4;  // levels
  for (std::size_t i = 0; i < teams.size(); ++i) {
    if (teams[i].style.meets == Opponent::strong_batter) continue;
    open_beginner_directions(teams[i].side);
    if (teams[i].level >= first_arena || i < first_sides.size() || teams[i].style.meets != Opponent::anybody) continue;
    Characters& characters = teams[i].side.characters;
    if (const int slow = teams[i].is_woman ? 67 : i % 2 ? 12 : 66; !std::ranges::count(characters, slow))
      characters[keeper + 1] = slow;
  }
}

// Batters swipe left, right or down, as the ring shows. If they hit perfectly, nobody catches them there. They risk
// their wicket beside these directions, where the fielders far out stand, or if they swipe too early towards those near
// the bat. Nobody is near one of the three directions. Half of the balls allow two, and the round map shows the open
// one.
void guard_mistakes(Side& side, std::size_t open_direction) {
  constexpr std::array<std::array<int, 3>, 3> near_bat{{{8, 6, 7}, {2, 4, 3}, {8, 2, 22}}};  // open: right, left, front
  constexpr std::array far_out{18, 16, 13};
  std::vector<std::size_t> by_dive{0, 1, 2, 3, 4, 5};
  std::ranges::stable_sort(by_dive, std::greater(), [&](std::size_t fielder) { return dive_of(side, fielder); });
  auto next = by_dive.begin();
  for (const int place : near_bat.at(open_direction)) side.positions[*next++] = place;
  for (const int place : far_out) side.positions[*next++] = place;
}

// These sides have the bowlers against whom well-timed swipes hit the fewest sixes in matches. All of them turn the
// ball, and each is quicker in his over or to right-handers, so the gold part of the timing bar is as short as it can
// be.
//
// Their chases follow the run rate, with many hard hits. Varkel is the only keeper whose hard hits can be caught near
// the bat, as those of all other batters. The rest of the keepers would hit each of them for six, wherever the ball
// lands.
void hold_strong_batters(std::vector<Team>& teams) {
  constexpr std::array<std::array<int, 3>, 4> bowlers{{{60, 66, 12}, {60, 66, 62}, {62, 66, 12}, {60, 66, 14}}};
  std::size_t next = 0;
  for (Team& team : teams) {
    if (team.style.meets != Opponent::strong_batter) continue;
    team.style.chase = Chase::patient;
    constexpr int varkel = 5;
    team.side.characters[keeper] = varkel;
    std::ranges::copy(bowlers[next % bowlers.size()], team.side.characters.begin() + keeper + 1);
    guard_mistakes(team.side, next++ % 3);
  }
}

}  // namespace

int main() {
  seed_random(5);
  auto teams = make_teams();
  be_kind_to_weak_batters(teams);
  hold_strong_batters(teams);
  std::ofstream file("data/tables/bot_teams.tsv", std::ios::binary);
  if (!file) throw std::runtime_error("data/tables/bot_teams.tsv can't be written");
  file
      << "# Written by ./dev sides. Who plays when nobody else is there. Place 4 keeps wicket, 5 to 7 bowl, the last "
         "of them\n"
         "# first; the others stand on `positions`. `look` is jersey, shoes, emoji, celebration and emblem. `chase`: 1 "
         "early,\n"
         "# 2 late, 3 patient. `meets`: 0 anybody, 1 strong batters, 2 also players who have just lost.\n"
         "id\tname\tcountry\ttrophies\tcharacters\tpositions\tdistances\tlook\tchase\tmeets\n";
  for (auto& team : teams) {
    std::string distances;
    for (int place : team.side.positions) distances += (distances.empty() ? "" : " ") + std::string(distance_at(place));
    file << team.id << '\t' << team.name << '\t' << team.country << '\t' << team.trophies << '\t'
         << joined(team.side.characters) << '\t' << joined(team.side.positions) << '\t' << distances << '\t'
         << joined(team.look) << '\t' << int(team.style.chase) << '\t' << int(team.style.meets) << '\n';
    std::printf("%4d %-15s %s %5d  %-9s %-9s %-6s %5.2f %5.2f %5.2f\n", team.id, team.name.c_str(),
                team.country.c_str(), team.trophies, bowling_names[std::size_t(team.style.bowling)],
                field_names[std::size_t(team.style.field)], chase_names[std::size_t(team.style.chase)],
                fielding(team.side), batting(team.side), bowling(team.side));
  }
}
