// UtilityManager: keeps what a player must not edit by hand: encrypted preferences and small text files.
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

  // Made by chance at the first start and kept beside the player's files. Without it his stored values can't be read.
  static AssetSecurity of_this_installation();
};

class AesEncDec {  // AES in CBC mode; the result is Base64. Equal texts give equal secrets.
 public:
  AesEncDec() = default;
  AesEncDec(std::string IV, std::string KEY, int BlockSize, int KeySize);
  AesEncDec& Init();  // throws for settings that are no legal AES
  std::string Encrypt(const std::string& plain) const;
  std::string Decrypt(const std::string& base64) const;  // throws for what isn't its own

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

  // Preferences. They lie among the plain ones, so their keys can be tested for and deleted there.
  std::string TryGetSecurePlayerPrefsString(const std::string& Key, std::string& error) const;
  std::string GetSecurePlayerPrefsString(const std::string& Key) const;
  void SetSecurePlayerPrefsString(const std::string& key, const std::string& value) const;

  // Files in the player's folder. The callbacks come in a later frame. A failed write leaves the old text; while a file
  // is being written, other uses of it fail. The frame waits for a slow disk, but not longer than `disk_patience`.
  using Written = Answer<bool, std::string>;                  // done, error
  using Read = Answer<bool, std::string, bool, std::string>;  // done, error, whether there is such a file, text
  void FileWriteAsync(const std::string& fileName, const std::string& text, Written done = {}) const;
  void FileWriteSecureAsync(const std::string& fileName, const std::string& text, Written done = {}) const;
  void FileReadSecureAsync(const std::string& fileName, Read done) const;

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
  void FileReadAsync(const std::string& fileName, Read done) const;

 private:
  AesEncDec aesEncDec;
};

}  // namespace game
