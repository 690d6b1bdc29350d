// The relay carries push texts between devices.
#include "server/matchmaking/link.hpp"
#include "server/relay/link.hpp"
#include "tests/server/master.hpp"

// Adds two phones to a running server. They are members so that they outlive their links, whose
// data handlers keep a reference to the phone.
struct Relay : Master {
  struct Phone {
    net::Link link;
    std::vector<Json> messages;
    // The push id that the relay gives in its answer to "hello". The number in rid is the player's
    // account and comes from the sign-in.
    std::string id;
    int rid = 0;
  };
  Phone a, b;

  // Waits for a message and reads the id from the newest one. A phone that connects a second time
  // must have its messages cleared first, or the old answer would end the wait at once.
  void connect(Phone& phone, const std::string& device) {
    phone.link = net::framed_tcp(server->address, server::port_of("PushRelay"), 5s);
    phone.link.on->data = [&phone](net::Bytes bytes) { phone.messages.push_back(Json::read(bytes)); };
    phone.link.send(Json(Json::Members{{"message", "hello"}, {"device", device}}).write());
    ASSERT_TRUE(until([&] { return !phone.messages.empty(); }));
    phone.id = phone.messages.back()["id"].text();
  }
  // The id must be registered after connecting, because the relay assigns it then. Clearing the
  // messages at the end removes the answer to "hello", so that a test finds only what follows.
  void sign_in_and_connect(Phone& phone, const std::string& device) {
    phone.rid = sign_in(device).Rid;
    connect(phone, device);
    ask(4, 28, phone.rid, write_proto(RequestUpdateOneSignalId{phone.id}));
    phone.messages.clear();
  }
  void post(Phone& from, const std::string& to, const std::string& text) {
    from.link.send(Json(Json::Members{{"message", "post"},
                                      {"number", 1},
                                      {"contents", Json::Members{{"en", text}}},
                                      {"include_player_ids", Json::List{to}}})
                       .write());
  }
  // Drops earlier messages and waits for the next one. A timeout gives "nothing", which matches
  // neither "posted" nor "refused" and so fails the comparison.
  std::string answer(Phone& from) {
    from.messages.clear();
    return until([&] { return !from.messages.empty(); }) ? from.messages[0]["message"].text() : "nothing";
  }
};

TEST_F(Relay, DeliversTextsAndRefusesForgedOnes) {
  sign_in_and_connect(a, "device-of-the-first-player");
  sign_in_and_connect(b, "device-of-the-second-one");
  // A text names its sender by account and push id together. The relay accepts this pair, and
  // refuses the two below that mix one phone's account with the other's id.
  const std::string own = std::to_string(a.rid) + "|" + a.id;
  auto& relay = *std::ranges::find_if(server->links, [](auto& link) { return link->name == "relay"; });
  auto& presence = dynamic_cast<server::RelayLink&>(*relay);
  EXPECT_TRUE(presence.is_connected(a.rid) && presence.is_connected(b.rid));
  ask(4, 33, a.rid, write_proto(RequestAddOrRemoveFriend{b.rid}));
  // Asks the server anew at each call, so the same lambda shows the status before and after the
  // friend's link is gone.
  const auto friend_status = [&] { return read<ProtoFriendList>(4, 35, a.rid).friends.at(0).InGameStatus; };
  EXPECT_EQ(friend_status(), "1") << "online, so an invitation is possible";

  post(a, b.id, " Your Friend : Storm wants to play|0|" + own + "|17$1|Storm");
  EXPECT_EQ(answer(a), "posted");
  ASSERT_TRUE(until([&] { return !b.messages.empty(); }));
  EXPECT_EQ(b.messages[0]["text"].text(), " Your Friend : Storm wants to play|0|" + own + "|17$1|Storm");

  for (const std::string& forged :
       {"1|" + std::to_string(b.rid) + "|" + a.id + "|17$1", "3|" + std::to_string(a.rid) + "|" + b.id + "|17$1",
        std::string("buy gold at example.com")}) {
    b.messages.clear();
    post(a, b.id, forged);
    EXPECT_EQ(answer(a), "refused") << forged;
    EXPECT_TRUE(b.messages.empty());
  }
  // Replacing the link drops the connection. The server notices that a little later, hence the
  // wait.
  b.link = {};
  EXPECT_TRUE(until([&] { return !presence.is_connected(b.rid); }));
  EXPECT_EQ(friend_status(), "0");
  // The sender's details are right this time, so the refusal is due to the receiver being away.
  post(a, b.id, "2|" + own + "|17$1");
  EXPECT_EQ(answer(a), "refused");
}

