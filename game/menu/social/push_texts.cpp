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
std::map<std::string, PushNotifManager::Answer>& PushNotifManager::OneSignalEvent = each_session();
std::string& PushNotifManager::oneSignalDebugMessage = each_session();
bool& PushNotifManager::IsRequestSent = each_session(false);
bool& PushNotifManager::IsRequestRecieved = each_session(false);
bool& PushNotifManager::RejectRequesttMessage = Friends::busy;
std::string& PushNotifManager::IncommingMessage = each_session();
bool& PushNotifManager::requestOpened = each_session(false);
bool& PushNotifManager::Rejectmessage = each_session(false);
std::map<std::string, PushNotifManager::Asked>& PushNotifManager::awaited = each_session();
std::optional<PushNotifManager::Text>& PushNotifManager::calling = each_session();
PushNotifManager::Text& PushNotifManager::begun = each_session();

SCRIPT_CALLS(PushNotifManager, &PushNotifManager::HandleNotificationReceived, &PushNotifManager::HandleMessage,
             &PushNotifManager::IsRequestSent, &PushNotifManager::IsRequestRecieved,
             &PushNotifManager::RejectRequesttMessage, &PushNotifManager::IncommingMessage,
             &PushNotifManager::oneSignalDebugMessage)

// ---- the push service

void PushNotifManager::Initialize() {
  if (instance) return;
  instance = std::make_shared<PushNotifManager>();
  ServiceCalls::note("PushNotifManager,Initialize");
  instance->InitializeOneSignal();
  instance->SetOneSignalUserId();
}
void PushNotifManager::InitializeOneSignal() {
  const auto& relay = ProjectSetting::PushRelay;
  push::start({LinkState::with_servers ? relay.Ip : "", relay.port, ServiceKeys::the().push},
              HandleNotificationReceived);
}
void PushNotifManager::SetOneSignalUserId() { push::external_user(std::to_string(PlayerDataInfo::GetRid())); }

void PushNotifManager::HandleNotificationOpened(const std::string& body) {
  log(Level::info, "PushNotifManager,HandleNotificationOpened " + body);
}

// ---- sending

constexpr Real retry_time = 15s, accept_interval = 2s;

static std::string utc_in_words() {  // like "Thursday, 24 December 2026 13:31:00"
  const std::time_t time = std::chrono::system_clock::to_time_t(now().utc);
  std::tm date{};
  ::gmtime_r(&time, &date);
  char text[64];
  return {text, std::strftime(text, sizeof text, "%A, %d %B %Y %H:%M:%S", &date)};
}

void PushNotifManager::SendOneSignalRequest(std::string eventid, const std::string& OneSignalID,
                                            const std::string& message, Answer OnResponse) {
  Rejectmessage = false;
  oneSignalDebugMessage.clear();
  const auto fields = fields_of(message, '|');
  const Text sent{OneSignalID, eventid == "0" && fields.size() > 4 ? std::string(fields[4])
                               : fields.size() > 3                 ? std::string(fields[3])
                                                                   : ""};
  const Json body = Json::Members{{"contents", Json::Members{{"en", message}}},
                                  {"include_player_ids", Json::List{OneSignalID}},
                                  {"send_after", utc_in_words()}};
  if (OnResponse && eventid != "3") await_answer(eventid, sent, OnResponse);
  if (OnResponse && eventid == "3") calling = sent;
  if (OnResponse && eventid == "1") say_yes(body, sent);
  else post(body, eventid, sent, OnResponse, now().real + (eventid == "3" ? retry_time : 0s));
}

// Call this before posting. The reply may arrive before the post is confirmed, and the confirmation may get lost.
void PushNotifManager::await_answer(const std::string& eventid, const Text& sent, const Answer& answer) {
  OneSignalEvent[eventid + "Event"] = answer;
  auto& asked = awaited[eventid + "Event"];
  if (eventid == "1") asked.matches.clear();  // if the player accepted two invitations, the last one counts
  asked.last = sent.who;
  asked.matches[sent.who].insert(sent.match);
}

// A lost connection can swallow the "1" or the "3". So "1" is repeated until "3" arrives or the player stops waiting.
Task<> PushNotifManager::say_yes(Json body, Text sent) {
  do push::post(body, [](auto&&...) {});
  while (co_await delay(accept_interval), RejectRequesttMessage && awaits("1Event", sent));
}
bool PushNotifManager::awaits(const std::string& key, const Text& from) {
  const auto asked = awaited.find(key);
  return asked != awaited.end() && asked->second.matches[from.who].contains(from.match);
}

