#include "engine/storage/cipher.hpp"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>

#include "engine/runtime/errors.hpp"

namespace rt {

namespace {
auto bytes(std::string_view s) { return reinterpret_cast<const unsigned char*>(s.data()); }
auto bytes(std::string& s) { return reinterpret_cast<unsigned char*>(s.data()); }

const EVP_CIPHER* aes(std::size_t key_size, bool gcm) {
  switch (key_size) {
    case 16:
      return gcm ? EVP_aes_128_gcm() : EVP_aes_128_cbc();
    case 24:
      return gcm ? EVP_aes_192_gcm() : EVP_aes_192_cbc();
    case 32:
      return gcm ? EVP_aes_256_gcm() : EVP_aes_256_cbc();
  }
  throw BadArgument("key", "AES takes a key of 16, 24 or 32 bytes");
}

constexpr std::size_t tag_size = 16;

// Encrypts or decrypts in one pass. For GCM the tag is at the end of the secret text.
std::optional<std::string> run_cipher(std::string_view in, std::string_view key, std::string_view iv, bool gcm,
                                      bool encrypt) {
  const EVP_CIPHER* cipher = aes(key.size(), gcm);
  if (gcm ? iv.empty() : iv.size() != 16) throw BadArgument("iv", "wrong length");
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  std::string tag;
  if (gcm && !encrypt) {
    if (in.size() < tag_size) return {};
    tag = in.substr(in.size() - tag_size);
    in.remove_suffix(tag_size);
  }
  auto* c = context.get();
  std::string out(in.size() + 32, '\0');
  int output_size = 0, final_size = 0;
  bool ok = EVP_CipherInit_ex(c, cipher, nullptr, nullptr, nullptr, encrypt) == 1;
  if (gcm) ok = ok && EVP_CIPHER_CTX_ctrl(c, EVP_CTRL_GCM_SET_IVLEN, int(iv.size()), nullptr) == 1;
  ok = ok && EVP_CipherInit_ex(c, nullptr, nullptr, bytes(key), bytes(iv), encrypt) == 1;
  if (gcm && !encrypt) ok = ok && EVP_CIPHER_CTX_ctrl(c, EVP_CTRL_GCM_SET_TAG, tag_size, tag.data()) == 1;
  ok = ok && EVP_CipherUpdate(c, bytes(out), &output_size, bytes(in), int(in.size())) == 1 &&
       EVP_CipherFinal_ex(c, bytes(out) + output_size, &final_size) == 1;
  if (!ok) return {};
  out.resize(std::size_t(output_size + final_size));
  if (gcm && encrypt) {
    tag.resize(tag_size);
    if (EVP_CIPHER_CTX_ctrl(c, EVP_CTRL_GCM_GET_TAG, tag_size, tag.data()) != 1) return {};
    out += tag;
  }
  return out;
}
std::string require(std::optional<std::string> result) {
  if (!result) throw std::runtime_error("encryption failed");
  return *std::move(result);
}
}  // namespace

std::string random_bytes(std::size_t count) {
  std::string result(count, '\0');
  if (count && RAND_bytes(bytes(result), int(count)) != 1) throw std::runtime_error("no secure random source");
  return result;
}

std::string to_base64(std::string_view in) {
  std::string text((in.size() + 2) / 3 * 4 + 1, '\0');
  text.resize(std::size_t(EVP_EncodeBlock(bytes(text), bytes(in), int(in.size()))));
  return text;
}
std::optional<std::string> from_base64(std::string_view text) {
  if (text.size() % 4) return {};
  std::string out(text.size() / 4 * 3 + 1, '\0');
  int size = EVP_DecodeBlock(bytes(out), bytes(text), int(text.size()));
  if (size < 0) return {};
  int padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
  out.resize(std::size_t(size - padding));
  return out;
}

std::string encrypt_cbc(std::string_view plaintext, std::string_view key, std::string_view iv) {
  return require(run_cipher(plaintext, key, iv, false, true));
}
std::optional<std::string> decrypt_cbc(std::string_view ciphertext, std::string_view key, std::string_view iv) {
  return run_cipher(ciphertext, key, iv, false, false);
}
std::string encrypt_gcm(std::string_view plaintext, std::string_view key, std::string_view nonce) {
  return require(run_cipher(plaintext, key, nonce, true, true));
}
std::optional<std::string> decrypt_gcm(std::string_view ciphertext, std::string_view key, std::string_view nonce) {
  return run_cipher(ciphertext, key, nonce, true, false);
}

std::string pbkdf2_sha256(std::string_view password, std::string_view salt, int rounds, std::size_t length) {
  std::string result(length, '\0');
  if (PKCS5_PBKDF2_HMAC(password.data(), int(password.size()), bytes(salt), int(salt.size()), rounds, EVP_sha256(),
                        int(length), bytes(result)) != 1)
    throw std::runtime_error("key derivation failed");
  return result;
}

}  // namespace rt
