#include "module/app/Requests.h"

#include <cstdio>
#include <filesystem>

#include "application/OtherStarts.h"
#include "base/Strings.h"
#include "module/app/COpenOptionsDlg.h"
#include "module/app/Moments.h"
#include "module/app/WVGApp.h"
#include "names/texts/start.h"

namespace {

constexpr const char* names[] = {"open", "print", "import"};
constexpr const char* showOffer = "offer";

void bringForward(CWnd& window) {
  if (window.IsIconic()) window.ShowWindow(SW_RESTORE);
  window.BringWindowToTop();
  window.SetActiveWindow();
}

std::map<Request::Kind, std::function<Result(const std::string&)>>& workers() {
  static std::map<Request::Kind, std::function<Result(const std::string&)>> all;
  return all;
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

bool showsOfferOfRunningProgram() {
  const auto answer = sendToRunningProgram(showOffer, std::chrono::seconds(1));
  return answer && *answer;
}

void carryOutBy(Request::Kind kind, std::function<Result(const std::string& file)> work) {
  workers()[kind] = std::move(work);
}

Result carryOut(WVGApp& app, const Request& request) {
  if (const auto worker = workers().find(request.kind); worker != workers().end()) {
    return worker->second(request.file);
  }
  return app.OpenFile(request.file) ? Result() : Result::failure(texts::startNotOpened);
}

std::optional<Result> answerAtOnce(WVGApp& app, const std::string& text) {
  const std::optional<Request> request = Request::read(text);
  if (!request && !(text == showOffer && isOffering())) {
    return Result::failure(texts::startUnknownRequest);
  }
  // What is only printed leaves the user where he is.
  if (!request || request->kind != Request::Kind::print) bringForward(*app.GetMainWnd());
  if (request && request->kind == Request::Kind::open) COpenOptionsDlg::dismiss();
  return request ? std::nullopt : std::optional(Result());
}
