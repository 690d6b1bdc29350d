// Questions and requests from a lower layer to a higher one. The lower layer declares them, and the layer that can
// answer sets them. Without an answer, a question returns false, 0 or empty, and a request does nothing.
#pragma once
#include <concepts>
#include <functional>
#include <string>

namespace game {

template <class Signature>
class Query;
template <class T, class... Args>
class Query<T(Args...)> {
 public:
  Query(T default_answer = {}) : default_answer_(std::move(default_answer)) {}
  Query(const char* default_answer)
    requires std::same_as<T, std::string>
      : default_answer_(default_answer) {}
  template <class F>
    requires(std::is_invocable_r_v<T, F&, Args...>)
  Query(F handler) : handler_(std::move(handler)) {}
  T operator()(Args... args) const { return handler_ ? handler_(args...) : default_answer_; }

 private:
  T default_answer_;
  std::function<T(Args...)> handler_;
};
template <class... Args>
class Handler {  // a request; it does nothing without a handler
 public:
  Handler() = default;
  template <class F>
    requires(std::invocable<F&, Args...>)
  Handler(F handler) : handler_(std::move(handler)) {}
  void operator()(Args... args) const {
    if (handler_) handler_(args...);
  }

 private:
  std::function<void(Args...)> handler_;
};

}  // namespace game
