#include "module/states/DimensionDialog.h"

#include "base/Text.h"
#include "base/Units.h"
#include "names/dialogs/Callout.h"
#include "names/dialogs/Dimension.h"
#include "windows/controls/CComboBox.h"

namespace {

using document::DimensionRecipe;

using enum dialogs::Dimension::Control;
constexpr int firstPlace = above;
constexpr int lastPlace = below;

constexpr std::pair<int, bool DimensionRecipe::*> switches[] = {
    {follows, &DimensionRecipe::isDynamic},    {103, &DimensionRecipe::showsUnits},
    {104, &DimensionRecipe::showsLeadingZero}, {105, &DimensionRecipe::isTextCentred},
    {106, &DimensionRecipe::isTextHorizontal}, {107, &DimensionRecipe::hasBalloon},
};

}  // namespace

DimensionDialog::DimensionDialog(DimensionRecipe shown, std::optional<std::string> says)
    : CDialog(shown.kind == DimensionRecipe::Kind::leader ? dialogs::callout : dialogs::dimension),
      recipe(std::move(shown)),
      words(std::move(says)) {}

const MessageMap& DimensionDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<DimensionDialog>(CDialog::GetMessageMap())
                              .command(follows, &DimensionDialog::OnFollows);
  return map;
}

bool DimensionDialog::OnInitDialog() {
  SetDlgItemText(wordsBox, words.value_or(""));
  enableItem(wordsBox, words.has_value());
  for (const auto& [control, value] : switches) {
    if (GetDlgItem(control)) CheckDlgButton(control, recipe.*value);
  }
  if (isCallout()) return CDialog::OnInitDialog();

  CheckRadioButton(firstPlace, lastPlace, firstPlace + int(recipe.textPlace));
  const bool isAngle = recipe.kind == DimensionRecipe::Kind::angular;
  // An angle is always told with its sign.
  if (isAngle) CheckDlgButton(showsUnits, true);
  enableItem(showsUnits, !isAngle);
  auto& box = *GetDlgItem<CComboBox>(unitBox);
  for (const Unit unit : isAngle ? std::vector{Unit::degree} : units::lengths()) {
    const int place = box.AddString(units::name(unit, units::Form::full));
    if (isAngle || int(unit) == recipe.units) box.SetCurSel(place);
  }
  // New dimensions are in the unit of the rulers.
  enableItem(unitBox, words && !isAngle);
  enableItem(follows, words.has_value());
  OnFollows();
  return CDialog::OnInitDialog();
}

void DimensionDialog::OnFollows() {
  enableItem(wordsBox, !IsDlgButtonChecked(follows));
}

void DimensionDialog::OnOK() {
  for (const auto& [control, value] : switches) {
    const CWnd* const box = GetDlgItem(control);
    if (box && box->IsWindowEnabled()) recipe.*value = IsDlgButtonChecked(control);
  }
  // Without any text there would be nothing to click on.
  if (const std::string typed = GetDlgItemText(wordsBox); words && !trimmed(typed).empty())
    words = typed;
  if (!isCallout()) {
    recipe.textPlace =
        DimensionRecipe::TextPlace(GetCheckedRadioButton(firstPlace, lastPlace) - firstPlace);
    const int unit = GetDlgItem<CComboBox>(unitBox)->GetCurSel();
    if (unit >= 0 && recipe.kind != DimensionRecipe::Kind::angular)
      recipe.units = int(units::lengths()[unit]);
  }
  CDialog::OnOK();
}
