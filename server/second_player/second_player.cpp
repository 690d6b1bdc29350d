#include "server/second_player/second_player.hpp"

#include <algorithm>

#include "engine/runtime/values.hpp"
#include "records/social.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;
using namespace std::chrono_literals;

constexpr double answer_takes = 7, bot_wanted_after = 50, given_up_after = 55, still_there = 5,
                 friend_answers_within = 16;

}  // namespace

SecondPlayer::SecondPlayer(Plan plan, MatchPlayer::Tell tell) : plan_(std::move(plan)), tell_(std::move(tell)) {
  after(0, [this] { call_master(), check_account(); });
}

void SecondPlayer::step(double now) {
  do_what_is_due(now);
  if (!match_) return;
  match_->step(now);
  if (!match_->gone()) return;
  results_.insert(results_.end(), match_->results().begin(), match_->results().end());
  match_.reset();
  if (--plan_.matches > 0) after(1, [this] { search(); });
  else done_ = true;
}

// ---- the master server

void SecondPlayer::call_master() {
  master_ = net::websocket(plan_.host, ports({"GatewayServer"}).at(0), "/", 5s, plan_.device);
  master_.on->open = [this] { send_request(); };
  master_.on->data = [this](net::Bytes frame) {
    const auto answer = read_proto<GatewayResponse>(frame);
    if (!answer || !then_ || answer->RequestId != asked_.RequestId) return;
    const auto then = std::exchange(then_, {});
    if (answer->Status || !until_granted_) return then(*answer);
    tell_("is refused: " + answer->ErroMessage.value_or(""));
    after(1, [this, again = asked_, then] {
      ask(ServiceEventID(again.ServiceId), ApiEventID(again.EventID), again.Message, then);
    });
  };
  master_.on->end = [this](const net::End&) {
    if (then_) after(1, [this] { call_master(); });
  };
}

void SecondPlayer::ask(ServiceEventID service, ApiEventID event, Bytes body, Answer then, bool until_granted) {
  until_granted_ = until_granted;
  asked_ = {int(service), int(event), account_, 0, std::to_string(++requests_), 6, std::move(body)};
  then_ = std::move(then);
  send_request();
}

// Repeats the request until it is answered.
void SecondPlayer::send_request() {
  if (!then_) return;
  master_.send(*write_proto(asked_));
  after(answer_takes, [this, id = requests_] {
    if (then_ && id == requests_) send_request();
  });
}

void SecondPlayer::check_account() {
  ask(ServiceEventID::AUTH, ApiEventID::CHECK_ACOUNT_EXIST,
      write_proto(ProtoRequestAccountExist{"", plan_.device, plan_.device + "|0"}), [this](auto& answer) {
        if (const auto known = read_proto<ProtoResponseAccountExist>(answer.Message)) sign_in(*known);
      });
}
void SecondPlayer::sign_in(const ProtoResponseAccountExist& known) {
  const ProtoRequestAuth who{known.Rid,
                             known.PlayerId,
                             plan_.device,
                             plan_.device + "|0",
                             known.IsExist,
                             known.IsDeviceAccountExist,
                             known.IsDefaultDeviceIdAccountExist,
                             known.IsPlayerInformationMigrationDone,
                             known.IsFreshInstall};
  ask(ServiceEventID::AUTH, ApiEventID::AUTH, write_proto(who), [this](auto& answer) {
    const auto self = read_proto<protoResponseAuth>(answer.Message);
    account_ = self ? self->Rid : 0;
    tell_("signs in as " + std::to_string(account_));
    read_player();
  });
}
void SecondPlayer::read_player() {
  ask(ServiceEventID::AUTH, ApiEventID::PLAYER_INFORMATION, {}, [this](auto& answer) {
    if (auto player = read_proto<ProtoPlayerInformationResponse>(answer.Message)) player_ = std::move(*player);
    meet_somebody();
  });
}

// ---- a friend

void SecondPlayer::meet_somebody() {
  if (!plan_.opens.empty()) open_link();
  else if (plan_.invites || plan_.invited != Invited::no) call_friend();
  else master_.close(), search();
}

void SecondPlayer::call_friend() {
  const auto can_be_reached = [this](auto&) {
    if (!plan_.invites) return tell_("waits for a friend");
    ask(ServiceEventID::SOCIALHUB, ApiEventID::FRIEND_LIST, {},
        [this](auto& answer) { invite(read_proto<ProtoFriendList>(answer.Message).value_or(ProtoFriendList())); });
  };
  const auto ready = [this, can_be_reached](const std::string& id) {
    ask(ServiceEventID::SOCIALHUB, ApiEventID::UPDATE_ONESIGNALID, write_proto(RequestUpdateOneSignalId{id}),
        can_be_reached);
  };
  friend_line_ = std::make_unique<FriendLine>(
      plan_.host, plan_.device, account_, plan_.invited,
      FriendLine::Heard{ready, [this](const std::string& match) { play_friend(match); }, tell_});
}

