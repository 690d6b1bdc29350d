#include "game/menu/pop_ups/audio_permission.hpp"

#include "engine/platform/microphone.hpp"
#include "engine/script/script.hpp"
#include "engine/ui/views.hpp"
#include "game/core/preference.hpp"
#include "game/menu/pop_ups/settings_holder_c.hpp"

namespace game {

SCENE_FIELDS(AudioPermission, &AudioPermission::RequestAudioDevicePermission, &AudioPermission::close)
SCENE_FIELDS(MicrophoneQuestion, &MicrophoneQuestion::answer)

void AudioPermission::RequestAudioDevicePermission() {
  if (device::microphone_allowed()) return close();
  DevicePreference<std::string>{"audioPermRequested"}.set("true");
  if (const auto& settings = SettingsHolder_C::instance; settings && settings->audioPermObj)
    settings->audioPermObj->activate(false);
  close();
  open_pop_up("MicrophoneQuestion");
}
void AudioPermission::close() { close_pop_up("AudioPerm"); }

void MicrophoneQuestion::answer(bool allowed) {
  device::allow_microphone(allowed);
  close_pop_up("MicrophoneQuestion");
}

static Task<> microphone(Words words) {
  const std::string& answer = words.at(1);
  if (answer == "ask") device::forget_microphone_answer();
  else if (answer == "allow" || answer == "refuse") device::allow_microphone(answer == "allow");
  else throw BadArgument(answer, "allow, refuse or ask");
  co_return;
}
static const bool registered = script_step("microphone", "allow|refuse|ask",
                                           "sets the player's answer to the request for the microphone", microphone);

}  // namespace game
