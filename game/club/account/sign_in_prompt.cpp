#include "game/club/account/sign_in_prompt.hpp"

namespace game {

Ref<SignInPrompt>& SignInPrompt::instance = initially();
Event<>& SignInPrompt::method_chosen = initially();
Event<>& SignInPrompt::sign_in_accepted = initially();

}  // namespace game
