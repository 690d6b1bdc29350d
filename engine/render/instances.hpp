// The components of one type that take part in something, usually while they are enabled, in the order in which they
// joined. Only for the engine.
#pragma once
#include <algorithm>

#include "engine/engine.hpp"

namespace rt {

template <class T>
std::vector<Ref<T>>& instances() {
  static std::vector<Ref<T>> all;
  return all;
}
template <class T>
void register_instance(T* component) {
  auto& all = instances<T>();
  std::erase_if(all, [&](auto& c) { return !c || c.get() == component; });
  all.push_back(component);
}
template <class T>
void unregister_instance(T* component) {
  std::erase_if(instances<T>(), [&](auto& c) { return !c || c.get() == component; });
}

}  // namespace rt
