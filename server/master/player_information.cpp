// The two answers with which a game begins. Each subject adds its own.
#include "records/account.hpp"
#include "server/master/answers.hpp"

namespace server {
namespace {

using namespace records;

template <class Record>
std::vector<std::function<void(Account&, Record&)>>& pieces() {
  static std::vector<std::function<void(Account&, Record&)>> all;
  return all;
}
template <class Record>
Record gather(Account& account) {
  Record all;
  for (auto& piece : pieces<Record>()) piece(account, all);
  return all;
}

const bool registered =
    answer(2, 9, gather<ProtoInventoryItems>) && answer(2, 8, gather<ProtoPlayerInformationResponse>) &&
    player_information([](Account& account, ProtoPlayerInformationResponse& all) {
      all.CurrentServerTime = std::to_string(account.now);  // without it the game's clock stands still
      all.Tutorial = "0";
    });

}  // namespace

bool inventory(std::function<void(Account&, ProtoInventoryItems&)> piece) {
  return pieces<ProtoInventoryItems>().push_back(std::move(piece)), true;
}
bool player_information(std::function<void(Account&, ProtoPlayerInformationResponse&)> piece) {
  return pieces<ProtoPlayerInformationResponse>().push_back(std::move(piece)), true;
}

}  // namespace server
