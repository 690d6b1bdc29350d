#include "game/core/encryption.hpp"

#include "engine/storage/cipher.hpp"
#include "engine/storage/preferences.hpp"

namespace game {

std::string Encryption::EncryptString(const std::string& plainText, const std::string& password) {
  const auto salt = random_bytes(PBKDF2_SALT_SIZE);
  const auto key = pbkdf2_sha256(password, salt, PBKDF2_ITERATIONS, ALGORITHM_KEY_SIZE);
  return to_base64(salt + Encrypt(plainText, key));
}

std::string Encryption::DecryptString(const std::string& base64, const std::string& password) {
  const auto bytes = from_base64(base64);
  if (!bytes || bytes->size() < PBKDF2_SALT_SIZE) throw BadArgument("text", "Not an encrypted text");
  const auto key = pbkdf2_sha256(password, bytes->substr(0, PBKDF2_SALT_SIZE), PBKDF2_ITERATIONS, ALGORITHM_KEY_SIZE);
  return Decrypt(bytes->substr(PBKDF2_SALT_SIZE), key);
}

std::string Encryption::Encrypt(const std::string& plaintext, const std::string& key) {
  const auto nonce = random_bytes(ALGORITHM_NONCE_SIZE);
  return nonce + encrypt_gcm(plaintext, key, nonce);
}

std::string Encryption::Decrypt(const std::string& ciphertextAndNonce, const std::string& key) {
  constexpr std::size_t tag = 16;
  if (ciphertextAndNonce.size() >= ALGORITHM_NONCE_SIZE + tag)
    if (auto plain = decrypt_gcm(ciphertextAndNonce.substr(ALGORITHM_NONCE_SIZE), key,
                                 ciphertextAndNonce.substr(0, ALGORITHM_NONCE_SIZE)))
      return std::move(*plain);
  throw BadArgument("text", "Damaged, or encrypted with another password");
}

std::string Encryption::GetSecurePlayerPrefsString(const std::string& key, const std::string& encryptPassword) {
  const auto stored = preferences::get_text(key);
  if (stored.empty()) return "";
  try {
    return DecryptString(stored, encryptPassword);
  } catch (const BadArgument&) { return ""; }
}

void Encryption::SetSecurePlayerPrefsString(const std::string& key, const std::string& value,
                                            const std::string& encryptPassword) {
  preferences::set_text(key, EncryptString(value, encryptPassword));
}

std::string Encryption::RandomString() {
  std::string text;
  for (int i = 0; i < 10; ++i) text += chars[random_int(0, int(chars.size()))];
  return text;
}

}  // namespace game
