// Whole folders of pictures: written in another format, or printed as contact sheets.

#include "com/ClassObjects.h"
#include "module/albums/AlbumCommands.h"
#include "module/albums/CFiltManCom.h"
#include "module/albums/ExportRun.h"
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/scrapbook/FolderCommands.h"
#include "names/texts/albums.h"

namespace albums {

namespace {

constexpr GUID scriptClass = "a2ac368a-f883-11d0-b745-00a0c90646a4"_guid;

/// Those that lie on this machine; all of them or none.
std::vector<std::filesystem::path> pathsOf(const scrapbook::FolderChoice& choice) {
  std::vector<std::filesystem::path> paths;
  for (const folders::Item& item : choice.items) {
    paths.push_back(choice.folder->pathOf(item));
    if (paths.back().empty()) return {};
  }
  if (paths.empty() && choice.folder->address().starts_with('/'))
    paths.emplace_back(choice.folder->address());
  return paths;
}

void add(TextId caption, std::string icon,
         std::function<Result(const std::vector<std::filesystem::path>&)> run) {
  scrapbook::addFolderCommand(
      {.caption = caption,
       .icon = std::move(icon),
       .isOffered = [](const auto& choice) { return !pathsOf(choice).empty(); },
       .run =
           [run = std::move(run)](CWnd&, const scrapbook::FolderChoice& choice) {
             if (const Result done = run(pathsOf(choice)); !done) ShowWarningText(done.reason());
           },
       .isForSelected = true});
}

}  // namespace

void install() {
  static const com::ClassRegistration registered = com::registerClass(
      scriptClass, CFiltManCom::name, [] { return ComPtr<IUnknown>(makeCom<CFiltManCom>()); });
  onMoment(Moment::finishing, &finishExports);
  onMoment(Moment::mustEnd, &stopExports);
  add(texts::albumExport, "document-export",
      [](const auto& paths) { return exportFiles(paths, Caller::goesOn); });
  add(texts::sheetPrintCommand, "document-print",
      [](const auto& paths) { return printFiles(paths, Caller::goesOn); });
}

}  // namespace albums
