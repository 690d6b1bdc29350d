// Encryption, Base64 and random bytes. Bytes are kept in strings.
#pragma once
#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace rt {

std::string random_bytes(std::size_t count);  // cryptographically secure
std::string to_base64(std::string_view bytes);
std::optional<std::string> from_base64(std::string_view text);  // nothing if it isn't Base64

// AES with a key of 16, 24 or 32 bytes. Decryption returns nothing if the text is damaged or the key is wrong.
std::string encrypt_cbc(std::string_view plaintext, std::string_view key, std::string_view iv);
std::optional<std::string> decrypt_cbc(std::string_view ciphertext, std::string_view key, std::string_view iv);
// The result ends with the 16-byte tag.
std::string encrypt_gcm(std::string_view plaintext, std::string_view key, std::string_view nonce);
std::optional<std::string> decrypt_gcm(std::string_view ciphertext, std::string_view key, std::string_view nonce);
std::string pbkdf2_sha256(std::string_view password, std::string_view salt, int rounds, std::size_t length);

}  // namespace rt
