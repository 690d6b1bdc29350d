// What the subjects of the master server give to a player and take away. Each subject keeps its own tables.
#pragma once
#include <cstdint>
#include <string>

#include "records/data_for_gacha.hpp"
#include "server/accounts/accounts.hpp"

namespace server {

void add_resources(Account& account, std::int64_t coins, std::int64_t gems);
// For costs that the phone has already taken from its own balance. Some winnings are known only there until the next
// match or start, so this takes at most what there is.
void pay_resources(Account& account, std::int64_t coins, std::int64_t gems);
std::int64_t coins_of(Account& account);

void tire_line_ups(Server& server, const std::string& match);  // at the first ball: a match without one costs nothing
// Settles the fees of a match that is over. Those who paid get them back if the match had no loser.
void settle_match(Database& db, const std::string& match, bool refunds_fees);
void refund_interrupted_matches(Database& db);  // those that ran when the last server ended, in whatever way

bool owns_character(Account& account, int character);
int cards_for_duplicate(Account& account, int character);     // 0 if the player doesn't own the character yet
void give_cards(Account& account, int character, int cards);  // also unlocks a character that the player doesn't own
void give_item(Account& account, const char* category, int item);
// All up to the player's level; `new_level` also brings cards of characters that they own.
void give_level_rewards(Account& account, int new_level = -1);

void tire_line_up(Account& account);             // for a match: takes a card from each of the eight
bool has_double_xp(Account& account);            // for upgrades
bool has_infinite_cards(Account& account);       // matches then take none
void give_power_up(Account& account, int type);  // numbered by the phone; the last two run for an hour

void end_rest(Account& account, int character, std::int64_t gems);  // refuses a wrong price

void add_xp(Account& account, int xp);  // the player rises by at most one level
int xp_level(Account& account);

int arena(Account& account);        // by trophies
int chest_arena(Account& account);  // at least 1: arena 0 has no chests

// When the daily things are available again: quests, the gift, the free turn and the free super over. That is a little
// less than a day away, so that a player who plays at the same hour each day always finds them.
std::int64_t next_daily_reset(const Account& account);

// Replaces quests whose time is over, and pays for those that were done. Called only when a game starts, because the
// game asks for its quests at no other time.
void renew_expired_quests(Account& account);

std::string league_team(Account& account);  // its key; empty until the player has reached the second arena
// Once per match, however often it is reported.
void add_league_cups(Account& account, int cups, std::int64_t match_ended);

const records::DataForGacha& chest_tables();
void owe_chest(Account& account, records::ChestType type);  // one without a slot, which the client requests by itself
bool owes_chest(Account& account, records::ChestType type);

}  // namespace server
