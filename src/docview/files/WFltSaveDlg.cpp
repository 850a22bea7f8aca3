#include "module/docview/files/WFltSaveDlg.h"

#include <algorithm>
#include <filesystem>

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/FormatNames.h"
#include "filters/WFilterManager.h"
#include "module/app/WVGApp.h"
#include "module/docview/files/FormatTypes.h"
#include "module/docview/files/Templates.h"
#include "module/frame/OptionPages.h"
#include "names/dialogs/SaveOptions.h"
#include "names/texts/files.h"
#include "names/texts/saving.h"
#include "names/texts/symbols.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"

namespace fs = std::filesystem;

namespace {

using enum dialogs::SaveOptions::Control;

constexpr int longestKeywords = 259;
constexpr int templateType = 1;
constexpr int libraryType = 2;
constexpr int patternType = 3;
/// Patterns are chosen by their pictures.
constexpr int thumbnailOfPatterns = 5;

struct Thumbnail {
  int size;
  int pixels;
  TextId name;
};
constexpr Thumbnail thumbnails[] = {{0, 0, texts::noThumbnail},
                                    {1, 64, texts::smallThumbnail},
                                    {5, 128, texts::mediumThumbnail},
                                    {10, 256, texts::largeThumbnail}};

/// The largest for a size that is none of them.
int placeOfThumbnail(int size) {
  return int(std::ranges::find(thumbnails, std::end(thumbnails) - 1, size, &Thumbnail::size) -
             thumbnails);
}

/// Of other programs: it must hold objects, and the program must be able to open it again.
bool canBeDrawingsFile(const filters::Format& format) {
  return format.nature == filters::Format::Nature::drawing && format.canWrite && format.canRead &&
         format.id != filters::plainTextId && format.id != filters::richTextId;
}

}  // namespace

int thumbnailPixels(int size) {
  return thumbnails[placeOfThumbnail(size)].pixels;
}

void fillThumbnailSizes(CComboBox& list, int size) {
  for (const Thumbnail& each : thumbnails) list.AddString(loadString(each.name));
  list.SetCurSel(placeOfThumbnail(size));
}

int thumbnailSizeIn(const CComboBox& list) {
  return thumbnails[list.GetCurSel()].size;
}

const MessageMap& WFltSaveDlg::Page::GetMessageMap() const {
  static const auto map = MessageMapOf<Page>(CDialog::GetMessageMap()).command(advanced, [](Page&) {
    ShowOptionsSheet(optionsOf::saving);
  });
  return map;
}

WFltSaveDlg::WFltSaveDlg(SaveChoice choice, Offers offers)
    : CFileDialog(For::saving), choice_(std::move(choice)), offers_(offers) {
  const auto add = [this](int filter, const std::string& name, const std::string& ending) {
    filters_.push_back(filter);
    types.push_back({name, '*' + ending});
  };
  add(WFilterManager::nativeId, loadString(texts::drawingFormat), drawingEnding);
  add(WFilterManager::nativeId, loadString(texts::templateFormat), templateEnding);
  add(WFilterManager::nativeId, loadString(texts::symbolsLibraryFormat), libraryEnding);
  add(WFilterManager::nativeId, loadString(texts::patternFiles), patternEnding);
  for (const auto& filter : WFilterManager::instance().filters()) {
    const filters::Format& format = filter->format();
    // That of the drawing's own file stays in any case.
    const bool isOwn = format.id == choice_.filter;
    // No other program's drawings hold frames.
    const bool isFit = isOffered(format) && !g_pVGApp->IsInAnimationMode();
    if (!canBeDrawingsFile(format) || !(isOwn || isFit)) continue;
    add(format.id, filters::nameOf(format), format.endings.front());
  }

  const fs::path path = choice_.path;
  const auto place = std::ranges::find(filters_, choice_.filter);
  type = templates::isTemplate(path)                          ? templateType
         : endsWithIgnoringCase(path.native(), libraryEnding) ? libraryType
         : endsWithIgnoringCase(path.native(), patternEnding) ? patternType
         : place == filters_.end()                            ? 0
                                                              : int(place - filters_.begin());
  title = loadString(texts::saveDrawingAs);
  folder = path.parent_path().string();
  // The title of a new drawing has no ending, but may have a point.
  const bool hasEnding = WFilterManager::instance().ofName(path) != nullptr;
  fileName = (hasEnding ? path.stem() : path.filename()).string() + types[type].patterns.substr(1);
  options = &page_;
  optionsTemplate = dialogs::saveOptions;
}

void WFltSaveDlg::OnInitDone() {
  page_.GetDlgItem<CEdit>(keywords)->LimitText(longestKeywords);
  page_.SetDlgItemText(keywords, choice_.keywords.value_or(""));
  page_.SetDlgItemText(notes, choice_.notes.value_or(""));
  fillThumbnailSizes(*page_.GetDlgItem<CComboBox>(thumbnail), choice_.thumbnailSize);
  page_.CheckDlgButton(onlySelection, offers_.selection && choice_.onlySelection);
  page_.CheckDlgButton(macros, offers_.macros && choice_.keepsMacros);
  page_.CheckDlgButton(profile, choice_.keepsProfile);
  enableOptions();
}

void WFltSaveDlg::OnTypeChange() {
  enableOptions();
  // There the dialog for new drawings finds it. Nobody looks for others there.
  if (type == templateType) {
    if (folderOfOthers_.empty()) folderOfOthers_ = currentFolder();
    return goToFolder(templates::ownFolder().string());
  }
  const std::string before = std::exchange(folderOfOthers_, {});
  if (!before.empty() && currentFolder() == templates::ownFolder().string()) goToFolder(before);
}

void WFltSaveDlg::enableOptions() {
  const bool isNative = filters_.at(type) == WFilterManager::nativeId;
  CComboBox& sizes = *page_.GetDlgItem<CComboBox>(thumbnail);
  if (type == patternType && !sizeOfOthers_) {
    sizeOfOthers_ = thumbnailSizeIn(sizes);
    sizes.SetCurSel(placeOfThumbnail(thumbnailOfPatterns));
  } else if (type != patternType && sizeOfOthers_) {
    sizes.SetCurSel(placeOfThumbnail(*std::exchange(sizeOfOthers_, {})));
  }
  for (const int control : {keywords, notes, advanced}) page_.enableItem(control, isNative);
  page_.enableItem(thumbnail, isNative && type != patternType);
  page_.enableItem(onlySelection, offers_.selection);
  page_.enableItem(macros, isNative && offers_.macros);
  page_.enableItem(profile, isNative);
}

bool WFltSaveDlg::OnFileNameOK(const std::vector<std::string>& paths) {
  choice_.path = paths.front();
  choice_.isNamedAnew = true;
  choice_.filter = filters_.at(type);
  choice_.keywords = page_.GetDlgItemText(keywords);
  choice_.notes = page_.GetDlgItemText(notes);
  choice_.thumbnailSize = thumbnailSizeIn(*page_.GetDlgItem<CComboBox>(thumbnail));
  choice_.onlySelection = page_.IsDlgButtonChecked(onlySelection);
  choice_.keepsMacros = !offers_.macros || page_.IsDlgButtonChecked(macros);
  choice_.keepsProfile = page_.IsDlgButtonChecked(profile);

  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  if (type != patternType) preferences.SetLastSavedKVTImageHeaderSize(choice_.thumbnailSize);
  if (type != templateType) {
    preferences.SetDrawDocsDir(fs::path(choice_.path).parent_path().string());
  }
  return true;
}
