/*
 * Turns the messages of a ball into lists of text fields and back. Each type writes its fields in
 * a fixed order and its readers find them by index, so the two must change together. The strict
 * readers test the number of fields first and give nothing at the first failed check; the lenient
 * ones skip missing fields, except for a delivery's key. Ready alone is a single text, with a
 * second separator inside.
 */
#include "records/match/messages.hpp"

#include <cmath>

#include "engine/runtime/text.hpp"
#include "engine/runtime/values.hpp"

namespace records {

using rt::decimal;
using rt::read_value;
using std::to_string;

namespace {
const char* flag_text(bool on) { return on ? "1" : "0"; }

bool read_within(const Texts& fields, std::size_t index, int min, int max, int& value) {
  return read_value(fields[index], value) && value >= min && value <= max;
}
bool read_flag(const Texts& fields, std::size_t index, bool& value) {
  value = fields[index] == "1";
  return value || fields[index] == "0";
}
template <class T>
void read_if_present(const Texts& fields, std::size_t index, T& value) {
  if (index < fields.size()) read_value(fields[index], value);
}
// Plain overload, preferred to the template for flags. A missing field gives false here instead of
// leaving the value alone, which is the same for messages whose flags start as false.
void read_if_present(const Texts& fields, std::size_t index, bool& value) {
  value = index < fields.size() && fields[index] == "1";
}
}  // namespace

std::string join(const Texts& fields, char separator) {
  std::string text;
  for (std::size_t i = 0; i < fields.size(); ++i) text += (i ? std::string(1, separator) : "") + fields[i];
  return text;
}

Texts split_fields(std::string_view text, char separator) {
  const auto fields = rt::split_all(text, separator);
  return {fields.begin(), fields.end()};
}

// ---- both sides get ready

std::string Ready::text() const {
  const Texts items{to_string(batting_flag), to_string(last_result), flag_text(bot_opponent), decimal(fielding_seconds),
                    ball_key};
  return to_string(balls) + "|" + join(items, '/');
}

// "0|1/4/1/0/0:0" splits at '|' into the ball count 0 and five items: batting flag 1, last result
// 4, bot opponent 1, 0 seconds and the key "0:0". The last two items may be missing.
std::optional<Ready> Ready::read(std::string_view text) {
  const Texts parts = split_fields(text);
  if (parts.size() < 2) return {};
  const Texts items = split_fields(parts[1], '/');
  Ready m;
  if (items.size() < 3 || !read_value(parts[0], m.balls) || !read_value(items[1], m.last_result)) return {};
  read_if_present(items, 0, m.batting_flag);
  read_if_present(items, 2, m.bot_opponent);
  read_if_present(items, 3, m.fielding_seconds);
  if (items.size() > 4) m.ball_key = items[4];
  return m;
}

Texts BothReady::fields() const {
  return {to_string(overs), to_string(balls), to_string(score), to_string(wickets), to_string(target)};
}

std::optional<BothReady> BothReady::read(const Texts& fields) {
  constexpr int max_value = 10000;
  BothReady m;
  // The size is tested first, because && then keeps the indexed reads from going past the end.
  const bool is_valid =
      fields.size() == 5 && read_within(fields, 0, -1, max_value, m.overs) &&
      read_within(fields, 1, 0, max_value, m.balls) && read_within(fields, 2, 0, max_value, m.score) &&
      read_within(fields, 3, 0, max_value, m.wickets) && read_within(fields, 4, -1, max_value, m.target);
  return is_valid ? std::optional(m) : std::nullopt;
}

// ---- the ball

Texts Delivery::fields() const { return {key, to_string(card), flag_text(super_ball)}; }

std::optional<Delivery> Delivery::read(const Texts& fields) {
  if (fields.size() != 3 || fields[0].empty()) return {};
  Delivery m{fields[0]};
  return read_within(fields, 1, 0, 2, m.card) && read_flag(fields, 2, m.super_ball) ? std::optional(m) : std::nullopt;
}

// The key is required even here: at() throws std::out_of_range for an empty list, while a missing
// card or super ball keeps its default.
Delivery Delivery::from_trusted(const Texts& fields) {
  Delivery m{fields.at(0)};
  read_if_present(fields, 1, m.card);
  read_if_present(fields, 2, m.super_ball);
  return m;
}

Texts Speed::fields() const { return {to_string(factor), key}; }

std::optional<Speed> Speed::read(const Texts& fields) {
  Speed m;
  if (fields.size() < 2 || !read_within(fields, 0, 0, 3, m.factor)) return {};
  m.key = fields[1];
  return m;
}

Speed Speed::from_trusted(const Texts& fields) {
  Speed m;
  read_if_present(fields, 0, m.factor);
  read_if_present(fields, 1, m.key);
  return m;
}

// ---- the stroke, and what came of it

Texts Shot::fields() const {
  // The first field is a constant that neither reader looks at; it keeps the sector at index 1.
  return {"0",
          decimal(sector),
          to_string(window),
          flag_text(is_hit),
          flag_text(default_shot),
          flag_text(forced_out),
          to_string(level),
          to_string(position)};
}

std::optional<Shot> Shot::read(const Texts& fields) {
  Shot m;
  // Doubling the sector must give a whole number: 7.5 becomes 15 and passes, 7.3 becomes 14.6 and
  // fails.
  const bool is_valid = fields.size() == 8 && read_value(fields[1], m.sector) && m.sector >= 0 && m.sector <= 9.5f &&
                        m.sector * 2 == std::floor(m.sector * 2) && read_within(fields, 2, 0, 3, m.window) &&
                        read_flag(fields, 3, m.is_hit) && read_flag(fields, 4, m.default_shot) &&
                        read_flag(fields, 5, m.forced_out) && read_within(fields, 6, 0, max_level, m.level) &&
                        read_within(fields, 7, 0, position_count - 1, m.position);
  return is_valid ? std::optional(m) : std::nullopt;
}

Shot Shot::from_trusted(const Texts& fields) {
  Shot m;
  read_if_present(fields, 1, m.sector);
  read_if_present(fields, 2, m.window);
  read_if_present(fields, 3, m.is_hit);
  read_if_present(fields, 4, m.default_shot);
  read_if_present(fields, 5, m.forced_out);
  // With fewer than seven fields the level is the last one, so five fields have it at index 4,
  // where the default-shot flag is read too. For an empty list the size minus one wraps to the
  // largest index, which read_if_present ignores.
  read_if_present(fields, fields.size() < 7 ? fields.size() - 1 : 6, m.level);
  read_if_present(fields, 7, m.position);
  return m;
}

Texts Outcome::fields() const {
  Texts fields{to_string(result), decimal(fielding_seconds)};
  // Without a key there are two fields, which both readers accept.
  if (!cycle_key.empty()) fields.push_back(cycle_key);
  return fields;
}

std::optional<Outcome> Outcome::read(const Texts& fields) {
  Outcome m;
  if (fields.size() < 2 || !read_value(fields[0], m.result) || !read_value(fields[1], m.fielding_seconds)) return {};
  if (!is_possible(m.result)) return {};
  if (fields.size() > 2) m.cycle_key = fields[2];
  return m;
}

Outcome Outcome::from_trusted(const Texts& fields) {
  Outcome m;
  read_if_present(fields, 0, m.result);
  read_if_present(fields, 1, m.fielding_seconds);
  read_if_present(fields, 2, m.cycle_key);
  return m;
}

}  // namespace records