void SecondPlayer::invite(const ProtoFriendList& list) {
  const auto known = std::ranges::find(list.friends, plan_.invites, &ProtoFriend::Rid);
  if (known == list.friends.end()) {
    tell_("has no such friend"), done_ = true;
    return;
  }
  friend_line_->invite(known->OneSignalId.value_or(""), "1$" + std::to_string(account_),
                       player_.UserInfo.name.value_or(""));
  after(friend_answers_within, [this] {
    if (friend_match_.empty()) tell_("hears nothing"), done_ = true;
  });
}

// "...?link=STORE/KIND/VALUE&...", or only its end
void SecondPlayer::open_link() {
  const auto link = plan_.opens.substr(0, plan_.opens.find('&', plan_.opens.find("?link=") + 1));
  const auto parts = rt::fields_of(link, '/');
  const std::string value(parts.back()), kind(parts.size() < 2 ? "" : parts[parts.size() - 2]);
  const auto follow = [&](ApiEventID event, Bytes body) {
    ask(
        ServiceEventID::SOCIALHUB, event, std::move(body),
        [this, match = kind == "PlayNow" ? value : ""](auto& answer) {
          tell_(answer.Status ? "follows the link" : "is refused: " + answer.ErroMessage.value_or(""));
          play_friend(answer.Status ? match : "");
        },
        false);
  };
  if (kind == "PlayNow") follow(ApiEventID::CHECK_PLAYWITH_FRIEND, write_proto(PlayWithFriend{value}));
  else if (kind == "Refer") follow(ApiEventID::VERIFY_REFFERRALCODE, write_proto(RequestVerifyReferralCode{value}));
  else follow(ApiEventID::ADD_FRIEND, write_proto(RequestAddOrRemoveFriend{std::atoi(value.c_str())}));
}

void SecondPlayer::play_friend(const std::string& match) {
  master_.close();
  friend_match_ = match;
  if (match.empty()) done_ = true;
  else search();
}

// ---- an opponent

RequestConnectMatchMakingServer SecondPlayer::request() const {
  RequestConnectMatchMakingServer request;
  request.isFreshGame = "1";
  auto& wishes = request.matchMakingInfo.emplace();
  wishes.tournamnetId = "5000", wishes.matchDay = "D0", wishes.winPercentage = "0",
  wishes.LastPlayedBotTeamId = last_bot_;
  if (!friend_match_.empty()) wishes.tournamnetId = "7000", wishes.playingWithFriendMatchId = friend_match_;
  auto& side = request.teamConfiguration.emplace();
  side.tmChar = player_.TeamConf.tmChar, side.wkpId = player_.TeamConf.wkpId, side.field = player_.TeamConf.field;
  request.selectedId = {0, 0, 0, 0, 0};
  auto& profile = request.protoPlayerShortInfo.emplace();
  profile.name = player_.UserInfo.name, profile.country = player_.UserInfo.country;
  return request;
}

void SecondPlayer::search() {
  session_ = std::to_string(++searches_) + "_" + plan_.device;
  confirmation_.clear();
  matchmaking_ = net::framed_tcp(plan_.host, ports({"MatchMakingServer"}).at(0), 5s);
  matchmaking_.on->open = [this] { tell_matchmaking(1, write_proto(request())); };
  matchmaking_.on->data = [this](net::Bytes frame) {
    if (const auto message = read_proto<MessageReciveMatchMakingServer>(frame)) told(*message);
  };
  const auto again = [this, session = session_] {
    if (session == session_) search();
  };
  matchmaking_.on->end = [this, again](const net::End&) { after(1, again); };
  after(given_up_after, again);
}

void SecondPlayer::tell_matchmaking(int event, Bytes payload) {
  matchmaking_.send(*write_proto(MessageSendMatchMakingServer{std::to_string(event), std::to_string(account_), session_,
                                                              std::move(payload), plan_.device}));
}

void SecondPlayer::told(const MessageReciveMatchMakingServer& message) {
  if (match_) return;
  if (message.eventid == "2" && message.status == "1") {
    tell_("searches");
    for (double at = still_there; at <= bot_wanted_after; at += still_there)
      after(at, [this, at, session = session_] {
        if (session == session_) tell_matchmaking(at < bot_wanted_after ? 3 : 4);
      });
  }
  if (message.eventid != "5") return;
  confirmation_ += message.message.value_or("");
  if (message.status == "-1") return;
  tell_matchmaking(7, std::string(1, '\0'));
  if (message.status == "1") found(std::exchange(confirmation_, {}));
}

void SecondPlayer::found(const Bytes& confirmation) {
  const auto match = read_proto<ResponseConnectMatchMakingServer>(confirmation);
  if (!match || match->protoPlayerShortInfoList.size() != 2) return tell_("can't read whom he plays");
  if (match->botMode == "1") last_bot_ = match->botteamId;
  tell_("plays " + match->protoPlayerShortInfoList[1].name.value_or("") + " and " +
        (match->isPlayerisMaster == "1" ? "bats" : "bowls") + " first");
  const std::string address = match->desiredIpandPort;
  const auto dial = [host = address.substr(0, address.find('|')), key = plan_.device] {
    return net::hub(host, 5000, {.key = key});
  };
  match_ = std::make_unique<MatchPlayer>(*match, plan_, dial, tell_);
  session_.clear();  // this search is over
  matchmaking_.close();
}

}  // namespace server
