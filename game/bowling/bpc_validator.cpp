#include "game/bowling/bpc_validator.hpp"

#include <algorithm>
#include <array>
#include <optional>

#include "game/bowling/delivery_data.hpp"

namespace Palvenor {

BpcValidatedData::BpcValidatedData() {
  constexpr std::array near{0, 1, 2, 2, -2, 3, -3, 4, -4, 5}, far{6, -5, -6, -6, 8, -9, 9, -8, 10, -9};
  struct Block {
    int line;
    const std::array<int, 10>& lengths;
  };
  const Block blocks[] = {{0, near}, {1, near},  {-1, near}, {2, near},  {-2, near}, {0, far},  {1, far},  {-1, far},
                          {3, near}, {-3, near}, {2, far},   {-2, far},  {3, far},   {-3, far}, {4, near}, {-4, near},
                          {4, far},  {-4, far},  {5, near},  {-5, near}, {5, far},   {-5, far}};
  for (int pass = 0; pass < 2; ++pass) {  // the list holds the sequence twice, the first time without its last pair
    for (auto& block : blocks)
      for (int length : block.lengths) movementInLine.push_back(block.line), movementInLength.push_back(length);
    if (pass == 0) movementInLine.pop_back(), movementInLength.pop_back();
  }
}
void BpcValidatedData::Initialize() const { log("Initializing _BpcValidatedData"); }
const BpcValidatedData& BpcValidatedData::asset() {
  static const BpcValidatedData data;
  return data;
}

namespace {

struct Search {
  DeliveryKey wanted;

  std::optional<std::string> probe(int line, int length) const {
    DeliveryKey near = wanted;
    near.line = std::clamp(wanted.line + line, 0, 27);
    near.length = std::clamp(wanted.length + length, 0, 29);
    auto key = near.text();
    return BpcValidator::IsKeyAvailable(key) ? std::optional(key) : std::nullopt;
  }

  std::optional<std::string> neighbours() const {
    auto& data = BpcValidatedData::asset();
    for (std::size_t i = 0; i < data.movementInLine.size(); ++i)
      if (auto key = probe(data.movementInLine[i], data.movementInLength[i])) return key;
    return {};
  }

  std::optional<std::string> ring(int k) const {
    const std::array<std::array<int, 2>, 8> outer{
        {{0, k}, {0, -k}, {k, 0}, {-k, 0}, {k, -k}, {k, k}, {-k, k}, {-k, -k}}};
    for (auto [line, length] : outer)
      if (auto key = probe(line, length)) return key;
    for (int n = std::min(k - 1, 29); n > 0; --n)  // farther ones lie on the edges of the grid too
      for (auto [line, length] : std::array<std::array<int, 2>, 4>{{{0, n}, {0, -n}, {n, 0}, {-n, 0}}})
        if (auto key = probe(line, length)) return key;
    return {};
  }
};

}  // namespace

std::string BpcValidator::GetValidDeliveryKey(int deliveryType, int releasePoint, const std::string& pitchPoint) {
  const std::string prefix = std::to_string(deliveryType) + "_" + std::to_string(releasePoint) + "_";
  if (const Search search{DeliveryKey::read(prefix + pitchPoint)}; search.wanted) {
    if (auto key = search.neighbours()) return *key;
    for (int attempt = 0; attempt < tempAttemptCount; ++attempt)
      if (auto key = search.ring(++count)) return *key;
  }
  auto any = DeliveryData::asset().FindAvaibleKey(prefix);
  return any.empty() ? "0_0_0404" : any;
}

bool BpcValidator::IsKeyAvailable(const std::string& key) { return DeliveryData::asset().IsKeyAvailable(key); }

}  // namespace Palvenor
