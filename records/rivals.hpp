// The server's sides that a player has met, how it stands between them, and who of them is his rival.
#pragma once
#include "records/record.hpp"

namespace records {

struct Acquaintance {
  std::int32_t rid = 0;
  std::int32_t won = 0, lost = 0;  // by the player
  JSON_FIELDS(rid, won, lost)
};

struct ProtoRivals {
  std::vector<Acquaintance> met;
  std::int32_t rival = 0;  // one of them; 0: nobody yet, and all else is missing
  std::string name;
  std::int32_t leader = -1;     // a character: who bats first
  bool beat_him = false;        // the last time
  std::int64_t comes_from = 0;  // UTC in seconds; to the first match from then on for which there is no person
  JSON_FIELDS(met, rival, name, leader, beat_him, comes_from)
};

}  // namespace records
