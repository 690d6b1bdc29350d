// Texts that should be JSON.
#include "engine/storage/json.hpp"

#include "tools/fuzz/fuzz.hpp"

// Checks that whatever the JSON reader accepts reads back as the same JSON after being written, by
// write() and by write(true) alike; input that throws BadJson is passed over.
const bool has_client_frames = false;

void run_input(const std::string& bytes) {
  try {
    const auto text = rt::Json::read(bytes).write();
    require(rt::Json::read(text).write() == rt::Json::read(rt::Json::read(text).write(true)).write(),
            "what is written reads the same");
  } catch (const rt::BadJson&) {}
}

std::vector<std::string> real_inputs() {
  return {R"({"ver":1,"tmChar":[5,1,2],"wkpId":1,"field":[{"id":"1","p":"3","d":"0.5"}]})",
          R"([1.5e-3,-7,true,null,"\u00e9\n"])", R"({"a":{"a":[[],{}]},"a":2})"};
}
