#include "module/app/Requests.h"

#include <cstdio>
#include <filesystem>

#include "application/OtherStarts.h"
#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/docservices/Opening.h"
#include "module/docservices/Pasting.h"
#include "module/docservices/Printing.h"
#include "module/docview/WVGDoc.h"

namespace {

constexpr const char* names[] = {"open", "print", "import"};

void bringForward(CWnd& window) {
  if (window.IsIconic()) window.ShowWindow(SW_RESTORE);
  window.BringWindowToTop();
  window.SetActiveWindow();
}

/// A drawing that is opened for it is closed again.
Result printFile(const std::string& path) {
  WVGDoc* open = FindDocumentByPathName(path);
  WVGDoc* document = open ? open : OpenFileByType(path);
  if (!document) return Result::failure(loadString("start.not-opened"));
  Result printed = PrintDocumentQuietly(*document);
  if (!open) document->OnCloseDocument();
  return printed;
}

Result importFile(const std::string& path) {
  WVGDoc* document = GetActiveVGDoc();
  if (!document) return Result::failure(loadString("start.no-drawing"));
  return PlaceFilesInDocument(*document, {path});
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

Result carryOut(WVGApp& app, const Request& request) {
  if (request.kind == Request::Kind::print) return printFile(request.file);
  bringForward(*app.GetMainWnd());
  if (request.kind == Request::Kind::import) return importFile(request.file);
  return app.OpenFile(request.file) ? Result() : Result::failure(loadString("start.not-opened"));
}

Result carryOut(WVGApp& app, const std::string& text) {
  const std::optional<Request> request = Request::read(text);
  return request ? carryOut(app, *request) : Result::failure(loadString("start.unknown-request"));
}
