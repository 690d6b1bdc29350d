#include "engine/runtime/object_pool.hpp"

namespace rt {

SCENE_FIELDS(ObjectPool, pool, object, most)

Ref<Node> ObjectPool::take(Vector3 place) {
  std::erase_if(made_, [](auto& made) { return !made; });  // some are destroyed with the node that they were given to
  auto free = std::ranges::find_if(made_, [](auto& made) { return !made->shown(); });
  Ref<Node> taken = free != made_.end() ? *free : Ref<Node>();
  if (!taken) {
    if (int(made_.size()) >= most) return {};
    taken = make(object, &node());
    if (!taken) return {};
    made_.push_back(taken);
    taken->activate(false);
  }
  taken->local = {};
  taken->position(place);
  return taken;
}

Ref<Node> from_pool(std::string_view name, Vector3 place) {
  for (auto& pool : find_all<ObjectPool>())
    if (pool->pool == name) return pool->take(place);
  return {};
}

}  // namespace rt
