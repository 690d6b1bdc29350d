#include "game/club/career/rivals.hpp"

#include <algorithm>

#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"
#include "game/club/servers/master_server.hpp"
#include "game/club/servers/record_serializer.hpp"

namespace game {

records::ProtoRivals& Rivals::told = each_session();

void Rivals::ask() {
  told.rival = {};  // the last match may have changed it
  PalvenorApiWrapper::API.Rivals.RequestRivals().OnReceiveByteResponse([](bool done, const Bytes& reply, auto&&...) {
    const auto answer = done ? PalvNetSerializer::GetProtoBufStruct<records::ProtoRivals>(reply) : std::nullopt;
    if (answer) told = *answer;
  });
}

const records::Acquaintance* Rivals::met(const std::string& rid) {
  const auto one = std::ranges::find(told.met, rid, [](auto& each) { return std::to_string(each.rid); });
  return one == told.met.end() ? nullptr : &*one;
}
std::string Rivals::standing(const records::Acquaintance& with, const std::string& whole_name) {
  const auto [less, more] = std::minmax(with.won, with.lost);
  const std::string score = std::to_string(more) + ":" + std::to_string(less);
  if (less == more) return "It's " + score;
  return (with.won == more ? "You lead " : plain(first_name(whole_name)) + " leads ") + score;
}

}  // namespace game
