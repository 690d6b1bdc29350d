#include "records/match/messages.hpp"

#include <cmath>

#include "engine/runtime/text.hpp"
#include "engine/runtime/values.hpp"

namespace records {

using rt::decimal;
using rt::read_value;
using std::to_string;

namespace {
const char* flag(bool on) { return on ? "1" : "0"; }

bool within(const Texts& fields, std::size_t place, int lowest, int highest, int& value) {
  return read_value(fields[place], value) && value >= lowest && value <= highest;
}
bool sound(const Texts& fields, std::size_t place, bool& value) {
  value = fields[place] == "1";
  return value || fields[place] == "0";
}
template <class T>
void take(const Texts& fields, std::size_t place, T& value) {
  if (place < fields.size()) read_value(fields[place], value);
}
void take(const Texts& fields, std::size_t place, bool& value) {
  value = place < fields.size() && fields[place] == "1";
}
}  // namespace

std::string joined(const Texts& fields, char by) {
  std::string text;
  for (std::size_t i = 0; i < fields.size(); ++i) text += (i ? std::string(1, by) : "") + fields[i];
  return text;
}

Texts fields_of(std::string_view text, char by) {
  const auto fields = rt::fields_of(text, by);
  return {fields.begin(), fields.end()};
}

// ---- both sides get ready

std::string Ready::text() const {
  const Texts items{to_string(bats), to_string(last_result), flag(bot_opponent), decimal(fielding_seconds), ball_key};
  return to_string(balls) + "|" + joined(items, '/');
}

std::optional<Ready> Ready::read(std::string_view text) {
  const Texts parts = fields_of(text);
  if (parts.size() < 2) return {};
  const Texts items = fields_of(parts[1], '/');
  Ready m;
  if (items.size() < 3 || !read_value(parts[0], m.balls) || !read_value(items[1], m.last_result)) return {};
  take(items, 0, m.bats), take(items, 2, m.bot_opponent), take(items, 3, m.fielding_seconds);
  if (items.size() > 4) m.ball_key = items[4];
  return m;
}

Texts BothReady::fields() const {
  return {to_string(overs), to_string(balls), to_string(score), to_string(wickets), to_string(target)};
}

std::optional<BothReady> BothReady::read(const Texts& fields) {
  constexpr int most = 10000;
  BothReady m;
  const bool whole = fields.size() == 5 && within(fields, 0, -1, most, m.overs) &&
                     within(fields, 1, 0, most, m.balls) && within(fields, 2, 0, most, m.score) &&
                     within(fields, 3, 0, most, m.wickets) && within(fields, 4, -1, most, m.target);
  return whole ? std::optional(m) : std::nullopt;
}

// ---- the ball

Texts Delivery::fields() const { return {key, to_string(card), flag(super_ball)}; }

std::optional<Delivery> Delivery::read(const Texts& fields) {
  if (fields.size() != 3 || fields[0].empty()) return {};
  Delivery m{fields[0]};
  return within(fields, 1, 0, 2, m.card) && sound(fields, 2, m.super_ball) ? std::optional(m) : std::nullopt;
}

Delivery Delivery::trusted(const Texts& fields) {
  Delivery m{fields.at(0)};
  take(fields, 1, m.card), take(fields, 2, m.super_ball);
  return m;
}

Texts Speed::fields() const { return {to_string(factor), key}; }

std::optional<Speed> Speed::read(const Texts& fields) {
  Speed m;
  if (fields.size() < 2 || !within(fields, 0, 0, 3, m.factor)) return {};
  m.key = fields[1];
  return m;
}

Speed Speed::trusted(const Texts& fields) {
  Speed m;
  take(fields, 0, m.factor), take(fields, 1, m.key);
  return m;
}

// ---- the stroke, and what came of it

Texts Shot::fields() const {
  return {"0",
          decimal(sector),
          to_string(window),
          flag(connects),
          flag(default_shot),
          flag(forced_out),
          to_string(level),
          to_string(position)};
}

std::optional<Shot> Shot::read(const Texts& fields) {
  Shot m;
  const bool whole = fields.size() == 8 && read_value(fields[1], m.sector) && m.sector >= 0 && m.sector <= 9.5f &&
                     m.sector * 2 == std::floor(m.sector * 2) && within(fields, 2, 0, 3, m.window) &&
                     sound(fields, 3, m.connects) && sound(fields, 4, m.default_shot) &&
                     sound(fields, 5, m.forced_out) && within(fields, 6, 0, highest_level, m.level) &&
                     within(fields, 7, 0, positions - 1, m.position);
  return whole ? std::optional(m) : std::nullopt;
}

Shot Shot::trusted(const Texts& fields) {
  Shot m;
  take(fields, 1, m.sector), take(fields, 2, m.window);
  take(fields, 3, m.connects), take(fields, 4, m.default_shot), take(fields, 5, m.forced_out);
  take(fields, fields.size() < 7 ? fields.size() - 1 : 6, m.level);
  take(fields, 7, m.position);
  return m;
}

Texts Outcome::fields() const {
  Texts fields{to_string(result), decimal(fielding_seconds)};
  if (!cycle_key.empty()) fields.push_back(cycle_key);
  return fields;
}

std::optional<Outcome> Outcome::read(const Texts& fields) {
  Outcome m;
  if (fields.size() < 2 || !read_value(fields[0], m.result) || !read_value(fields[1], m.fielding_seconds)) return {};
  if (!possible(m.result)) return {};
  if (fields.size() > 2) m.cycle_key = fields[2];
  return m;
}

Outcome Outcome::trusted(const Texts& fields) {
  Outcome m;
  take(fields, 0, m.result), take(fields, 1, m.fielding_seconds), take(fields, 2, m.cycle_key);
  return m;
}

}  // namespace records
