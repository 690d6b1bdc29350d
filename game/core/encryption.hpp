// Encrypts texts with a password (AES-GCM). Each value has its own key, derived from the password and a random salt.
#pragma once
#include <string>
#include <string_view>

#include "engine/engine.hpp"

namespace game {

class Encryption {
 public:
  static std::string EncryptString(const std::string& plainText, const std::string& password);
  // Throws if the password is wrong or the text is damaged.
  static std::string DecryptString(const std::string& base64CiphertextAndNonceAndSalt, const std::string& password);
  static std::string Encrypt(const std::string& plaintext, const std::string& key);
  static std::string Decrypt(const std::string& ciphertextAndNonce, const std::string& key);

  // ---- promised: the game itself calls none of these
  static std::string RandomString();  // ten characters; not for secrets
  // Empty if there is none.
  static std::string GetSecurePlayerPrefsString(const std::string& key, const std::string& encryptPassword);
  static void SetSecurePlayerPrefsString(const std::string& key, const std::string& value,
                                         const std::string& encryptPassword);

 private:
  static constexpr int ALGORITHM_NONCE_SIZE = 12, ALGORITHM_KEY_SIZE = 16, PBKDF2_SALT_SIZE = 16,
                       PBKDF2_ITERATIONS = 32767;
  static constexpr std::string_view chars =
      "QWERTYUIOPASDFGHJKLZXCVBNM0123456789!@#$%&*?qwertyuiopasdfghjklzxcvbnmAEIO";
  static_assert(chars.size() == 74);
};

}  // namespace game
