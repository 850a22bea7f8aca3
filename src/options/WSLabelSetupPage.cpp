// Pages that are printed as labels, many on a sheet.

#include "base/Strings.h"
#include "base/Text.h"
#include "module/options/Pages.h"
#include "module/options/WPageInfo.h"
#include "names/dialogs/LabelsPage.h"
#include "names/texts/options.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"

namespace {

using enum dialogs::LabelsPage::Control;

constexpr int boxes[] = {width, height, columns, rows, gapAcross, gapDown};

constexpr std::int32_t tenth = unitsPerMillimetre / 10;
constexpr std::int32_t thousandth = unitsPerInch / 1000;
constexpr double largestSide = 457'200'000, largestGap = 100 * unitsPerMillimetre;
constexpr int mostInLine = 99;

struct Sheet {
  const char* paper;
  Unit unit;
  std::int32_t width, height;
  LabelInfo labels;
};
/// What shops have.
constexpr Sheet sheets[] = {
    {"A4", Unit::millimetre, 2100 * tenth, 1485 * tenth, {1, 2}},
    {"A4", Unit::millimetre, 1050 * tenth, 1485 * tenth, {2, 2}},
    {"A4", Unit::millimetre, 991 * tenth, 677 * tenth, {2, 4, 25 * tenth}},
    {"A4", Unit::millimetre, 991 * tenth, 570 * tenth, {2, 5, 25 * tenth}},
    {"A4", Unit::millimetre, 991 * tenth, 381 * tenth, {2, 7, 25 * tenth}},
    {"A4", Unit::millimetre, 991 * tenth, 339 * tenth, {2, 8, 25 * tenth}},
    {"A4", Unit::millimetre, 635 * tenth, 381 * tenth, {3, 7, 25 * tenth}},
    {"A4", Unit::millimetre, 700 * tenth, 370 * tenth, {3, 8}},
    {"A4", Unit::millimetre, 457 * tenth, 212 * tenth, {4, 12, 25 * tenth}},
    {"A4", Unit::millimetre, 381 * tenth, 212 * tenth, {5, 13, 25 * tenth}},
    {"Letter", Unit::inch, 4000 * thousandth, 3333 * thousandth, {2, 3, 188 * thousandth}},
    {"Letter", Unit::inch, 4000 * thousandth, 2000 * thousandth, {2, 5, 188 * thousandth}},
    {"Letter", Unit::inch, 4000 * thousandth, 1000 * thousandth, {2, 10, 188 * thousandth}},
    {"Letter", Unit::inch, 2625 * thousandth, 1000 * thousandth, {3, 10, 125 * thousandth}},
    {"Letter", Unit::inch, 1750 * thousandth, 500 * thousandth, {4, 20, 300 * thousandth}},
};

std::string nameOf(const Sheet& sheet) {
  const units::Format bare{.decimals = 3, .withName = false};
  return filled(loadString(texts::sheetOfLabels),
                {sheet.paper, std::to_string(sheet.labels.columns * sheet.labels.rows),
                 units::format(sheet.width, sheet.unit, bare),
                 units::format(sheet.height, sheet.unit, {.decimals = 3})});
}

class WSLabelSetupPage : public WSPageInfoPageBase {
 public:
  WSLabelSetupPage() : WSPageInfoPageBase(dialogs::labelsPage) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = [this] {
      MessageMapOf<WSLabelSetupPage> map(WSPageInfoPageBase::GetMessageMap());
      for (const int box : boxes) map.control(NBN_CHANGE, box, &WSLabelSetupPage::OnMeasure);
      return map.command(on, &WSLabelSetupPage::OnSwitch)
          .control(CBN_SELENDOK, sheet, &WSLabelSetupPage::OnSheet);
    }();
    return map;
  }

  bool OnInitDialog() override {
    const bool focusToFirst = WSPageInfoPageBase::OnInitDialog();
    CComboBox& choice = *GetDlgItem<CComboBox>(sheet);
    choice.AddString(loadString(texts::ownSheetOfLabels));
    for (const Sheet& each : sheets) choice.AddString(nameOf(each));
    return focusToFirst;
  }

  bool OnSetActive() override {
    const WPageInfo& info = GetPageInfo();
    CheckDlgButton(on, info.isForLabels());
    show({"", {}, info.setup.width, info.setup.height, info.labels});
    OnSwitch();
    return WSPageInfoPageBase::OnSetActive();
  }

  bool OnKillActive() override {
    if (!WSPageInfoPageBase::OnKillActive()) return false;
    WPageInfo& info = GetPageInfo();
    if (IsDlgButtonChecked(on)) {
      const Sheet wanted = shown();
      info.setup.width = wanted.width;
      info.setup.height = wanted.height;
      info.labels = wanted.labels;
      info.setup.hasFacingPages = false;
    }
    if (info.isForLabels() != IsDlgButtonChecked(on)) info.setForLabels(IsDlgButtonChecked(on));
    return true;
  }

 private:
  void show(const Sheet& wanted) {
    const auto showLength = [this](int control, units::Range range, double value) {
      GetDlgItem<WNumbox>(control)->Initialize(
          {.range = range, .unit = GetPageInfo().setup.horizontalUnits, .units = units::lengths()},
          value);
    };
    const auto showCount = [this](int control, int value) {
      GetDlgItem<WNumbox>(control)->Initialize({.range = {0, mostInLine}, .unit = Unit::integer},
                                               value);
    };
    showLength(width, {unitsPerMillimetre, largestSide}, wanted.width);
    showLength(height, {unitsPerMillimetre, largestSide}, wanted.height);
    showCount(columns, wanted.labels.columns);
    showCount(rows, wanted.labels.rows);
    showLength(gapAcross, {0, largestGap}, wanted.labels.gapAcross);
    showLength(gapDown, {0, largestGap}, wanted.labels.gapDown);
    OnMeasure();
  }

  Sheet shown() const {
    const auto read = [this](int control) {
      return toUnit(GetDlgItem<WNumbox>(control)->GetValue());
    };
    return {"",
            {},
            read(width),
            read(height),
            {read(columns), read(rows), read(gapAcross), read(gapDown)}};
  }

  void OnSwitch() {
    enableItem(sheet, IsDlgButtonChecked(on));
    for (const int box : boxes) enableItem(box, IsDlgButtonChecked(on));
  }

  void OnSheet() {
    const int chosen = GetDlgItem<CComboBox>(sheet)->GetCurSel();
    if (chosen > 0) show(sheets[chosen - 1]);
  }

  /// Tells which of the known sheets it is.
  void OnMeasure() {
    const Sheet now = shown();
    const auto same = std::ranges::find_if(sheets, [&now](const Sheet& each) {
      return each.width == now.width && each.height == now.height && each.labels == now.labels;
    });
    GetDlgItem<CComboBox>(sheet)->SetCurSel(
        same == std::end(sheets) ? 0 : int(same - std::begin(sheets)) + 1);
  }
};

}  // namespace

options::Page options::makeLabelsPage() {
  return std::make_unique<WSLabelSetupPage>();
}
