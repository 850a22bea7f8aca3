// Drawings on paper, and as files that look the same everywhere.

#include "application/PrinterReach.h"
#include "base/Strings.h"
#include "module/app/Requests.h"
#include "module/docview/files/Opening.h"
#include "module/printing/PrintCommands.h"
#include "module/printing/Printing.h"
#include "module/printing/PrintingPage.h"
#include "names/texts/start.h"

namespace {

/// A drawing that is opened for it is closed again.
Result printFile(const std::string& path) {
  WVGDoc* open = FindDocumentByPathName(path);
  WVGDoc* document = open ? open : OpenFileByType(path);
  if (!document) return Result::failure(texts::startNotOpened);
  Result printed = PrintDocumentQuietly(*document);
  if (!open) document->OnCloseDocument();
  return printed;
}

}  // namespace

namespace printing {

void install() {
  addCommands<WVGDoc>(&addPrintCommands);
  registerPrintingPage();
  carryOutBy(Request::Kind::print, &printFile);
  answerPrinterOf([](CZozivorDoc& document) {
    return GetPrnDocument(dynamic_cast<WVGDoc&>(document)).GetSettings().printer.value_or("");
  });
}

}  // namespace printing
