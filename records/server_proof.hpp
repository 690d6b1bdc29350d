// How a game recognises its server at another address. Anybody can ask for a server's id, but only the player's own
// server knows the id of the player's device.
//    GET /server/RID/NONCE    -> the proof
#pragma once
#include <string>

#include "engine/runtime/text.hpp"
#include "engine/storage/cipher.hpp"

namespace records {

// `address`: the one at which the server was asked. Otherwise another computer could pass the question on.
inline std::string server_proof(const std::string& device, const std::string& nonce, const std::string& server_id,
                                const std::string& address) {
  return rt::to_hex(rt::pbkdf2_sha256(device, nonce + " " + server_id + " " + address, 1, 16));
}

}  // namespace records
