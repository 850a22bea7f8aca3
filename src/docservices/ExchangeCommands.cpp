// Import and export.

#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/WFilterManager.h"
#include "module/dialogs/Busy.h"
#include "module/docservices/FileDialogs.h"
#include "module/docservices/Losses.h"
#include "module/docview/DocumentCommands.h"
#include "module/states/ImportPlacing.h"
#include "tools/base/Creation.h"

namespace {

void importFiles(WVGDoc&) {
  placeByHand(file_dialogs::chooseImports());
}

/// Of the selection, when there is one.
void exportDrawing(WVGDoc& document) {
  const auto target = file_dialogs::chooseExport(document);
  if (!target) return;
  // The number was taken from a filter in the same list by chooseExport(), so the filter is found
  // and can be used without a check.
  const filters::Filter* filter = WFilterManager::instance().find(target->format);
  const filters::WriteRequest request{.content = document.drawing(),
                                      .objects = document.selection().ids()};
  // The user is asked before the writing begins, so declining leaves an existing file as it was.
  if (!acceptLosses(*filter, request)) return;
  const Result written = answerStoppable<Result>(
      filled(loadString("busy.exporting"),
             {std::filesystem::path(target->path).filename().string()}),
      [&](Progress& progress) { return filter->write(target->path, request, progress); });
  tools::report(written);
}

void updateExport(WVGDoc& document, CCmdUI& ui) {
  const document::Version& version = document.version();
  // One page with something painted on it is enough; a drawing whose pages are all blank can't be
  // exported.
  ui.Enable(std::ranges::any_of(version.pages(), [&version](const document::Node* page) {
    return !version.paintedBox(*page).isEmpty();
  }));
}

}  // namespace

void addExchangeCommands(DocumentCommands& map) {
  // The command and its update have to carry the same number, or the wrong entry would be greyed.
  map.command(33540, &importFiles).command(33541, &exportDrawing).update(33541, &updateExport);
}
