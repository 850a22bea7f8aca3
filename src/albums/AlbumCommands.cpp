#include "module/albums/AlbumCommands.h"

#include <cerrno>

#include "module/albums/ContactSheetDialog.h"
#include "module/albums/ExportDialog.h"
#include "module/albums/ExportRun.h"
#include "module/docview/files/Opening.h"

namespace albums {

namespace fs = std::filesystem;

namespace {

Result unlessCancelled(const Result& result) {
  return result.isCancelled() ? Result() : result;
}

}  // namespace

Result exportFiles(const std::vector<fs::path>& chosen, Caller caller) {
  if (!saveOpenOnes(chosen)) return {};
  const auto batch = askForExport(Album(chosen));
  if (!batch) return unlessCancelled(batch.result());
  if (caller == Caller::waits) return runExport(*batch);
  startExport(*batch);
  return {};
}

Result printFiles(const std::vector<fs::path>& chosen, Caller caller) {
  if (!saveOpenOnes(chosen)) return {};
  return unlessCancelled(askAndPrintSheets(Album(chosen), caller == Caller::waits));
}

}  // namespace albums
