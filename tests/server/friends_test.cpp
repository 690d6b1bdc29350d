#include "server/master/friends.hpp"

#include "server/hub/link.hpp"
#include "server/matchmaking/link.hpp"
#include "tests/server/master.hpp"

namespace {

struct Friends : Master {
  int a = sign_in("one").Rid, b = sign_in("two").Rid, c = sign_in("three").Rid;

  GatewayResponse add(int rid, int other) { return ask(4, 33, rid, write_proto(RequestAddOrRemoveFriend{other})); }
  std::string error_of(const GatewayResponse& answer) { return answer.Status ? "" : answer.ErroMessage.value_or(""); }
  std::vector<int> friends_of(int rid) {
    std::vector<int> rids;
    for (auto& one : read<ProtoFriendList>(4, 35, rid).friends) rids.push_back(one.Rid);
    return rids;
  }
  std::string code_of(int rid) {
    return rt::read_json<GetRefferalCodeResponse>(ask(4, 29, rid).MessageString.value_or("")).referral_code;
  }
  std::string verify(int rid, const std::string& code) {
    return error_of(ask(4, 30, rid, write_proto(RequestVerifyReferralCode{code})));
  }
  ResponseOnDashboardOpen open_menu(int rid) {
    return read<ResponseOnDashboardOpen>(4, 104, rid,
                                         write_proto(RequestDashboardOpen{3, "push-" + std::to_string(rid)}));
  }
};

TEST_F(Friends, AppearInBothListsAndLeaveBoth) {
  const auto added = add(a, b);
  ASSERT_TRUE(added.Status);
  const auto one = rt::read_json<records::Friend>(added.MessageString.value_or(""));
  EXPECT_EQ(one.rID, b);
  EXPECT_EQ(one.in_game_status, "0") << "the friend's game isn't connected";
  EXPECT_THAT(friends_of(b), ElementsAre(a));
  server::run_order(*server, "account " + std::to_string(b) + " items=4,2,0,0,7");
  const auto friends = read<ProtoFriendList>(4, 35, a).friends;
  ASSERT_EQ(friends.size(), 1u);
  EXPECT_EQ(friends[0].Rid, b);
  EXPECT_EQ((std::pair{friends[0].JerseyId, friends[0].EmblemId}), (std::pair{4, 7})) << "the current outfit";
  start_server();  // restarts the server
  EXPECT_THAT(friends_of(b), ElementsAre(a));
  EXPECT_TRUE(ask(4, 34, b, write_proto(RequestAddOrRemoveFriend{a})).Status);
  EXPECT_THAT(friends_of(a), testing::IsEmpty());
  EXPECT_FALSE(ask(4, 34, b, write_proto(RequestAddOrRemoveFriend{a})).Status);
}

TEST_F(Friends, SeeWhatPossibleOpponentsAreDoing) {
  const auto likeliest_opponent = [&] {
    const auto one = server::likeliest_opponent(*server, a);
    return std::pair(one.name, one.does);
  };
  friends_of(a);
  EXPECT_EQ(likeliest_opponent(), std::pair(std::string(), int(PossibleOpponent::none))) << "nobody but the player";
  auto newcomer = net::framed_tcp(server->address, server::port_of("PushRelay"), 5s);
  newcomer.send(R"({"message":"hello","device":"0123456789abcdef"})");
  EXPECT_TRUE(until([&] { return likeliest_opponent() == std::pair(std::string(), int(PossibleOpponent::in_match)); }))
      << "a player has no account before the tutorial ends";
  friends_of(b);
  const auto name = server->accounts.name(b);
  EXPECT_EQ(likeliest_opponent(), std::pair(name, int(PossibleOpponent::in_match))) << "or is in the tutorial";
  open_menu(b);
  EXPECT_EQ(likeliest_opponent(), std::pair(name, int(PossibleOpponent::idle)));
  server::Search search{{}, b, "search"};
  search.request.matchMakingInfo.emplace();
  server->find<server::MatchmakingLink>().matchmaking.queue.search(search);
  EXPECT_EQ(likeliest_opponent(), std::pair(name, int(PossibleOpponent::searching)));
  EXPECT_EQ(rt::read_json<records::Friend>(add(a, b).MessageString.value_or("")).in_game_status, "2")
      << "a friend who searches can't be invited";
  friends_of(b);
  server->find<server::MatchmakingLink>().matchmaking.queue.remove(b, "search");
  auto& match = server->find<server::HubLink>().hub.open_room({"b", b}, {"c", c}, 3);
  match.first_join("b");
  EXPECT_EQ(likeliest_opponent(), std::pair(name, int(PossibleOpponent::in_match)));
  EXPECT_EQ(read<ProtoFriendList>(4, 35, a).friends.at(0).InGameStatus.value_or(""), "2");
  EXPECT_EQ(rt::read_json<CurrentFriendOnlineListResponse>(open_menu(a).OnlineString.value_or("")).maxNumber, 0)
      << "a friend in a match can't be invited";
  match.abort();
  open_menu(b);
  EXPECT_EQ(likeliest_opponent(), std::pair(name, int(PossibleOpponent::idle)))
      << "an invitation is possible as soon as the match is over";
  open_menu(c);
  const auto phone_of_c = std::exchange(phone, {});
  connect();
  friends_of(b);
  server->find<server::MatchmakingLink>().matchmaking.queue.search(search);
  EXPECT_EQ(likeliest_opponent(), std::pair(name, int(PossibleOpponent::searching))) << "the third is only idle";
}

TEST_F(Friends, SomePlayersCannotBeAdded) {
  add(a, b);
  const struct {
    int rid;
    const char* error;
  } cases[]{{a, "E1001"}, {-1, "E1001"}, {999, "E1001"}, {b, "E1002"}};
  for (auto& one : cases) EXPECT_EQ(error_of(add(a, one.rid)), one.error) << one.rid;
  for (int i = 0; i < 49; ++i) ASSERT_EQ(error_of(add(a, sign_in("more" + std::to_string(i)).Rid)), "");
  EXPECT_EQ(error_of(add(a, c)), "E1005");
  EXPECT_EQ(error_of(add(c, a)), "E1005") << "the other's list is full";
  EXPECT_EQ(verify(c, code_of(a)), "E1005");
}

TEST_F(Friends, AReferralCodeWorksOnceAndRewardsBothPlayers) {
  const std::string code = code_of(a);
  EXPECT_EQ(verify(a, code), "E1003") << "the player's own code";
  EXPECT_EQ(verify(b, "NOBODY"), "E1003");
  const auto gems = [&](int rid) {
    return server->accounts.db.scalar<int>("SELECT gems FROM balances WHERE rid = ?", rid);
  };
  EXPECT_EQ(verify(b, code), "");
  EXPECT_EQ(gems(a), 100);
  EXPECT_EQ(gems(b), 100);
  EXPECT_THAT(friends_of(a), ElementsAre(b));
  EXPECT_EQ(verify(b, code_of(c)), "E1006");
  EXPECT_EQ(verify(b, code), "E1006") << "this error comes before that for an existing friend";
  add(c, a);
  EXPECT_EQ(verify(c, code), "E1004");

  const auto dashboard = open_menu(a);
  EXPECT_TRUE(dashboard.GotReward);
  const auto now = rt::read_json<ReferralCodeStats>(dashboard.RefferalCodeStats.value_or(""));
  const auto before = rt::read_json<ReferralCodeStats>(dashboard.OldRefferalCodeStats.value_or(""));
  ASSERT_EQ(now.referred_rids.size(), 1u);
  EXPECT_EQ(now.referred_rids[0].reward_collected, 1);
  EXPECT_EQ(before.referred_rids.at(0).reward_collected, 0);
  EXPECT_FALSE(open_menu(a).GotReward);
}

TEST_F(Friends, MoreReferralsBringAJerseyThenShoes) {
  const auto reward_items = [&] {
    return server->accounts.db.scalar<std::string>(
        "SELECT coalesce(group_concat(category, ' '), '') FROM (SELECT category FROM items WHERE rid = ? AND item = 3 "
        "ORDER BY category)",
        a);
  };
  const std::string code = code_of(a);
  for (const auto& [friend_rid, expected_items] :
       {std::pair{b, ""}, {c, "Jersey"}, {sign_in("four").Rid, "Jersey Shoes"}}) {
    EXPECT_EQ(verify(friend_rid, code), "");
    EXPECT_EQ(reward_items(), expected_items);
  }
}

TEST_F(Friends, LinkedNetworksAddFriendsAndPictures) {
  ask(4, 40, a, write_proto(ProtoFBIdUpdateRequest{"nA"}));
  ask(4, 40, b, write_proto(ProtoFBIdUpdateRequest{"nB"}));
  std::vector<std::string> friend_ids(5000, "10000000000000000");  // most of them don't play this game
  friend_ids.push_back("nA");
  ask(4, 39, b, write_proto(ProtoFBInfoUpdateRequest{friend_ids}));
  const auto list = read<ProtoFriendList>(4, 35, a).friends;
  ASSERT_EQ(list.size(), 1u);
  EXPECT_EQ(list[0].Medium, 1);
  EXPECT_EQ(list[0].FbId, "nB");
  EXPECT_FALSE(ask(4, 42, a, write_proto(ProfilePictureUpdateRequest{b, "abcd"})).Status);
  const std::string largest(400'000, 'a');
  EXPECT_TRUE(ask(4, 42, b, write_proto(ProfilePictureUpdateRequest{b, largest})).Status);
  EXPECT_EQ(ask(4, 41, a, write_proto(FriendOrOnlineListOrProfilePicReq{b})).MessageString, largest);

  server::run_order(*server, "account " + std::to_string(b) + " career=TotalMatchPlayed:1");
  auto& accounts = server->accounts;
  for (int i = 0; i < 210; ++i) {
    const int fake_account = accounts.sign_in("invented " + std::to_string(i), "", server->utc());
    EXPECT_TRUE(ask(4, 42, fake_account, write_proto(ProfilePictureUpdateRequest{fake_account, "abcd"})).Status);
  }
  EXPECT_EQ(accounts.db.scalar<int>("SELECT count(*) FROM pictures"), 200) << "or pictures would fill the disk";
  EXPECT_EQ(ask(4, 41, a, write_proto(FriendOrOnlineListOrProfilePicReq{b})).MessageString, largest);
}

TEST_F(Friends, AnInviteLinkExpiresAfterUseOrReplacement) {
  const auto new_invite_link = [&] {
    return read<ProtoRegisterPlayWithFriend>(4, 97, a, write_proto(PlayWithFriend{std::to_string(a)}))
        .MatchId.value_or("");
  };
  const auto can_open_link = [&](const std::string& id) {
    return ask(4, 98, b, write_proto(PlayWithFriend{id})).Status;
  };
  const auto first = new_invite_link();
  EXPECT_EQ(first.find_first_of("/&"), first.npos);
  EXPECT_TRUE(can_open_link(first));
  const auto second = new_invite_link();
  EXPECT_FALSE(can_open_link(first));
  EXPECT_TRUE(can_open_link(second));
  EXPECT_FALSE(can_open_link(""));
  for (const int rid : {a, b}) {
    server::Search search{{}, rid, "search"};
    auto& match_info = search.request.matchMakingInfo.emplace();
    match_info.tournamnetId = "7000";
    match_info.playingWithFriendMatchId = second;
    search.request.teamConfiguration.emplace();
    search.request.protoPlayerShortInfo.emplace();
    server->find<server::MatchmakingLink>().matchmaking.queue.search(std::move(search));
  }
  server->step();
  EXPECT_FALSE(can_open_link(second)) << "or a player who taps it again would wait alone";
}

}  // namespace