// Retries until the given time, because one of two players who agreed to play may be offline for a moment.
void PushNotifManager::post(const Json& body, const std::string& eventid, const Text& sent, const Answer& answer,
                            Real until) {
  push::post(body, [=](bool done, const Json& reply) {
    oneSignalDebugMessage =
        (done ? "Notification posted successful!" : "Notification failed to post:\n") + reply.write();
    if (done) posted(eventid, sent, answer);
    else if (now().real < until) post_again(body, eventid, sent, answer, until);
    else failed(eventid, sent, reply.find("errors") != nullptr, answer);
  });
}
Task<> PushNotifManager::post_again(Json body, std::string eventid, Text sent, Answer answer, Real until) {
  co_await delay(1s);
  if (PalvenorSceneManager::currentSceneMode == DevarurADU_Scene) failed(eventid, sent, false, answer);
  else post(body, eventid, sent, answer, until);
}

void PushNotifManager::posted(const std::string& eventid, const Text& sent, const Answer& answer) {
  if (!answer) return;
  if (eventid == "3") {
    begun = sent, calling.reset();
    return answer(true, "");
  }
  if (eventid == "0" && PalvenorSceneManager::currentSceneMode == MainMenu_Scene)
    NavigationManager::instance->OpenRequestSentPopUp();
}
// `away`: the relay refused the text because the friend is offline. The friends list was stale.
void PushNotifManager::failed(const std::string& eventid, const Text& sent, bool away, const Answer& answer) {
  if (!answer) return;
  if (eventid == "3") {
    calling.reset();
    awaited["0Event"].matches[sent.who].insert(sent.match);  // if the friend returns, the next "1" is valid again
    answer(false, "");
  }
  if (eventid != "0") return;
  IsRequestSent = false;
  if (FriendsListPopUp::instance) FriendsListPopUp::instance->could_not_ask(away);
}

// ---- receiving

void PushNotifManager::HandleNotificationReceived(const std::string& body) {
  if (body.find("Your") == body.npos) return HandleMessage(body);
  const auto sentence = body.substr(0, body.find('|'));
  SocialHub_M::final_message = sentence;
  HandleMessage(body.substr(std::min(body.size(), sentence.size() + 1)));
}

void PushNotifManager::HandleMessage(const std::string& payload) {
  const auto fields = fields_of(payload, '|');
  const auto& code = fields[0];
  if (code == "4") return take_absence(fields.size() > 2 ? fields[2] : "");
  int rid = 0;
  if (fields.size() < (code == "0" ? 5 : 4) || !read_value(fields[1], rid)) return;  // incomplete
  const Text from{std::string(fields[2]), std::string(fields[3])};
  if (code == "0") take_request(payload);
  else if (code == "1") take_answer("0Event", from, payload);
  else if (code == "3") take_answer("1Event", from, payload);
  else if (code == "2") take_refusal(from, std::string(fields[1]), fields.size() > 4 ? fields[4] : "");
}

// If two friends invite each other at once, both want to play. Each accepts automatically, because one of the
// invitations may get lost.
static bool invited_each_other(const std::string& payload) {
  const auto& list = FriendsListPopUp::instance;
  const int friend_ = StringExtensions::ToInt(fields_of(payload, '|')[1]);
  if (!PushNotifManager::IsRequestSent || !list || !list->currentPlayObject || list->currentPlayObject->rID != friend_)
    return false;
  list->ResetPlayButton(list->currentPlayObject);
  PushNotifManager::RejectRequesttMessage = true;
  PushNotifManager::IncommingMessage = payload;
  PlayRequestManager_C::accept();
  return true;
}

void PushNotifManager::take_request(const std::string& payload) {
  if (invited_each_other(payload)) return;
  if (IsRequestSent || RejectRequesttMessage) {
    IsRequestSent = false;
    return;
  }
  IncommingMessage = payload;
  // If the player can't see the invitation, it ends at once, so that it doesn't block the next one.
  const auto& navigation = NavigationManager::instance;
  if (!Friends::can_play()) {
    PlayRequestManager_C::RejectMatch(beginner);
    if (navigation && navigation->linkBlockedPopup) return navigation->linkBlockedPopup->activate(true);
    return ShowToast::ShowToastToUser(Friends::not_yet);
  }
  RejectRequesttMessage = IsRequestRecieved = true;
  if (PalvenorSceneManager::currentSceneMode == DevarurADU_Scene || MainCanvasController::isReviewPopUpEnabled) {
    PlayRequestManager_C::RejectMatch();
    IsRequestRecieved = RejectRequesttMessage = false;
  } else if (navigation) {
    requestOpened = true;
    navigation->GoToPlayRequest();
    forget_unseen_request(payload);
  } else IsRequestRecieved = RejectRequesttMessage = false;
}

