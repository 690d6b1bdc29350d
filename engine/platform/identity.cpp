#include "engine/platform/identity.hpp"

#include "engine/platform/device.hpp"
#include "engine/runtime/task.hpp"

namespace rt::identity {

static SignInOutcome next_outcome = SignInOutcome::success;
void set_next_outcome(SignInOutcome outcome) { next_outcome = outcome; }

static constexpr RealTime response_delay = 300ms;

static Task<> answer_account(std::function<void(std::optional<Account>)> answer) {
  co_await delay(response_delay);
  if (next_outcome == SignInOutcome::refused) co_return answer({});
  const auto name = device::id().substr(0, 6);
  answer(Account{"player." + name + "@example.com", next_outcome == SignInOutcome::without_code ? "" : "code-" + name});
}
void request_account(std::function<void(std::optional<Account>)> answer) { answer_account(std::move(answer)); }

static Task<> answer_user(std::function<void(Answer)> answer) {
  co_await delay(response_delay);
  if (next_outcome == SignInOutcome::cancelled || next_outcome == SignInOutcome::faulted)
    co_return answer({next_outcome == SignInOutcome::cancelled, next_outcome == SignInOutcome::faulted, {}});
  if (next_outcome == SignInOutcome::without_user) co_return answer({});
  const auto id = device::id();
  answer({false, false, User{"user-" + id.substr(0, 12), "Player " + id.substr(0, 4)}});
}
void sign_in(const std::string&, std::function<void(Answer)> answer) { answer_user(std::move(answer)); }

void sign_out() {}
bool available() { return next_outcome != SignInOutcome::without_service; }

}  // namespace rt::identity
