// The device's games service, where a player may have an account, and the identity service that turns it into a user.
// Until there are real ones, each profile has an invented account.
#pragma once
#include <functional>
#include <optional>
#include <string>

namespace rt::identity {

struct Account {
  std::string email;
  std::string server_code;  // for the identity service; empty: none was issued
};
struct User {
  std::string id, name;
};
struct Answer {
  bool cancelled = false, faulted = false;
  std::optional<User> user;
};

// Each calls back once, on any thread.
void request_account(std::function<void(std::optional<Account>)> answer);  // nothing: refused
void sign_in(const std::string& server_code, std::function<void(Answer)> answer);
void sign_out();
bool available();  // whether the device has an identity service

// How the next sign-in ends. Only for scripts and tests.
enum class SignInOutcome { success, refused, without_code, without_service, cancelled, faulted, without_user };
void set_next_outcome(SignInOutcome outcome);

}  // namespace rt::identity
