#include "game/pitch/bowling/nearest_delivery.hpp"

#include <algorithm>
#include <array>

#include "game/pitch/bowling/delivery_data.hpp"

namespace game {

namespace Palvenor {
bool& BpcValidator::isDeliveryKeyValidated = initially(false);
int& BpcValidator::tempAttemptCount = initially(30);
int& BpcValidator::count = initially(0);
std::string& BpcValidator::actualKey = initially();
int& BpcValidator::bpcLine = initially(0);
int& BpcValidator::bpcLength = initially(0);

BpcValidatedData::BpcValidatedData() {
  constexpr std::array near{0, 1, 2, 2, -2, 3, -3, 4, -4, 5}, far{6, -5, -6, -6, 8, -9, 9, -8, 10, -9};
  struct Block {
    int line;
    const std::array<int, 10>& lengths;
  };
  const Block blocks[] = {{0, near}, {1, near},  {-1, near}, {2, near},  {-2, near}, {0, far},  {1, far},  {-1, far},
                          {3, near}, {-3, near}, {2, far},   {-2, far},  {3, far},   {-3, far}, {4, near}, {-4, near},
                          {4, far},  {-4, far},  {5, near},  {-5, near}, {5, far},   {-5, far}};
  for (int pass = 0; pass < 2; ++pass) {  // the sequence is listed twice, the first time without its last pair
    for (auto& block : blocks)
      for (int length : block.lengths) {
        movementInLine.push_back(block.line);
        movementInLength.push_back(length);
      }
    if (pass == 0) {
      movementInLine.pop_back();
      movementInLength.pop_back();
    }
  }
}
void BpcValidatedData::Initialize() const { log("Initializing _BpcValidatedData"); }
const BpcValidatedData& BpcValidatedData::asset() {
  static const BpcValidatedData data;
  return data;
}

std::string BpcValidator::probe(int deliveryType, int releasePoint, int line, int length) {
  const DeliveryKey near{deliveryType, releasePoint, std::clamp(bpcLine + line, minBpcLengthAndline, maxBpcLine),
                         std::clamp(bpcLength + length, minBpcLengthAndline, maxBpcLength)};
  const std::string key = near.text();
  return IsKeyAvailable(key) ? key : std::string();
}

std::string BpcValidator::GetValidDeliveryKey(int deliveryType, int releasePoint, const std::string& pitchPoint) {
  actualKey = std::to_string(deliveryType) + "_" + std::to_string(releasePoint) + "_" + pitchPoint;
  if (const auto wanted = DeliveryKey::read(actualKey)) {
    bpcLine = wanted.line;
    bpcLength = wanted.length;
    auto& near = BpcValidatedData::asset();
    for (std::size_t i = 0; i < near.movementInLine.size(); ++i)
      if (auto key = probe(deliveryType, releasePoint, near.movementInLine[i], near.movementInLength[i]); !key.empty())
        return key;
    if (auto key = GetValidatedKey(deliveryType, releasePoint); !key.empty()) return key;
  }
  const std::string any = GetRandomValue();
  return any.empty() ? default_delivery_key : any;
}

std::string BpcValidator::GetValidatedKey(int deliveryType, int releasePoint) {
  for (int attempt = 0; attempt < tempAttemptCount; ++attempt) {
    const int k = ++count;
    const std::array<std::array<int, 2>, 8> ring{
        {{0, k}, {0, -k}, {k, 0}, {-k, 0}, {k, -k}, {k, k}, {-k, k}, {-k, -k}}};
    for (auto [line, length] : ring)
      if (auto key = probe(deliveryType, releasePoint, line, length); !key.empty()) return key;
    if (auto key = GetKeyWithVarryingBpLineAndVarryingBpLength(deliveryType, releasePoint); !key.empty()) return key;
  }
  return {};
}

std::string BpcValidator::GetKeyWithVarryingBpLineAndVarryingBpLength(int deliveryType, int releasePoint) {
  for (int n = std::min(count - 1, maxBpcLength); n > 0; --n)  // probe() moves points beyond the grid to its edge
    for (auto [line, length] : std::array<std::array<int, 2>, 4>{{{0, n}, {0, -n}, {n, 0}, {-n, 0}}})
      if (auto key = probe(deliveryType, releasePoint, line, length); !key.empty()) return key;
  return {};
}

std::string BpcValidator::GetRandomValue() {
  return DeliveryData::asset().FindAvaibleKey(actualKey.substr(0, actualKey.rfind('_') + 1));
}

bool BpcValidator::IsKeyAvailable(const std::string& key) { return DeliveryData::asset().IsKeyAvailable(key); }

}  // namespace Palvenor

}  // namespace game
