#include "engine/runtime/object_pool.hpp"

namespace rt {

SCENE_FIELDS(ObjectPool, pool, object, most)

Ref<Node> ObjectPool::take_free(Vector3 position) {
  std::erase_if(nodes_, [](auto& made) { return !made; });  // some are destroyed with the node that they were given to
  auto free = std::ranges::find_if(nodes_, [](auto& made) { return !made->shown(); });
  Ref<Node> free_node = free != nodes_.end() ? *free : Ref<Node>();
  if (!free_node) {
    if (int(nodes_.size()) >= most) return {};
    free_node = instantiate(object, &node());
    if (!free_node) return {};
    nodes_.push_back(free_node);
    free_node->activate(false);
  }
  free_node->local = {};
  free_node->position(position);
  return free_node;
}

Ref<Node> from_pool(std::string_view name, Vector3 position) {
  for (auto& pool : find_all<ObjectPool>())
    if (pool->pool == name) return pool->take_free(position);
  return {};
}

}  // namespace rt
