// UtilityManager: stores what players must not edit by hand, as encrypted preferences and small text files.
#pragma once
#include <optional>
#include <string>

#include "engine/engine.hpp"
#include "engine/storage/json.hpp"
#include "records/record.hpp"

namespace game {

struct AssetSecurity {
  std::string IV, KEY;  // 16 characters; 16, 24 or 32 characters
  int IV_SIZE = 128, KEY_SIZE = 256;

  // Created at random at the first start and stored beside the player's files. Without it, the encrypted values can't
  // be read.
  static AssetSecurity load_or_create();
};

class AesEncDec {  // AES in CBC mode; the result is Base64. Equal texts give equal results.
 public:
  AesEncDec() = default;
  AesEncDec(std::string IV, std::string KEY, int BlockSize, int KeySize);
  AesEncDec& Init();  // throws if AES doesn't allow these settings
  std::string Encrypt(const std::string& plain) const;
  std::string Decrypt(const std::string& base64) const;  // throws if the text wasn't encrypted with this key

 private:
  std::string IV, KEY;
  int BlockSize = 0, KeySize = 0;
};

class UtilityManager {
 public:
  UtilityManager& SetSecurityForEncription(const std::string& IV, const std::string& KEY, int BlockSize, int KeySize);
  std::string EncryptString(const std::string& data) const { return aesEncDec.Encrypt(data); }
  std::string TryDecryptString(const std::string& data, std::string& Error) const;  // empty on failure
  std::string DecryptString(const std::string& data) const;

  // Encrypted preferences are stored among the plain ones, so their keys can be checked and deleted there.
  std::string TryGetSecurePlayerPrefsString(const std::string& Key, std::string& error) const;
  std::string GetSecurePlayerPrefsString(const std::string& Key) const;
  void SetSecurePlayerPrefsString(const std::string& key, const std::string& value) const;

  // Files in the player's folder. The callbacks run in a later frame. A failed write keeps the old text. While a file
  // is being written, other accesses to it fail. The frame waits for a slow disk, but not longer than `disk_timeout`.
  using WriteCallback = SafeCallback<bool, std::string>;  // done, error
  using ReadCallback =
      SafeCallback<bool, std::string, bool, std::string>;  // done, error, whether the file exists, text
  void FileWriteAsync(const std::string& fileName, const std::string& text, WriteCallback done = {}) const;
  void FileWriteSecureAsync(const std::string& fileName, const std::string& text, WriteCallback done = {}) const;
  void FileReadSecureAsync(const std::string& fileName, ReadCallback done) const;

  template <class T>
  std::string ToJson(const T& item) const {
    return write_json(item);
  }
  template <class T>
  std::optional<T> FromJson(const std::string& item, std::string& error) const {
    error.clear();
    try {
      return read_json<T>(item);
    } catch (const std::exception& problem) {
      error = problem.what();
      return {};
    }
  }

  // ---- promised: the game itself calls none of these
  void SetSecurePlayerPrefsStringAsync(const std::string& key, const std::string& value) const;  // about 1 ms later
  template <class T>
  static std::optional<std::string> SerializeProtobuf(const T& item, std::string& Error) {
    Error.clear();
    return records::write_proto(item);
  }
  template <class T>
  static std::optional<T> DeserializeProtobuf(const records::Bytes& receivedPacket, std::string& Error) {
    Error.clear();
    return records::read_proto<T>(receivedPacket, &Error);
  }
  void FileReadAsync(const std::string& fileName, ReadCallback done) const;

 private:
  AesEncDec aesEncDec;
};

}  // namespace game
