#include "module/docview/PageDialogs.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "document/PageTree.h"
#include "document/PaperTypes.h"
#include "module/app/Messages.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"

namespace {

constexpr int boxFirst = 31;
constexpr int boxLast = 36;
constexpr int radioBefore = 34;
constexpr int radioAfter = 35;
constexpr int range = 34;
constexpr int paperList = 39;
constexpr int boxWidth = 40;
constexpr int boxHeight = 41;
constexpr int portrait = 46;
constexpr int landscape = 47;

constexpr double largestSide = 457'200'000;

void showNumber(CDialog& dialog, int control, int lowest, int highest, int value) {
  const NumberFormat format{.range = {double(lowest), double(highest)}, .unit = Unit::integer};
  dialog.GetDlgItem<WNumbox>(control)->Initialize(format, value);
}

int number(const CDialog& dialog, int control) {
  return int(std::lround(dialog.GetDlgItem<WNumbox>(control)->GetValue()));
}

}  // namespace

bool WGotoPageDialog::OnInitDialog() {
  showNumber(*this, boxLast, 1, pages_, page);
  return CDialog::OnInitDialog();
}

void WGotoPageDialog::OnOK() {
  page = number(*this, boxLast);
  CDialog::OnOK();
}

void WRenamePageDialog::DoDataExchange(CDataExchange& dx) {
  DDX_Text(dx, boxFirst, name);
  DDV_MaxChars(dx, boxFirst, name, 32);
}

const MessageMap& WDeletePageDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<WDeletePageDialog>(CDialog::GetMessageMap())
                              .command(range, &WDeletePageDialog::OnRange)
                              .control(NBN_CHANGE, boxFirst, &WDeletePageDialog::fitRanges)
                              .control(NBN_CHANGE, boxLast, &WDeletePageDialog::fitRanges);
  return map;
}

bool WDeletePageDialog::OnInitDialog() {
  showNumber(*this, boxFirst, 1, pages_, first);
  showNumber(*this, boxLast, first, pages_, last);
  enableItem(range, pages_ > 2);
  CheckDlgButton(range, last > first);
  enableItem(boxLast, last > first);
  return CDialog::OnInitDialog();
}

void WDeletePageDialog::OnRange() {
  enableItem(boxLast, IsDlgButtonChecked(range));
  fitRanges();
}

void WDeletePageDialog::fitRanges() {
  const bool isRange = IsDlgButtonChecked(range);
  first = number(*this, boxFirst);
  last = isRange ? std::max(first, number(*this, boxLast)) : first;
  showNumber(*this, boxFirst, 1, isRange ? last : pages_, first);
  showNumber(*this, boxLast, first, pages_, last);
}

void WDeletePageDialog::OnOK() {
  fitRanges();
  if (last - first + 1 < pages_) return CDialog::OnOK();
  ShowWarningText(loadString(29216));
}

const MessageMap& WResizePageDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<WResizePageDialog>(CDialog::GetMessageMap())
                              .control(NBN_CHANGE, boxWidth, &WResizePageDialog::OnSize)
                              .control(NBN_CHANGE, boxHeight, &WResizePageDialog::OnSize)
                              .control(CBN_SELENDOK, paperList, &WResizePageDialog::OnPaper)
                              .command(portrait, &WResizePageDialog::OnPortrait)
                              .command(landscape, &WResizePageDialog::OnLandscape);
  return map;
}

bool WResizePageDialog::OnInitDialog() {
  auto& papers = *GetDlgItem<CComboBox>(paperList);
  papers.AddString(loadString("bar.own-size"));
  for (const document::PaperType& paper : document::paperTypes()) {
    papers.AddString(std::string(paper.name));
  }
  const NumberFormat format{
      .range = {unitsPerMillimetre, largestSide}, .unit = unit_, .units = units::lengths()};
  GetDlgItem<WNumbox>(boxWidth)->Initialize(format, width);
  GetDlgItem<WNumbox>(boxHeight)->Initialize(format, height);
  showPaper();
  return CDialog::OnInitDialog();
}

void WResizePageDialog::takeSize() {
  width = toUnit(GetDlgItem<WNumbox>(boxWidth)->GetValue());
  height = toUnit(GetDlgItem<WNumbox>(boxHeight)->GetValue());
}

void WResizePageDialog::showPaper() {
  const document::PaperType* paper = document::paperOfSize(width, height);
  const int place = paper ? int(paper - document::paperTypes().data()) + 1 : 0;
  GetDlgItem<CComboBox>(paperList)->SetCurSel(place);
  CheckRadioButton(portrait, landscape, width > height ? landscape : portrait);
}

void WResizePageDialog::OnSize() {
  takeSize();
  showPaper();
}

void WResizePageDialog::OnPaper() {
  const int place = GetDlgItem<CComboBox>(paperList)->GetCurSel();
  if (place <= 0) return;
  const document::PaperType& paper = document::paperTypes()[place - 1];
  const bool isLandscape = width > height;
  GetDlgItem<WNumbox>(boxWidth)->SetValue(isLandscape ? paper.height : paper.width);
  GetDlgItem<WNumbox>(boxHeight)->SetValue(isLandscape ? paper.width : paper.height);
  takeSize();
}

void WResizePageDialog::turn(bool isLandscape) {
  if ((width > height) == isLandscape) return;
  GetDlgItem<WNumbox>(boxWidth)->SetValue(height);
  GetDlgItem<WNumbox>(boxHeight)->SetValue(width);
  takeSize();
}

void WResizePageDialog::OnPortrait() {
  turn(false);
}

void WResizePageDialog::OnLandscape() {
  turn(true);
}

void WResizePageDialog::OnOK() {
  takeSize();
  CDialog::OnOK();
}

bool WInsertPageDialog::OnInitDialog() {
  showNumber(*this, boxFirst, 1, document::mostPages - pages_, count);
  showNumber(*this, boxLast, 1, pages_, page);
  CheckRadioButton(radioBefore, radioAfter, before ? radioBefore : radioAfter);
  return WResizePageDialog::OnInitDialog();
}

void WInsertPageDialog::OnOK() {
  count = number(*this, boxFirst);
  page = number(*this, boxLast);
  before = GetCheckedRadioButton(radioBefore, radioAfter) == radioBefore;
  WResizePageDialog::OnOK();
}
