// Every link with both of its ends in one process.
#include <gtest/gtest.h>

#include <thread>

#include "engine/engine.hpp"
#include "engine/net/net.hpp"
#include "engine/runtime/world.hpp"

namespace {

struct Transports : testing::Test {
  World world;
  template <class F>
  bool until(F reached) {  // sockets run on the machine's clock
    for (int i = 0; i < 2000; ++i) {
      if (reached()) return true;
      world.step(1ms);
      std::this_thread::sleep_for(1ms);
    }
    return false;
  }
  // What both ends of a link have heard.
  struct End {
    net::Link link;
    std::string heard;
    bool open = false, ended = false;
    net::End how;
    void listen() {
      link.on->open = [this] { open = true; };
      link.on->data = [this](net::Bytes bytes) { heard += "[" + bytes + "]"; };
      link.on->end = [this](const net::End& end) { ended = true, how = end; };
    }
  } client, server;
  net::Accept accept = [this](net::Link link) {
    server.link = std::move(link);
    server.listen();
    server.link.send("hello");
  };

  void talk(net::Link link) {
    client.link = std::move(link);
    client.listen();
    client.link.send(std::string("\0\1", 2));
    ASSERT_TRUE(until([&] { return client.open && !client.heard.empty() && !server.heard.empty(); }));
    EXPECT_EQ(client.heard, "[hello]");
    EXPECT_EQ(server.heard, std::string("[\0\1]", 4));
    client.link.close();
    ASSERT_TRUE(until([&] { return client.ended && server.ended; }));
    EXPECT_TRUE(client.how.clean);
    EXPECT_TRUE(server.how.clean);
  }
};

TEST_F(Transports, FramedTcpCarriesWholeFrames) {
  auto listener = net::serve_framed_tcp("127.0.0.1", 0, accept);
  talk(net::framed_tcp("127.0.0.1", listener->port, 2s));
}
TEST_F(Transports, PlainTcpCarriesBytes) {
  auto listener = net::serve_plain_tcp("127.0.0.1", 0, accept);
  talk(net::plain_tcp("127.0.0.1", listener->port, 2s));
}
TEST_F(Transports, TheHubsCallGoesBothWays) {
  auto listener = net::serve_hub("127.0.0.1", 0, accept);
  talk(net::hub("127.0.0.1", listener->port));
}
TEST_F(Transports, AHubOfAnotherVersionEndsTheCall) {
  auto listener = net::serve_hub("127.0.0.1", 0, accept, "1");
  client.link = net::hub("127.0.0.1", listener->port);
  client.listen();
  ASSERT_TRUE(until([&] { return client.ended; }));
  EXPECT_FALSE(client.open);
}
TEST_F(Transports, OnePortServesWebSocketAndHttp) {
  auto listener = net::serve_web(
      "127.0.0.1", 0,
      [](const net::HttpRequest& request) {
        return net::HttpReply{201, request.method + request.target + request.body + request.peer};
      },
      accept);
  talk(net::websocket("127.0.0.1", listener->port, "/", 2s));
  std::string reply;
  net::http({"POST", "/a?b", "text/plain", "body"}, "127.0.0.1", listener->port, 2s,
            [&](auto answer, const std::string& error) { reply = answer ? answer->body : error; });
  ASSERT_TRUE(until([&] { return !reply.empty(); }));
  EXPECT_EQ(reply, "POST/a?bbody127.0.0.1");
}
TEST_F(Transports, NobodyThereEndsEachLinkOnce) {
  for (auto call : {+[](int port) { return net::websocket("127.0.0.1", port, "/", 500ms); },
                    +[](int port) { return net::framed_tcp("127.0.0.1", port, 500ms); },
                    +[](int port) { return net::hub("127.0.0.1", port); }}) {
    int ends = 0;
    net::Link link = call(1);
    link.on->end = [&](const net::End& end) {
      ++ends;
      EXPECT_FALSE(end.clean);
    };
    EXPECT_TRUE(until([&] { return ends > 0; }));
    for (int i = 0; i < 20; ++i) world.step(1ms);
    EXPECT_EQ(ends, 1);
  }
}
TEST_F(Transports, AFrameThatIsTooLongEndsTheLinkUnread) {
  auto listener = net::serve_framed_tcp("127.0.0.1", 0, [this](net::Link link) {
    server.link = std::move(link);
    server.link.send(std::string(2048, 'a'));
    server.link.send(std::string(2049, 'b'));
  });
  client.link = net::framed_tcp("127.0.0.1", listener->port, 2s);
  client.listen();
  ASSERT_TRUE(until([&] { return client.ended; }));
  EXPECT_EQ(client.heard.size(), 2050u);
}

}  // namespace
