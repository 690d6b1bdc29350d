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
  auto& wishes = request.matchMakingInfo.emplace();
  wishes.tournamnetId = "5000", wishes.playingWithFriendMatchId = friends;
  request.teamConfiguration = bot_teams().front().side;
  request.selectedId = {3, 99};
  request.protoPlayerShortInfo.emplace().name = "Ann";
  request.protoPlayerShortInfo->trophy = "0";
  return request;
}
RequestConnectMatchMakingServer going_back() {
  auto wanted = request();
  wanted.isFreshGame = "0";
  return wanted;
}

struct Links : testing::Test {
  Hub hub;
  Matchmaking matchmaking;
  double now = 0;

  struct Phone {
    Matchmaking::Phone search;
    Hub::Stream stream;
    std::vector<MessageReciveMatchMakingServer> told;
    std::vector<Bytes> heard;
    int calls = 0;
    bool replaced = false;
  };
  std::map<int, Phone> phones;
  std::list<Hub::Stream> callers;

  Links() {
    matchmaking.player = [](int account) -> std::optional<Matchmaking::Player> {
      if (account == 99) return {};
      return Matchmaking::Player{"Player " + std::to_string(account), [](int) { return true; }, {100 + account}};
    };
    matchmaking.missed = [this](auto& player, bool on_his_way) { return hub.missed(player, on_his_way); };
    matchmaking.open_room = [this](auto master, auto other) { hub.open_room(master, other, 3); };
    matchmaking.plays = [this](int account) { return hub.plays(account); };
    matchmaking.comes = [this](auto& player, bool surely) { hub.comes(player, surely); };
    matchmaking.state = [this](auto& player) { return hub.state(player); };
  }
  Phone& phone(int account) {
    auto& it = phones[account];
    it.search.here = "10.0.0." + std::to_string(account);
    it.search.send = [&](Bytes frame) {
      EXPECT_LE(frame->size(), 2048u);
      it.told.push_back(*read_proto<MessageReciveMatchMakingServer>(frame));
    };
    it.stream.send = [&](Bytes frame) { it.heard.push_back(frame); };
    it.stream.end = [&] { it.replaced = true; };
    it.stream.address = it.search.from = it.search.here;
    return it;
  }
  Phone& search(int account, const RequestConnectMatchMakingServer& wanted = request()) {
    auto& him = phone(account);
    matchmaking.frame(him.search,
                      write_proto(MessageSendMatchMakingServer{"1", std::to_string(account),
                                                               "s" + std::to_string(account), write_proto(wanted)}));
    return him;
  }
  // Restarts the game, and returns the match that it leads to.
  std::string search_again(int account, const RequestConnectMatchMakingServer& wanted = request()) {
    auto& him = phones.at(account);
    matchmaking.ended(him.search);
    him.told.clear(), him.heard.clear(), him.search.session.clear();
    search(account, wanted);
    matchmaking.at(now += 1);
    return confirmation(him).Ms;
  }
  ResponseConnectMatchMakingServer confirmation(const Phone& phone) {
    std::string bytes;
    for (auto& message : phone.told)
      if (message.eventid == "5") bytes += message.message.value_or("");
    return read_proto<ResponseConnectMatchMakingServer>(bytes).value_or(ResponseConnectMatchMakingServer());
  }
  // Calls the hub, and returns the reply or the error status.
  std::pair<std::optional<MessageResponse>, int> call(Phone& phone, const char* method, MessageRequest message) {
    const std::size_t before = phone.heard.size();
    hub.frame(phone.stream, write_pack(HubCall<MessageRequest>{++phone.calls, method_id(method), message}));
    const auto& reply = phone.heard.at(before);
    const auto head = read_head(reply);
    EXPECT_EQ(head->id, phone.calls) << "the reply comes first";
    if (head->kind == HubHead::error) return {{}, read_pack<HubError>(reply)->status};
    return {read_pack<HubCall<std::optional<MessageResponse>>>(reply)->argument, 0};
  }
  bool sits_down(const Phone& as, const std::string& address, const std::string& key = "") {  // from another link
    bool answered = false;
    callers.push_back({[&](Bytes) { answered = true; }, [] {}, {}, address, key});
    hub.frame(callers.back(), write_pack(HubCall<MessageRequest>{1, method_id("JoinAsync"), from(as, 2)}));
    callers.back().send = [](Bytes) {};
    return answered;
  }
  void pass(int seconds) {
    while (seconds-- > 0) hub.at(now += 1);
  }
  std::vector<Phone*> meet(const RequestConnectMatchMakingServer& others = request()) {
    auto *one = &search(1), *other = &search(2, others);
    matchmaking.at(now);
    return {one, other};
  }
  std::vector<Phone*> play() {
    const auto phones = meet();
    for (auto* phone : phones) call(*phone, "FirstTimeJoinAsync", from(*phone));
    for (auto* phone : phones)
      call(*phone, "SendMessageReadyDeliveryAsync", from(*phone, 4, write_proto(RequestReadyDelivery())));
    return phones;
  }
  static std::string winner(const Phone& phone) {  // according to the last message
    const auto told = read_pack<HubBroadcast<MessageResponse>>(phone.heard.back());
    EXPECT_EQ(told->method, method_id("OnMatchCompleteSpecial"));
    return read_proto<MessageListOfString>(told->argument.MessageByte)->msg.at(0);
  }
  MessageRequest from(const Phone& phone, int code = 0, Bytes bytes = {}) {
    const auto match = confirmation(phone);
    const bool master = match.isPlayerisMaster == "1";
    return {code, match.Ms, master ? match.Ms : match.OpponentMs, bytes, "", true, 45, 0};
  }
};

