// The transitions between the places of the game. Any code can request one; only app/transitions knows where it leads.
#pragma once
#include "engine/engine.hpp"
#include "game/core/query.hpp"

namespace game {

struct Transitions {
  Handler<> load_menu;             // the match ends
  Handler<bool> uncover_menu;      // while the match still exists; true: from its result
  Handler<> show_menu_over_match;  // and hides the match
  Handler<bool> reload_match;      // true: a rematch; false: from the practice game to the match
  Handler<bool> restart;           // unloads everything and starts again with the first scene; true: from the tutorial
  Handler<const std::string&> offer_restart;  // the prompt for a game that can't continue; the text names the caller
  Handler<> on_start_failed;  // a request got no answer: the prompt stays until the player restarts the game
  Query<bool()> is_restart_offered;
  Handler<> on_reconnected;  // closes that prompt
  Handler<> on_no_opponent_found;
  Handler<Node&> on_menu_loaded;  // attaches what leads into a match
  Handler<> on_menu_ready;        // for the first time since the start
  Handler<bool> open_shop;        // true: the player can't pay; false: the player tapped the gems
  Handler<> open_upgrades;        // upgrades, which cost coins

  // From the menu into a match: what the match does for the menu, in this order.
  Handler<> prepare_match;                    // clears the last match
  Handler<> set_match_context;                // its views may ask for its state
  Handler<Node&> on_match_interface_created;  // on the menu's canvas
  Handler<> load_match;                       // over the menu
  Handler<> find_opponent;
  Handler<> show_match;       // as soon as it is loaded
  Handler<> uncover_match;    // the menu, which was kept a little longer, is about to disappear
  Handler<> on_match_closed;  // the menu is back

  // The player minimises the game and returns.
  Handler<> on_menu_paused;            // while the menu is shown
  Handler<> on_game_resumed;           // in any scene
  Handler<std::int64_t> on_menu_away;  // for this many seconds
  Handler<> on_menu_resumed;           // the menu can be used again

  // What the match reports to the menu, which exists underneath it.
  Handler<> on_match_started;
  Handler<> on_statistics_known;                  // statistics of all players
  Handler<> save_match_statistics;                // the player leaves the game during the match
  Handler<> on_chest_won;                         // by a victory that counts
  Handler<> offer_fee_refund;                     // after a defeat
  Handler<int, std::int64_t> on_match_abandoned;  // for good; the trophies and coins that it cost
  static Event<bool>& match_completed;            // true: won; its result is being shown
};
Transitions& transitions();

}  // namespace game
