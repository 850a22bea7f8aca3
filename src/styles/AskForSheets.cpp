#include "module/styles/AskForSheets.h"

#include "application/Status.h"
#include "base/Answering.h"
#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/files/FileKinds.h"
#include "module/docview/files/StyleSheets.h"
#include "module/docview/files/Templates.h"
#include "module/docview/files/WFltSaveDlg.h"
#include "names/texts/styles.h"
#include "tools/base/Creation.h"

namespace fs = std::filesystem;

namespace {

std::string folderOfSheets() {
  const std::string last = g_pVGApp->GetAppPrefs().GetDrawStylesDir();
  std::error_code none;
  return isAnswering(last) && fs::is_directory(last, none) ? last : templates::ownFolder().string();
}

void keepFolder(const std::string& path) {
  g_pVGApp->GetAppPrefs().SetDrawStylesDir(fs::path(path).parent_path().string());
}

}  // namespace

void askAndSaveStyleSheet(WVGDoc& document) {
  const fs::path last = GetCurStyleSheetName(document);
  const fs::path name =
      last.empty() ? fs::path(loadString(texts::styleList) + templateEnding) : last.filename();
  std::string path = (fs::path(folderOfSheets()) / name).string();
  if (RunFileDialogByKind(FileKind::savedTemplate, nullptr, path, false) == FileChoice::cancelled) {
    return;
  }
  keepFolder(path);
  tools::report(SaveStyleSheet(document, path, GetSaveDialogCheckState(false),
                               thumbnailPixels(GetRememberedHeaderSize(FileKind::savedTemplate))));
}

void askAndLoadStyleSheet(WVGDoc& document) {
  std::string path = (fs::path(folderOfSheets()) / "").string();
  if (RunFileDialogByKind(FileKind::styles, nullptr, path, true) == FileChoice::cancelled) return;
  keepFolder(path);
  restartBaseState();
  tools::report(LoadStyleSheet(document, path));
}

void saveAsDefaultStyles(WVGDoc& document) {
  const Result saved = SaveStyleSheetAsDefault(document);
  tools::report(saved);
  if (saved) StatusSetMessageText(loadString(texts::styleKeptForNew));
}
