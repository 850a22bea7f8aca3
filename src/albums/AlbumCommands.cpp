#include "module/albums/AlbumCommands.h"

#include <algorithm>
#include <cerrno>

#include "base/Strings.h"
#include "module/albums/ContactSheetDialog.h"
#include "module/albums/ExportDialog.h"
#include "module/albums/ExportRun.h"
#include "module/controls/Busy.h"
#include "names/texts/albums.h"

namespace albums {

namespace fs = std::filesystem;

namespace {

Outcome<std::vector<AlbumFile>> findFiles(const std::vector<fs::path>& chosen) {
  return answerStoppable<Outcome<std::vector<AlbumFile>>>(
      loadString(texts::albumLooking),
      [&](Progress& progress) { return filesOf(chosen, progress); });
}

Result unlessCancelled(const Result& result) {
  return result.systemError() == ECANCELED ? Result() : result;
}

}  // namespace

Result exportFiles(const std::vector<fs::path>& chosen, Caller caller) {
  auto files = findFiles(chosen);
  if (!files) return unlessCancelled(files.result());
  const bool hasAny = std::ranges::any_of(
      *files, [](const AlbumFile& file) { return file.content != Content::other; });
  if (!hasAny) return Result::failure(loadString(texts::albumNothing));
  const std::shared_ptr<ExportBatch> batch = askForExport(*std::move(files));
  if (!batch) return {};
  if (caller == Caller::waits) return runExport(batch);
  startExport(batch);
  return {};
}

Result printFiles(const std::vector<fs::path>& chosen, Caller caller) {
  auto files = findFiles(chosen);
  if (!files) return unlessCancelled(files.result());
  return unlessCancelled(askAndPrintSheets(*std::move(files), chosen.front().filename().string(),
                                           caller == Caller::waits));
}

}  // namespace albums
