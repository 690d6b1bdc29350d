#include "game/core/picture_bundles.hpp"

#include "engine/net/net.hpp"
#include "engine/storage/cipher.hpp"
#include "engine/storage/files.hpp"

namespace game {

namespace PalvenorAssetBundle {
namespace {

constexpr int largest_picture = 4096;

// Where a version of a bundle is cached.
std::string cached(const std::string& url, const std::string& hash) {
  return player_folder() + "/bundles/" + in_hex(pbkdf2_sha256(url, "bundle", 1, 8)) + "_" + hash;
}

struct Answer {
  bool came = false;
  std::optional<net::HttpReply> reply;
  std::string error;  // of the network, or the server's status
};
std::shared_ptr<Answer> get(const std::string& url, std::shared_ptr<std::atomic<float>> progress = {}) {
  auto answer = std::make_shared<Answer>();
  net::http_get(
      url, 60s,
      [answer](auto reply, const std::string& error) {
        answer->came = true, answer->reply = std::move(reply), answer->error = error;
        if (answer->reply && answer->reply->status != 200)
          answer->error = "HTTP status " + std::to_string(answer->reply->status);
      },
      std::move(progress));
  return answer;
}

// In the sixth line, after the colon.
std::string hash_in(const std::string& manifest) {
  const auto lines = fields_of(manifest, '\n');
  const auto parts = fields_of(lines.size() > 5 ? lines[5] : "", ':');
  const auto words = split(parts.size() > 1 ? parts[1] : "", ' ');
  std::string hash(words.empty() ? "" : words[0]);
  if (hash.ends_with('\r')) hash.pop_back();
  return hash;
}
bool valid(const std::string& hash) {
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
    if (file.Name == name) return picture_of_png(static_cast<const std::string&>(file.Png), largest_picture);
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
  const auto manifest = get(manifestUrl);
  co_await until([answer = manifest.get()] { return answer->came; });
  if (!manifest->reply) {
    log(Level::warning, "www error: " + manifest->error);
    ReceivedResponseFromServer(tag, false, "Case1", nullptr);
    co_return;
  }
  if (manifest->reply->body.find("ManifestFileVersion") == std::string::npos) {
    ReceivedResponseFromServer(tag, false, "manifestfileNotExist", nullptr);
    co_return;
  }
  const std::string hash = hash_in(manifest->reply->body);
  if (!valid(hash)) {
    ReceivedResponseFromServer(tag, false, "Invalid hash:" + hash, nullptr);
    co_return;
  }

  auto request = std::make_shared<BundleRequest>();
  webRequest[tag] = request;
  const std::string file = cached(url, hash);
  if (const auto kept = read_whole_file(file)) request->bundle = AssetBundle::read(*kept);
  log(request->bundle ? "Bundle with this hash is already cached!" : "No cached version founded for this hash..");
  if (!request->bundle) {
    const auto answer = get(url, request->progress);
    co_await until([answer = answer.get()] { return answer->came; });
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
