/*
 * Builds the file dialogs from the filters that the program has, so that a further filter appears
 * in them without a change here. Opening and importing share choose(), which lets the user take
 * several files; printing and exporting start from the document's own folder and name through
 * startAt(). A cancelled dialog gives an empty list or no value and not an error.
 */
#include "module/docservices/FileDialogs.h"

#include <filesystem>

#include "base/Strings.h"
#include "filters/WFilterManager.h"
#include "module/dialogs/FilePreview.h"
#include "module/docservices/Opening.h"
#include "module/docview/WVGDoc.h"
#include "windows/dialogs/CFileDialog.h"

namespace file_dialogs {

namespace {

using filters::Filter;
using filters::Format;

std::string patternsOf(const Format& format) {
  std::string patterns;
  for (const std::string& ending : format.endings) {
    if (!patterns.empty()) patterns += ';';
    // Endings bring their own dot, which startAt() relies on too: ".jpg" and ".jpeg" become
    // "*.jpg;*.jpeg".
    patterns += '*' + ending;
  }
  return patterns;
}

std::string nameOf(const Format& format) {
  // The key is made of the number, so a format with the number 7 needs a text called "format.7".
  return loadString("format." + std::to_string(format.id));
}

/// All readable files in one line, then each format by itself.
std::vector<CFileDialog::Type> readableTypes() {
  // The first entry starts without patterns and gathers those of each readable format in the loop.
  std::vector<CFileDialog::Type> types{{loadString("file.all-readable"), ""}};
  for (const auto& filter : WFilterManager::instance().filters()) {
    const Format& format = filter->format();
    if (!format.canRead) continue;
    types.push_back({nameOf(format), patternsOf(format)});
    // front() and back() are looked up again after push_back(), which may have moved the entries.
    types.front().patterns += (types.front().patterns.empty() ? "" : ";") + types.back().patterns;
  }
  types.push_back({loadString("file.all"), "*"});
  return types;
}

std::vector<std::string> choose(const char* title, CFileDialog::For purpose) {
  PreviewingFileDialog dialog(purpose);
  dialog.title = loadString(title);
  dialog.folder = documentsFolder().string();
  dialog.types = readableTypes();
  return dialog.DoModal() == IDOK ? dialog.GetPathNames() : std::vector<std::string>();
}

/// The folder and the name that a document has, or would get.
void startAt(CFileDialog& dialog, const WVGDoc& document, const std::string& ending) {
  const std::filesystem::path path = document.GetPathName();
  dialog.folder = path.parent_path().string();
  // A drawing that was never saved has an empty path: its title serves as the name, and the folder
  // stays empty.
  const std::string stem = path.empty() ? document.GetTitle() : path.stem().string();
  dialog.fileName = stem + ending;
}

std::optional<std::string> chooseName(const WVGDoc& document, int filter, const char* title) {
  // The number must belong to a known filter whose format has at least one ending, as neither is
  // checked.
  const Format& format = WFilterManager::instance().find(filter)->format();
  CFileDialog dialog(CFileDialog::For::saving);
  dialog.title = loadString(title);
  dialog.types = {{nameOf(format), patternsOf(format)}};
  startAt(dialog, document, format.endings.front());
  if (dialog.DoModal() != IDOK) return std::nullopt;
  return dialog.GetPathName();
}

}  // namespace

std::vector<std::string> chooseDrawings() {
  return choose("file.open", CFileDialog::For::openingSeveral);
}

std::vector<std::string> chooseImports() {
  return choose("file.import", CFileDialog::For::openingSeveral);
}

std::optional<std::string> choosePrintFile(const WVGDoc& document) {
  constexpr int pdf = 1346;
  return chooseName(document, pdf, "file.print");
}

std::optional<ExportTarget> chooseExport(const WVGDoc& document) {
  CFileDialog dialog(CFileDialog::For::saving);
  dialog.title = loadString("file.export");
  // Grows in step with dialog.types, so that dialog.type, the row the user chose, is also the
  // index of its format. An entry added to only one of them would export in the wrong format.
  std::vector<const Format*> formats;
  // Drawings first: who draws wants lines, not pixels.
  for (const auto nature : {Format::Nature::drawing, Format::Nature::picture}) {
    for (const auto& filter : WFilterManager::instance().filters()) {
      const Format& format = filter->format();
      if (!format.canWrite || format.nature != nature) continue;
      formats.push_back(&format);
      dialog.types.push_back({nameOf(format), patternsOf(format)});
    }
  }
  // The suggested name gets the ending of the first entry in the list, so at least one format must
  // be writable.
  startAt(dialog, document, formats.front()->endings.front());
  if (dialog.DoModal() != IDOK) return std::nullopt;
  return ExportTarget{dialog.GetPathName(), formats[dialog.type]->id};
}

}  // namespace file_dialogs