TEST_F(Links, ADisconnectEndsTheSearch) {
  auto& phone = search(1).search;
  matchmaking.frame(phone, write_proto(MessageSendMatchMakingServer{"1", "2", "s", write_proto(request())}));
  EXPECT_EQ(matchmaking.queue.waiting().size(), 1u) << "as the account that the phone named last";
  matchmaking.ended(phone);
  EXPECT_TRUE(matchmaking.queue.waiting().empty());
}

TEST_F(Links, TwoSearchersGetMatchingConfirmations) {
  auto his = request();
  his.selectedId = {5}, his.teamConfiguration = bot_teams().at(1).side;
  auto phones = meet(his);
  const auto one = confirmation(*phones[0]), other = confirmation(*phones[1]);
  EXPECT_EQ(phones[0]->told[0].status, "1");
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
  auto phones = meet();
  const std::size_t told = phones[0]->told.size();
  EXPECT_EQ(search(1).told.back().eventid, "2");
  auto& third = search(3);
  matchmaking.at(now += 1);
  EXPECT_EQ(phones[0]->told.size(), told + 1);
  EXPECT_EQ(third.told.size(), 1u) << "the others are already in a match";
}

TEST_F(Links, ARestartedGameReturnsToItsMatch) {
  const auto phones = meet();
  const auto match = confirmation(*phones[0]).Ms;
  for (auto* phone : phones) call(*phone, "FirstTimeJoinAsync", from(*phone));
  EXPECT_FALSE(matchmaking.awaited(1));
  hub.starts_anew(1, "");  // before the server notices the lost connection
  EXPECT_TRUE(phones[0]->replaced);
  EXPECT_TRUE(matchmaking.awaited(1)) << "a restarted game leads back to the match";
  hub.ended(phones[0]->stream), matchmaking.ended(phones[0]->search);
  phones[0]->told.clear(), phones[0]->search.session.clear();
  search(1), search(3);
  matchmaking.at(now += 1);
  EXPECT_EQ(confirmation(*phones[0]).Ms, match);
  EXPECT_EQ(phone(3).told.size(), 1u) << "player 3 waits for another opponent";
}

