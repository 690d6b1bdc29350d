#include "engine/platform/identity.hpp"

#include "engine/platform/device.hpp"
#include "engine/runtime/task.hpp"

namespace rt::identity {

static Ends ending = Ends::well;
void next_ends(Ends how) { ending = how; }

static constexpr Real thinking = 300ms;

static Task<> answer_account(std::function<void(std::optional<Account>)> answer) {
  co_await delay(thinking);
  if (ending == Ends::refused) co_return answer({});
  const auto name = device::id().substr(0, 6);
  answer(Account{"player." + name + "@example.com", ending == Ends::without_code ? "" : "code-" + name});
}
void ask_for_account(std::function<void(std::optional<Account>)> answer) { answer_account(std::move(answer)); }

static Task<> answer_user(std::function<void(Answer)> answer) {
  co_await delay(thinking);
  if (ending == Ends::cancelled || ending == Ends::faulted)
    co_return answer({ending == Ends::cancelled, ending == Ends::faulted, {}});
  if (ending == Ends::without_user) co_return answer({});
  const auto id = device::id();
  answer({false, false, User{"user-" + id.substr(0, 12), "Player " + id.substr(0, 4)}});
}
void sign_in(const std::string&, std::function<void(Answer)> answer) { answer_user(std::move(answer)); }

void sign_out() {}
bool available() { return ending != Ends::without_service; }

}  // namespace rt::identity
