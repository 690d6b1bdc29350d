#include "engine/audio/speakers.hpp"
namespace rt {
struct Speakers::Mixer {};
Speakers::Speakers(World&, const std::string&) {}
Speakers::~Speakers() = default;
bool Speakers::open() const { return false; }
}  // namespace rt
