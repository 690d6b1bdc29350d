// Animations of a kit bag. The body is anchored at its foot, so that it sags and stretches on the ground.
#include "game/core/widgets/puppet.hpp"

namespace game {

namespace {

Tween shape(Puppet& bag, float wide, float high, double seconds, Ease ease = Ease::out_quad) {
  return scale_to(Ref<Node>(&bag.body->node()), Vector3{wide, high, 1}, seconds).ease(ease);
}
Tween lean(Puppet& bag, float degrees, double seconds) {
  return turn_local(Ref<Node>(&bag.body->node()), {0, 0, degrees}, seconds).ease(Ease::in_out_sine);
}

Tween down(Puppet& bag, double seconds) { return slide_to(Ref<Rect>(&bag.body->rect()), {0, 0}, seconds); }

const bool registered =
    Puppet::clip("bag/0-drop",
                 [](Puppet& bag) {
                   bag.open(false);
                   bag.body->rect().at({0, 1100});
                   bag.body->node().local.scale = {0.86f, 1.16f, 1};
                   Sequence fall = sequence();
                   fall.add(down(bag, 0.34).ease(Ease::in_quad));
                   fall.add(shape(bag, 1.24f, 0.70f, 0.07)).add(shape(bag, 0.92f, 1.10f, 0.13));
                   fall.add(shape(bag, 1.06f, 0.95f, 0.10)).add(shape(bag, 1, 1, 0.12));
                   return fall;
                 }) &&
    Puppet::clip(
        "bag/1-idle",  // shakes as if something wanted out
        [](Puppet& bag) {
          Sequence breath = sequence();
          breath.add(shape(bag, 1.03f, 0.97f, 0.45, Ease::in_out_sine));
          breath.add(shape(bag, 0.98f, 1.03f, 0.45, Ease::in_out_sine));
          breath.add(lean(bag, 3, 0.07)).add(lean(bag, -3, 0.09)).add(lean(bag, 2, 0.08)).add(lean(bag, 0, 0.07));
          breath.add(shape(bag, 1, 1, 0.35, Ease::in_out_sine));
          return breath;
        }) &&
    Puppet::clip(
        "bag/2-open",
        [](Puppet& bag) {
          Sequence zip = sequence();
          // The bag may still be falling when it is touched.
          zip.add(shape(bag, 1.16f, 0.84f, 0.18)).with(down(bag, 0.08));
          zip.add(lean(bag, 2.5f, 0.05)).add(lean(bag, -2.5f, 0.06));
          zip.add(lean(bag, 2, 0.06)).add(lean(bag, -2, 0.06)).add(lean(bag, 0, 0.05));
          zip.call([&bag] { bag.open(true); });
          zip.add(shape(bag, 0.90f, 1.18f, 0.12, Ease::out_back)).add(shape(bag, 1, 1, 0.30, Ease::out_elastic));
          return zip;
        }) &&
    Puppet::clip("bag/3-click", [](Puppet& bag) {  // must not take longer than the next reward's entrance
      bag.open(true);
      Sequence jump = sequence();
      jump.add(shape(bag, 1.14f, 0.84f, 0.06))
          .with(down(bag, 0.06))
          .with(lean(bag, 0, 0.06))
          .add(shape(bag, 0.93f, 1.12f, 0.10))
          .add(shape(bag, 1, 1, 0.18, Ease::out_back));
      return jump;
    });

}  // namespace

}  // namespace game
