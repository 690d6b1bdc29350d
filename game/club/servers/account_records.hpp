// Server records that contain the player's data.
#pragma once
#include "records/matchmaking.hpp"
#include "records/possessions.hpp"

namespace game {

using records::AuthProto, records::protoResponseAuth, records::ProtoResponseAccountExist;
using records::ProtoPlayerShortInfo, records::ProtoPurchasingItem, records::ProtoPurchasingItemInfo;
using records::PurchasingItem, records::Resp24HourActivity, records::RespPurchasingItemInfo;

}  // namespace game
