// A web server on this machine, for as long as it lives. What it answers depends on the address:
//
//   /Good  200     /moved  leads to /Good     /circle  leads to itself
//   /page  200, but only to who wants the page itself
//   /text  a page that leads to /Good, with a picture that is not there
//   /silent  nothing at all                   all others  what it was given for them, or 404
//   /locked/...  only to who logs in
#pragma once

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <map>
#include <string>
#include <thread>
#include <vector>

class WebServer {
 public:
  /// By their paths, as in "/a/b.txt".
  using Files = std::map<std::string, std::string>;

  explicit WebServer(Files files = {})
      : files_(std::move(files)), socket_(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in here{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof here;
    ::bind(socket_, reinterpret_cast<sockaddr*>(&here), size);
    ::getsockname(socket_, reinterpret_cast<sockaddr*>(&here), &size);
    ::listen(socket_, 16);
    address = "http://127.0.0.1:" + std::to_string(ntohs(here.sin_port));
    thread_ = std::thread([this] { run(); });
  }
  ~WebServer() {
    isEnding_ = true;
    thread_.join();
    for (const int silent : silent_) ::close(silent);
    ::close(socket_);
  }
  WebServer(const WebServer&) = delete;
  WebServer& operator=(const WebServer&) = delete;

  /// Without a slash at its end.
  std::string address;
  std::atomic<int> questions = 0;

 private:
  static std::string answerTo(const std::string& question) {
    const auto asks = [&](const char* path) { return question.find(path) != std::string::npos; };
    if (asks(" /text ")) return "200 OK\r\nContent-Type: text/html; charset=iso-8859-1\r\n";
    if (asks(" /Good ")) return "200 OK\r\n";
    if (asks(" /moved ")) return "302 Found\r\nLocation: /Good\r\n";
    if (asks(" /circle ")) return "302 Found\r\nLocation: /circle\r\n";
    if (asks(" /page ")) return question.starts_with("GET") ? "200 OK\r\n" : "405 No\r\n";
    return "404 Not Found\r\n";
  }

  void run() {
    while (!isEnding_) {
      pollfd waiting{.fd = socket_, .events = POLLIN};
      constexpr int milliseconds = 20;
      if (::poll(&waiting, 1, milliseconds) <= 0) continue;
      const int client = ::accept(socket_, nullptr, nullptr);
      char buffer[4096];
      const auto size = ::recv(client, buffer, sizeof buffer, 0);
      const std::string question(buffer, size > 0 ? std::size_t(size) : 0);
      ++questions;
      if (question.find(" /silent ") != std::string::npos) {
        silent_.push_back(client);
        continue;
      }
      const std::size_t start = question.find(' ') + 1;
      const std::string path = question.substr(start, question.find(' ', start) - start);
      const bool isLocked =
          path.starts_with("/locked/") && question.find("Authorization: ") == std::string::npos;
      const auto file = isLocked ? files_.end() : files_.find(path);
      const std::string text = file != files_.end() ? file->second
                               : path != "/text"    ? ""
                                                    : "<title>Screws</title><p>Gr\xF6\xDF"
                                                      "e M8</p><script>alert()</script>"
                                                      "<img src=none.png><a href=/Good>on</a>";
      const std::string answer =
          "HTTP/1.1 " + (file != files_.end() ? "200 OK\r\n" : answerTo(question)) +
          "Content-Length: " + std::to_string(text.size()) + "\r\nConnection: close\r\n\r\n" + text;
      (void)::send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
      ::close(client);
    }
  }

  const Files files_;
  int socket_;
  std::atomic<bool> isEnding_ = false;
  std::vector<int> silent_;
  std::thread thread_;
};
