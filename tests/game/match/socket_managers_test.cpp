// Tests the socket clients that the game doesn't use yet.
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <unistd.h>

#include <list>
#include <thread>

#include "game/match/link/message_bytes.hpp"
#include "game/match/search/ping_handler.hpp"
#include "game/match/search/tcp_socket_manager.hpp"
#include "game/match/search/udp_socket_manager.hpp"
#include "tests/game/game_test.hpp"
#include "tests/real_time.hpp"
#include "tests/wait_for_threads.hpp"

namespace game {

using namespace PalvenorNetworkClient;
using testing::ElementsAre, testing::Ge;

namespace {

std::vector<std::string> events;  // by the client under test

template <class Client>
struct RecordingClient : Client {
  using Client::Receive;
  void OnConnected() override { events.push_back("connected"); }
  void OnReceived(const std::string& payload) override { events.push_back(payload); }
  void OnUnableToConnectServer(const std::string& why) override { events.push_back("unable " + why); }
};
struct GameServerClient : TcpSocketManagerGameServer {
  using TcpSocketManagerGameServer::PerformByteOperation, MessageQueues::Receive;
  void OnUnableToConnectServer(const std::string& why) override { events.push_back("unable " + why); }
};
struct RecordingUdpClient : UdpSocketManagerGameServer {
  void OnConnected() override { events.push_back("connected"); }
  void OnReceived(const std::string& payload) override { events.push_back(payload); }
};
struct QueueingUdpClient : UdpSocketManager {
  using UdpSocketManager::HandleMessageByte, MessageQueues::Receive;
  void OnReceived(const std::string& payload) override { events.push_back(payload); }
};

struct SocketManagers : GameTest {
  SocketManagers() { events.clear(); }
  std::list<net::Link> servers;
  std::string received;
  net::Accept accept = [this](net::Link link) {
    servers.push_back(std::move(link));
    servers.back().on->data = [this](const net::Bytes& bytes) { received += bytes; };
  };
  std::unique_ptr<net::Listener> listener = net::serve_plain_tcp("127.0.0.1", 0, accept);
  void step() override { step_in_real_time(world); }
};

TEST_F(SocketManagers, ReconnectAfterAnOverlongFrame) {
  RecordingClient<TcpSocketManager> client;
  client.AssignServerInfo({.Ip = "127.0.0.1", .port = std::uint16_t(listener->port)});
  EXPECT_FALSE(client.Send("too early"));
  client.Connect();
  ASSERT_TRUE(until([&] { return client._isClientConnected && !servers.empty(); }));
  EXPECT_TRUE(client.Send("abc"));
  ASSERT_TRUE(until([&] { return received.size() == 7; }));
  EXPECT_EQ(received, NetworkUtility::GetFinalSendMessageByte("abc"));

  servers.back().send(NetworkUtility::GetFinalSendMessageByte("def") + std::string("\0\0\x13\x88", 4));  // 5000
  ASSERT_TRUE(until([&] { return servers.size() == 2 && client._isClientConnected; }));
  EXPECT_EQ(client.Receive(), "def");
  EXPECT_THAT(events, ElementsAre("connected", "connected"));
}

TEST_F(SocketManagers, ReadBothKindsOfFrames) {
  GameServerClient client;
  client.Connect();
  for (int i = 0; i < 20; ++i) {
    world.step(1ms);
    std::this_thread::sleep_for(1ms);
  }
  EXPECT_TRUE(servers.empty());
  client.AssignPort("127.0.0.1", listener->port);
  client.Connect();
  ASSERT_TRUE(until([&] { return client._isClientConnected && !servers.empty(); }));

  const std::string two_frames =
      NetworkUtility::GetFinalSendMessageByte("a") + NetworkUtility::GetFinalSendMessageByte("b");
  client.HandleByteMessage(int(two_frames.size()), two_frames + "never looked at");
  client.HandleByteMessage(6, std::string("\0\0\x0b\xb8..", 6));  // 3000
  EXPECT_EQ(NetworkUtility::GetBindDataWithDataInfoFromByte("twelve bytes"), "212twelve bytes");
  client.PerformByteOperation("11c212twelve bytes19short");
  for (auto* payload : {"a", "b", "c", "twelve bytes"}) EXPECT_EQ(client.Receive(), payload);
  EXPECT_EQ(client.Receive(), std::nullopt);

  servers.clear();
  ASSERT_TRUE(until([&] { return !events.empty(); }));
  EXPECT_THAT(events, ElementsAre("unable DisconnectOnError"));
}

struct Echo {  // echoes each datagram after an overlong frame
  int handle = ::socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
  sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  socklen_t size = sizeof address;
  Echo() {
    ::bind(handle, reinterpret_cast<sockaddr*>(&address), size);
    ::getsockname(handle, reinterpret_cast<sockaddr*>(&address), &size);
  }
  ~Echo() { ::close(handle); }
  int port() const { return ntohs(address.sin_port); }
  void step() {
    char bytes[100];
    sockaddr_in sender;
    socklen_t length = sizeof sender;
    const auto byte_count = ::recvfrom(handle, bytes, sizeof bytes, 0, reinterpret_cast<sockaddr*>(&sender), &length);
    if (byte_count < 0) return;
    ::sendto(handle, "\0\0\x08\x01?", 5, 0, reinterpret_cast<sockaddr*>(&sender), length);  // 2049
    ::sendto(handle, bytes, std::size_t(byte_count), 0, reinterpret_cast<sockaddr*>(&sender), length);
  }
};

TEST_F(SocketManagers, ReadDatagramsAsFrames) {
  Echo echo;
  const auto until_event_count = [&](std::size_t count) {
    return until([&] {
      echo.step();
      return events.size() == count;
    });
  };
  RecordingUdpClient direct;
  direct.AssignPort("127.0.0.1", echo.port());
  EXPECT_FALSE(direct.Send("too early"));
  direct.Connect();
  ASSERT_TRUE(until_event_count(1));
  EXPECT_TRUE(direct.Send("hello"));
  ASSERT_TRUE(until_event_count(2));
  EXPECT_THAT(events, ElementsAre("connected", "hello"));

  QueueingUdpClient queueing;
  queueing.AssignPort("127.0.0.1", echo.port());
  EXPECT_TRUE(queueing.Send("lost: there is no connection yet"));
  queueing.Connect();
  EXPECT_FALSE(queueing.IsInitializationCompleted());
  ASSERT_TRUE(until([&] { return queueing.IsInitializationCompleted(); }));
  EXPECT_TRUE(queueing.Send("kept"));
  std::optional<std::string> datagram;
  const auto receive = [&] {
    return until([&] {
      echo.step();
      return bool(datagram = queueing.Receive());
    });
  };
  ASSERT_TRUE(receive());
  queueing.HandleMessageByte(*datagram);
  EXPECT_EQ(events.size(), 2u);
  ASSERT_TRUE(receive());
  queueing.HandleMessageByte(*datagram + "!");  // not one whole frame
  queueing.HandleMessageByte(*datagram);
  EXPECT_THAT(events, ElementsAre("connected", "hello", "kept"));
}

TEST_F(SocketManagers, PingUntilStopped) {
  struct Pings : PingHandler {
    std::vector<int> round_trips_ms;
    void OnPingReceived(int round_trip_ms) override { round_trips_ms.push_back(round_trip_ms); }
  } pings;
  pings.StartPingAsync("127.0.0.1");
  const auto run_for = [&](RealTime time) {
    world.run(time);
    wait_for_other_threads();
  };
  run_for(11s);
  run_for(11s);
  if (pings.round_trips_ms.empty()) GTEST_SKIP() << "this machine doesn't allow pings";
  EXPECT_THAT(pings.round_trips_ms, ElementsAre(Ge(5)));  // pings below 5 ms are reported as 300 ms
  pings.StopPing();
  run_for(11s);
  run_for(11s);
  EXPECT_EQ(pings.round_trips_ms.size(), 1u);
}

}  // namespace

}  // namespace game
