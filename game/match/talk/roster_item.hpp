// A participant of the voice chat: the name, and a sign that shows speaking and muting. Touching the sign mutes this
// participant, who may be the player.
#pragma once
#include "engine/engine.hpp"
#include "engine/ui/widgets.hpp"

namespace game {

class RosterItem : public Component {
 public:
  static constexpr const char* ButtonIdSpeaker = "SPEAKER";
  static Event<const std::string&, const std::string&, bool>& RosterClickedHandler;

  Ref<Label> Username, Username2;  // plain and rich text; either may be missing
  Ref<Picture> Device;
  Ref<Node> MutedSign;  // over the device's picture
  std::string SpeakerSilent, SpeakerSpeaking, MicSilent, MicSpeaking;

  void Init(const std::string& username, bool localUser);
  const std::string& name() const { return name_; }
  bool Muted() const { return muted_; }
  void Muted(bool muted);
  bool Speaking() const { return speaking_; }
  void Speaking(bool speaking);
  void OnButtonClicked(const std::string& buttonId);

  SCENE_CLASS(RosterItem)

 protected:
  void created() override;

 private:
  void pressed() { OnButtonClicked(ButtonIdSpeaker); }
  std::string name_;
  bool muted_ = false, speaking_ = false, local_ = false;
};

}  // namespace game
