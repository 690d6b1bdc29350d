// Phones talk to the matchmaking and game servers in raw frames.
#include <gmock/gmock.h>

#include <list>

#include "records/hub.hpp"
#include "server/hub/hub.hpp"
#include "server/matchmaking/matchmaking.hpp"

using namespace server;
using namespace records;
using testing::ElementsAre;

namespace {

RequestConnectMatchMakingServer request(std::string friends = "") {
  RequestConnectMatchMakingServer request;
  auto& match_info = request.matchMakingInfo.emplace();
  match_info.tournamnetId = "5000";
  match_info.playingWithFriendMatchId = friends;
  request.teamConfiguration = bot_teams().front().side;
  request.selectedId = {3, 99};
  request.protoPlayerShortInfo.emplace().name = "Ann";
  request.protoPlayerShortInfo->trophy = "0";
  return request;
}
RequestConnectMatchMakingServer return_request() {
  auto result = request();
  result.isFreshGame = "0";
  return result;
}

struct Links : testing::Test {
  Hub hub;
  Matchmaking matchmaking;
  double now = 0;

  struct Phone {
    Matchmaking::Phone search;
    Hub::ClientStream stream;
    std::vector<MessageReciveMatchMakingServer> matchmaking_messages;
    std::vector<Bytes> hub_messages;
    int call_count = 0;
    bool replaced = false;
  };
  std::map<int, Phone> phones;
  std::list<Hub::ClientStream> other_streams;
  int replaced_streams = 0;  // of these

