// A pool for things that come and go quickly, like flying coins or the rows of a long list. They are made once and
// reused. Hide one when you are done with it; from then on the pool may give it to somebody else.
//    <ObjectPool pool="CashPool" object="templates/flying_coin" most="12"/>
//    if (auto coin = from_pool("CashPool", arena->position())) coin->activate(true);
#pragma once
#include "engine/runtime/scene.hpp"
#include "engine/runtime/scenes.hpp"

namespace rt {

class ObjectPool : public Component {
 public:
  std::string pool;  // its name
  Template object;
  int most = 20;

  Ref<Node> take_free(Vector3 position);  // hidden, unrotated, at that place; none: all are in use
  SCENE_CLASS(ObjectPool)

 private:
  std::vector<Ref<Node>> nodes_;
};

Ref<Node> from_pool(std::string_view name, Vector3 position);  // none: all are in use, or there is no such pool

}  // namespace rt
