/*
 * Sends a single HTTP request and reports the outcome through a callback. http() either hands it
 * to the in-process transport or spawns a coroutine that connects, writes the request and reads
 * the reply in pieces, updating the progress on the way. Errors are caught inside the coroutine
 * and become a text, so `done` is posted in both cases. http_get() only takes a URL apart and
 * passes the rest on.
 */
#include "engine/net/in_process.hpp"
#include "engine/net/sockets.hpp"
#include "engine/runtime/values.hpp"
// These need the macro that sockets.hpp defines.
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

namespace net {

namespace beast_http = beast::http;

// `done` is moved, not copied: what it holds belongs to the game and may only be destroyed on the game's thread.
void http(HttpRequest request, std::string host, int port, Ms timeout, HttpDone done, Progress progress) {
  if (is_in_process()) return request_in_process(std::move(request), host, port, std::move(done));
  spawn([request = std::move(request), host = std::move(host), port, timeout, done = std::move(done),
         progress = std::move(progress)]() mutable -> Work {
    std::optional<HttpReply> reply;
    std::string error;
    try {
      beast::tcp_stream stream(io());
      co_await connect(stream, host, port, Clock::now() + timeout);
      beast_http::request<beast_http::string_body> message(beast_http::string_to_verb(request.method), request.target,
                                                           11, request.body);
      message.set(beast_http::field::host, host);
      if (!request.type.empty()) message.set(beast_http::field::content_type, request.type);
      message.prepare_payload();
      co_await beast_http::async_write(stream, message, use_awaitable);
      beast::flat_buffer bytes;
      beast_http::response_parser<beast_http::string_body> parser;
      // Lets one read go on from the header into the body, instead of stopping after each part of
      // the message.
      parser.eager(true);
      while (!parser.is_done()) {
        co_await beast_http::async_read_some(stream, bytes, parser, use_awaitable);
        // A reply without a stated length leaves the progress alone, and a length of 0 would
        // divide by zero. 250 of 1000 bytes give 0.25.
        if (const auto length = parser.content_length(); progress && length && *length > 0 && parser.is_header_done())
          *progress = float(parser.get().body().size()) / float(*length);
      }
      auto response = parser.release();
      reply = HttpReply{int(response.result_int()), std::move(response.body()),
                        std::string(response[beast_http::field::content_type])};
    } catch (const Error& exception) { error = reason(exception); }
    // After an exception `reply` is empty and `error` holds the reason. Any status that the server
    // sends, even 404, counts as a reply.
    rt::post([done = std::move(done), reply = std::move(reply), error = std::move(error)] { done(reply, error); });
  });
}

void http_get(std::string_view url, Ms timeout, HttpDone done, Progress progress) {
  if (url.starts_with("http://")) url.remove_prefix(7);
  // min turns "not found" into the length, so a missing slash or colon means that the part reaches
  // to the end. "host:8080/scores" gives host "host", port 8080 and target "/scores".
  const auto path = std::min(url.find('/'), url.size());
  const auto address = url.substr(0, path);
  const auto colon = std::min(address.find(':'), address.size());
  int port = 80;
  if (colon < address.size()) rt::read_value(address.substr(colon + 1), port);
  HttpRequest request;
  if (path < url.size()) request.target = url.substr(path);
  http(std::move(request), std::string(address.substr(0, colon)), port, timeout, std::move(done), std::move(progress));
}

}  // namespace net
