#include "game/bowling/delivery_card.hpp"
#include "game/bowling/delivery_type.hpp"

void DeliveryCard::show(int type) {
  movement_ = DeliveryType::movement(type);
  spins_ = (type >= 3 && type <= 5) || type == 10 || type == 11 || (type >= 16 && type <= 23);
  const bool fast = type >= 24, slow = type == 9;
  seconds_ = fast ? 0.7f : spins_ || slow ? 1.3f : 1;
  if (title) title->text = DeliveryType::name(type);
  if (face) face->color = Color::hex(fast ? 0xd8342c : spins_ ? 0x2f9e44 : slow ? 0x8a5cd6 : 0x2f6ff0);
  for (std::size_t i = 0; i < trail.size(); ++i) trail[i]->at(ball_at(float(i + 1) / float(trail.size() + 1)));
}

// Spun balls turn where they bounce, the others bend on their whole way.
Vector2 DeliveryCard::ball_at(float part) const {
  constexpr float bounce = 0.6f;
  const float aside = spins_ ? std::max(0.f, part - bounce) / (1 - bounce) : part * part;
  return {float(movement_) * height * 0.16f * (aside * 2 - 1), (part - 0.5f) * height};
}

void DeliveryCard::update() {
  const float pause = 0.5f, at = float(std::fmod(now().game, seconds_ + pause)) / seconds_;
  if (ball) ball->at(ball_at(std::min(at, 1.f)));
}

void SwipeFinger::update() {
  const float part = float(std::fmod(now().game, seconds)) / seconds, way = std::min(1.f, part * 1.6f);
  rect_of(&node())->at({0, distance * (3 - 2 * way) * way * way});
}