  Links() {
    matchmaking.find_player = [](int account) -> std::optional<Matchmaking::Player> {
      if (account == 99) return {};
      return Matchmaking::Player{"Player " + std::to_string(account), [](int) { return true; }, {100 + account}};
    };
    matchmaking.return_as_master = [this](auto& player, bool is_joining) {
      return hub.return_as_master(player, is_joining);
    };
    matchmaking.open_room = [this](auto master, auto other) { hub.open_room(master, other, 3); };
    matchmaking.is_playing = [this](int account) { return hub.is_playing(account); };
    matchmaking.expect_player = [this](auto& player, bool is_informed) { hub.expect_player(player, is_informed); };
    matchmaking.match_state = [this](auto& player) { return hub.state(player); };
  }
  Phone& phone(int account) {
    auto& result = phones[account];
    result.search.server_address = "10.0.0." + std::to_string(account);
    result.search.send = [&](Bytes frame) {
      EXPECT_LE(frame->size(), 2048u);
      result.matchmaking_messages.push_back(*read_proto<MessageReciveMatchMakingServer>(frame));
    };
    result.stream.send = [&](Bytes frame) { result.hub_messages.push_back(frame); };
    result.stream.close = [&] { result.replaced = true; };
    result.stream.address = result.search.client_address = result.search.server_address;
    return result;
  }
  Phone& search(int account, const RequestConnectMatchMakingServer& wanted = request()) {
    auto& searcher = phone(account);
    matchmaking.on_frame(searcher.search,
                         write_proto(MessageSendMatchMakingServer{"1", std::to_string(account),
                                                                  "s" + std::to_string(account), write_proto(wanted)}));
    return searcher;
  }
  // Restarts the game, and returns the match that it leads to.
  std::string restart_and_search(int account, const RequestConnectMatchMakingServer& wanted = request()) {
    auto& searcher = phones.at(account);
    matchmaking.on_close(searcher.search);
    searcher.matchmaking_messages.clear();
    searcher.hub_messages.clear();
    searcher.search.session.clear();
    search(account, wanted);
    matchmaking.advance_to(now += 1);
    return confirmation(searcher).Ms;
  }
  ResponseConnectMatchMakingServer confirmation(const Phone& phone) {
    std::string bytes;
    for (auto& message : phone.matchmaking_messages)
      if (message.eventid == "5") bytes += message.message.value_or("");
    return read_proto<ResponseConnectMatchMakingServer>(bytes).value_or(ResponseConnectMatchMakingServer());
  }
  // Calls the hub, and returns the reply or the error status.
  std::pair<std::optional<MessageResponse>, int> call(Phone& phone, const char* method, MessageRequest message) {
    const std::size_t before = phone.hub_messages.size();
    hub.on_frame(phone.stream, write_pack(HubCall<MessageRequest>{++phone.call_count, method_id(method), message}));
    const auto& reply = phone.hub_messages.at(before);
    const auto head = read_header(reply);
    EXPECT_EQ(head->id, phone.call_count) << "the reply comes first";
    if (head->kind == HubHeader::error) return {{}, read_pack<HubError>(reply)->status};
    return {read_pack<HubCall<std::optional<MessageResponse>>>(reply)->argument, 0};
  }
  bool can_join_from_new_link(const Phone& player, const std::string& address,
                              const std::string& key = "") {  // from another link
    bool answered = false;
    other_streams.push_back({[&](Bytes) { answered = true; }, [this] { ++replaced_streams; }, {}, address, key});
    hub.on_frame(other_streams.back(),
                 write_pack(HubCall<MessageRequest>{1, method_id("JoinAsync"), message_from(player, 2)}));
    other_streams.back().send = [](Bytes) {};
    return answered;
  }
  void run_for(int seconds) {
    while (seconds-- > 0) hub.advance_to(now += 1);
  }
  std::vector<Phone*> pair_players(const RequestConnectMatchMakingServer& second_request = request()) {
    auto *one = &search(1), *other = &search(2, second_request);
    matchmaking.advance_to(now);
    return {one, other};
  }
  std::vector<Phone*> start_match() {
    const auto pair = pair_players();
    for (auto* phone : pair) call(*phone, "FirstTimeJoinAsync", message_from(*phone));
    for (auto* phone : pair)
      call(*phone, "SendMessageReadyDeliveryAsync", message_from(*phone, 4, write_proto(RequestReadyDelivery())));
    return pair;
  }
  static std::string announced_winner(const Phone& phone) {  // according to the last message
    const auto broadcast = read_pack<HubBroadcast<MessageResponse>>(phone.hub_messages.back());
    EXPECT_EQ(broadcast->method, method_id("OnMatchCompleteSpecial"));
    return read_proto<MessageListOfString>(broadcast->argument.MessageByte)->msg.at(0);
  }
  MessageRequest message_from(const Phone& phone, int code = 0, Bytes bytes = {}) {
    const auto match = confirmation(phone);
    const bool master = match.isPlayerisMaster == "1";
    return {code, match.Ms, master ? match.Ms : match.OpponentMs, bytes, "", true, 45, 0};
  }
};

TEST_F(Links, ADisconnectEndsTheSearch) {
  auto& phone = search(1).search;
  matchmaking.on_frame(phone, write_proto(MessageSendMatchMakingServer{"1", "2", "s", write_proto(request())}));
  EXPECT_EQ(matchmaking.queue.waiting().size(), 1u) << "as the account that the phone named last";
  matchmaking.on_close(phone);
  EXPECT_TRUE(matchmaking.queue.waiting().empty());
}

TEST_F(Links, TwoSearchersGetMatchingConfirmations) {
  auto second_request = request();
  second_request.selectedId = {5};
  second_request.teamConfiguration = bot_teams().at(1).side;
  auto phones = pair_players(second_request);
  const auto one = confirmation(*phones[0]), other = confirmation(*phones[1]);
  EXPECT_EQ(phones[0]->matchmaking_messages[0].status, "1");
  EXPECT_EQ(one.Ms, other.OpponentMs);
  EXPECT_EQ(one.OpponentMs, other.Ms);
  EXPECT_NE(one.isPlayerisMaster, other.isPlayerisMaster);
  EXPECT_EQ(one.rid, "1");
  EXPECT_EQ(one.opponentRid, "2");
  EXPECT_EQ(one.desiredIpandPort, "10.0.0.1|5000");
  EXPECT_EQ(other.desiredIpandPort, "10.0.0.2|5000");
  EXPECT_EQ(one.matchFix, "-1");
  EXPECT_EQ(one.protoPlayerShortInfoList.at(1).trophy, "102") << "from the account, not from the phone";
  EXPECT_EQ(one.protoPlayerShortInfoList.at(1).name, "Player 2");
  EXPECT_THAT(one.selectedId, ElementsAre(5, 0, 0, 0, 0)) << "each gets the other's outfit";
  EXPECT_THAT(other.selectedId, ElementsAre(3, 0, 0, 0, 0)) << "there are no shoes 99";
  EXPECT_EQ(one.teamConfiguration.tmChar, bot_teams().at(1).side.tmChar) << "and the other's characters";
}

TEST_F(Links, ALateRetryFindsNoSecondOpponent) {
  auto phones = pair_players();
  const std::size_t messages_before = phones[0]->matchmaking_messages.size();
  EXPECT_EQ(search(1).matchmaking_messages.back().eventid, "2");
  auto& third = search(3);
  matchmaking.advance_to(now += 1);
  EXPECT_EQ(phones[0]->matchmaking_messages.size(), messages_before + 1);
  EXPECT_EQ(third.matchmaking_messages.size(), 1u) << "the others are already in a match";
}

TEST_F(Links, ARestartedGameReturnsToItsMatch) {
  const auto phones = pair_players();
  const auto match = confirmation(*phones[0]).Ms;
  for (auto* phone : phones) call(*phone, "FirstTimeJoinAsync", message_from(*phone));
  EXPECT_FALSE(matchmaking.has_match_to_return_to(1));
  hub.on_client_restart(1, "");  // before the server notices the lost connection
  EXPECT_TRUE(phones[0]->replaced);
  EXPECT_TRUE(matchmaking.has_match_to_return_to(1)) << "a restarted game leads back to the match";
  hub.on_close(phones[0]->stream);
  matchmaking.on_close(phones[0]->search);
  phones[0]->matchmaking_messages.clear();
  phones[0]->search.session.clear();
  search(1);
  search(3);
  matchmaking.advance_to(now += 1);
  EXPECT_EQ(confirmation(*phones[0]).Ms, match);
  EXPECT_EQ(phone(3).matchmaking_messages.size(), 1u) << "player 3 waits for another opponent";
}

TEST_F(Links, ARestartedGameIsNotReadyYet) {
  const auto phones = pair_players();
  auto &one = *phones[0], &other = *phones[1];
  for (auto* phone : phones) call(*phone, "FirstTimeJoinAsync", message_from(*phone));
  const auto get_ready = [this](Phone& phone) {
    call(phone, "SendMessageReadyDeliveryAsync", message_from(phone, 4, write_proto(RequestReadyDelivery())));
  };
  get_ready(one);
  hub.on_close(one.stream);
  hub.on_client_restart(1, "");
  call(one, "JoinAsync", message_from(one, 2));  // its first message got lost
  get_ready(other);
  EXPECT_FALSE(hub.rooms()[0]->has_begun()) << "the match scene would miss the start of the ball, and wait forever";
  get_ready(one);
  EXPECT_TRUE(hub.rooms()[0]->has_begun());
}

// The link breaks just as the opponent is announced.
TEST_F(Links, AMissedConfirmationIsSentAgain) {
  auto theirs = request("theirs");
  theirs.matchMakingInfo->tournamnetId = "7000";
  for (const auto& wanted : {request(), theirs}) {
    auto &one = search(1, wanted), &other = search(2, wanted);
    matchmaking.advance_to(now += 1);
    const auto match = confirmation(one).Ms;
    EXPECT_EQ(restart_and_search(1, wanted), match) << "the opponent is joining, too";
    call(other, "FirstTimeJoinAsync", message_from(other));
    EXPECT_EQ(restart_and_search(1, wanted), match);
    one.matchmaking_messages.clear();
    matchmaking.on_frame(one.search, write_proto(MessageSendMatchMakingServer{"3", "1", "s1", {}}));
    EXPECT_EQ(confirmation(one).Ms, match) << "still searching";
    auto another = theirs;
    another.matchMakingInfo->playingWithFriendMatchId = "another friend's";
    EXPECT_NE(restart_and_search(1, another), match) << "the player has agreed on another match since";
    for (const double end = now + 46; now < end;) hub.advance_to(now += 1);
    EXPECT_NE(restart_and_search(1, wanted), match) << "the opponent has stopped waiting";
    for (auto* phone : {&one, &other}) {
      matchmaking.on_close(phone->search);
      hub.on_close(phone->stream);
      phone->matchmaking_messages.clear();
      phone->search.session.clear();
      phone->stream = {phone->stream.send, phone->stream.close};
    }
  }
}

// The player leaves the search just as an opponent is found.
TEST_F(Links, ANewSearchReturnsOnlyToTheSameKindOfMatch) {
  const auto ordinary = request();
  auto country = ordinary, arena = ordinary, side = ordinary;
  country.matchMakingInfo->tournamnetId = "7001";
  country.matchMakingInfo->countryModeTeamInfo = "IN|PK";
  arena.matchMakingInfo->currentPlayingXpLevel = "2";
  side.teamConfiguration = bot_teams().at(1).side;  // its price differs, and the opponent hasn't seen it
  for (auto& [what, wanted, returns_to_match] : {std::tuple{"the same again", &ordinary, true},
                                                 {"against another country", &country, false},
                                                 {"in another arena", &arena, false},
                                                 {"with other characters", &side, false}}) {
    SCOPED_TRACE(what);
    phones.clear();
    auto &one = search(1), &other = search(2);
    matchmaking.advance_to(now += 1);
    const auto match = confirmation(one).Ms;
    call(other, "FirstTimeJoinAsync", message_from(other));
    EXPECT_EQ(restart_and_search(1, *wanted) == match, returns_to_match);
    EXPECT_EQ(matchmaking.queue.waiting().size(), returns_to_match ? 0u : 1u);
    for (auto* phone : {&one, &other}) {
      matchmaking.on_close(phone->search);
      hub.on_close(phone->stream);
    }
    run_for(60);
  }
}

TEST_F(Links, TheWaitIsShortIfTheOpponentLeftTheSearch) {
  enum Action { left, searched_again, joined_and_left };
  struct {
    const char* name;
    bool knows_match;  // of the match, before the link of the search ends
    Action next_step;
    int wait_seconds;  // that the opponent waits
  } cases[] = {{"the player left", false, left, 10},
               {"the link broke just then", false, searched_again, 45},
               {"the player was joining the match", true, left, 45},
               {"only the player's message got lost", false, joined_and_left, 45}};
  int account = 10;
  for (auto& row : cases) {
    SCOPED_TRACE(row.name);
    const int player = ++account;
    auto &one = search(player), &other = search(++account);
    matchmaking.advance_to(now);
    call(other, "FirstTimeJoinAsync", message_from(other));
    if (row.knows_match) matchmaking.on_frame(one.search, write_proto(MessageSendMatchMakingServer{"7", "", "", {}}));
    const double pairing_time = now;
    row.next_step == searched_again ? void(restart_and_search(player)) : matchmaking.on_close(one.search);
    if (row.next_step == joined_and_left) {
      call(one, "FirstTimeJoinAsync", message_from(one));
      hub.on_close(one.stream);
    }
    EXPECT_EQ(matchmaking.has_match_to_return_to(player), row.wait_seconds > 10)
        << "a restart leads only to a match that the player wants";
    const auto& match = *hub.room_of(confirmation(other).Ms);
    run_for(row.wait_seconds - 1 - int(now - pairing_time));
    EXPECT_FALSE(match.result());
    run_for(1);
    EXPECT_TRUE(match.result());
    EXPECT_EQ(announced_winner(other), nobody_won);
  }
}

TEST_F(Links, ALateRestartGetsTheDefeat) {
  const auto phones = start_match();
  auto &one = *phones[0], &other = *phones[1];
  const auto match = confirmation(one).Ms;
  const std::string other_wins = confirmation(other).isPlayerisMaster == "1" ? "0" : "1";
  hub.on_close(one.stream);
  matchmaking.on_close(one.search);
  run_for(38);
  ASSERT_TRUE(matchmaking.has_match_to_return_to(1));
  run_for(28);
  hub.on_close(other.stream);  // the winner has seen the result
  restart_and_search(1, return_request());
  one.matchmaking_messages.clear();  // that message was lost
  matchmaking.on_frame(one.search, write_proto(MessageSendMatchMakingServer{"3", "1", "s1", {}}));
  ASSERT_EQ(confirmation(one).Ms, match);
  call(one, "FirstTimeJoinAsync", message_from(one));
  call(one, "SendMessageReadyDeliveryAsync", message_from(one, 4, write_proto(RequestReadyDelivery())));
  EXPECT_EQ(announced_winner(one), other_wins);
  hub.on_close(one.stream);
  restart_and_search(1);
  EXPECT_EQ(matchmaking.queue.waiting().size(), 1u) << "the next search is for a new match";
  matchmaking.on_close(one.search);
  run_for(61);
  restart_and_search(1, return_request());
  EXPECT_TRUE(matchmaking.queue.waiting().empty()) << "the game didn't ask for a new match";
  EXPECT_EQ(one.matchmaking_messages.back().status, "0");
}

TEST_F(Links, ARestartedGameReturnsToItsBotMatch) {
  auto& one = search(1);
  for (int i = 0; i < 60; ++i) matchmaking.advance_to(now += 1);
  const auto match = confirmation(one).Ms;
  ASSERT_EQ(confirmation(one).botMode, "1");
  const auto bot = std::ranges::find(bot_teams(), confirmation(one).botteamId.value_or(""), &BotTeam::id);
  EXPECT_EQ(confirmation(one).protoPlayerShortInfoList.at(1).trophy, std::to_string(bot->trophies))
      << "a victory is worth the bot's trophies";
  call(one, "FirstTimeJoinAsync", message_from(one));
  EXPECT_FALSE(matchmaking.has_match_to_return_to(1));
  hub.on_close(one.stream);
  matchmaking.on_close(one.search);
  run_for(40);
  EXPECT_TRUE(matchmaking.has_match_to_return_to(1));
  EXPECT_EQ(restart_and_search(1, return_request()), match);

  auto& bot_opponent_phone = search(2);
  for (int i = 0; i < 60; ++i) matchmaking.advance_to(now += 1);
  ASSERT_EQ(confirmation(bot_opponent_phone).botMode, "1");
  matchmaking.on_close(bot_opponent_phone.search);
  EXPECT_FALSE(matchmaking.has_match_to_return_to(2)) << "the player left the search, and knows of no match";
}

TEST_F(Links, OnlyTimeWhileTheServerRunsCounts) {
  const auto phones = start_match();
  auto &one = *phones[0], &other = *phones[1];
  hub.on_close(one.stream);
  run_for(30);
  hub.advance_to(now += 3600);
  run_for(9);
  EXPECT_TRUE(matchmaking.has_match_to_return_to(1)) << "some seconds are left";
  EXPECT_TRUE(call(one, "JoinAsync", message_from(one)).first->Status);

  run_for(20);
  hub.on_close(one.stream);
  run_for(46);
  hub.on_close(other.stream);
  run_for(3600);
  EXPECT_TRUE(matchmaking.has_match_to_return_to(1)) << "a restart leads to the result";
  run_for(4 * 3600);
  ASSERT_TRUE(hub.rooms().empty());
  const auto reply = call(one, "JoinAsync", message_from(one)).first;
  EXPECT_TRUE(reply->Status);
  EXPECT_TRUE(read_proto<ResponseJoinGame>(reply->MessageByte)->OpponentCame) << "or the game would wait for them";
  EXPECT_EQ(announced_winner(one), confirmation(other).isPlayerisMaster == "1" ? "0" : "1");
}

TEST_F(Links, ALinkLostWhileTheServerSleptCostsNoMatch) {
  const auto phones = start_match();
  hub.advance_to(now += 60);
  hub.on_close(phones[0]->stream);  // the server notices only now
  run_for(46);
  EXPECT_EQ(announced_winner(*phones[1]), nobody_won);
}

// The restarted phone names the room after the current master, the other phone after the first one.
TEST_F(Links, ARestartedGameReturnsToItsRematch) {
  const auto phones = pair_players();
  auto &one = *phones[0], &other = *phones[1];
  const auto before = message_from(other);
  for (auto* phone : phones) call(*phone, "FirstTimeJoinAsync", message_from(*phone));
  hub.abort_matches();
  call(one, "SendMessagePlayRematch", message_from(one));
  call(other, "SendMessageRematchConfomation", message_from(other));
  for (auto* phone : phones) call(*phone, "SendMessageConnectReMatch", message_from(*phone));
  hub.on_close(one.stream);
  matchmaking.on_close(one.search);
  ASSERT_TRUE(matchmaking.has_match_to_return_to(1));
  const auto master = confirmation(one).isPlayerisMaster;
  restart_and_search(1);
  EXPECT_NE(confirmation(one).isPlayerisMaster, master);
  EXPECT_TRUE(call(one, "FirstTimeJoinAsync", message_from(one)).first->Status);
  hub.on_close(other.stream);
  EXPECT_TRUE(call(other, "JoinAsync", before).first->Status);
}

TEST_F(Links, RemembersWhetherTheMatchIsWithAFriend) {  // a return to such a match has no stake
  auto friends = request("theirs");
  friends.matchMakingInfo->tournamnetId = "7000";
  for (const bool with_friend : {true, false}) {
    for (int account : {1, 2}) {
      phone(account).search.session.clear();  // a new search
      search(account, with_friend ? friends : request());
    }
    matchmaking.advance_to(now += 1);
    EXPECT_EQ(matchmaking.is_friends_match(1), with_friend);
  }
}

TEST_F(Links, SplitsLongConfirmations) {
  matchmaking.max_piece_bytes = 100;
  auto phones = pair_players();
  EXPECT_GT(phones[0]->matchmaking_messages.size(), 3u);
  EXPECT_EQ(phones[0]->matchmaking_messages[1].status, "-1");
  EXPECT_EQ(phones[0]->matchmaking_messages.back().status, "1");
  EXPECT_EQ(confirmation(*phones[0]).rid, "1");
}

TEST_F(Links, RefusesSearchesWithoutAccountOrValidTeam) {
  EXPECT_EQ(search(99).matchmaking_messages.back().status, "0");
  auto twice = request();
  twice.teamConfiguration->tmChar[0] = twice.teamConfiguration->tmChar[1];
  EXPECT_EQ(search(3, twice).matchmaking_messages.back().status, "0");
  EXPECT_EQ(search(4, {}).matchmaking_messages.back().status, "0");
  matchmaking.advance_to(now += 100);
  for (auto& [account, phone] : phones) EXPECT_EQ(phone.matchmaking_messages.size(), 1u);
}

TEST_F(Links, PlayersCanJoinOnlyTheirOwnMatch) {
  auto phones = pair_players();
  auto &one = *phones[0], &other = *phones[1];
  auto wrong = message_from(one, 1);
  wrong.UserId = "somebody";
  EXPECT_FALSE(call(one, "FirstTimeJoinAsync", wrong).first->Status);
  EXPECT_EQ(call(one, "SendMessageReadyDeliveryAsync", message_from(one, 4)).second, 7) << "not joined yet";

  auto reply = call(one, "FirstTimeJoinAsync", message_from(one, 1)).first;
  EXPECT_TRUE(reply->Status);
  const auto one_joined = read_proto<ResponseJoinGame>(reply->MessageByte),
             other_joined =
                 read_proto<ResponseJoinGame>(call(other, "JoinAsync", message_from(other, 2)).first->MessageByte);
  EXPECT_FALSE(one_joined->OpponentCame);
  EXPECT_TRUE(other_joined->OpponentCame);
  EXPECT_EQ(one_joined->IsPlayerIsMaster, one_joined->MasterId == one_joined->UserId);
  EXPECT_NE(one_joined->IsPlayerIsMaster, other_joined->IsPlayerIsMaster);
  EXPECT_EQ(read_header(one.hub_messages.back())->method, method_id("OnJoin"));
  EXPECT_EQ(call(one, "LeaveAsync", message_from(other, 3)).second, 7) << "in the opponent's name";

  Hub::ClientStream second{[&](Bytes frame) { one.hub_messages.push_back(frame); }, [] {}, {}, one.stream.address};
  std::swap(one.stream, second);
  hub.on_close(second);  // the hub doesn't know this link
  EXPECT_TRUE(hub.is_playing(1));
  EXPECT_TRUE(call(one, "JoinAsync", message_from(one, 2)).first->Status);
}

TEST_F(Links, OnlyTheOwnersKeyTakesASeat) {
  hub.key_of = [](int account) { return "key " + std::to_string(account); };
  phones[1].stream.key = "key 1";
  auto& one = *start_match()[0];
  const std::string &player_address = one.stream.address, new_address = "10.0.0.77";
  for (auto* key : {"", "key 2", "key"})
    EXPECT_FALSE(can_join_from_new_link(one, player_address, key)) << "the same address, but the key " << key;
  hub.on_close(one.stream);
  EXPECT_FALSE(can_join_from_new_link(one, new_address, "key 2")) << "the opponent may have two addresses";
  EXPECT_TRUE(can_join_from_new_link(one, new_address, "key 1"));
  EXPECT_TRUE(can_join_from_new_link(one, phones[2].stream.address, "key 1"))
      << "the player has moved there, and the old link isn't closed yet";
}

// The opponent knows both match ids, and may join first.
TEST_F(Links, TheOpponentCannotTakeTheSeatFirst) {
  hub.key_of = [](int account) { return "key " + std::to_string(account); };
  const auto& one = *pair_players()[0];
  for (const auto& address : {phones[2].stream.address, one.stream.address, std::string("10.0.0.77")})
    EXPECT_FALSE(can_join_from_new_link(one, address, "key 2")) << address;
  EXPECT_TRUE(can_join_from_new_link(one, "10.0.0.77", "key 1"));
}

// Otherwise the opponent could play a rematch in the player's name, and lose it.
TEST_F(Links, TheOpponentCannotTakeTheSeatAfterARestart) {
  const auto& one = *start_match()[0];
  hub.abort_matches();
  const auto match = hub.rooms()[0]->finished_match();
  hub = {};
  hub.key_of = [](int account) { return "key " + std::to_string(account); };
  hub.restore_match(match);
  EXPECT_FALSE(can_join_from_new_link(one, phones[2].stream.address, "key 2"));
  EXPECT_TRUE(can_join_from_new_link(one, one.stream.address, "key 1"));
}

TEST_F(Links, ASecondWindowCannotStartAnotherMatch) {
  auto& one = *start_match()[0];
  Phone window;
  window.search.send = [&](Bytes frame) {
    window.matchmaking_messages.push_back(*read_proto<MessageReciveMatchMakingServer>(frame));
  };
  const auto can_search = [&](const std::string& session) {
    matchmaking.on_frame(window.search,
                         write_proto(MessageSendMatchMakingServer{"1", "1", session, write_proto(request())}));
    return window.matchmaking_messages.back().status == "1";
  };
  EXPECT_FALSE(can_search("a"));
  hub.on_close(one.stream);
  EXPECT_TRUE(can_search("b"));
  matchmaking.advance_to(now += 1);
  EXPECT_EQ(confirmation(window).Ms, confirmation(one).Ms) << "it leads to the match that still runs";
  matchmaking.on_close(window.search);
}

TEST_F(Links, ForgetsAMatchThatEndedBeforeItsFirstBall) {
  auto& one = *pair_players()[0];
  call(one, "FirstTimeJoinAsync", message_from(one));
  hub.on_close(one.stream);
  run_for(10);
  EXPECT_TRUE(matchmaking.has_match_to_return_to(1));
  run_for(40);
  EXPECT_FALSE(matchmaking.has_match_to_return_to(1));
}

TEST_F(Links, AMatchIdAloneTakesNoSeat) {
  auto& one = *start_match()[0];
  const std::string new_address = "10.0.0.77", opponent_address = phones[2].stream.address;
  const auto can_join_from = [&](const std::string& address) { return Links::can_join_from_new_link(one, address); };
  EXPECT_FALSE(can_join_from(opponent_address));
  EXPECT_FALSE(can_join_from(new_address));
  EXPECT_FALSE(one.replaced);
  hub.on_close(one.stream);
  EXPECT_FALSE(can_join_from(opponent_address)) << "even while the player's link is broken";
  EXPECT_TRUE(can_join_from(new_address)) << "the player has a new address";
  EXPECT_TRUE(can_join_from(new_address)) << "and the last link broke unnoticed";
  EXPECT_EQ(replaced_streams, 1) << "or an older device would wait in vain";
}

TEST_F(Links, RejectsInvalidMessages) {
  auto phones = pair_players();
  for (auto* phone : phones) call(*phone, "FirstTimeJoinAsync", message_from(*phone, 1));
  RequestReadyDelivery ready;
  ready.BatsManIndex = 80;
  struct Case {
    const char* method;
    int code;
    Bytes bytes;
    int status;
  };
  for (auto& [method, code, bytes, status] : std::vector<Case>{
           {"SendMessageReadyDeliveryAsync", 4, write_proto(ready), 3},
           {"SendMessageReadyDeliveryAsync", 4, std::string("\xff\xff"), 3},
           {"SendMessageDeliveryOutComeAsync", 9, write_proto(MessageListOfString{{"7"}}), 3},
           {"SendMessageDeliveryOutComeAsync", 9, {}, 3},
           {"SendMessageDeliverySlected", 7, std::string(5000, 'a'), 3},
           {"SendMessageAsync", 77, {}, 12},
           {"Unheard", 1, {}, 12},
       })
    EXPECT_EQ(call(*phones[0], method, message_from(*phones[0], code, bytes)).second, status) << method;
  for (const char* frame : {"", "\x93", "\x93\x01", "\x00\xff"}) hub.on_frame(phones[0]->stream, frame);
  EXPECT_FALSE(hub.rooms()[0]->seats()[0].ready);
}

TEST_F(Links, ABallThatNoGameKnowsIsNoBall) {  // otherwise the batter would lose for not playing it
  for (const auto& [ball, winner] : {std::pair("no such ball", "0"), {"0_1_1206", "1"}}) {
    SCOPED_TRACE(ball);
    auto phones = start_match();
    if (confirmation(*phones[0]).isPlayerisMaster != "1") std::swap(phones[0], phones[1]);
    auto& bowler = *phones[1];
    call(bowler, "SendMessageDeliverySlected",
         message_from(bowler, 7, write_proto(MessageListOfString{{ball, "0", "0"}})));
    run_for(60);
    call(bowler, "SendMessageAsync", message_from(bowler, GameEvents::MATCH_COMPLETE_SPECIAL));
    EXPECT_EQ(announced_winner(bowler), winner);
    for (auto* phone : phones) {
      hub.on_close(phone->stream);
      matchmaking.on_close(phone->search);
    }
    this->phones.clear();
  }
}

TEST_F(Links, RelaysABall) {
  auto phones = pair_players();
  if (confirmation(*phones[0]).isPlayerisMaster != "1") std::swap(phones[0], phones[1]);
  auto &batter = *phones[0], &bowler = *phones[1];
  for (auto* phone : phones) call(*phone, "FirstTimeJoinAsync", message_from(*phone, 1));
  for (auto* phone : phones)
    call(*phone, "SendMessageReadyDeliveryAsync", message_from(*phone, 4, write_proto(RequestReadyDelivery())));
  auto broadcast = read_pack<HubBroadcast<MessageResponse>>(bowler.hub_messages.back());
  EXPECT_EQ(broadcast->method, method_id("OnSendMessageBothReadyDelivery"));
  hub.on_frame(bowler.stream,
               write_pack(HubCall<MessageRequest>{bowler.call_count, method_id("SendMessageReadyDeliveryAsync"),
                                                  message_from(bowler, 4, write_proto(RequestReadyDelivery()))}));
  EXPECT_FALSE(hub.rooms()[0]->opponent(confirmation(batter).Ms)->ready) << "a duplicate call is ignored";
  EXPECT_EQ(read_proto<ResponseBothReadyDelivery>(broadcast->argument.MessageByte)->TargetScore, -1);

  auto chosen = message_from(bowler, 7, write_proto(MessageListOfString{{"0_1_1206", "1", "0"}}));
  chosen.RemainingTimeoutUser = 30;
  call(bowler, "SendMessageDeliverySlected", chosen);
  broadcast = read_pack<HubBroadcast<MessageResponse>>(batter.hub_messages.back());
  EXPECT_EQ(broadcast->method, method_id("OnSendDeliverySelected"));
  EXPECT_EQ(*broadcast->argument.MessageByte, *chosen.MessageByte);
  EXPECT_TRUE(broadcast->argument.Status);
  std::map<std::string, int> seconds_left;
  for (auto& time : *broadcast->argument.RemainingTime) seconds_left[time.userId] = int(time.Time);
  EXPECT_EQ(seconds_left[confirmation(bowler).Ms], 30);

  auto step = message_from(batter, GameEvents::UPDATE_POSITION);
  step.MessageString = "0:3|1";
  call(batter, "SendMessageAsync", step);
  EXPECT_EQ(read_pack<HubBroadcast<MessageResponse>>(bowler.hub_messages.back())->argument.MessageString, "0:3|1");

  hub.on_frame(bowler.stream, write_pack(HubCall<Text>{++bowler.call_count, method_id("SendChatMessageAsync"), "1$2"}));
  EXPECT_EQ(read_pack<HubBroadcast<Text>>(batter.hub_messages.back())->argument, "1$2");

  auto goodbye = message_from(batter);
  goodbye.Status = false;
  goodbye.RemainingTimeoutUser = 0;
  call(batter, "LeaveAsync", goodbye);
  broadcast = read_pack<HubBroadcast<MessageResponse>>(bowler.hub_messages.back());
  EXPECT_EQ(broadcast->method, method_id("OnLeave"));
  EXPECT_EQ(broadcast->argument.UserId, confirmation(batter).Ms);
  hub.advance_to(now += 1);
  EXPECT_FALSE(hub.rooms()[0]->result()) << "the batter may still come back";
}

TEST_F(Links, AnAbsenceIsCountedOnce) {
  const auto phones = start_match();
  auto& one = *phones[0];
  hub.on_close(one.stream);
  one.stream = {one.stream.send, one.stream.close};
  one.call_count = 0;
  run_for(20);
  auto rejoin = message_from(one);
  rejoin.RemainingTimeoutUser = 25;
  EXPECT_TRUE(call(one, "JoinAsync", rejoin).first->Status);
  for (auto& seat : hub.rooms()[0]->seats())
    if (seat.id == confirmation(one).Ms) EXPECT_EQ(seat.seconds_left_away, 25);
}

TEST_F(Links, AReturningPlayerGetsTheOpponentsTimeLeft) {
  const auto phones = start_match();
  auto &first = *phones[0], &second = *phones[1];
  hub.on_close(first.stream);
  run_for(5);
  hub.on_close(second.stream);
  run_for(15);
  second.stream = {second.stream.send, second.stream.close};
  second.call_count = 0;
  const auto reply =
      call(second, "FirstTimeJoinAsync", message_from(second)).first.value();  // after a restart of the game
  EXPECT_EQ(read_proto<ResponseJoinGame>(reply.MessageByte)->RemainingTimeOfOpponent, 25);
  std::map<std::string, int> seconds_left;
  for (auto& time : *reply.RemainingTime) seconds_left[time.userId] = int(time.Time);
  EXPECT_EQ(seconds_left[confirmation(first).Ms], 25);
  EXPECT_EQ(seconds_left[confirmation(second).Ms], 30);
}

TEST_F(Links, RepeatedReturnsCannotStallAMatch) {
  auto phones = start_match();
  if (confirmation(*phones[0]).isPlayerisMaster == "1") std::swap(phones[0], phones[1]);
  auto &bowler = *phones[0], &batter = *phones[1];
  for (int i = 0; i < 60 && !hub.rooms()[0]->result(); ++i) {
    run_for(40);
    call(bowler, "JoinAsync", message_from(bowler));
    call(batter, "SendMessageAsync", message_from(batter, GameEvents::MATCH_COMPLETE_SPECIAL));
  }
  EXPECT_TRUE(hub.rooms()[0]->result());
}

TEST_F(Links, DoesNotReturnToAnOpponentWhoLeft) {
  auto &one = search(1), &other = search(2);
  matchmaking.advance_to(now += 1);
  const auto match = confirmation(one).Ms;
  call(other, "FirstTimeJoinAsync", message_from(other));
  run_for(5);
  hub.on_close(other.stream);
  EXPECT_NE(restart_and_search(1), match);
}

}  // namespace