// The link breaks just as the opponent is announced.
TEST_F(Links, AMissedConfirmationIsSentAgain) {
  auto theirs = request("theirs");
  theirs.matchMakingInfo->tournamnetId = "7000";
  for (const auto& wanted : {request(), theirs}) {
    auto &one = search(1, wanted), &other = search(2, wanted);
    matchmaking.at(now += 1);
    const auto match = confirmation(one).Ms;
    EXPECT_EQ(search_again(1, wanted), match) << "the opponent is joining, too";
    call(other, "FirstTimeJoinAsync", from(other));
    EXPECT_EQ(search_again(1, wanted), match);
    one.told.clear();
    matchmaking.frame(one.search, write_proto(MessageSendMatchMakingServer{"3", "1", "s1", {}}));
    EXPECT_EQ(confirmation(one).Ms, match) << "still searching";
    auto another = theirs;
    another.matchMakingInfo->playingWithFriendMatchId = "another friend's";
    EXPECT_NE(search_again(1, another), match) << "the player has agreed on another match since";
    for (const double end = now + 46; now < end;) hub.at(now += 1);
    EXPECT_NE(search_again(1, wanted), match) << "the opponent has stopped waiting";
    for (auto* phone : {&one, &other}) {
      matchmaking.ended(phone->search), hub.ended(phone->stream);
      phone->told.clear(), phone->search.session.clear(), phone->stream = {phone->stream.send, phone->stream.end};
    }
  }
}

// The player leaves the search just as an opponent is found.
TEST_F(Links, ANewSearchReturnsOnlyToTheSameKindOfMatch) {
  const auto ordinary = request();
  auto country = ordinary, arena = ordinary, side = ordinary;
  country.matchMakingInfo->tournamnetId = "7001", country.matchMakingInfo->countryModeTeamInfo = "IN|PK";
  arena.matchMakingInfo->currentPlayingXpLevel = "2";
  side.teamConfiguration = bot_teams().at(1).side;  // its price differs, and the opponent hasn't seen it
  for (auto& [what, wanted, is_led_back] : {std::tuple{"the same again", &ordinary, true},
                                            {"against another country", &country, false},
                                            {"in another arena", &arena, false},
                                            {"with other characters", &side, false}}) {
    SCOPED_TRACE(what);
    phones.clear();
    auto &one = search(1), &other = search(2);
    matchmaking.at(now += 1);
    const auto match = confirmation(one).Ms;
    call(other, "FirstTimeJoinAsync", from(other));
    EXPECT_EQ(search_again(1, *wanted) == match, is_led_back);
    EXPECT_EQ(matchmaking.queue.waiting().size(), is_led_back ? 0u : 1u);
    for (auto* phone : {&one, &other}) matchmaking.ended(phone->search), hub.ended(phone->stream);
    pass(60);
  }
}

TEST_F(Links, TheWaitIsShortIfTheOpponentLeftTheSearch) {
  enum Then { gone, searches_again, comes_and_goes };
  struct {
    const char* what;
    bool has_heard;  // of the match, before the link of the search ends
    Then then;
    int waits;  // seconds that the opponent waits
  } cases[] = {{"the player left", false, gone, 10},
               {"the link broke just then", false, searches_again, 45},
               {"the player was joining the match", true, gone, 45},
               {"only the player's message got lost", false, comes_and_goes, 45}};
  int account = 10;
  for (auto& each : cases) {
    SCOPED_TRACE(each.what);
    const int his = ++account;
    auto &one = search(his), &other = search(++account);
    matchmaking.at(now);
    call(other, "FirstTimeJoinAsync", from(other));
    if (each.has_heard) matchmaking.frame(one.search, write_proto(MessageSendMatchMakingServer{"7", "", "", {}}));
    const double met = now;
    each.then == searches_again ? void(search_again(his)) : matchmaking.ended(one.search);
    if (each.then == comes_and_goes) call(one, "FirstTimeJoinAsync", from(one)), hub.ended(one.stream);
    EXPECT_EQ(matchmaking.awaited(his), each.waits > 10) << "a restart leads only to a match that the player wants";
    const auto& match = *hub.room_of(confirmation(other).Ms);
    pass(each.waits - 1 - int(now - met));
    EXPECT_FALSE(match.result());
    pass(1);
    EXPECT_TRUE(match.result());
    EXPECT_EQ(winner(other), nobody_won);
  }
}

