#include "module/filters/OfficeExportDialog.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/WFilterManager.h"
#include "names/dialogs/OfficeExport.h"
#include "names/texts/exchange.h"
#include "names/texts/files.h"
#include "windows/controls/CComboBox.h"

namespace {

using enum dialogs::OfficeExport::Control;

constexpr int formats[] = {filters::pngId, filters::emfId, filters::svgId, filters::bmpId};
constexpr std::int32_t resolutions[] = {96, 150, 300, 600};
constexpr int usualResolution = 1;

std::int32_t pixelsOf(std::int64_t length, std::int32_t dotsPerInch) {
  return std::int32_t(std::max<std::int64_t>(1, length * dotsPerInch / unitsPerInch));
}

}  // namespace

WFltOfficeExportDlg::WFltOfficeExportDlg(const Rect& page, const Rect& selected)
    : CDialog(dialogs::officeExport), page_(page), selection_(selected) {}

const MessageMap& WFltOfficeExportDlg::GetMessageMap() const {
  using Dialog = WFltOfficeExportDlg;
  static const auto map = MessageMapOf<Dialog>(CDialog::GetMessageMap())
                              .control(CBN_SELCHANGE, formatList, &Dialog::follow)
                              .control(CBN_SELCHANGE, resolutionList, &Dialog::follow)
                              .command(wholePage, &Dialog::follow)
                              .command(selectedOnly, &Dialog::follow);
  return map;
}

bool WFltOfficeExportDlg::OnInitDialog() {
  auto& kinds = *GetDlgItem<CComboBox>(formatList);
  for (const int id : formats) kinds.AddString(loadString("office.format-" + std::to_string(id)));
  kinds.SetCurSel(0);
  auto& uses = *GetDlgItem<CComboBox>(resolutionList);
  for (const int dots : resolutions)
    uses.AddString(loadString("office.dots-" + std::to_string(dots)));
  uses.SetCurSel(usualResolution);
  enableItem(selectedOnly, !selection_.isEmpty());
  CheckRadioButton(wholePage, selectedOnly, selection_.isEmpty() ? wholePage : selectedOnly);
  follow();
  return CDialog::OnInitDialog();
}

void WFltOfficeExportDlg::follow() {
  filter = WFilterManager::instance().find(formats[GetDlgItem<CComboBox>(formatList)->GetCurSel()]);
  options = filter->options();
  range = IsDlgButtonChecked(selectedOnly) ? ExportRange::selection : ExportRange::currentPage;
  const bool hasPixels = filter->format().nature == filters::Format::Nature::picture;
  const bool mayBeTransparent = options->GetTypeInfo().find("Transparent") != nullptr;
  enableItem(resolutionList, hasPixels);
  enableItem(transparent, mayBeTransparent);
  if (!hasPixels) return SetDlgItemText(sizeLabel, loadString(texts::officeAnySize));

  const Rect& area = range == ExportRange::selection ? selection_ : page_;
  const std::int32_t dots = resolutions[GetDlgItem<CComboBox>(resolutionList)->GetCurSel()];
  const std::int32_t width = pixelsOf(area.width(), dots);
  const std::int32_t height = pixelsOf(area.height(), dots);
  com::put(*options, "Resolution", dots);
  com::put(*options, "Width", width);
  com::put(*options, "Height", height);
  if (mayBeTransparent) com::put(*options, "Transparent", IsDlgButtonChecked(transparent) != 0);
  SetDlgItemText(sizeLabel, filled(loadString(texts::filePixels),
                                   {std::to_string(width), std::to_string(height)}));
}

void WFltOfficeExportDlg::OnOK() {
  follow();
  CDialog::OnOK();
}
