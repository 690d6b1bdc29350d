#include "game/ui/flying_icons.hpp"

#include "engine/runtime/object_pool.hpp"
#include "engine/tween/tween.hpp"
#include "game/economy/resource_checker_c.hpp"

void fly_to_bar(Vector3 from, ResourceType what, int icons, double length, std::function<void()> arrived) {
  auto bar = ResourceChecker_C::instance;
  const bool coins = what == ResourceType::COIN;
  for (int i = 0; i < icons; ++i) {
    auto icon = from_pool(coins ? "CashPool" : "GemPool", from);
    if (!icon || !bar) continue;
    icon->activate(true);
    move_to(icon, (coins ? bar->coinIcon : bar->gemIcon)->position(), length)
        .delay(0.08 * i)
        .real_time()
        .then([=, last = i + 1 == icons] {
          coins ? bar->BumpCashIcon() : bar->BumpGemIcon();
          icon->activate(false);
          if (last && arrived) arrived();
        });
  }
}