TEST_F(Relay, NobodyTakesAnInvitedFriendsPlace) {
  sign_in_and_connect(a, "device-of-the-first-player");
  sign_in_and_connect(b, "device-of-the-second-one");
  const int stranger = sign_in("device-of-the-third-player").Rid;
  const auto own = std::to_string(a.rid) + "|" + a.id;
  for (auto& [friend_id, match] : {std::pair{b.id, "17$1"}, std::pair{a.id, "18$1"}}) {  // and then somebody else
    post(a, friend_id, " Your Friend : Storm wants to play|0|" + own + "|" + match + "|Storm");
    EXPECT_EQ(answer(a), "posted");
  }
  auto& queue = server->find<server::MatchmakingLink>().matchmaking.queue;
  std::vector<int> players;
  // Replaces the queue's own handler, so the pairing is recorded here and goes no further.
  queue.on_pair = [&](auto& pair) { players = {pair.player.account, pair.opponent->account}; };
  const auto search = [&](int account, const std::string& match) {
    server::Search search{{}, account, match};
    auto& wishes = search.request.matchMakingInfo.emplace();
    wishes.tournamnetId = "7000";
    wishes.playingWithFriendMatchId = match;
    queue.search(search);
  };
  // The stranger searches first, and would be paired first if order alone counted. The invitation
  // posted for "17$1" reserves the match for the two friends.
  for (const int account : {stranger, b.rid, a.rid}) search(account, "17$1");
  ASSERT_TRUE(until([&] { return !players.empty(); }));
  EXPECT_THAT(players, ElementsAre(b.rid, a.rid));
  // No posted text has named this id, so the stranger may use it. The first player changes from
  // the friend to the stranger once the new pair is made.
  for (const int account : {stranger, a.rid}) search(account, "of a link");
  EXPECT_TRUE(until([&] { return players[0] == stranger; })) << "a link is for everybody who has it";
}

TEST_F(Relay, AFloodOfTextsStopsAtTheServer) {
  sign_in_and_connect(a, "device-of-the-first-player");
  sign_in_and_connect(b, "device-of-the-second-one");
  // The text is a proper one, so the limit on the number of texts is what holds it back, not the
  // check for forgeries.
  const Json text = Json::Members{{"en", "4|" + std::to_string(a.rid) + "|" + a.id + "|17$1"}};
  constexpr int texts = 100;
  for (int number = 1; number <= texts; ++number)
    a.link.send(Json(Json::Members{{"message", "post"},
                                   {"number", number},
                                   {"contents", text},
                                   {"include_player_ids", Json::List{b.id, b.id, b.id}}})
                    .write());
  // The sender gets one answer to each post, delivered or not. The receiver is named three times
  // in a post, so without a limit up to 300 texts could arrive, and fewer than 50 may.
  ASSERT_TRUE(until([&] { return a.messages.size() == texts; }));
  EXPECT_FALSE(b.messages.empty());
  EXPECT_LT(b.messages.size(), texts / 2);
  // One second is enough for the limit to let a text through again.
  world.step(1s);
  post(a, b.id, text["en"].text());
  EXPECT_EQ(answer(a), "posted");
}

TEST_F(Relay, ADeviceKeepsItsPushId) {
  connect(a, "device-of-the-first-player");
  connect(b, "device-of-the-second-one");
  const auto id = a.id;
  EXPECT_NE(id, b.id);
  start_server();
  // Without this, connect would take the id from the old answer and prove nothing about the
  // restarted server.
  a.messages.clear();
  connect(a, "device-of-the-first-player");
  EXPECT_EQ(a.id, id);
}

TEST_F(Relay, ADeviceReachesItsCurrentPlayer) {
  sign_in_and_connect(a, "device-of-the-first-player");
  const int player = sign_in("device-of-the-first-player", "mail@example.org").Rid;
  // Signing in without the mail address gives the device a guest account, so the earlier player is
  // no longer its current one.
  const int guest = sign_in("device-of-the-first-player").Rid, stranger = sign_in("another-device").Rid;
  ASSERT_NE(guest, player);
  auto& presence = server->find<server::RelayLink>();
  ask(4, 28, guest, write_proto(RequestUpdateOneSignalId{a.id}));
  // The stranger signed in on another device, so registering this push id must not make them
  // reachable through it.
  ask(4, 28, stranger, write_proto(RequestUpdateOneSignalId{a.id}));
  EXPECT_TRUE(presence.is_connected(guest)) << "the player signed in on this device, so friends can invite them";
  EXPECT_FALSE(presence.is_connected(player) || presence.is_connected(stranger));
}