// The invitation may wait behind other pop-ups, but no longer than the inviting player waits.
Task<> PushNotifManager::forget_unseen_request(std::string payload) {
  co_await delay(std::chrono::milliseconds(int(1000 * PlayRequestManager_C::pop_upTimeOutTime)));
  if (IncommingMessage == payload && withdraw_pop_up("RequestPopUp")) IsRequestRecieved = RejectRequesttMessage = false;
}

// Only the friend who was invited last can decline; earlier invitations were given up. The match ID isn't compared,
// because a busy game may send an older one.
void PushNotifManager::take_refusal(const Text& from, const std::string& rid, std::string_view why) {
  const auto asked = awaited.find("0Event");
  if (asked == awaited.end() || asked->second.last != from.who) return;
  RejectRequesttMessage = false;
  RequestSentPopUp_C::DestroyPopUp();
  if (why == beginner) ShowToast::ShowToastToUser("Your friend has a first match to finish. Then press PLAY together!");
  else ShowToast::ShowToastToUser(ToastMessageType::REQUEST_DECLINE, ToastMessageStatus::ENABLE);
  if (auto hub = KovSocialHub::Instance; hub && hub->GetSocialHub_C_Instance())
    hub->GetSocialHub_C_Instance()->ResetPlayButton(rid);
  if (FriendsListPopUp::instance) FriendsListPopUp::instance->ResetPlayButton(rid);
}

// Only an invited friend can answer, and only for a match of an invitation, so a stranger's text can't start a match.
// Answers to earlier invitations stay valid, even if another friend was invited since.
void PushNotifManager::take_answer(const std::string& key, const Text& from, const std::string& payload) {
  const bool says_yes = key == "0Event", in_match = PalvenorSceneManager::currentSceneMode == DevarurADU_Scene;
  if (says_yes && from == begun && in_match && chosen_match().with_friend &&
      PlayerDataInfo::playingWithFriendMatchId == from.match)
    return tell(from, SocialHub_M::READYFORGAME);  // the friend missed the "3"
  if (!awaits(key, from) || calling == from) return;
  const auto& links = FirebaseDynamicLink_C::instance;
  if (in_match || (links && links->follows_link) || (says_yes && calling))
    return tell(from, SocialHub_M::INSIDEGAME);                   // another match started first
  if (says_yes && RejectRequesttMessage && !IsRequestRecieved) {  // this player has accepted an invitation, too
    if (awaited["1Event"].last != from.who) return tell(from, SocialHub_M::INSIDEGAME);
    // If both have accepted each other's invitation, the one from the lower account number counts.
    if (PlayerDataInfo::GetRid() > StringExtensions::ToInt(fields_of(payload, '|')[1])) return;
  }
  if (says_yes) RequestSentPopUp_C::DestroyPopUp();
  awaited[key].matches[from.who].erase(from.match);
  if (const auto waiting = OneSignalEvent.find(key); waiting != OneSignalEvent.end())
    Answer(waiting->second)(!std::exchange(Rejectmessage, false), payload);
}

void PushNotifManager::tell(const Text& to, const char* code) {
  if (instance) instance->SendOneSignalRequest("", to.who, text(code, to.match));
}
std::string PushNotifManager::text(const std::string& code, const std::string& match) {
  return code + "|" + std::to_string(PlayerDataInfo::GetRid()) + "|" + instance->UserId + "|" + match;
}

// The friend is already in a match. If the player has accepted that friend's invitation, the wait ends.
void PushNotifManager::take_absence(std::string_view who) {
  ShowToast::ShowToastToUser(ToastMessageType::FRIEND_IN_GAME, ToastMessageStatus::ENABLE);
  const auto promised = awaited.find("1Event");
  if (RejectRequesttMessage && promised != awaited.end() && promised->second.last == who && MainMenuStarter::instance)
    MainMenuStarter::instance->OndisableClickBlocker();
}

}  // namespace game
