// Server records that contain the player's data. Only declared here, because most of the game doesn't read them.
#pragma once

namespace records {
struct AuthProto;
struct protoResponseAuth;
struct ProtoResponseAccountExist;
struct ProtoPlayerShortInfo;
struct ProtoPurchasingItem;
struct ProtoPurchasingItemInfo;
struct PurchasingItem;
struct Resp24HourActivity;
struct RespPurchasingItemInfo;
}  // namespace records

namespace game {

using records::AuthProto, records::protoResponseAuth, records::ProtoResponseAccountExist;
using records::ProtoPlayerShortInfo, records::ProtoPurchasingItem, records::ProtoPurchasingItemInfo;
using records::PurchasingItem, records::Resp24HourActivity, records::RespPurchasingItemInfo;

}  // namespace game