TEST_F(Links, ALateRestartGetsTheDefeat) {
  const auto phones = play();
  auto &one = *phones[0], &other = *phones[1];
  const auto match = confirmation(one).Ms;
  const std::string other_wins = confirmation(other).isPlayerisMaster == "1" ? "0" : "1";
  hub.ended(one.stream), matchmaking.ended(one.search);
  pass(38);
  ASSERT_TRUE(matchmaking.awaited(1));
  pass(28);
  hub.ended(other.stream);  // the winner has seen the result
  search_again(1, going_back());
  one.told.clear();  // that message was lost
  matchmaking.frame(one.search, write_proto(MessageSendMatchMakingServer{"3", "1", "s1", {}}));
  ASSERT_EQ(confirmation(one).Ms, match);
  call(one, "FirstTimeJoinAsync", from(one));
  call(one, "SendMessageReadyDeliveryAsync", from(one, 4, write_proto(RequestReadyDelivery())));
  EXPECT_EQ(winner(one), other_wins);
  hub.ended(one.stream);
  search_again(1);
  EXPECT_EQ(matchmaking.queue.waiting().size(), 1u) << "the next search is for a new match";
  matchmaking.ended(one.search);
  pass(61);
  search_again(1, going_back());
  EXPECT_TRUE(matchmaking.queue.waiting().empty()) << "the game didn't ask for a new match";
  EXPECT_EQ(one.told.back().status, "0");
}

TEST_F(Links, ARestartedGameReturnsToItsBotMatch) {
  auto& one = search(1);
  for (int i = 0; i < 60; ++i) matchmaking.at(now += 1);
  const auto match = confirmation(one).Ms;
  ASSERT_EQ(confirmation(one).botMode, "1");
  const auto bot = std::ranges::find(bot_teams(), confirmation(one).botteamId.value_or(""), &BotTeam::id);
  EXPECT_EQ(confirmation(one).protoPlayerShortInfoList.at(1).trophy, std::to_string(bot->trophies))
      << "a victory is worth the bot's trophies";
  call(one, "FirstTimeJoinAsync", from(one));
  EXPECT_FALSE(matchmaking.awaited(1));
  hub.ended(one.stream), matchmaking.ended(one.search);
  pass(40);
  EXPECT_TRUE(matchmaking.awaited(1));
  EXPECT_EQ(search_again(1, going_back()), match);

  auto& leaves = search(2);
  for (int i = 0; i < 60; ++i) matchmaking.at(now += 1);
  ASSERT_EQ(confirmation(leaves).botMode, "1");
  matchmaking.ended(leaves.search);
  EXPECT_FALSE(matchmaking.awaited(2)) << "the player left the search, and knows of no match";
}

TEST_F(Links, OnlyTimeWhileTheServerRunsCounts) {
  const auto phones = play();
  auto &one = *phones[0], &other = *phones[1];
  hub.ended(one.stream);
  pass(30);
  hub.at(now += 3600);
  pass(9);
  EXPECT_TRUE(matchmaking.awaited(1)) << "some seconds are left";
  EXPECT_TRUE(call(one, "JoinAsync", from(one)).first->Status);

  pass(20);
  hub.ended(one.stream);
  pass(46);
  hub.ended(other.stream);
  pass(3600);
  EXPECT_TRUE(matchmaking.awaited(1)) << "a restart leads to the result";
  pass(4 * 3600);
  ASSERT_TRUE(hub.rooms().empty());
  EXPECT_TRUE(call(one, "JoinAsync", from(one)).first->Status);
  EXPECT_EQ(winner(one), confirmation(other).isPlayerisMaster == "1" ? "0" : "1");
}

TEST_F(Links, ALinkLostWhileTheServerSleptCostsNoMatch) {
  const auto phones = play();
  hub.at(now += 60);
  hub.ended(phones[0]->stream);  // the server notices only now
  pass(46);
  EXPECT_EQ(winner(*phones[1]), nobody_won);
}

