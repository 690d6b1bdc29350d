// The server's sides that a player has met, how it stands between them, and who of them is his rival.
#pragma once
#include "records/matchmaking.hpp"

namespace records {

struct Acquaintance {
  std::int32_t rid = 0;
  std::int32_t won = 0, lost = 0;  // by the player
  JSON_FIELDS(rid, won, lost)
};

struct ProtoRivals {
  std::vector<Acquaintance> met;
  std::optional<ProtoPlayerShortInfo> rival;  // one of them; nothing: he has none yet
  std::int64_t comes_from = 0;                // UTC in seconds; to the first match from then on that no person plays
  JSON_FIELDS(met, rival, comes_from)
};

}  // namespace records
