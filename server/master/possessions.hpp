// What the subjects of the master server give to a player and take from him: each of them keeps its own tables.
#pragma once
#include <cstdint>
#include <string>

#include "records/data_for_gacha.hpp"
#include "server/accounts/accounts.hpp"

namespace server {

void earn(Account& account, std::int64_t coins, std::int64_t gems);
// For what the phone has already taken from its own balance. Some winnings are known only there until the next match or
// start, so it takes what there is.
void pay(Account& account, std::int64_t coins, std::int64_t gems);
std::int64_t coins_of(Account& account);

void tire_sides(Server& server, const std::string& match);  // at its first ball: who hasn't played has lost nothing
// Who has paid for a match gets it back if nobody could lose it.
void settle_match(Database& db, const std::string& match, bool fees_come_back);
void call_off_matches(Database& db);  // those that ran when the last server ended, however that happened

void give_cards(Account& account, int character, int cards);  // whom he hasn't got joins him
void give_item(Account& account, const char* category, int item);
void give_what_levels_unlock(Account& account, int new_level = -1);  // all up to his own; of a new one also cards

void tire_side(Account& account);                // for a match: it takes a card from each of his eight
bool has_double_xp(Account& account);            // from upgrades
bool has_infinite_cards(Account& account);       // then it takes none
void give_power_up(Account& account, int type);  // by the phone's order; the last two run for an hour

void end_rest(Account& account, int character, std::int64_t gems);  // for the gems that it costs

void add_xp(Account& account, int xp);  // he rises by one level at most
int xp_level(Account& account);

int arena(Account& account);            // by his trophies
int arena_of_chests(Account& account);  // there are none in arena 0

// When what he has begun or taken comes anew: quests, the gift, the free turn and the free super over. A little less
// than a day, so that who plays at the same hour each day always finds it.
std::int64_t next_day(const Account& account);

// If their time is over, others take their place, and what he had done is paid. Only when his game starts: it asks for
// its quests at no other time.
void renew_quests(Account& account);

std::string team_in_league(Account& account);  // its key; empty until he has reached the second arena
void add_league_cups(Account& account, int cups, std::int64_t match_ended);  // once a match, however often it is told

const records::DataForGacha& chest_tables();
void owe_chest(Account& account, records::ChestType type);  // one without a slot, which he asks for by himself
bool owes_chest(Account& account, records::ChestType type);

}  // namespace server
