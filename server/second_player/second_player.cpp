/*
 * Takes a second player from sign-in to finished matches. The account is checked and signed in on
 * the master server, then a link, a friend or a plain search leads to matchmaking, and the
 * opponent found there gets a MatchPlayer. Requests to the master server go one at a time, and
 * delayed work compares a request number or session, so timers from an earlier attempt do nothing.
 * step drives the timers and the match and needs the current time.
 */
#include "server/second_player/second_player.hpp"

#include <algorithm>

#include "engine/runtime/values.hpp"
#include "records/social.hpp"
#include "server/server.hpp"

namespace server {
namespace {

using namespace records;
using namespace std::chrono_literals;

constexpr double request_retry_seconds = 7, bot_request_seconds = 50, search_retry_seconds = 55, keep_alive_seconds = 5,
                 friend_answer_seconds = 16;

}  // namespace

SecondPlayer::SecondPlayer(Plan plan, MatchPlayer::Log log) : plan_(std::move(plan)), log_(std::move(log)) {
  // Nothing starts before the first step. The account request may be made before the link is open,
  // so the open handler sends the pending request again.
  after(0, [this] {
    connect_master();
    check_account();
  });
}

void SecondPlayer::step(double now) {
  run_due_work(now);
  if (!match_) return;
  match_->step(now);
  if (!match_->is_done()) return;
  // The results are copied before reset destroys the player. A match and its rematches together
  // use up one of plan_.matches.
  results_.insert(results_.end(), match_->results().begin(), match_->results().end());
  match_.reset();
  if (--plan_.matches > 0) after(1, [this] { search(); });
  else done_ = true;
}

// ---- the master server

void SecondPlayer::connect_master() {
  master_ = net::websocket(plan_.host, port_of("GatewayServer"), 5s, plan_.device);
  master_.on->open = [this] { send_request(); };
  master_.on->data = [this](net::Bytes frame) {
    const auto answer = read_proto<GatewayResponse>(frame);
    // Only an answer to the pending number counts, which drops second answers to a repeated
    // request.
    if (!answer || !on_answer_ || answer->RequestId != pending_request_.RequestId) return;
    // on_answer_ is emptied before the callback runs, because the callback may make the next
    // request and set it anew; clearing it afterwards would lose that one.
    const auto then = std::exchange(on_answer_, {});
    if (answer->Status || !retry_if_refused_) return then(*answer);
    log_("is refused: " + answer->ErroMessage.value_or(""));
    after(1, [this, again = pending_request_, then] {
      request(ServiceEventID(again.ServiceId), ApiEventID(again.EventID), again.Message, then);
    });
  };
  master_.on->end = [this](const net::End&) {
    // The link is renewed only while an answer is awaited, so closing it between requests is
    // final.
    if (on_answer_) after(1, [this] { connect_master(); });
  };
}

// There is one slot for the pending request, so a call made before the last answer replaces that
// request.
void SecondPlayer::request(ServiceEventID service, ApiEventID event, Bytes body, Answer on_answer,
                           bool retry_if_refused) {
  retry_if_refused_ = retry_if_refused;
  pending_request_ = {int(service), int(event), account_, 0, std::to_string(++request_count_), 6, std::move(body)};
  on_answer_ = std::move(on_answer);
  send_request();
}

// Repeats the request until it is answered.
void SecondPlayer::send_request() {
  if (!on_answer_) return;
  master_.send(*write_proto(pending_request_));
  // A newer request has a higher number, which ends the repeats of the older one.
  after(request_retry_seconds, [this, id = request_count_] {
    if (on_answer_ && id == request_count_) send_request();
  });
}

void SecondPlayer::check_account() {
  request(ServiceEventID::AUTH, ApiEventID::CHECK_ACOUNT_EXIST,
          write_proto(ProtoRequestAccountExist{"", plan_.device, plan_.device + "|0"}), [this](auto& answer) {
            if (const auto account_status = read_proto<ProtoResponseAccountExist>(answer.Message))
              sign_in(*account_status);
          });
}
void SecondPlayer::sign_in(const ProtoResponseAccountExist& account_status) {
  const ProtoRequestAuth request_body{account_status.Rid,
                                      account_status.PlayerId,
                                      plan_.device,
                                      plan_.device + "|0",
                                      account_status.IsExist,
                                      account_status.IsDeviceAccountExist,
                                      account_status.IsDefaultDeviceIdAccountExist,
                                      account_status.IsPlayerInformationMigrationDone,
                                      account_status.IsFreshInstall};
  request(ServiceEventID::AUTH, ApiEventID::AUTH, write_proto(request_body), [this](auto& answer) {
    const auto self = read_proto<protoResponseAuth>(answer.Message);
    // An unreadable answer leaves account 0. The number goes into later requests, matchmaking
    // messages and the friend's match id.
    account_ = self ? self->Rid : 0;
    log_("signs in as " + std::to_string(account_));
    read_player();
  });
}
void SecondPlayer::read_player() {
  request(ServiceEventID::AUTH, ApiEventID::PLAYER_INFORMATION, {}, [this](auto& answer) {
    if (auto player = read_proto<ProtoPlayerInformationResponse>(answer.Message)) player_ = std::move(*player);
    start_play();
  });
}

// ---- a friend

void SecondPlayer::start_play() {
  if (!plan_.opened_link.empty()) {
    open_link();
  } else if (plan_.invited_friend || plan_.invitation_reply != InvitationReply::no) {
    connect_friend();
  } else {
    master_.close();
    search();
  }
}

void SecondPlayer::connect_friend() {
  const auto on_push_id_stored = [this](auto&) {
    // An invited player stops here and waits for the FriendLine callback; the inviter still needs
    // the friend list, which holds the friend's push id.
    if (!plan_.invited_friend) return log_("waits for a friend");
    request(ServiceEventID::SOCIALHUB, ApiEventID::FRIEND_LIST, {}, [this](auto& answer) {
      invite_friend(read_proto<ProtoFriendList>(answer.Message).value_or(ProtoFriendList()));
    });
  };
  const auto on_connected = [this, on_push_id_stored](const std::string& id) {
    request(ServiceEventID::SOCIALHUB, ApiEventID::UPDATE_ONESIGNALID, write_proto(RequestUpdateOneSignalId{id}),
            on_push_id_stored);
  };
  friend_line_ = std::make_unique<FriendLine>(
      plan_.host, plan_.device, account_, plan_.invitation_reply,
      FriendLine::Callbacks{on_connected, [this](const std::string& match) { play_friend(match); }, log_});
}

void SecondPlayer::invite_friend(const ProtoFriendList& list) {
  const auto found = std::ranges::find(list.friends, plan_.invited_friend, &ProtoFriend::Rid);
  if (found == list.friends.end()) {
    log_("has no such friend");
    done_ = true;
    return;
  }
  friend_line_->invite(found->OneSignalId.value_or(""), "1$" + std::to_string(account_),
                       player_.UserInfo.name.value_or(""));
  after(friend_answer_seconds, [this] {
    // play_friend fills friend_match_ once the friend accepts, so an empty one after 16 seconds
    // means that no match was agreed.
    if (friend_match_.empty()) {
      log_("hears nothing");
      done_ = true;
    }
  });
}

// "...?link=STORE/KIND/VALUE&...", or only its end
void SecondPlayer::open_link() {
  // Cuts the link at the first & after ?link=. Without that marker find returns npos, and npos + 1
  // is 0, so the search for & starts at the front.
  const auto link = plan_.opened_link.substr(0, plan_.opened_link.find('&', plan_.opened_link.find("?link=") + 1));
  const auto parts = rt::split_all(link, '/');
  // Refer/ABC gives the kind Refer and the value ABC; a lone value has an empty kind and is taken
  // as a friend's account number.
  const std::string value(parts.back()), kind(parts.size() < 2 ? "" : parts[parts.size() - 2]);
  // Only a PlayNow link that succeeds passes a match on; after another kind or a refusal
  // play_friend gets an empty one and the player is done. The final false hands a refusal to the
  // callback, where it would otherwise be repeated.
  const auto follow_link = [&](ApiEventID event, Bytes body) {
    request(
        ServiceEventID::SOCIALHUB, event, std::move(body),
        [this, match = kind == "PlayNow" ? value : ""](auto& answer) {
          log_(answer.Status ? "follows the link" : "is refused: " + answer.ErroMessage.value_or(""));
          play_friend(answer.Status ? match : "");
        },
        false);
  };
  if (kind == "PlayNow") follow_link(ApiEventID::CHECK_PLAYWITH_FRIEND, write_proto(PlayWithFriend{value}));
  else if (kind == "Refer")
    follow_link(ApiEventID::VERIFY_REFFERRALCODE, write_proto(RequestVerifyReferralCode{value}));
  else follow_link(ApiEventID::ADD_FRIEND, write_proto(RequestAddOrRemoveFriend{std::atoi(value.c_str())}));
}

void SecondPlayer::play_friend(const std::string& match) {
  master_.close();
  friend_match_ = match;
  if (match.empty()) done_ = true;
  else search();
}

// ---- an opponent

RequestConnectMatchMakingServer SecondPlayer::match_request() const {
  RequestConnectMatchMakingServer request;
  request.isFreshGame = "1";
  auto& wishes = request.matchMakingInfo.emplace();
  wishes.tournamnetId = "5000";
  wishes.matchDay = "D0";
  wishes.winPercentage = "0";
  wishes.LastPlayedBotTeamId = last_bot_;
  // A match with a friend goes into tournament 7000 and carries the id that both friends agreed
  // on.
  if (!friend_match_.empty()) {
    wishes.tournamnetId = "7000";
    wishes.playingWithFriendMatchId = friend_match_;
  }
  auto& side = request.teamConfiguration.emplace();
  side.tmChar = player_.TeamConf.tmChar;
  side.wkpId = player_.TeamConf.wkpId;
  side.field = player_.TeamConf.field;
  request.selectedId = {0, 0, 0, 0, 0};
  auto& profile = request.protoPlayerShortInfo.emplace();
  profile.name = player_.UserInfo.name;
  profile.country = player_.UserInfo.country;
  return request;
}

void SecondPlayer::search() {
  // Each search has its own session, such as 2_phone for the second search of the device phone, so
  // timers of the one before lapse.
  session_ = std::to_string(++search_count_) + "_" + plan_.device;
  confirmation_.clear();
  matchmaking_ = net::framed_tcp(plan_.host, port_of("MatchMakingServer"), 5s);
  matchmaking_.on->open = [this] { send_to_matchmaking(1, write_proto(match_request())); };
  matchmaking_.on->data = [this](net::Bytes frame) {
    if (const auto message = read_proto<MessageReciveMatchMakingServer>(frame)) on_matchmaking_message(*message);
  };
  const auto retry = [this, session = session_] {
    if (session == session_) search();
  };
  matchmaking_.on->end = [this, retry](const net::End&) { after(1, retry); };
  after(search_retry_seconds, retry);
}

void SecondPlayer::send_to_matchmaking(int event, Bytes payload) {
  matchmaking_.send(*write_proto(MessageSendMatchMakingServer{std::to_string(event), std::to_string(account_), session_,
                                                              std::move(payload), plan_.device}));
}

void SecondPlayer::on_matchmaking_message(const MessageReciveMatchMakingServer& message) {
  if (match_) return;
  if (message.eventid == "2" && message.status == "1") {
    log_("searches");
    // Event 3 goes out at 5, 10 and so on up to 45 seconds, and event 4 once at 50, unless the
    // session has changed by then.
    for (double at = keep_alive_seconds; at <= bot_request_seconds; at += keep_alive_seconds)
      after(at, [this, at, session = session_] {
        if (session == session_) send_to_matchmaking(at < bot_request_seconds ? 3 : 4);
      });
  }
  if (message.eventid != "5") return;
  // The confirmation can come in parts, which are gathered here until status 1. A part with status
  // -1 is kept without a reply; the others are answered with event 7.
  confirmation_ += message.message.value_or("");
  if (message.status == "-1") return;
  send_to_matchmaking(7, std::string(1, '\0'));
  if (message.status == "1") on_opponent_found(std::exchange(confirmation_, {}));
}

void SecondPlayer::on_opponent_found(const Bytes& confirmation) {
  const auto match = read_proto<ResponseConnectMatchMakingServer>(confirmation);
  // Exactly two profiles are needed. Otherwise the session stays valid, so the retry timers of
  // this search still start a new one.
  if (!match || match->protoPlayerShortInfoList.size() != 2) return log_("can't read who the opponent is");
  if (match->botMode == "1") last_bot_ = match->botteamId;
  log_("plays " + match->protoPlayerShortInfoList[1].name.value_or("") + " and " +
       (match->isPlayerisMaster == "1" ? "bats" : "bowls") + " first");
  const std::string address = match->desiredIpandPort;
  // Only the part before | is used, with port 5000. The lambda owns its copies, so MatchPlayer can
  // call it again for each reconnect.
  const auto connect = [host = address.substr(0, address.find('|')), key = plan_.device] {
    return net::hub(host, 5000, {.key = key});
  };
  match_ = std::make_unique<MatchPlayer>(*match, plan_, connect, log_);
  // Clearing the session before the link closes voids the retries and the remaining keep-alives,
  // which compare against it.
  session_.clear();  // this search is over
  matchmaking_.close();
}

}  // namespace server
