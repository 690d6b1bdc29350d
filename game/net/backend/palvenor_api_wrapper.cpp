#include "game/net/backend/palvenor_api_wrapper.hpp"

#include "engine/script/script.hpp"

void RequestCallback::send(Callback callback) {
  if (RequestCallback::told) say("master link: " + request);
  queue.push_back({request, std::move(callback)});
}
