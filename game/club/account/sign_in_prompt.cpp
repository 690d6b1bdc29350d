#include "game/club/account/sign_in_prompt.hpp"

namespace game {

Ref<SignInPrompt>& SignInPrompt::instance = initially();
Event<>& SignInPrompt::settled = initially();
Event<>& SignInPrompt::accepted = initially();

}  // namespace game
