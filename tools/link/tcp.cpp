// Plain bytes: a port that takes connections and never says a word, or answers nonsense.
#include "tools/link/link.hpp"

namespace {
const bool registered = language(
    {.name = "tcp",
     .port = 47000,
     .call = [](const std::string& host, int port) { return net::plain_tcp(host, port, std::chrono::seconds(5)); },
     .listen = net::serve_plain_tcp});
}  // namespace
