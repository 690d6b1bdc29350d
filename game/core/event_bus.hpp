// PalvEventHandler: the event bus between the match subsystems. Raising an event calls all listeners at once: lower
// ranks first, equal ranks in the order of their subscription. Subscriptions that change during an event take effect
// with the next one. An exception in a listener ends the event and reaches its raiser.
//   void enabled() override { PalvEventHandler::while_enabled(EVENT_START_NEW_DELIVERY, {this, &Ball::OnDelivery}); }
//   void OnDelivery(const Texts& message);
#pragma once
#include <array>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/engine.hpp"
#include "game/core/event_id.hpp"

namespace game {

using Texts = std::vector<std::string>;

// Plain members instead of variants, because most files of the match include this header.
struct WrongKind : std::logic_error {
  WrongKind();
};

class Value {  // converts to the type it holds; any other type throws WrongKind
 public:
  Value(std::string text) : kind_(Kind::text), text_(std::move(text)) {}
  Value(const char* text) : Value(std::string(text)) {}
  Value(int integer) : kind_(Kind::integer), integer_(integer) {}
  Value(float number) : kind_(Kind::number), number_(number) {}
  operator const std::string&() const;
  operator int() const;
  operator float() const;

 private:
  enum class Kind { text, integer, number } kind_;
  std::string text_;
  int integer_ = 0;
  float number_ = 0;
};
using Table = std::map<std::string, Value>;

// The value that an event carries, if any. It converts to the type it holds; any other type throws WrongKind.
class Payload {
 public:
  Payload();
  Payload(Texts texts);
  Payload(Table table);
  Payload(int integer);
  Payload(float number);
  Payload(bool flag);
  Payload(Ref<Object> object);
  template <std::derived_from<Object> T>
  Payload(const Ref<T>& object) : Payload(Ref<Object>(object)) {}
  Payload(const Payload&);
  ~Payload();
  const Texts* texts() const { return kind_ == Kind::texts ? &texts_ : nullptr; }
  operator const Texts&() const;
  operator const Table&() const;
  operator const int&() const;
  operator const float&() const;
  operator const bool&() const;
  template <class T>
    requires std::derived_from<T, Object>
  operator Ref<T>() const {
    return dynamic_cast<T*>(object().get());
  }

 private:
  const Ref<Object>& object() const;
  enum class Kind { nothing, texts, table, integer, number, flag, object } kind_ = Kind::nothing;
  Texts texts_;
  Table table_;
  int integer_ = 0;
  float number_ = 0;
  bool flag_ = false;
  Ref<Object> object_;
};

namespace Palvenor::EventSystem {

using Callback = Delegate<const Payload&>;  // {receiver, &Class::Method}; the method may also take no arguments

class PalvEventHandler {
 public:
  static void AddListener(EventID id, const Callback& callback, int rank = 0);
  static void RemoveListener(EventID id, const Callback& callback);  // removes the last equal one
  // Unsubscribes when the receiver is disabled.
  static void while_enabled(EventID id, const Callback& callback, int rank = 0);
  static void TriggerEvent(EventID id, const Payload& payload = {});

  // ---- promised: the game itself calls none of these
  static void CleanUpTable();

 private:
  static std::array<Event<const Payload&>, EVENT_COUNT>& eventTable;
};

}  // namespace Palvenor::EventSystem

using Palvenor::EventSystem::PalvEventHandler;

}  // namespace game
