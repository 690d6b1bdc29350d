#include "game/core/event_bus.hpp"

#include <gmock/gmock.h>

#include "tests/game/game_test.hpp"

namespace game {

using testing::ElementsAre;

namespace {

std::vector<std::string> event_log;

struct Listener : Component {
  std::string name;
  Ref<Listener> other;

  void OnDelivery(const Texts& message) { event_log.push_back(name + message.at(0)); }
  void OnLevel(int level) { event_log.push_back(name + std::to_string(level)); }
  void OnTable(const Table& table) {
    std::string key = table.at("DELIVERY_KEY");
    float time = table.at("TIME");
    event_log.push_back(key + decimal(time));
  }
  void OnCamera(Ref<Listener> sender) { event_log.push_back(sender->name); }
  void OnAnything() { event_log.push_back(name); }
  void Fail() { throw std::runtime_error("a listener failed"); }
  void RemoveOther() {
    event_log.push_back(name);
    PalvEventHandler::RemoveListener(EVENT_ON_GAME_OVER, {other, &Listener::OnAnything});
    PalvEventHandler::AddListener(EVENT_ON_GAME_OVER, {this, &Listener::OnAnything});
  }
};

struct Bus : GameTest {
  Ref<Listener> add(std::string name) {
    auto made = spawn(name)->add<Listener>();
    made->name = name;
    return made;
  }
  Ref<Listener> a = add("a"), b = add("b");
  Bus() { event_log.clear(); }
};

TEST_F(Bus, GivesEachListenerItsPayloadType) {
  PalvEventHandler::AddListener(EVENT_START_NEW_DELIVERY, {a, &Listener::OnDelivery});
  PalvEventHandler::AddListener(EVENT_START_NEW_DELIVERY, {b, &Listener::OnAnything});
  PalvEventHandler::AddListener(EVENT_ON_SECTOR_MISMATCH, {a, &Listener::OnLevel});
  PalvEventHandler::AddListener(EVENT_SET_DELIVERY_NUMBER_SPEED, {a, &Listener::OnTable});
  PalvEventHandler::AddListener(EVENT_ON_SEND_CAMERA_REFERENCE, {a, &Listener::OnCamera});
  PalvEventHandler::TriggerEvent(EVENT_START_NEW_DELIVERY, Texts{"0_1_17"});
  PalvEventHandler::TriggerEvent(EVENT_ON_SECTOR_MISMATCH, 3);
  PalvEventHandler::TriggerEvent(EVENT_SET_DELIVERY_NUMBER_SPEED, Table{{"DELIVERY_KEY", "1_2_3"}, {"TIME", 0.5f}});
  PalvEventHandler::TriggerEvent(EVENT_ON_SEND_CAMERA_REFERENCE, b);
  EXPECT_THAT(event_log, ElementsAre("a0_1_17", "b", "a3", "1_2_30.5", "b"));
  EXPECT_THROW(PalvEventHandler::TriggerEvent(EVENT_ON_SECTOR_MISMATCH, Texts{}), WrongKind);
}

TEST_F(Bus, AcceptsEventsWithoutListeners) {
  PalvEventHandler::TriggerEvent(EVENT_TOUCH_TAP);
  PalvEventHandler::TriggerEvent(EVENT_COUNT);
}

TEST_F(Bus, AListenerAddedTwiceIsRemovedOnceAtATime) {
  const Palvenor::EventSystem::Callback twice{a, &Listener::OnAnything};
  PalvEventHandler::AddListener(EVENT_ON_GAME_OVER, twice);
  PalvEventHandler::AddListener(EVENT_ON_GAME_OVER, twice);
  PalvEventHandler::RemoveListener(EVENT_ON_GAME_OVER, {b, &Listener::OnAnything});
  for (std::size_t calls : {2, 1, 0}) {
    event_log.clear();
    PalvEventHandler::TriggerEvent(EVENT_ON_GAME_OVER);
    EXPECT_EQ(event_log.size(), calls);
    PalvEventHandler::RemoveListener(EVENT_ON_GAME_OVER, {a, &Listener::OnAnything});
  }
}

TEST_F(Bus, ChangesDuringARaiseCountFromTheNext) {
  a->other = b;
  PalvEventHandler::AddListener(EVENT_ON_GAME_OVER, {a, &Listener::RemoveOther});
  PalvEventHandler::AddListener(EVENT_ON_GAME_OVER, {b, &Listener::OnAnything});
  PalvEventHandler::TriggerEvent(EVENT_ON_GAME_OVER);
  EXPECT_THAT(event_log, ElementsAre("a", "b"));
  event_log.clear();
  PalvEventHandler::TriggerEvent(EVENT_ON_GAME_OVER);
  EXPECT_THAT(event_log, ElementsAre("a", "a"));
}

TEST_F(Bus, AFailingListenerEndsTheRaiseButNotTheBus) {
  PalvEventHandler::AddListener(EVENT_ON_GAME_OVER, {a, &Listener::Fail});
  PalvEventHandler::AddListener(EVENT_ON_GAME_OVER, {b, &Listener::OnAnything});
  EXPECT_THROW(PalvEventHandler::TriggerEvent(EVENT_ON_GAME_OVER), std::runtime_error);
  EXPECT_TRUE(event_log.empty());
  PalvEventHandler::RemoveListener(EVENT_ON_GAME_OVER, {a, &Listener::Fail});
  PalvEventHandler::TriggerEvent(EVENT_ON_GAME_OVER);
  EXPECT_THAT(event_log, ElementsAre("b"));
}

}  // namespace

}  // namespace game
