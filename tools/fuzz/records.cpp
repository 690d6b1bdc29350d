// Every record that travels, in each of its forms. The first two bytes select record and form.
#include <cmath>

#include "records/line_up.hpp"
#include "records/match/messages.hpp"
#include "tests/records/every_record.hpp"
#include "tools/fuzz/fuzz.hpp"

using namespace records;

// Reads the content as a record in one of four forms and checks that whatever is accepted survives
// being written and read again. For proto and json the second byte is the record's position in
// Records::each, the same order in which real_inputs numbers its examples. For pack and fields
// that byte is skipped, since the content is tried as several types in turn.
const bool has_client_frames = false;

namespace {

// The last name is the number of forms, used for the modulo in run_input. A form inserted before
// others changes what existing inputs mean.
enum Form { proto, pack, json, fields, forms };
constexpr std::size_t header_size = 2;

// A record that was read must survive being written and read again.
template <class T>
void check(Form form, const std::string& bytes) {
  // The input itself is not compared, as it may spell the same record differently. What is
  // compared is text that write has produced, with the result of reading and writing it once more.
  if (form == proto) {
    if (const auto read = read_proto<T>(bytes)) {
      const std::string written =
          *write_proto(read_proto<T>(write_proto(*read)).value());  // a zero may read as a larger record
      const auto reread = read_proto<T>(written);
      require(reread && *write_proto(*reread) == written, "a record arrives as it was sent");
    }
  } else {
    try {
      const auto written = write_json(rt::read_json<T>(bytes));
      require(write_json(rt::read_json<T>(written)) == written, "a record arrives as it was written");
    } catch (const rt::BadJson&) {}
  }
}

template <class... T>
void check_packed(const std::string& frame) {
  // The result is dropped; the call only shows that the header reader copes with these bytes.
  read_header(frame);
  const auto check = [&]<class One>(One) {
    if (const auto read = read_pack<One>(frame)) {
      const std::string written = *write_pack(*read);
      const auto reread = read_pack<One>(written);
      require(reread && *write_pack(*reread) == written, "a frame arrives as it was sent");
    }
  };
  (check(T()), ...);
}
void check_frame(const std::string& frame) {
  check_packed<HubCall<MessageRequest>, HubCall<Text>, HubCall<std::optional<MessageResponse>>,
               HubBroadcast<MessageResponse>, HubBroadcast<Text>, HubError>(frame);
}

template <class T>
void check(const std::optional<T>& message) {
  if (message) require(T::read(message->fields()).has_value(), "a message that is let in is one when it is passed on");
}
void check_fields(const std::string& text) {
  // Ready takes the whole text, the other messages take the split fields.
  const Texts fields = split_fields(text);
  if (const auto ready = Ready::read(text))
    require(Ready::read(ready->text()).has_value(), "a ready message stays one");
  check(BothReady::read(fields)), check(Delivery::read(fields)), check(Speed::read(fields)), check(Shot::read(fields));
  check(Outcome::read(fields));
}

}  // namespace

void run_input(const std::string& bytes) {
  if (bytes.size() < header_size) return;
  // A first byte of 6 gives 6 % 4 = 2, json. The cast keeps bytes from 128 up from giving a
  // negative form.
  const auto form = Form(std::uint8_t(bytes[0]) % forms);
  const std::string content = bytes.substr(header_size);
  if (form == pack) return check_frame(content);
  if (form == fields) return check_fields(content);
  // A second byte beyond the last record matches nothing, and the input then does nothing.
  int record_index = 0;
  Records::each([&]<class T>(T) {
    if (record_index++ == std::uint8_t(bytes[1])) check<T>(form, content);
  });
}

std::vector<std::string> real_inputs() {
  std::vector<std::string> inputs;
  char record_index = 0;
  const auto add = [&](Form form, const std::string& bytes) {
    // The braces make a string of two characters, the header that run_input cuts off.
    inputs.push_back({char(form), record_index}), inputs.back() += bytes;
  };
  Records::each([&]<class T>(T record) {
    Filler().fill(record);
    add(proto, *write_proto(record)), add(json, write_json(record));
    ++record_index;
  });
  for (auto* text : {"0|1/4/1/0/0:0", "0|3|17|1|-1", "0_1_1206|1|0", "2|0_1_1206", "0|7.5|1|1|0|0|6|0", "4|12.5|3:1"})
    add(fields, text);
  HubCall<MessageRequest> call{1, 2, {}};
  HubBroadcast<MessageResponse> broadcast{2, {}};
  Filler().fill(call.argument), Filler().fill(broadcast.argument);
  add(pack, *write_pack(call)), add(pack, *write_pack(broadcast)), add(pack, *write_pack(HubError{3, 14, "gone", {}}));
  return inputs;
}