// The restarted phone names the room after the current master, the other phone after the first one.
TEST_F(Links, ARestartedGameReturnsToItsRematch) {
  const auto phones = meet();
  auto &one = *phones[0], &other = *phones[1];
  const auto before = from(other);
  for (auto* phone : phones) call(*phone, "FirstTimeJoinAsync", from(*phone));
  hub.call_off();
  call(one, "SendMessagePlayRematch", from(one));
  call(other, "SendMessageRematchConfomation", from(other));
  for (auto* phone : phones) call(*phone, "SendMessageConnectReMatch", from(*phone));
  hub.ended(one.stream), matchmaking.ended(one.search);
  ASSERT_TRUE(matchmaking.awaited(1));
  const auto master = confirmation(one).isPlayerisMaster;
  search_again(1);
  EXPECT_NE(confirmation(one).isPlayerisMaster, master);
  EXPECT_TRUE(call(one, "FirstTimeJoinAsync", from(one)).first->Status);
  hub.ended(other.stream);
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
    matchmaking.at(now += 1);
    EXPECT_EQ(matchmaking.plays_a_friend(1), with_friend);
  }
}

TEST_F(Links, SplitsLongConfirmations) {
  matchmaking.longest_piece = 100;
  auto phones = meet();
  EXPECT_GT(phones[0]->told.size(), 3u);
  EXPECT_EQ(phones[0]->told[1].status, "-1");
  EXPECT_EQ(phones[0]->told.back().status, "1");
  EXPECT_EQ(confirmation(*phones[0]).rid, "1");
}

TEST_F(Links, RefusesSearchesWithoutAccountOrValidTeam) {
  EXPECT_EQ(search(99).told.back().status, "0");
  auto twice = request();
  twice.teamConfiguration->tmChar[0] = twice.teamConfiguration->tmChar[1];
  EXPECT_EQ(search(3, twice).told.back().status, "0");
  EXPECT_EQ(search(4, {}).told.back().status, "0");
  matchmaking.at(now += 100);
  for (auto& [account, phone] : phones) EXPECT_EQ(phone.told.size(), 1u);
}

TEST_F(Links, PlayersCanJoinOnlyTheirOwnMatch) {
  auto phones = meet();
  auto &one = *phones[0], &other = *phones[1];
  auto wrong = from(one, 1);
  wrong.UserId = "somebody";
  EXPECT_FALSE(call(one, "FirstTimeJoinAsync", wrong).first->Status);
  EXPECT_EQ(call(one, "SendMessageReadyDeliveryAsync", from(one, 4)).second, 7) << "not joined yet";

  auto reply = call(one, "FirstTimeJoinAsync", from(one, 1)).first;
  EXPECT_TRUE(reply->Status);
  EXPECT_FALSE(read_proto<ResponseJoinGame>(reply->MessageByte)->OpponentCame);
  EXPECT_TRUE(read_proto<ResponseJoinGame>(call(other, "JoinAsync", from(other, 2)).first->MessageByte)->OpponentCame);
  EXPECT_EQ(read_head(one.heard.back())->method, method_id("OnJoin"));
  EXPECT_EQ(call(one, "LeaveAsync", from(other, 3)).second, 7) << "in the opponent's name";

  Hub::Stream second{[&](Bytes frame) { one.heard.push_back(frame); }, [] {}, {}, one.stream.address};
  std::swap(one.stream, second);
  hub.ended(second);  // the hub doesn't know this link
  EXPECT_TRUE(call(one, "JoinAsync", from(one, 2)).first->Status);
}

TEST_F(Links, OnlyTheOwnersKeyTakesASeat) {
  hub.key_of = [](int account) { return "key " + std::to_string(account); };
  phones[1].stream.key = "key 1";
  auto& one = *play()[0];
  const std::string &his = one.stream.address, elsewhere = "10.0.0.77";
  for (auto* key : {"", "key 2", "key"})
    EXPECT_FALSE(sits_down(one, his, key)) << "the same address, but the key " << key;
  hub.ended(one.stream);
  EXPECT_FALSE(sits_down(one, elsewhere, "key 2")) << "the opponent may have two addresses";
  EXPECT_TRUE(sits_down(one, elsewhere, "key 1"));
  EXPECT_TRUE(sits_down(one, phones[2].stream.address, "key 1"))
      << "the player has moved there, and the old link isn't closed yet";
}

