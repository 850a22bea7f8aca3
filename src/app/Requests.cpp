#include "module/app/Requests.h"

#include <cstdio>
#include <filesystem>

#include "application/OtherStarts.h"
#include "base/Strings.h"
#include "module/app/WVGApp.h"

namespace {

constexpr const char* names[] = {"open", "print", "import"};

void bringForward(CWnd& window) {
  if (window.IsIconic()) window.ShowWindow(SW_RESTORE);
  window.BringWindowToTop();
  window.SetActiveWindow();
}

}  // namespace

std::string Request::text() const {
  return std::string(names[int(kind)]) + ' ' + file;
}

std::optional<Request> Request::read(const std::string& text) {
  for (int kind = 0; kind < int(std::size(names)); ++kind) {
    const std::string start = std::string(names[kind]) + ' ';
    if (text.starts_with(start) && text.size() > start.size()) {
      return Request{Kind(kind), text.substr(start.size())};
    }
  }
  return std::nullopt;
}

bool handToRunningProgram(const CommandLine& line) {
  for (const std::string& file : line.files) {
    const Request request{line.print ? Request::Kind::print : Request::Kind::open,
                          std::filesystem::absolute(file).string()};
    const std::optional<Result> answer = sendToRunningProgram(request.text());
    if (!answer) return false;
    if (!*answer) std::fprintf(stderr, "pelitrex: %s\n", answer->reason().c_str());
  }
  return !line.files.empty();
}

Result carryOut(WVGApp& app, const std::string& text) {
  const std::optional<Request> request = Request::read(text);
  if (!request || request->kind != Request::Kind::open) {
    return Result::failure(loadString("start.unknown-request"));
  }
  bringForward(*app.GetMainWnd());
  if (app.OpenFile(request->file)) return {};
  return Result::failure(loadString("start.not-opened"));
}
