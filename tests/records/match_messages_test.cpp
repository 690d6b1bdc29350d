#include <gtest/gtest.h>

#include "records/match/messages.hpp"

using namespace records;

template <class Message>
static std::string parsed_and_rewritten(const char* text) {  // parsed and written again; empty if refused
  const auto message = Message::read(split_fields(text));
  return message ? join(message->fields()) : "";
}

TEST(MatchMessages, AreReadAsTheyWereSent) {
  EXPECT_EQ(parsed_and_rewritten<Delivery>("0_1_1206|2|1"), "0_1_1206|2|1");
  EXPECT_EQ(parsed_and_rewritten<Speed>("2|0_1_1208|1"), "2|0_1_1208");
  EXPECT_EQ(parsed_and_rewritten<Shot>("0|7.5|1|1|0|0|6|3"), "0|7.5|1|1|0|0|6|3");
  EXPECT_EQ(parsed_and_rewritten<Outcome>("10|12.5|1767"), "10|12.5|1767");
  EXPECT_EQ(parsed_and_rewritten<BothReady>("1|2|23|1|31"), "1|2|23|1|31");
  EXPECT_EQ(Ready::read("-1|1/0/1/0.5/0:-1")->text(), "-1|1/0/1/0.5/0:-1");
  EXPECT_EQ(join(Shot::from_trusted(split_fields("0|3|2|1|0|0|5")).fields()), "0|3|2|1|0|0|5|0");  // a bot's
}

// Counts the members of a message by how many values it accepts.
struct AnyValue {
  template <class T>
  operator T() const {
    return T();
  }
};
template <class T, class... Given>
constexpr int member_count() {
  if constexpr (requires { T{Given()..., AnyValue()}; }) return member_count<T, Given..., AnyValue>();
  else return sizeof...(Given);
}

template <class Message>
static std::size_t sent_value_count(Message message = {}) {
  if constexpr (requires { message.cycle_key; }) message.cycle_key = "1767";
  return message.fields().size();
}

TEST(MatchMessages, CarryAllTheirMembers) {
  EXPECT_EQ(sent_value_count<BothReady>(), member_count<BothReady>());
  EXPECT_EQ(sent_value_count<Delivery>(), member_count<Delivery>());
  EXPECT_EQ(sent_value_count<Speed>(), member_count<Speed>());
  EXPECT_EQ(sent_value_count<Shot>(), 1 + member_count<Shot>()) << "a 0 comes first";
  EXPECT_EQ(sent_value_count<Outcome>(), member_count<Outcome>());
}

TEST(MatchMessages, AreRefusedIfInvalid) {
  for (auto* text : {"", "0_1_1206", "0_1_1206|3|0", "0_1_1206|0|2", "|0|0", "0_1_1206|0|0|0"})
    EXPECT_EQ(parsed_and_rewritten<Delivery>(text), "") << text;
  for (auto* text : {"2", "4|0_1_1206", "x|0_1_1206"}) EXPECT_EQ(parsed_and_rewritten<Speed>(text), "") << text;
  for (auto* text : {"0|7.25|1|1|0|0|6|0", "0|10|1|1|0|0|6|0", "0|nan|1|1|0|0|6|0", "0|7|4|1|0|0|6|0",
                     "0|7|1|2|0|0|6|0", "0|7|1|1|0|0|8|0", "0|7|1|1|0|0|6|4", "0|7|1|1|0|0|6"})
    EXPECT_EQ(parsed_and_rewritten<Shot>(text), "") << text;
  for (auto* text : {"7|1", "-1|1", "4", "4|inf"}) EXPECT_EQ(parsed_and_rewritten<Outcome>(text), "") << text;
  for (auto* text : {"1|2|23|1", "1|2|-3|1|31", "1|2|23|1|31|0"})
    EXPECT_EQ(parsed_and_rewritten<BothReady>(text), "") << text;
}
