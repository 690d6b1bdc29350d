// The bus between the match subsystems. A raise calls every listener at once, in the order of adding (those with a
// lower rank first), and returns after the last. Adding and removing count from the next raise. An error in a listener
// ends the raise and reaches the raiser.
//   void enabled() override { PalvEventHandler::while_enabled(EVENT_START_NEW_DELIVERY, {this, &Ball::OnDelivery}); }
//   void OnDelivery(const Texts& message);
#pragma once
#include <array>
#include <map>
#include <string>
#include <variant>
#include <vector>

#include "engine/engine.hpp"
#include "game/core/event_id.hpp"

using Texts = std::vector<std::string>;

struct Value : std::variant<std::string, int, float> {  // turns into the kind it holds; another one is an error
  using variant::variant;
  template <class T>
    requires requires(const variant& v) { std::get<T>(v); }
  operator T() const {
    return std::get<T>(*this);
  }
};
using Table = std::map<std::string, Value>;

// What a raiser hands over: nothing or one value. A listener takes the kind it expects; another one is an error.
struct Payload : std::variant<std::monostate, Texts, Table, int, float, bool, Ref<Object>> {
  using variant::variant;
  Payload();
  Payload(const Payload&);
  ~Payload();  // not in every file that raises an event
  template <class T>
    requires requires(const variant& v) { std::get<T>(v); }
  operator const T&() const {
    return std::get<T>(*this);
  }
  template <class T>
    requires std::derived_from<T, Object>
  operator Ref<T>() const {
    return dynamic_cast<T*>(std::get<Ref<Object>>(*this).get());
  }
};

namespace Palvenor::EventSystem {

using Callback = Delegate<const Payload&>;  // {receiver, &Class::Method}; the method may also take no argument at all

class PalvEventHandler {
 public:
  static void AddListener(EventID id, const Callback& callback, int rank = 0);
  static void RemoveListener(EventID id, const Callback& callback);  // the last equal one
  static void while_enabled(EventID id, const Callback& callback,
                            int rank = 0);  // ends by itself when the receiver is disabled
  static void TriggerEvent(EventID id, const Payload& payload = {});
  static void CleanUpTable();

 private:
  static std::array<Event<const Payload&>, EVENT_COUNT>& eventTable;
};

}  // namespace Palvenor::EventSystem

using Palvenor::EventSystem::PalvEventHandler;
