#include "records/voice.hpp"

namespace records {

constexpr char sound_mark = 1;  // the first byte of a sound frame; texts begin with a bracket
constexpr std::size_t head = 8, longest_sound = 1275, longest_text = 8192;

std::optional<VoiceMessage> VoiceMessage::read(const std::string& frame) {
  if (frame.empty() || frame[0] != '{' || frame.size() > longest_text) return {};
  try {
    return rt::read_json<VoiceMessage>(frame);
  } catch (const rt::BadJson&) { return {}; }
}

std::string VoiceSound::bytes() const {
  std::string frame{sound_mark};
  for (const std::uint16_t value : {channel, speaker, number}) frame += char(value >> 8), frame += char(value & 255);
  return frame + char(speech) + coded;
}

std::optional<VoiceSound> VoiceSound::read(const std::string& frame) {
  if (frame.size() <= head || frame.size() > head + longest_sound || frame[0] != sound_mark) return {};
  const auto value = [&](std::size_t at) {
    return std::uint16_t(std::uint8_t(frame[at]) << 8 | std::uint8_t(frame[at + 1]));
  };
  return VoiceSound{value(1), value(3), value(5), frame[7] != 0, frame.substr(head)};
}

}  // namespace records
