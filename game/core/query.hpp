// Questions and requests from a lower layer to a higher one. The lower layer declares them, and the layer that can
// answer sets them: to a value, or to a function that is called each time.
#pragma once
#include <concepts>
#include <functional>
#include <type_traits>
#include <utility>

namespace game {

template <class Signature>
class Query;
template <class T, class... Args>
class Query<T(Args...)> {
 public:
  // Without an answer it returns false, 0 or empty. Because of `explicit`, this can't happen by mistake in a list of
  // answers: MatchContext{.score = 7} doesn't compile, since other answers are missing.
  explicit Query() : answer_([](const Args&...) { return T(); }) {}
  template <class F>
    requires(std::is_invocable_r_v<T, F&, Args...>)
  Query(F answer) : answer_(std::move(answer)) {}
  template <class Value>
    requires(std::convertible_to<Value, T> && !std::invocable<Value&, Args...>)
  Query(Value value) : answer_([value = T(std::move(value))](const Args&...) { return value; }) {}
  T operator()(Args... args) const { return answer_(args...); }

 private:
  std::function<T(Args...)> answer_;
};
template <class... Args>
using Handler = Query<void(Args...)>;  // a request; it does nothing without an answer

}  // namespace game
