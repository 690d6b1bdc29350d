// Picture bundles come from outside. Whatever a server sends, the caller gets a result.
#include "engine/net/net.hpp"
#include "engine/storage/files.hpp"
#include "engine/ui/widgets.hpp"
#include "game/core/picture_bundles.hpp"
#include "tests/game/game_test.hpp"
#include "tests/real_time.hpp"

namespace game {

struct AssetBundles : GameTest {
  int downloads = 0;
  std::string manifest =
      "ManifestFileVersion: 0\nCRC: 0\nHashes:\n  File:\n    v: 2\n    Hash: " + std::string(31, 'a');
  std::string bundle = *records::write_proto(
      records::PictureBundle{{{"coin", records::Bytes(*read_whole_file(installed_path("assets/ui/coin.png")))},
                              {"broken", records::Bytes("PNG")}}});
  std::unique_ptr<net::Listener> server =
      net::serve_web("127.0.0.1", 0,
                     [this](const net::HttpRequest& request) {
                       if (request.target == "/manifest") return net::HttpReply{200, manifest};
                       ++downloads;
                       return bundle.empty() ? net::HttpReply{404} : net::HttpReply{200, bundle};
                     },
                     {});
  std::string server_url = "http://127.0.0.1:" + std::to_string(server->port);
  Ref<Component> owner = spawn("Owner")->add<Picture>();
  WebRequetsEventHandler loader;
  std::shared_ptr<PalvenorAssetBundle::AssetBundle> loaded_bundle;

  void step() override { step_in_real_time(world); }
  std::string fetch(const std::string& manifest_path = "/manifest") {
    std::optional<std::string> result;
    loader.GetAssetBundle(*owner, "tag", server_url + "/bundle", server_url + manifest_path,
                          [&](auto&, bool ok, auto& error, auto received) {
                            EXPECT_EQ(ok, bool(received));
                            result = error;
                            loaded_bundle = received;
                          });
    EXPECT_TRUE(until([&] { return result.has_value(); }));
    return result.value_or("nothing");
  }
};

TEST_F(AssetBundles, AreCheckedAndFetchedOnce) {
  for (const auto& file : list_files(player_folder() + "/bundles", "")) remove_file(file);
  manifest += "b";
  const std::string valid_manifest = manifest;
  manifest = "<html>Not here</html>";
  EXPECT_EQ(fetch(), "manifestfileNotExist");
  manifest = "ManifestFileVersion: 0";
  EXPECT_EQ(fetch(), "Invalid hash:");
  manifest = valid_manifest.substr(0, valid_manifest.size() - 4) + "/..";
  EXPECT_TRUE(fetch().starts_with("Invalid hash:aaa"));
  EXPECT_EQ(downloads, 0);

  manifest = valid_manifest;
  const std::string valid_bundle = std::exchange(bundle, "");
  EXPECT_EQ(fetch(), "HTTP status 404");
  bundle = "rubbish";
  EXPECT_EQ(fetch(), "This isn't a bundle of pictures");
  bundle = valid_bundle;
  EXPECT_EQ(fetch(), "");
  EXPECT_EQ(downloads, 3);
  EXPECT_EQ(fetch(), "");
  EXPECT_EQ(downloads, 3);  // from the cache

  ASSERT_TRUE(loaded_bundle && loaded_bundle->picture("coin"));
  EXPECT_FALSE(loaded_bundle->picture("broken"));
  EXPECT_FALSE(loaded_bundle->picture("gem"));
  EXPECT_EQ(loader.webRequest.count("tag"), 1u);
  server_url = "http://127.0.0.1:1";
  EXPECT_EQ(fetch(), "Case1");
}

}  // namespace game