// The opponent knows both match ids, and may join first.
TEST_F(Links, TheOpponentCannotTakeTheSeatFirst) {
  hub.key_of = [](int account) { return "key " + std::to_string(account); };
  const auto& one = *meet()[0];
  for (const auto& address : {phones[2].stream.address, one.stream.address, std::string("10.0.0.77")})
    EXPECT_FALSE(sits_down(one, address, "key 2")) << address;
  EXPECT_TRUE(sits_down(one, "10.0.0.77", "key 1"));
}

TEST_F(Links, ASecondWindowCannotStartAnotherMatch) {
  auto& one = *play()[0];
  Phone window;
  window.search.send = [&](Bytes frame) { window.told.push_back(*read_proto<MessageReciveMatchMakingServer>(frame)); };
  const auto searches = [&](const std::string& session) {
    matchmaking.frame(window.search,
                      write_proto(MessageSendMatchMakingServer{"1", "1", session, write_proto(request())}));
    return window.told.back().status == "1";
  };
  EXPECT_FALSE(searches("a"));
  hub.ended(one.stream);
  EXPECT_TRUE(searches("b"));
  matchmaking.at(now += 1);
  EXPECT_EQ(confirmation(window).Ms, confirmation(one).Ms) << "it leads to the match that still runs";
  matchmaking.ended(window.search);
}

TEST_F(Links, ForgetsAMatchThatEndedBeforeItsFirstBall) {
  auto& one = *meet()[0];
  call(one, "FirstTimeJoinAsync", from(one));
  hub.ended(one.stream);
  pass(10);
  EXPECT_TRUE(matchmaking.awaited(1));
  pass(40);
  EXPECT_FALSE(matchmaking.awaited(1));
}

TEST_F(Links, AMatchIdAloneTakesNoSeat) {
  auto& one = *play()[0];
  const std::string elsewhere = "10.0.0.77", opponents = phones[2].stream.address;
  const auto sits_down = [&](const std::string& address) { return Links::sits_down(one, address); };
  EXPECT_FALSE(sits_down(opponents));
  EXPECT_FALSE(sits_down(elsewhere));
  EXPECT_FALSE(one.replaced);
  hub.ended(one.stream);
  EXPECT_FALSE(sits_down(opponents)) << "even while the player's link is broken";
  EXPECT_TRUE(sits_down(elsewhere)) << "the player has a new address";
  EXPECT_TRUE(sits_down(elsewhere)) << "and the last link broke unnoticed";
}

TEST_F(Links, RejectsInvalidMessages) {
  auto phones = meet();
  for (auto* phone : phones) call(*phone, "FirstTimeJoinAsync", from(*phone, 1));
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
    EXPECT_EQ(call(*phones[0], method, from(*phones[0], code, bytes)).second, status) << method;
  for (const char* frame : {"", "\x93", "\x93\x01", "\x00\xff"}) hub.frame(phones[0]->stream, frame);
  EXPECT_FALSE(hub.rooms()[0]->seats()[0].ready);
}

