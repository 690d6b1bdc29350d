#include "game/menu/social/push_texts.hpp"

#include <ctime>

#include "engine/platform/push.hpp"
#include "engine/runtime/values.hpp"
#include "engine/script/calls.hpp"
#include "engine/ui/views.hpp"
#include "game/club/account/player_data_info.hpp"
#include "game/club/reports/services.hpp"
#include "game/club/servers/link_state.hpp"
#include "game/club/servers/project_setting.hpp"
#include "game/core/chosen_match.hpp"
#include "game/core/extensions.hpp"
#include "game/core/present_scene.hpp"
#include "game/core/widgets/show_toast.hpp"
#include "game/menu/home/main_canvas_controller.hpp"
#include "game/menu/home/main_menu_starter.hpp"
#include "game/menu/home/navigation_manager.hpp"
#include "game/menu/social/friend_row.hpp"
#include "game/menu/social/friends_list_pop_up.hpp"
#include "game/menu/social/play_request_manager_c.hpp"
#include "game/menu/social/player_links.hpp"
#include "game/menu/social/social_screens.hpp"

namespace game {

std::shared_ptr<PushNotifManager>& PushNotifManager::instance = initially();
std::map<std::string, PushNotifManager::ReplyHandler>& PushNotifManager::OneSignalEvent = each_session();
std::string& PushNotifManager::oneSignalDebugMessage = each_session();
bool& PushNotifManager::IsRequestSent = each_session(false);
bool& PushNotifManager::IsRequestRecieved = each_session(false);
bool& PushNotifManager::RejectRequesttMessage = Friends::is_busy;
std::string& PushNotifManager::IncommingMessage = each_session();
bool& PushNotifManager::requestOpened = each_session(false);
bool& PushNotifManager::Rejectmessage = each_session(false);
std::map<std::string, PushNotifManager::PendingReplies>& PushNotifManager::pending_replies = each_session();
std::optional<PushNotifManager::MatchMessage>& PushNotifManager::unposted_start = each_session();
PushNotifManager::MatchMessage& PushNotifManager::last_started = each_session();

SCRIPT_CALLS(PushNotifManager, &PushNotifManager::HandleNotificationReceived, &PushNotifManager::HandleMessage,
             &PushNotifManager::IsRequestSent, &PushNotifManager::IsRequestRecieved,
             &PushNotifManager::RejectRequesttMessage, &PushNotifManager::IncommingMessage,
             &PushNotifManager::oneSignalDebugMessage)

// ---- the push service

void PushNotifManager::Initialize() {
  if (instance) return;
  instance = std::make_shared<PushNotifManager>();
  ServiceCalls::count_call("PushNotifManager,Initialize");
  instance->InitializeOneSignal();
  instance->SetOneSignalUserId();
}
void PushNotifManager::InitializeOneSignal() {
  const auto& relay = ProjectSetting::PushRelay;
  push::start({LinkState::uses_servers ? relay.Ip : "", relay.port, ServiceKeys::instance().push},
              HandleNotificationReceived);
}
void PushNotifManager::SetOneSignalUserId() { push::set_external_user(std::to_string(PlayerDataInfo::GetRid())); }

void PushNotifManager::HandleNotificationOpened(const std::string& body) {
  log(Level::info, "PushNotifManager,HandleNotificationOpened " + body);
}

// ---- sending

constexpr RealTime retry_time = 15s, accept_interval = 2s;

static std::string utc_text() {  // like "Thursday, 24 December 2026 13:31:00"
  const std::time_t time = std::chrono::system_clock::to_time_t(now().utc);
  std::tm date{};
  ::gmtime_r(&time, &date);
  char text[64];
  return {text, std::strftime(text, sizeof text, "%A, %d %B %Y %H:%M:%S", &date)};
}

void PushNotifManager::SendOneSignalRequest(std::string eventid, const std::string& OneSignalID,
                                            const std::string& message, ReplyHandler OnResponse) {
  Rejectmessage = false;
  oneSignalDebugMessage.clear();
  const auto fields = split_all(message, '|');
  const MatchMessage sent{OneSignalID, eventid == "0" && fields.size() > 4 ? std::string(fields[4])
                                       : fields.size() > 3                 ? std::string(fields[3])
                                                                           : ""};
  const Json body = Json::Members{{"contents", Json::Members{{"en", message}}},
                                  {"include_player_ids", Json::List{OneSignalID}},
                                  {"send_after", utc_text()}};
  if (OnResponse && eventid != "3") expect_reply(eventid, sent, OnResponse);
  if (OnResponse && eventid == "3") unposted_start = sent;
  if (OnResponse && eventid == "1") repeat_acceptance(body, sent);
  else post(body, eventid, sent, OnResponse, now().real + (eventid == "3" ? retry_time : 0s));
}

// Call this before posting. The reply may arrive before the post is confirmed, and the confirmation may get lost.
void PushNotifManager::expect_reply(const std::string& eventid, const MatchMessage& sent, const ReplyHandler& handler) {
  OneSignalEvent[eventid + "Event"] = handler;
  auto& pending = pending_replies[eventid + "Event"];
  if (eventid == "1") pending.match_ids.clear();  // if the player accepted two invitations, the last one counts
  pending.last_push_id = sent.push_id;
  pending.match_ids[sent.push_id].insert(sent.match_id);
}

// A lost connection can swallow the "1" or the "3". So "1" is repeated until "3" arrives or the player stops waiting.
Task<> PushNotifManager::repeat_acceptance(Json body, MatchMessage sent) {
  do {
    push::post(body, [](auto&&...) {});
    co_await delay(accept_interval);
  } while (RejectRequesttMessage && is_reply_expected("1Event", sent));
}
bool PushNotifManager::is_reply_expected(const std::string& key, const MatchMessage& message) {
  const auto pending = pending_replies.find(key);
  return pending != pending_replies.end() && pending->second.match_ids[message.push_id].contains(message.match_id);
}

// Retries until the given time, because one of two players who agreed to play may be offline for a moment.
void PushNotifManager::post(const Json& body, const std::string& eventid, const MatchMessage& sent,
                            const ReplyHandler& handler, RealTime deadline) {
  push::post(body, [=](bool done, const Json& reply) {
    oneSignalDebugMessage =
        (done ? "Notification posted successful!" : "Notification failed to post:\n") + reply.write();
    if (done) on_posted(eventid, sent, handler);
    else if (now().real < deadline) retry_post(body, eventid, sent, handler, deadline);
    else on_post_failed(eventid, sent, reply.find("errors") != nullptr, handler);
  });
}
Task<> PushNotifManager::retry_post(Json body, std::string eventid, MatchMessage sent, ReplyHandler handler,
                                    RealTime deadline) {
  co_await delay(1s);
  if (PalvenorSceneManager::currentSceneMode == DevarurADU_Scene) on_post_failed(eventid, sent, false, handler);
  else post(body, eventid, sent, handler, deadline);
}

void PushNotifManager::on_posted(const std::string& eventid, const MatchMessage& sent, const ReplyHandler& handler) {
  if (!handler) return;
  if (eventid == "3") {
    last_started = sent;
    unposted_start.reset();
    return handler(true, "");
  }
  if (eventid == "0" && PalvenorSceneManager::currentSceneMode == MainMenu_Scene)
    NavigationManager::instance->OpenRequestSentPopUp();
}
// `is_friend_offline`: the relay refused the text because the friend is offline. The friends list was stale.
void PushNotifManager::on_post_failed(const std::string& eventid, const MatchMessage& sent, bool is_friend_offline,
                                      const ReplyHandler& handler) {
  if (!handler) return;
  if (eventid == "3") {
    unposted_start.reset();
    // If the friend returns, the next "1" is valid again.
    pending_replies["0Event"].match_ids[sent.push_id].insert(sent.match_id);
    handler(false, "");
  }
  if (eventid != "0") return;
  IsRequestSent = false;
  if (FriendsListPopUp::instance) FriendsListPopUp::instance->on_invitation_failed(is_friend_offline);
}

// ---- receiving

void PushNotifManager::HandleNotificationReceived(const std::string& body) {
  if (body.find("Your") == body.npos) return HandleMessage(body);
  const auto sentence = body.substr(0, body.find('|'));
  SocialHub_M::final_message = sentence;
  HandleMessage(body.substr(std::min(body.size(), sentence.size() + 1)));
}

void PushNotifManager::HandleMessage(const std::string& payload) {
  const auto fields = split_all(payload, '|');
  const auto& code = fields[0];
  if (code == "4") return handle_friend_in_match(fields.size() > 2 ? fields[2] : "");
  int rid = 0;
  if (fields.size() < (code == "0" ? 5 : 4) || !read_value(fields[1], rid)) return;  // incomplete
  const MatchMessage message{std::string(fields[2]), std::string(fields[3])};
  if (code == "0") handle_invitation(payload);
  else if (code == "1") handle_reply("0Event", message, payload);
  else if (code == "3") handle_reply("1Event", message, payload);
  else if (code == "2") handle_refusal(message, std::string(fields[1]), fields.size() > 4 ? fields[4] : "");
}

// If two friends invite each other at once, both want to play. Each accepts automatically, because one of the
// invitations may get lost.
static bool accept_mutual_invitation(const std::string& payload) {
  const auto& list = FriendsListPopUp::instance;
  const int friend_id = StringExtensions::ToInt(split_all(payload, '|')[1]);
  if (!PushNotifManager::IsRequestSent || !list || !list->currentPlayObject ||
      list->currentPlayObject->rID != friend_id)
    return false;
  list->ResetPlayButton(list->currentPlayObject);
  PushNotifManager::RejectRequesttMessage = true;
  PushNotifManager::IncommingMessage = payload;
  PlayRequestManager_C::accept_invitation();
  return true;
}

void PushNotifManager::handle_invitation(const std::string& payload) {
  if (accept_mutual_invitation(payload)) return;
  if (IsRequestSent || RejectRequesttMessage) {
    IsRequestSent = false;
    return;
  }
  IncommingMessage = payload;
  // If the player can't see the invitation, it ends at once, so that it doesn't block the next one.
  const auto& navigation = NavigationManager::instance;
  if (!Friends::can_play_with_friends()) {
    PlayRequestManager_C::RejectMatch(beginner);
    if (navigation && navigation->linkBlockedPopup) return navigation->linkBlockedPopup->activate(true);
    return ShowToast::ShowToastToUser(Friends::beginner_hint);
  }
  RejectRequesttMessage = IsRequestRecieved = true;
  if (PalvenorSceneManager::currentSceneMode == DevarurADU_Scene || MainCanvasController::isReviewPopUpEnabled)
    PlayRequestManager_C::RejectMatch();
  else if (navigation) {
    requestOpened = true;
    navigation->GoToPlayRequest();
    expire_unseen_invitation(payload);
  } else IsRequestRecieved = RejectRequesttMessage = false;
}

// The invitation may wait behind other pop-ups, but no longer than the inviting player waits.
Task<> PushNotifManager::expire_unseen_invitation(std::string payload) {
  co_await delay(std::chrono::milliseconds(int(1000 * PlayRequestManager_C::pop_upTimeOutTime)));
  if (IncommingMessage == payload && unqueue_pop_up("RequestPopUp")) IsRequestRecieved = RejectRequesttMessage = false;
}

// Only the friend who was invited last can decline; earlier invitations were given up. The match ID isn't compared,
// because a busy game may send an older one.
void PushNotifManager::handle_refusal(const MatchMessage& message, const std::string& rid, std::string_view reason) {
  const auto pending = pending_replies.find("0Event");
  if (pending == pending_replies.end() || pending->second.last_push_id != message.push_id) return;
  RejectRequesttMessage = false;
  RequestSentPopUp_C::DestroyPopUp();
  if (reason == beginner)
    ShowToast::ShowToastToUser("Your friend has a first match to finish. Then press PLAY together!");
  else ShowToast::ShowToastToUser(ToastMessageType::REQUEST_DECLINE);
  if (auto hub = KovSocialHub::Instance; hub && hub->GetSocialHub_C_Instance())
    hub->GetSocialHub_C_Instance()->ResetPlayButton(rid);
  if (FriendsListPopUp::instance) FriendsListPopUp::instance->ResetPlayButton(rid);
}

// Only an invited friend can answer, and only for a match of an invitation, so a stranger's text can't start a match.
// Answers to earlier invitations stay valid, even if another friend was invited since.
void PushNotifManager::handle_reply(const std::string& key, const MatchMessage& message, const std::string& payload) {
  const bool is_acceptance = key == "0Event", is_in_match = PalvenorSceneManager::currentSceneMode == DevarurADU_Scene;
  if (is_acceptance && message == last_started && is_in_match && chosen_match().with_friend &&
      PlayerDataInfo::playingWithFriendMatchId == message.match_id)
    return send_code(message, SocialHub_M::READYFORGAME);  // the friend missed the "3"
  if (!is_reply_expected(key, message) || unposted_start == message) return;
  const auto& links = FirebaseDynamicLink_C::instance;
  if (is_in_match || (links && links->is_following_link) || (is_acceptance && unposted_start))
    return send_code(message, SocialHub_M::INSIDEGAME);                // another match started first
  if (is_acceptance && RejectRequesttMessage && !IsRequestRecieved) {  // this player has accepted an invitation, too
    if (pending_replies["1Event"].last_push_id != message.push_id) return send_code(message, SocialHub_M::INSIDEGAME);
    // If both have accepted each other's invitation, the one from the lower account number counts.
    if (PlayerDataInfo::GetRid() > StringExtensions::ToInt(split_all(payload, '|')[1])) return;
  }
  if (is_acceptance) RequestSentPopUp_C::DestroyPopUp();
  pending_replies[key].match_ids[message.push_id].erase(message.match_id);
  if (const auto handler = OneSignalEvent.find(key); handler != OneSignalEvent.end())
    ReplyHandler(handler->second)(!std::exchange(Rejectmessage, false), payload);
}

void PushNotifManager::send_code(const MatchMessage& receiver, const char* code) {
  if (instance) instance->SendOneSignalRequest("", receiver.push_id, text(code, receiver.match_id));
}
std::string PushNotifManager::text(const std::string& code, const std::string& match) {
  return code + "|" + std::to_string(PlayerDataInfo::GetRid()) + "|" + instance->UserId + "|" + match;
}

// The friend is already in a match. If the player has accepted that friend's invitation, the wait ends.
void PushNotifManager::handle_friend_in_match(std::string_view push_id) {
  ShowToast::ShowToastToUser(ToastMessageType::FRIEND_IN_GAME);
  const auto pending = pending_replies.find("1Event");
  if (RejectRequesttMessage && pending != pending_replies.end() && pending->second.last_push_id == push_id &&
      MainMenuStarter::instance)
    MainMenuStarter::instance->OndisableClickBlocker();
}

}  // namespace game
