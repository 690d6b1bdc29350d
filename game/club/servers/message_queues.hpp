// A connection's queues of received messages and of messages to send.
#pragma once
#include <deque>
#include <optional>
#include <string>

namespace game {

namespace PalvenorNetworkClient {

class MessageQueues {
 protected:
  std::deque<std::string> _sendQueue, _receiveQueue;

  std::optional<std::string> Receive() {  // the oldest received message; empty if there is none or it has no content
    auto payload = pop(_receiveQueue);
    return payload && payload->empty() ? std::nullopt : payload;
  }
  std::optional<std::string> SendingList() { return pop(_sendQueue); }  // the oldest message to send
  void ResetQueue() {
    _sendQueue.clear();
    _receiveQueue.clear();
  }

 private:
  static std::optional<std::string> pop(std::deque<std::string>& queue) {
    if (queue.empty()) return {};
    std::string message = std::move(queue.front());
    queue.pop_front();
    return message;
  }
};

}  // namespace PalvenorNetworkClient

}  // namespace game