TEST_F(Links, RelaysABall) {
  auto phones = meet();
  if (confirmation(*phones[0]).isPlayerisMaster != "1") std::swap(phones[0], phones[1]);
  auto &batter = *phones[0], &bowler = *phones[1];
  for (auto* phone : phones) call(*phone, "FirstTimeJoinAsync", from(*phone, 1));
  for (auto* phone : phones)
    call(*phone, "SendMessageReadyDeliveryAsync", from(*phone, 4, write_proto(RequestReadyDelivery())));
  auto told = read_pack<HubBroadcast<MessageResponse>>(bowler.heard.back());
  EXPECT_EQ(told->method, method_id("OnSendMessageBothReadyDelivery"));
  hub.frame(bowler.stream, write_pack(HubCall<MessageRequest>{bowler.calls, method_id("SendMessageReadyDeliveryAsync"),
                                                              from(bowler, 4, write_proto(RequestReadyDelivery()))}));
  EXPECT_FALSE(hub.rooms()[0]->opponent(confirmation(batter).Ms)->ready) << "a duplicate call is ignored";
  EXPECT_EQ(read_proto<ResponseBothReadyDelivery>(told->argument.MessageByte)->TargetScore, -1);

  auto chosen = from(bowler, 7, write_proto(MessageListOfString{{"0_1_1206", "1", "0"}}));
  chosen.RemainingTimeoutUser = 30;
  call(bowler, "SendMessageDeliverySlected", chosen);
  told = read_pack<HubBroadcast<MessageResponse>>(batter.heard.back());
  EXPECT_EQ(told->method, method_id("OnSendDeliverySelected"));
  EXPECT_EQ(*told->argument.MessageByte, *chosen.MessageByte);
  EXPECT_TRUE(told->argument.Status);
  std::map<std::string, int> left;
  for (auto& time : *told->argument.RemainingTime) left[time.userId] = int(time.Time);
  EXPECT_EQ(left[confirmation(bowler).Ms], 30);

  auto step = from(batter, GameEvents::UPDATE_POSITION);
  step.MessageString = "0:3|1";
  call(batter, "SendMessageAsync", step);
  EXPECT_EQ(read_pack<HubBroadcast<MessageResponse>>(bowler.heard.back())->argument.MessageString, "0:3|1");

  hub.frame(bowler.stream, write_pack(HubCall<Text>{++bowler.calls, method_id("SendChatMessageAsync"), "1$2"}));
  EXPECT_EQ(read_pack<HubBroadcast<Text>>(batter.heard.back())->argument, "1$2");

  auto goodbye = from(batter);
  goodbye.Status = false, goodbye.RemainingTimeoutUser = 0;
  call(batter, "LeaveAsync", goodbye);
  told = read_pack<HubBroadcast<MessageResponse>>(bowler.heard.back());
  EXPECT_EQ(told->method, method_id("OnLeave"));
  EXPECT_EQ(told->argument.UserId, confirmation(batter).Ms);
  hub.at(now += 1);
  EXPECT_FALSE(hub.rooms()[0]->result()) << "the batter may still come back";
}

TEST_F(Links, AnAbsenceIsCountedOnce) {
  const auto phones = play();
  auto& one = *phones[0];
  hub.ended(one.stream);
  one.stream = {one.stream.send, one.stream.end};
  one.calls = 0;
  pass(20);
  auto back = from(one);
  back.RemainingTimeoutUser = 25;
  EXPECT_TRUE(call(one, "JoinAsync", back).first->Status);
  for (auto& seat : hub.rooms()[0]->seats())
    if (seat.id == confirmation(one).Ms) EXPECT_EQ(seat.remaining, 25);
}

TEST_F(Links, AReturningPlayerGetsTheOpponentsTimeLeft) {
  const auto phones = play();
  auto &first = *phones[0], &second = *phones[1];
  hub.ended(first.stream);
  pass(5);
  hub.ended(second.stream);
  pass(15);
  second.stream = {second.stream.send, second.stream.end};
  second.calls = 0;
  const auto told = call(second, "FirstTimeJoinAsync", from(second)).first.value();  // after a restart of the game
  EXPECT_EQ(read_proto<ResponseJoinGame>(told.MessageByte)->RemainingTimeOfOpponent, 25);
  std::map<std::string, int> left;
  for (auto& time : *told.RemainingTime) left[time.userId] = int(time.Time);
  EXPECT_EQ(left[confirmation(first).Ms], 25);
  EXPECT_EQ(left[confirmation(second).Ms], 30);
}

TEST_F(Links, RepeatedReturnsCannotStallAMatch) {
  auto phones = play();
  if (confirmation(*phones[0]).isPlayerisMaster == "1") std::swap(phones[0], phones[1]);
  auto &bowler = *phones[0], &batter = *phones[1];
  for (int i = 0; i < 60 && !hub.rooms()[0]->result(); ++i) {
    pass(40);
    call(bowler, "JoinAsync", from(bowler));
    call(batter, "SendMessageAsync", from(batter, GameEvents::MATCH_COMPLETE_SPECIAL));
  }
  EXPECT_TRUE(hub.rooms()[0]->result());
}

TEST_F(Links, DoesNotReturnToAnOpponentWhoLeft) {
  auto &one = search(1), &other = search(2);
  matchmaking.at(now += 1);
  const auto match = confirmation(one).Ms;
  call(other, "FirstTimeJoinAsync", from(other));
  pass(5);
  hub.ended(other.stream);
  EXPECT_NE(search_again(1), match);
}

}  // namespace
