// Plain bytes: a port that accepts connections and never answers, or answers nonsense.
#include "tools/link/link.hpp"

namespace {
const bool is_registered = register_protocol(
    {.name = "tcp",
     .port = 47000,
     .connect = [](const std::string& host, int port) { return net::plain_tcp(host, port, std::chrono::seconds(5)); },
     .listen = net::serve_plain_tcp});
}  // namespace
