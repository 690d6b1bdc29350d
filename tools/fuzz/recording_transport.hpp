// A link that leads nowhere: it keeps what is sent.
#pragma once
#include <list>

#include "engine/net/net.hpp"

struct RecordingTransport final : net::Transport {
  std::list<net::Bytes> sent;
  void send(net::Bytes bytes) override { sent.push_back(std::move(bytes)); }
  void close(int, std::string) override {}
  std::size_t unsent() const override { return 0; }
};
