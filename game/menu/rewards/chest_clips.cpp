// Animations of a kit bag. The body is anchored at its foot, so that it sags and stretches on the ground.
#include "game/core/widgets/puppet.hpp"

namespace game {

namespace {

Tween scale_body(Puppet& bag, float width, float height, double seconds, Ease ease = Ease::out_quad) {
  return scale_to(Ref<Node>(&bag.body->node()), Vector3{width, height, 1}, seconds).ease(ease);
}
Tween turn_body(Puppet& bag, float degrees, double seconds) {
  return rotate_local(Ref<Node>(&bag.body->node()), {0, 0, degrees}, seconds).ease(Ease::in_out_sine);
}

Tween drop_body(Puppet& bag, double seconds) { return slide_to(Ref<Rect>(&bag.body->rect()), {0, 0}, seconds); }

const bool registered =
    Puppet::register_clip("bag/0-drop",
                          [](Puppet& bag) {
                            bag.set_open(false);
                            bag.body->rect().at({0, 1100});
                            bag.body->node().local.scale = {0.86f, 1.16f, 1};
                            Sequence animation = sequence();
                            animation.add(drop_body(bag, 0.34).ease(Ease::in_quad));
                            animation.add(scale_body(bag, 1.24f, 0.70f, 0.07)).add(scale_body(bag, 0.92f, 1.10f, 0.13));
                            animation.add(scale_body(bag, 1.06f, 0.95f, 0.10)).add(scale_body(bag, 1, 1, 0.12));
                            return animation;
                          }) &&
    Puppet::register_clip("bag/1-idle",  // shakes as if something wanted out
                          [](Puppet& bag) {
                            Sequence animation = sequence();
                            animation.add(scale_body(bag, 1.03f, 0.97f, 0.45, Ease::in_out_sine));
                            animation.add(scale_body(bag, 0.98f, 1.03f, 0.45, Ease::in_out_sine));
                            animation.add(turn_body(bag, 3, 0.07))
                                .add(turn_body(bag, -3, 0.09))
                                .add(turn_body(bag, 2, 0.08))
                                .add(turn_body(bag, 0, 0.07));
                            animation.add(scale_body(bag, 1, 1, 0.35, Ease::in_out_sine));
                            return animation;
                          }) &&
    Puppet::register_clip(
        "bag/2-open",
        [](Puppet& bag) {
          Sequence animation = sequence();
          // The bag may still be falling when it is touched.
          animation.add(scale_body(bag, 1.16f, 0.84f, 0.18)).with(drop_body(bag, 0.08));
          animation.add(turn_body(bag, 2.5f, 0.05)).add(turn_body(bag, -2.5f, 0.06));
          animation.add(turn_body(bag, 2, 0.06)).add(turn_body(bag, -2, 0.06)).add(turn_body(bag, 0, 0.05));
          animation.call([&bag] { bag.set_open(true); });
          animation.add(scale_body(bag, 0.90f, 1.18f, 0.12, Ease::out_back))
              .add(scale_body(bag, 1, 1, 0.30, Ease::out_elastic));
          return animation;
        }) &&
    Puppet::register_clip("bag/3-click", [](Puppet& bag) {  // must not take longer than the next reward's entrance
      bag.set_open(true);
      Sequence animation = sequence();
      animation.add(scale_body(bag, 1.14f, 0.84f, 0.06))
          .with(drop_body(bag, 0.06))
          .with(turn_body(bag, 0, 0.06))
          .add(scale_body(bag, 0.93f, 1.12f, 0.10))
          .add(scale_body(bag, 1, 1, 0.18, Ease::out_back));
      return animation;
    });

}  // namespace

}  // namespace game
