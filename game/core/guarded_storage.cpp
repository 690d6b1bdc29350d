#include "game/core/guarded_storage.hpp"

#include <map>

#include "engine/script/calls.hpp"
#include "engine/storage/cipher.hpp"
#include "engine/storage/files.hpp"
#include "engine/storage/preferences.hpp"
#include "game/core/small_helpers.hpp"

namespace game {

// ---- the key

AssetSecurity AssetSecurity::load_or_create() {
  const std::string folder = player_folder(), file = folder.substr(0, folder.rfind('/')) + "/secret";
  auto [exists, stored, unreadable] = try_to_read(file);
  // The key can't be read. Store nothing, because no later start could decrypt it.
  if (!unreadable.empty()) preferences::stop_saving();
  if (stored.size() != 48) stored = store_once(file, to_base64(random_bytes(12)) + to_base64(random_bytes(24)));
  AssetSecurity security;
  security.IV = stored.substr(0, 16);
  security.KEY = stored.substr(16);
  return security;
}

AesEncDec::AesEncDec(std::string IV, std::string KEY, int BlockSize, int KeySize)
    : IV(std::move(IV)), KEY(std::move(KEY)), BlockSize(BlockSize), KeySize(KeySize) {}

AesEncDec& AesEncDec::Init() {
  const auto is_legal_size = [](std::size_t bits) { return bits == 128 || bits == 192 || bits == 256; };
  if (BlockSize != 128 || !is_legal_size(KeySize)) throw BadArgument("size", "AES has no such size");
  if (IV.size() != 16 || !is_legal_size(KEY.size() * 8))
    throw BadArgument("key", "AES takes no key or vector of this length");
  return *this;
}

std::string AesEncDec::Encrypt(const std::string& plain) const { return to_base64(encrypt_cbc(plain, KEY, IV)); }

std::string AesEncDec::Decrypt(const std::string& base64) const {
  const auto ciphertext = from_base64(base64);
  if (!ciphertext) throw BadArgument("data", "Not Base64");
  auto plain = decrypt_cbc(*ciphertext, KEY, IV);
  if (!plain) throw BadArgument("data", "Damaged, or encrypted with another key");
  return std::move(*plain);
}

UtilityManager& UtilityManager::SetSecurityForEncription(const std::string& IV, const std::string& KEY, int BlockSize,
                                                         int KeySize) {
  aesEncDec = AesEncDec(IV, KEY, BlockSize, KeySize).Init();
  return *this;
}

std::string UtilityManager::TryDecryptString(const std::string& data, std::string& Error) const {
  Error.clear();
  if (data.empty()) {
    Error = "Data is nill";
    return "";
  }
  try {
    return aesEncDec.Decrypt(data);
  } catch (const std::exception& problem) {
    Error = problem.what();
    return "";
  }
}

std::string UtilityManager::DecryptString(const std::string& data) const {
  std::string error;
  return TryDecryptString(data, error);
}

// ---- preferences

std::string UtilityManager::TryGetSecurePlayerPrefsString(const std::string& Key, std::string& error) const {
  return TryDecryptString(preferences::get_text(Key), error);
}
std::string UtilityManager::GetSecurePlayerPrefsString(const std::string& Key) const {
  return DecryptString(preferences::get_text(Key));
}
void UtilityManager::SetSecurePlayerPrefsString(const std::string& key, const std::string& value) const {
  preferences::set_text(key, EncryptString(value));
}

static Task<> write_later(UtilityManager store, std::string key, std::string value) {
  co_await delay(1ms);
  store.SetSecurePlayerPrefsString(key, value);
}
void UtilityManager::SetSecurePlayerPrefsStringAsync(const std::string& key, const std::string& value) const {
  write_later(*this, key, value);
}

// ---- files: UTF-16, little-endian, without a byte order mark

namespace {

std::string path_of(const std::string& fileName) { return player_folder() + "/" + fileName + ".text"; }

std::string to_bytes(const std::string& text) {
  std::string bytes;
  for (char16_t unit : to_utf16(text)) {
    bytes += char(unit & 0xFF);
    bytes += char(unit >> 8);
  }
  return bytes;
}
std::string from_bytes(std::string_view bytes) {
  std::u16string units;
  for (std::size_t i = 0; i + 1 < bytes.size(); i += 2)
    units += char16_t(std::uint8_t(bytes[i]) | std::uint8_t(bytes[i + 1]) << 8);
  return to_utf8(units);
}

std::map<std::string, int>& files_in_use = initially();  // number of readers of a file; -1: it is being written

Task<> write_file(std::string path, std::string bytes, UtilityManager::WriteCallback done) {
  if (files_in_use.contains(path)) {
    done(false, "The file is in use:Timeout");
    co_return;
  }
  files_in_use[path] = -1;
  const bool written = co_await replace_later(path, std::move(bytes));
  files_in_use.erase(path);
  done(written, written ? "" : "The file can't be written:Timeout");
}

Task<> read_file(std::string path, std::function<void(bool, std::string, bool, std::string)> done) {
  if (const auto user = files_in_use.find(path); user != files_in_use.end() && user->second < 0) {
    done(false, "The file is in use", true, "");
    co_return;
  }
  ++files_in_use[path];
  const FileRead file = co_await read_later(path);
  if (--files_in_use[path] == 0) files_in_use.erase(path);
  done(file.error.empty(), file.error, file.exists, from_bytes(file.text));
}

}  // namespace

void UtilityManager::FileWriteAsync(const std::string& fileName, const std::string& text, WriteCallback done) const {
  write_file(path_of(fileName), to_bytes(text), std::move(done));
}
void UtilityManager::FileWriteSecureAsync(const std::string& fileName, const std::string& text,
                                          WriteCallback done) const {
  FileWriteAsync(fileName, EncryptString(text), std::move(done));
}
void UtilityManager::FileReadAsync(const std::string& fileName, ReadCallback done) const {
  read_file(path_of(fileName), std::move(done));
}
void UtilityManager::FileReadSecureAsync(const std::string& fileName, ReadCallback done) const {
  read_file(path_of(fileName), [store = *this, done](bool read, std::string error, bool exists, std::string text) {
    if (read && exists) text = store.TryDecryptString(text, error);
    done(read, error, exists, text);
  });
}

// ---- for scripts

static UtilityManager& secure_store() { return *PalvenorUtils::utilityManager; }

static std::string encrypt(const std::string& data) { return secure_store().EncryptString(data); }
static std::string decrypt(const std::string& data) { return secure_store().DecryptString(data); }
static void write_secret(const std::string& key, const std::string& value) {
  secure_store().SetSecurePlayerPrefsString(key, value);
}
static std::string read_secret(const std::string& key) { return secure_store().GetSecurePlayerPrefsString(key); }
static Task<bool> save(std::string file, std::string text) {
  std::optional<bool> done;
  secure_store().FileWriteSecureAsync(file, text, [&](bool written, const std::string&) { done = written; });
  while (!done) co_await delay(1ms);
  co_return *done;
}
static Task<std::string> load(std::string file) {
  std::optional<std::string> found;
  secure_store().FileReadSecureAsync(file,
                                     [&](bool, const std::string&, bool, const std::string& text) { found = text; });
  while (!found) co_await delay(1ms);
  co_return *found;
}
static const bool calls =
    detail::script_calls<UtilityManager>("UtilityManager",
                                         "EncryptString, DecryptString, SetSecurePlayerPrefsString, "
                                         "GetSecurePlayerPrefsString, FileWriteSecureAsync, FileReadSecureAsync",
                                         encrypt, decrypt, write_secret, read_secret, save, load);

}  // namespace game
