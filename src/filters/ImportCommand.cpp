// Files come into the drawing, or into the text that is being written.

#include <cerrno>
#include <filesystem>

#include "application/text/OnscreenText.h"
#include "application/text/TextClipboard.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "colour/WAppColorInfo.h"
#include "document/Looks.h"
#include "document/PageTree.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "filters/WFilterManager.h"
#include "module/app/WVGApp.h"
#include "module/docview/files/Exporting.h"
#include "module/docview/files/Opening.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/filters/ExchangeCommands.h"
#include "module/filters/ImportDialogs.h"
#include "module/filters/ImportPlacing.h"
#include "names/commands.h"
#include "names/texts/drawing.h"
#include "names/texts/exchange.h"
#include "names/texts/print.h"
#include "tools/base/Creation.h"
#include "windows/Report.h"

namespace {

constexpr const char* settingsKey = "Import";

std::string folderOf(const std::string& path) {
  return (std::filesystem::path(path).parent_path() / "").string();
}

/// Null when the drawing begins with none.
const document::Node* firstTextOf(const document::Version& version) {
  const document::Node& page = *version.pages().front();
  for (const document::Node* object : version.drawn(page, version.paintedBox(page))) {
    if (isText(*object)) return object;
  }
  return nullptr;
}

Result insert(OnscreenText& edited, const document::Version& read, TXTFormatAmt kept) {
  const document::Node* const first = firstTextOf(read);
  if (!first) return {};
  const bool isIn = edited.change([&](TEXT& text) {
    return insertFormatted(text, document::seenWords(*first, {0, first->details->story->length()}),
                           kept);
  });
  return isIn ? Result() : Result::failure(texts::importTooLarge);
}

void insertFile(WVGDoc& document, const std::string& path, int codePage) {
  if (isEmptyFile(path)) return;
  const filters::Filter* filter = WFilterManager::instance().AutosenseFile(path);
  if (!filter || !filter->format().isText)
    return tools::report(Result::failure(texts::importNoText));
  // Plain text looks like what stands around it.
  const bool isPlain = filter->format().id == filters::plainTextId;
  const auto kept = isPlain ? TXTFormatAmt::none : askForKeptFormats();
  if (!kept) return;
  const WNodeHandle place = OnscreenText::of(document)->frame();
  const auto drawing = std::make_shared<filters::Drawing>();
  const std::string name = std::filesystem::path(path).filename().string();
  const auto colours = g_pVGApp->GetAppColorInfo().conversion();
  document.operations().WaitFor(
      filled(loadString(texts::busyReading), {name}),
      [=](Progress& progress) {
        auto read = ReadDocumentFile(path, {.codePage = codePage, .colours = colours}, progress);
        if (read) *drawing = *std::move(read);
        return read.result();
      },
      [=, &document](const Result& read) {
        OnscreenText* const edited = OnscreenText::of(document);
        const bool isThere = edited && &edited->stream() == textOf(place);
        succeeds(!read     ? read
                 : isThere ? insert(*edited, drawing->content.version, *kept)
                           : Result::failure(filled(loadString(texts::importTextLeft), {name})));
      });
}

void importText(WVGDoc& document) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  ImportFileDialog dialog(true);
  dialog.folder = preferences.GetTextImportDir();
  if (dialog.DoModal() != IDOK) return;
  preferences.SetTextImportDir(folderOf(dialog.GetPathName()));
  insertFile(document, dialog.GetPathName(), dialog.chosen.codePage);
}

/// What the page has no place for comes at once.
std::vector<std::string> bringOthers(WVGDoc& document, std::vector<std::string> paths) {
  std::erase_if(paths, [&document](const std::string& path) {
    const OtherFiles* const other = otherFilesWith(path);
    if (other) tools::report(other->bring(document, path).result());
    return other != nullptr;
  });
  return paths;
}

void importObjects(WVGDoc& document) {
  ImportFileDialog dialog(false);
  dialog.folder = Settings(g_pVGApp->settingsFile()).text(settingsKey, "Folder").value_or("");
  dialog.chosen = usualImportOptions();
  if (dialog.DoModal() != IDOK) return;
  rememberImportOptions(dialog.chosen);
  Settings settings(g_pVGApp->settingsFile());
  settings.set(settingsKey, "Folder", folderOf(dialog.GetPathName()));
  (void)settings.save();
  const std::vector<std::string> paths = bringOthers(document, dialog.GetPathNames());
  if (paths.empty()) return;
  // What has come is selected, and is most likely moved next.
  AfxGetMainWnd()->SendMessage(WM_COMMAND, cmd::pickTool);
  placeByHand(paths, dialog.chosen);
}

void importFiles(WVGDoc& document) {
  if (isPlacingByHand()) return;
  if (OnscreenText::of(document)) return importText(document);
  const auto place = placeOfNewObjects(document.version());
  place ? importObjects(document) : tools::report(place.result());
}

}  // namespace

void addImportCommands(DocumentCommands& map) {
  map.command(cmd::importFiles, &importFiles);
}
