/*
 * Packs sound into frames and reads both kinds of frame; the first byte tells them apart, and
 * either reader returns nothing for a frame of the other kind or of a wrong size.
 */
#include "records/voice.hpp"

namespace records {

constexpr char sound_frame_type = 1;  // the first byte of a sound frame; texts begin with a bracket
constexpr std::size_t header_size = 8, max_sound_bytes = 1275, max_text_bytes = 8192;

std::optional<VoiceMessage> VoiceMessage::read(const std::string& frame) {
  if (frame.empty() || frame[0] != '{' || frame.size() > max_text_bytes) return {};
  try {
    return rt::read_json<VoiceMessage>(frame);
  } catch (const rt::BadJson&) { return {}; }
}

std::string VoiceSound::bytes() const {
  std::string frame{sound_frame_type};
  // High byte first, as the reader expects: 258 becomes the bytes 1 and 2.
  for (const std::uint16_t value : {channel, speaker, number}) {
    frame += char(value >> 8);
    frame += char(value & 255);
  }
  return frame + char(speech) + coded;
}

std::optional<VoiceSound> VoiceSound::read(const std::string& frame) {
  if (frame.size() <= header_size || frame.size() > header_size + max_sound_bytes || frame[0] != sound_frame_type)
    return {};
  const auto value = [&](std::size_t index) {
    // Without the unsigned casts, a byte above 127 could count as negative and spoil the high
    // byte.
    return std::uint16_t(std::uint8_t(frame[index]) << 8 | std::uint8_t(frame[index + 1]));
  };
  return VoiceSound{value(1), value(3), value(5), frame[7] != 0, frame.substr(header_size)};
}

}  // namespace records
