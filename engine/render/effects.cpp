/*
 * Lists the fields and callable methods of trails and particle systems for SCENE_FIELDS, and
 * empties both.
 */
#include "engine/render/effects.hpp"

namespace rt {
SCENE_FIELDS(Trail, seconds, width, head, tail, material, emitting, &Trail::clear, &Trail::on, &Trail::off)
SCENE_FIELDS(ParticleSystem, rate, burst, duration, looping, plays_at_once, delay, life, life_spread, speed,
             speed_spread, cone, box, gravity, drag, size, end_size, spin, stretch, colors, fades, material,
             &ParticleSystem::play, &ParticleSystem::stop, &ParticleSystem::clear)

void Trail::clear() { points_.clear(); }
// Stops first: an emptied system that still counted as playing could fill up again.
void ParticleSystem::clear() {
  stop();
  particles_.clear();
}
}  // namespace rt
