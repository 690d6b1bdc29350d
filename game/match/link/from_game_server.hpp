// Validates the game server's messages. Each function returns a message's content, or nothing after logging why it
// can't be used.
#pragma once
#include <optional>

#include "records/game_server.hpp"
#include "records/match/messages.hpp"

namespace game {

std::optional<records::ResponseBothReadyDelivery> both_ready_from(const records::MessageResponse& message);
std::optional<records::Texts> delivery_from(const records::MessageResponse& message);
std::optional<records::Texts> shot_from(const records::MessageResponse& message);
std::optional<records::Texts> outcome_from(const records::MessageResponse& message);
std::optional<std::string> position_from(const records::MessageResponse& message);  // "0:8|2": innings:ball|position
std::optional<records::Texts> result_from(const records::MessageResponse& message);
records::Texts texts_from(const records::MessageResponse& message);

}  // namespace game
