#include "module/filters/ExportFileDialog.h"

#include "base/Settings.h"
#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/FormatTypes.h"
#include "names/dialogs/ExportRange.h"
#include "names/texts/exchange.h"

namespace {

// In the order of the ranges.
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
  folder = settings.text(settingsKey, "Folder")
               .value_or(std::filesystem::path(document.GetPathName()).parent_path().string());
  fileName = stemOf(document) + filter().format().endings.front();
  if (!asksForRange) return;
  if (hasSelection_ && settings.number(settingsKey, "SelectedOnly").value_or(0) != 0)
    range_ = ExportRange::selection;
  options = &page_;
  optionsTemplate = dialogs::exportRange;
}

void ExportFileDialog::OnInitDone() {
  if (!options) return;
  page_.enableItem(selectedOnly, hasSelection_);
  page_.CheckRadioButton(allPages, selectedOnly, allPages + int(range_));
  OnTypeChange();
}

void ExportFileDialog::OnTypeChange() {
  if (!options) return;
  const bool mayBeAll = hasPages_ && filter().format().holdsPages;
  page_.enableItem(allPages, mayBeAll);
  if (!page_.IsDlgButtonChecked(selectedOnly)) {
    page_.CheckRadioButton(allPages, selectedOnly, mayBeAll ? allPages : currentPage);
  }
}

bool ExportFileDialog::OnFileNameOK(const std::vector<std::string>& paths) {
  Settings settings(g_pVGApp->settingsFile());
  settings.set(settingsKey, "Folder", std::filesystem::path(paths.front()).parent_path().string());
  if (options) {
    range_ = ExportRange(page_.GetCheckedRadioButton(allPages, selectedOnly) - allPages);
    settings.set(settingsKey, "Format", std::int64_t(filter().format().id));
    if (hasSelection_)
      settings.set(settingsKey, "SelectedOnly", std::int64_t(range_ == ExportRange::selection));
  }
  (void)settings.save();
  return true;
}
