#include "game/core/picture_bundles.hpp"

#include "engine/net/net.hpp"
#include "engine/storage/cipher.hpp"
#include "engine/storage/files.hpp"

namespace game {

namespace PalvenorAssetBundle {
namespace {

constexpr int max_picture_size = 4096;

// Where a version of a bundle is cached.
std::string cache_path(const std::string& url, const std::string& hash) {
  return player_folder() + "/bundles/" + to_hex(pbkdf2_sha256(url, "bundle", 1, 8)) + "_" + hash;
}

struct Download {
  bool is_finished = false;
  std::optional<net::HttpReply> reply;
  std::string error;  // of the network, or the server's status
};
std::shared_ptr<Download> start_download(const std::string& url, std::shared_ptr<std::atomic<float>> progress = {}) {
  auto answer = std::make_shared<Download>();
  net::http_get(
      url, 60s,
      [answer](auto reply, const std::string& error) {
        answer->is_finished = true;
        answer->reply = std::move(reply);
        answer->error = error;
        if (answer->reply && answer->reply->status != 200)
          answer->error = "HTTP status " + std::to_string(answer->reply->status);
      },
      std::move(progress));
  return answer;
}

// In the sixth line, after the colon.
std::string manifest_hash(const std::string& manifest) {
  const auto lines = split_all(manifest, '\n');
  const auto parts = split_all(lines.size() > 5 ? lines[5] : "", ':');
  const auto words = split(parts.size() > 1 ? parts[1] : "", ' ');
  std::string hash(words.empty() ? "" : words[0]);
  if (hash.ends_with('\r')) hash.pop_back();
  return hash;
}
bool is_valid_hash(const std::string& hash) {
  return hash.size() == 32 && hash.find_first_not_of("0123456789abcdefABCDEF") == hash.npos;
}

}  // namespace

std::shared_ptr<AssetBundle> AssetBundle::read(const std::string& bytes) {
  auto content = records::read_proto<records::PictureBundle>(records::Bytes(bytes));
  if (!content || content->Pictures.empty()) return nullptr;
  auto bundle = std::make_shared<AssetBundle>();
  bundle->content_ = std::move(*content);
  return bundle;
}
TexturePtr AssetBundle::picture(const std::string& name) const {
  for (const auto& file : content_.Pictures)
    if (file.Name == name) return texture_from_png(static_cast<const std::string&>(file.Png), max_picture_size);
  return nullptr;
}

void ICallBackAssetBundle::TaskComplete(const std::string& tag, bool ok, const std::string& error,
                                        std::shared_ptr<AssetBundle> bundle) {
  if (const auto call = std::exchange(oncomplete, {})) call(tag, ok, error, std::move(bundle));
}

void WebRequetsEventHandler::GetAssetBundle(Component& owner, const std::string& tag, const std::string& url,
                                            const std::string& manifestUrl, CompleteDelegateAssetBundle callback) {
  if (callback) {
    stop(running_[tag]);
    webRequest.erase(tag);
    callbackDictionary.insert_or_assign(tag, ICallBackAssetBundle(std::move(callback)));
  }
  running_[tag] = owner.start(download(tag, url, manifestUrl));
}

void WebRequetsEventHandler::ReceivedResponseFromServer(const std::string& tag, bool ok, const std::string& error,
                                                        std::shared_ptr<AssetBundle> bundle) {
  if (auto waiting = callbackDictionary.extract(tag)) waiting.mapped().TaskComplete(tag, ok, error, std::move(bundle));
}

Routine WebRequetsEventHandler::download(std::string tag, std::string url, std::string manifestUrl) {
  const auto manifest = start_download(manifestUrl);
  co_await until([answer = manifest.get()] { return answer->is_finished; });
  if (!manifest->reply) {
    log(Level::warning, "www error: " + manifest->error);
    ReceivedResponseFromServer(tag, false, "Case1", nullptr);
    co_return;
  }
  if (manifest->reply->body.find("ManifestFileVersion") == std::string::npos) {
    ReceivedResponseFromServer(tag, false, "manifestfileNotExist", nullptr);
    co_return;
  }
  const std::string hash = manifest_hash(manifest->reply->body);
  if (!is_valid_hash(hash)) {
    ReceivedResponseFromServer(tag, false, "Invalid hash:" + hash, nullptr);
    co_return;
  }

  auto request = std::make_shared<BundleRequest>();
  webRequest[tag] = request;
  const std::string file = cache_path(url, hash);
  if (const auto cached_bundle = read_whole_file(file)) request->bundle = AssetBundle::read(*cached_bundle);
  log(request->bundle ? "Bundle with this hash is already cached!" : "No cached version founded for this hash..");
  if (!request->bundle) {
    const auto answer = start_download(url, request->progress);
    co_await until([answer = answer.get()] { return answer->is_finished; });
    request->error = answer->error;
    if (request->error.empty()) {
      request->bundle = AssetBundle::read(answer->reply->body);
      if (request->bundle) replace_file(file, answer->reply->body);
      else request->error = "This isn't a bundle of pictures";
    }
  }
  *request->progress = 1;
  ReceivedResponseFromServer(tag, bool(request->bundle), request->error, request->bundle);
}

}  // namespace PalvenorAssetBundle

}  // namespace game
