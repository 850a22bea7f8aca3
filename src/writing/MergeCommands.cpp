// The texts of a drawing go out into a file, and come back changed.

#include <filesystem>

#include "application/Status.h"
#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/docview/files/FileKinds.h"
#include "module/writing/TextMerge.h"
#include "module/writing/Writing.h"
#include "names/commands.h"
#include "names/texts/writing.h"
#include "tools/base/Creation.h"
#include "tools/text/TextEditing.h"

namespace fs = std::filesystem;

namespace {

// 1 << 30 bytes are 1 GiB, the limit that readFile gets for a file coming back.
constexpr std::uint64_t largestFile = 1 << 30;

/// Empty when the user has thought better of it.
std::string askForFile(const WVGDoc& document, FileKind kind) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  const fs::path drawing(document.GetPathName());
  const std::string folder = preferences.GetTextImportDir();
  // Proposes the folder used last, or else that of the drawing. The ending is appended to the
  // stem, so "plan.v2.abc" becomes "plan.v2.txt" and keeps its inner dot.
  std::string path = (fs::path(folder.empty() ? drawing.parent_path() : fs::path(folder)) /
                      drawing.stem().concat(".txt"))
                         .string();
  const bool isOpen = kind == FileKind::mergedText;
  if (RunFileDialogByKind(kind, nullptr, path, isOpen) == FileChoice::cancelled) return {};
  // Joining an empty name leaves a separator at the end of the stored folder.
  preferences.SetTextImportDir((fs::path(path).parent_path() / "").string());
  return path;
}

// Writes only from a saved drawing. Saving counts as done only if the document is also unmodified
// afterwards; otherwise no file is asked for.
void exportTexts(WVGDoc& document) {
  tools::endTextEditing();
  if (document.IsModified()) {
    if (AfxMessageBox(loadString(texts::mergeSaveFirst), MB_OKCANCEL | MB_ICONEXCLAMATION) != IDOK)
      return;
    if (!document.DoSave(document.GetPathName()) || document.IsModified()) return;
  }
  const std::string path = askForFile(document, FileKind::exportedText);
  if (path.empty()) return;
  const Result written = replaceFile(path, textsForEditing(document));
  tools::report(written);
  if (written) StatusSetMessageText(loadString(texts::mergeWritten));
}

void importTexts(WVGDoc& document) {
  // Editing ends before the check, so that a change still pending in the edited text is noticed by
  // IsModified.
  tools::endTextEditing();
  if (document.IsModified()) return ShowWarningById(texts::mergeReadSaved);
  const std::string path = askForFile(document, FileKind::mergedText);
  if (path.empty()) return;
  const auto file = readFile(path, largestFile);
  if (!file) return tools::report(file.result());
  const auto merged = readEditedTexts(document, *file);
  // Reported before the test, so a failure is told first and then ends the command.
  tools::report(merged.result());
  if (!merged) return;
  StatusSetMessageText(filled(loadString(texts::mergeRead), {std::to_string(merged->changed)}));
  // A partly successful reading is kept: the status line tells how many texts changed, and a
  // warning follows only if some were missing.
  if (merged->missing > 0)
    ShowWarningText(filled(loadString(texts::mergeMissing), {std::to_string(merged->missing)}));
}

}  // namespace

void addMergeCommands(DocumentCommands& map) {
  map.command(cmd::saveTextForEditing, &exportTexts).command(cmd::readEditedText, &importTexts);
}
