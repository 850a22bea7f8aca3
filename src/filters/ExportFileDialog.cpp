#include "module/filters/ExportFileDialog.h"

#include "base/Settings.h"
#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/FormatTypes.h"
#include "names/dialogs/ExportRange.h"
#include "names/texts/exchange.h"

namespace {

// The buttons stand in the order of the ranges.
using enum dialogs::ExportRange::Control;

constexpr const char* settingsKey = "Export";

}  // namespace

ExportFileDialog::ExportFileDialog(WVGDoc& document, std::vector<const filters::Filter*> filters,
                                   bool asksForRange)
    : CFileDialog(For::saving),
      filters_(std::move(filters)),
      hasPages_(document.version().pages().size() > 1),
      hasSelection_(hasSelectionToExport(document)) {
  const Settings settings(g_pVGApp->settingsFile());
  for (const filters::Filter* each : filters_) {
    if (each->format().id == settings.number(settingsKey, "Format")) type = int(types.size());
    types.push_back(typeOf(each->format()));
  }
  title = loadString(texts::exportTitle);
  button = loadString(texts::exportButton);
  folder = settings.text(settingsKey, "Folder")
               .value_or(std::filesystem::path(document.GetPathName()).parent_path().string());
  fileName = stemOf(document) + filter().format().endings.front();
  if (!asksForRange) return;
  if (hasSelection_ && settings.number(settingsKey, "SelectedOnly").value_or(0) != 0)
    range_ = ExportRange::selection;
  options = &page_;
  optionsTemplate = dialogs::exportRange;
}

const MessageMap& ExportFileDialog::RangePage::GetMessageMap() const {
  static const auto map = [](const MessageMap& base) {
    MessageMapOf<RangePage> map(base);
    for (const int range : {int(allPages), int(currentPage), int(selectedOnly)})
      map.command(range, [](RangePage& page) { page.dialog_.enableCropping(); });
    return map;
  }(CDialog::GetMessageMap());
  return map;
}

/// Whole pages end where they end, and so does every movie.
void ExportFileDialog::enableCropping() {
  const bool canCrop =
      page_.IsDlgButtonChecked(selectedOnly) && filter().format().id != filters::movieId;
  page_.enableItem(cropToPage, canCrop);
  if (!canCrop) page_.CheckDlgButton(cropToPage, false);
}

void ExportFileDialog::OnInitDone() {
  if (!options) return;
  page_.showItem(cropToPage, g_pVGApp->IsInAnimationMode());
  page_.enableItem(selectedOnly, hasSelection_);
  page_.CheckRadioButton(allPages, selectedOnly, allPages + int(range_));
  OnTypeChange();
}

void ExportFileDialog::OnTypeChange() {
  if (!options) return;
  const bool mayBeAll = hasPages_ && filter().format().holdsPages;
  const bool couldBeAll = page_.GetDlgItem(allPages)->IsWindowEnabled();
  page_.enableItem(allPages, mayBeAll);
  // Between two such formats the user's choice stays.
  if (mayBeAll != couldBeAll && !page_.IsDlgButtonChecked(selectedOnly)) {
    page_.CheckRadioButton(allPages, selectedOnly, mayBeAll ? allPages : currentPage);
  }
  enableCropping();
}

/// Who wants all pages hears that the format holds one, before it is written.
void ExportFileDialog::OnTypeNamed() {
  const bool wantsAll = options && page_.IsDlgButtonChecked(allPages);
  OnTypeChange();
  if (wantsAll) page_.CheckRadioButton(allPages, selectedOnly, allPages);
}

bool ExportFileDialog::OnFileNameOK(const std::vector<std::string>& paths) {
  Settings settings(g_pVGApp->settingsFile());
  settings.set(settingsKey, "Folder", std::filesystem::path(paths.front()).parent_path().string());
  if (options) {
    range_ = ExportRange(page_.GetCheckedRadioButton(allPages, selectedOnly) - allPages);
    cropsToPage_ = page_.IsDlgButtonChecked(cropToPage);
    settings.set(settingsKey, "Format", std::int64_t(filter().format().id));
    if (hasSelection_)
      settings.set(settingsKey, "SelectedOnly", std::int64_t(range_ == ExportRange::selection));
  }
  (void)settings.save();
  return true;
}
