#include "module/docview/files/FileDialogs.h"

#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/docview/files/FilePreview.h"
#include "module/docview/files/FormatTypes.h"
#include "module/docview/files/Opening.h"
#include "names/texts/files.h"

namespace file_dialogs {

Chosen chooseDrawings() {
  PreviewingFileDialog dialog(CFileDialog::For::openingSeveral);
  dialog.title = loadString(texts::fileOpen);
  dialog.folder = documentsFolder().string();
  dialog.types = readableTypes([](const filters::Format&) { return true; });
  if (dialog.DoModal() != IDOK) return {};
  const std::filesystem::path chosen = dialog.GetPathName();
  g_pVGApp->GetAppPrefs().SetDrawDocsDir(chosen.parent_path().string());
  return {dialog.GetPathNames(), dialog.codePage};
}

}  // namespace file_dialogs
