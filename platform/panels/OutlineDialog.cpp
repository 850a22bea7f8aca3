#include "panels/OutlineDialog.h"

#include "base/Strings.h"
#include "fills/Library.h"
#include "panels/OutlineSamples.h"
#include "panels/Swatch.h"
#include "panels/ColourDialog.h"
#include "panels/ColourNames.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"

namespace {

using fills::Outline;

constexpr int widthBox = 100;
constexpr int colourList = 101;
constexpr int styleList = 102;
constexpr int startList = 103;
constexpr int endList = 104;
constexpr int cornerList = 105;
constexpr int capList = 106;
constexpr int behindFill = 107;
constexpr int growsWithObject = 108;

void fill(CComboBox& list, const std::vector<CBitmap>& samples, int chosen) {
  for (const CBitmap& sample : samples) list.SetItemBitmap(list.AddString(""), sample);
  list.SetCurSel(chosen);
}

void fill(CComboBox& list, std::initializer_list<const char*> names, int chosen) {
  for (const char* name : names) list.AddString(loadString(name));
  list.SetCurSel(chosen);
}

}  // namespace

const MessageMap& OutlineDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<OutlineDialog>(CDialog::GetMessageMap())
                              .control(CBN_SELENDOK, colourList, &OutlineDialog::OnColour);
  return map;
}

bool OutlineDialog::OnInitDialog() {
  const fills::Library& library = fills::Library::ofProgram();
  GetDlgItem<WNumbox>(widthBox)->Initialize(
      {.range = {0, 10.0 * unitsPerInch}, .unit = unit_, .units = units::lengths()}, outline.width);
  auto& colours = *GetDlgItem<CComboBox>(colourList);
  colours.AddString(panels::nameOf(outline.colour));
  colours.SetItemBitmap(0, swatches::ofOutline(outline));
  colours.AddString(loadString("colour.other"));
  colours.SetCurSel(0);
  fill(*GetDlgItem<CComboBox>(styleList), outline_samples::ofStyles(), library.styleOf(outline));
  fill(*GetDlgItem<CComboBox>(startList), outline_samples::ofArrows(&Outline::startArrow),
       library.numberOf(outline.startArrow));
  fill(*GetDlgItem<CComboBox>(endList), outline_samples::ofArrows(&Outline::endArrow),
       library.numberOf(outline.endArrow));
  fill(*GetDlgItem<CComboBox>(cornerList), {"outline.mitred", "outline.round", "outline.bevelled"},
       int(outline.join));
  fill(*GetDlgItem<CComboBox>(capList), {"outline.flat", "outline.round", "outline.square"},
       int(outline.cap));
  CheckDlgButton(behindFill, outline.behindFill);
  CheckDlgButton(growsWithObject, outline.scalesWithObject);
  return CDialog::OnInitDialog();
}

void OutlineDialog::OnColour() {
  auto& colours = *GetDlgItem<CComboBox>(colourList);
  if (colours.GetCurSel() != 1) return;
  colours.SetCurSel(0);
  ColourDialog dialog(outline.colour);
  if (dialog.DoModal() != IDOK) return;
  outline.colour = dialog.colour;
  changes.add(WOutlineFlags::colour);
  colours.DeleteString(0);
  colours.InsertString(0, panels::nameOf(outline.colour));
  colours.SetItemBitmap(0, swatches::ofOutline(outline));
  colours.SetCurSel(0);
}

void OutlineDialog::OnOK() {
  const fills::Library& library = fills::Library::ofProgram();
  const Outline before = outline;
  const auto chosen = [this](int list) { return GetDlgItem<CComboBox>(list)->GetCurSel(); };
  outline.width = toUnit(GetDlgItem<WNumbox>(widthBox)->GetValue());
  if (const int style = chosen(styleList); style >= 0 && style != library.styleOf(before)) {
    fills::Library::ofProgram().standardStyles()[style].applyTo(outline);
    changes.add(WOutlineFlags::type | WOutlineFlags::dashes | WOutlineFlags::dotLength);
  }
  outline.startArrow = library.arrowhead(chosen(startList));
  outline.endArrow = library.arrowhead(chosen(endList));
  outline.join = geometry::Join(chosen(cornerList));
  outline.cap = geometry::Cap(chosen(capList));
  outline.behindFill = IsDlgButtonChecked(behindFill);
  outline.scalesWithObject = IsDlgButtonChecked(growsWithObject);

  const auto note = [this](bool isChanged, std::uint32_t part) {
    if (isChanged) changes.add(part);
  };
  note(outline.width != before.width, WOutlineFlags::width);
  note(outline.startArrow != before.startArrow, WOutlineFlags::startArrow);
  note(outline.endArrow != before.endArrow, WOutlineFlags::endArrow);
  note(outline.join != before.join, WOutlineFlags::join);
  note(outline.cap != before.cap, WOutlineFlags::caps);
  note(outline.behindFill != before.behindFill, WOutlineFlags::behindFill);
  note(outline.scalesWithObject != before.scalesWithObject, WOutlineFlags::scaleWithObject);
  CDialog::OnOK();
}
