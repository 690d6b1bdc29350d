// Short messages over everything, in the menu and in matches: any text, or one from a fixed table.
#pragma once
#include <memory>
#include <string>

#include "engine/engine.hpp"

namespace game {

enum class ToastMessageType {
  FB_LOGIN_SUCCESS,
  FB_LOGOUT,
  FB_FETCH_FRIENDLIST,
  INTERNAL_ERROR,
  INPUT_NULL,
  FRIEND_CHAR_LIMIT,
  FRIEND_ZERO,
  FRIEND_ADD_SUCCESS,
  RECEIVE_GEMS_50,
  VERIFY_SUCCESS,
  REQUEST_DECLINE,
  TIMEOUT,
  REMOVE_FRIEND_FAIL,
  REQUEST_FAIL,
  REQUEST_ACCEPT,
  FRIENDLIST_FAIL,
  FRIEND_REMOVE_SUCCESS,
  FRIEND_IN_GAME,
  REACH_LEVEL_2,
  NETWORK_ERROR,
  TRANSACTION_FAIL,
  DAILY_REWARD_ERROR,
  USER_LEVEL,
  ILLEGAL_CHAR,
  WHEEL_FAIL,
  WICKETKEEPER_REPLACE,
  PLAYERROSTER2_NETWORK_ERROR = 36,
  XP_NOT_ADDED,
  NO_ADS,
  AD_NOT_END
};
enum class ToastMessageStatus { ENABLE, DISABLE };  // disabled ones are shown in testing builds only

class ShowToast {
 public:
  static std::unique_ptr<ShowToast>& instance;  // created by Initialize, but not needed for toasts
  static void Initialize();
  void Dispose() { disposedValue = true; }
  bool disposedValue = false;

  static void ShowToastToUser(const std::string& text);  // pass names in it through escape_tags()
  static void ShowToastToUser(ToastMessageType type, ToastMessageStatus status = ToastMessageStatus::ENABLE);
  static std::string GetToastMessage(int index);  // empty outside the table
};

}  // namespace game
