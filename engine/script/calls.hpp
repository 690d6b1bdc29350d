// Lets scripts call functions and read or set fields by name: `call SetUserCoins 500`. It takes one line in the class's
// .cpp:
//    SCRIPT_CALLS(PlayerDataInfo, &PlayerDataInfo::SetUserCoins, &PlayerDataInfo::userCoins, &PlayerDataInfo::Refresh)
// The members may be static, or belong to a component: the first one in the tree, or the class's `instance`.
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <variant>

#include "engine/runtime/component.hpp"
#include "engine/runtime/errors.hpp"
#include "engine/runtime/text.hpp"
#include "engine/runtime/values.hpp"
#include "engine/script/script.hpp"
#include "engine/storage/json.hpp"

namespace rt {

using ScriptAnswer = std::variant<std::string, Task<std::string>>;  // at once, or later
using ScriptCall = std::function<ScriptAnswer(const Words& arguments)>;
void register_script_call(std::string class_name, std::string name, ScriptCall call);

namespace detail {

template <class T>
std::string to_text(const T& value) {
  if constexpr (std::is_convertible_v<T, std::string>) return value;
  else if constexpr (std::is_same_v<T, float>) return decimal(value);
  else if constexpr (std::is_same_v<T, Vector3>)
    return decimal(value.x) + ", " + decimal(value.y) + ", " + decimal(value.z);
  else if constexpr (requires { value->node(); }) return value ? value->node().path() : "none";
  else if constexpr (requires { to_json(value); }) return write_json(value);
  else return "done";
}
template <class T>
struct is_task : std::false_type {};
template <class T>
struct is_task<Task<T>> : std::true_type {
  using result = T;
};

template <class T>
T read_argument(const Words& words, std::size_t index) {
  T value{};
  if (index >= words.size()) throw BadArgument("argument " + std::to_string(index + 1), "is missing");
  if constexpr (requires { read_value(words[index], value); }) {
    if (!read_value(words[index], value)) throw BadArgument(words[index], "can't be read");
  } else throw BadArgument(words[index], "can't be given in a script");
  return value;
}

template <class T, class Self>
Self& find_instance() {
  if constexpr (requires { T::instance->alive(); }) return *T::instance;
  else if constexpr (requires { T::Instance->alive(); }) return *T::Instance;
  else return *find_any<T>();
}

template <class T>
Task<std::string> text_when_done(Task<T> task, [[maybe_unused]] std::shared_ptr<void> arguments) {
  if constexpr (std::is_void_v<T>) {
    co_await std::move(task);
    co_return "done";
  } else co_return to_text(co_await std::move(task));
}

template <class R, class... A, class F>
ScriptCall make_call(F function) {
  return [function](const Words& words) -> ScriptAnswer {
    return [&]<std::size_t... I>(std::index_sequence<I...>) -> ScriptAnswer {
      using Arguments = std::tuple<std::remove_cvref_t<A>...>;
      if constexpr (is_task<R>::value) {
        auto arguments = std::make_shared<Arguments>(read_argument<std::remove_cvref_t<A>>(words, I)...);
        return text_when_done(function(std::get<I>(*arguments)...), arguments);
      } else {
        [[maybe_unused]] Arguments arguments{read_argument<std::remove_cvref_t<A>>(words, I)...};
        if constexpr (std::is_void_v<R>) {
          function(std::get<I>(arguments)...);
          return "done";
        } else return to_text<std::remove_cvref_t<R>>(function(std::get<I>(arguments)...));
      }
    }(std::index_sequence_for<A...>());
  };
}
template <class T, class Get>
ScriptCall field(Get get) {
  return [get](const Words& words) -> ScriptAnswer {
    T& value = get();
    if (!words.empty()) {
      if constexpr (std::is_const_v<T>) throw BadArgument(words[0], "it can't be changed");
      else value = read_argument<T>(words, 0);
    }
    return to_text<std::remove_const_t<T>>(value);
  };
}

template <class T, class R, class... A>
ScriptCall make_entry(R (*f)(A...)) {
  return make_call<R, A...>(f);
}
template <class T, class V>
  requires(!std::is_function_v<V>)
ScriptCall make_entry(V* variable) {
  return field<V>([variable]() -> V& { return *variable; });
}
template <class T, class C, class R, class... A>
ScriptCall make_entry(R (C::*f)(A...)) {
  return make_call<R, A...>([f](auto&... a) -> R { return (find_instance<T, C>().*f)(a...); });
}
template <class T, class C, class R, class... A>
ScriptCall make_entry(R (C::*f)(A...) const) {
  return make_call<R, A...>([f](auto&... a) -> R { return (find_instance<T, C>().*f)(a...); });
}
template <class T, class C, class V>
  requires(!std::is_function_v<V>)
ScriptCall make_entry(V C::* member) {
  return field<V>([member]() -> V& { return find_instance<T, C>().*member; });
}

template <class T, class... E>
bool script_calls(const char* class_name, std::string_view names, E... entries) {
  (register_script_call(class_name, std::string(next_name(names)), make_entry<T>(entries)), ...);
  return true;
}

}  // namespace detail
}  // namespace rt

#define SCRIPT_CALLS(Type, ...) \
  static const bool script_calls_of_##Type = ::rt::detail::script_calls<Type>(#Type, #__VA_ARGS__, __VA_ARGS__);
