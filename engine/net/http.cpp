#include "engine/net/sockets.hpp"
// After the switch above.
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>

namespace net {

namespace beast_http = beast::http;

void http(HttpRequest asked, std::string host, int port, Ms timeout, HttpDone done) {
  spawn([asked = std::move(asked), host = std::move(host), port, timeout, done = std::move(done)]() -> Work {
    std::optional<HttpReply> reply;
    std::string error;
    try {
      beast::tcp_stream stream(io());
      co_await connect(stream, host, port, Clock::now() + timeout);
      beast_http::request<beast_http::string_body> request(beast_http::string_to_verb(asked.method), asked.target, 11,
                                                           asked.body);
      request.set(beast_http::field::host, host);
      if (!asked.type.empty()) request.set(beast_http::field::content_type, asked.type);
      request.prepare_payload();
      co_await beast_http::async_write(stream, request, use_awaitable);
      beast::flat_buffer bytes;
      beast_http::response<beast_http::string_body> response;
      co_await beast_http::async_read(stream, bytes, response, use_awaitable);
      reply = HttpReply{int(response.result_int()), std::move(response.body()),
                        std::string(response[beast_http::field::content_type])};
    } catch (const Error& failed) { error = reason(failed); }
    rt::post([done, reply = std::move(reply), error = std::move(error)] { done(reply, error); });
  });
}

}  // namespace net
