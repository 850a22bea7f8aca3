#include "module/styles/StyleSheets.h"

#include "application/DefaultStyles.h"
#include "application/Status.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/operations/Styles.h"
#include "filters/NativeFile.h"
#include "filters/PagePicture.h"
#include "module/app/WVGApp.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/FileKinds.h"
#include "module/docview/files/Opening.h"
#include "module/docview/files/Templates.h"
#include "module/docview/files/WFltSaveDlg.h"
#include "names/texts/styles.h"
#include "tools/base/Creation.h"

namespace fs = std::filesystem;

namespace {

/// Only a drawing can hold styles: one without anything on its page.
filters::Drawing stylesOnly(const document::Version& version) {
  filters::Drawing sheet;
  sheet.content = document::newDrawing(version.preferences());
  document::Draft draft(sheet.content.version, sheet.content.lastId);
  draft.data().styles = version.data().styles;
  draft.data().colourStyles = version.data().colourStyles;
  sheet.content.version = draft.version();
  return sheet;
}

std::string folderOfSheets() {
  const std::string last = g_pVGApp->GetAppPrefs().GetDrawStylesDir();
  std::error_code none;
  return fs::is_directory(last, none) ? last : templates::ownFolder().string();
}

void keepFolder(const std::string& path) {
  g_pVGApp->GetAppPrefs().SetDrawStylesDir(fs::path(path).parent_path().string());
}

}  // namespace

Result SaveStyleSheet(const WVGDoc& document, const std::string& path, bool withContents,
                      int thumbnail) {
  const document::Version version = document.latest();
  filters::Drawing sheet = withContents ? document.drawing() : stylesOnly(version);
  if (thumbnail > 0) sheet.thumbnail = filters::thumbnailOf(version, thumbnail);
  Progress progress;
  return filters::save(sheet, path, progress);
}

Result LoadStyleSheet(WVGDoc& document, const std::string& path) {
  const auto sheet = LoadDocumentFile(path);
  if (!sheet) return sheet.result();
  return LogStyleSheetLoad(document, path, sheet->content.version);
}

void askAndSaveStyleSheet(WVGDoc& document) {
  std::string path =
      (fs::path(folderOfSheets()) / (loadString(texts::styleList) + templateEnding)).string();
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
  restartTools(document);
  tools::report(LoadStyleSheet(document, path));
}

void saveAsDefaultStyles(WVGDoc& document) {
  const document::DocumentData& data = document.version().data();
  const Result saved = saveDefaultStyles(*data.styles, *data.colourStyles);
  tools::report(saved);
  if (saved) StatusSetMessageText(loadString(texts::styleKeptForNew));
}
