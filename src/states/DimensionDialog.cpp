/*
 * Edits one dimension, several at once, or the settings for new ones. OnInitDialog shows the
 * values of `recipe` and leaves a control undecided where the several differ. OnOK turns the
 * decided controls into a list of small changes, which applyTo then plays onto any recipe. So a
 * caller can apply one answer to many recipes without levelling what was left open.
 */
#include "module/states/DimensionDialog.h"

#include "base/Text.h"
#include "base/Units.h"
#include "names/dialogs/Callout.h"
#include "names/dialogs/Dimension.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"

namespace {

using document::DimensionRecipe;

using enum dialogs::Dimension::Control;
// The radio buttons need consecutive ids in the order of TextPlace, as places are reckoned from
// the distance to the first.
constexpr int firstPlace = above;
constexpr int lastPlace = below;

constexpr std::pair<int, bool DimensionRecipe::*> switches[] = {
    {follows, &DimensionRecipe::isDynamic},    {103, &DimensionRecipe::showsUnits},
    {104, &DimensionRecipe::showsLeadingZero}, {105, &DimensionRecipe::isTextCentred},
    {106, &DimensionRecipe::isTextHorizontal}, {107, &DimensionRecipe::hasBalloon},
};

}  // namespace

DimensionDialog::DimensionDialog(DimensionRecipe shown, std::optional<std::string> says,
                                 Recipes several)
    : CDialog(shown.kind == DimensionRecipe::Kind::leader ? dialogs::callout : dialogs::dimension),
      recipe(std::move(shown)),
      words(std::move(says)),
      several_(std::move(several)) {}

// Changes nothing before OnOK has filled the list.
void DimensionDialog::applyTo(DimensionRecipe& one) const {
  for (const auto& choice : choices_) choice(one);
}

template <class Value>
bool DimensionDialog::differIn(Value DimensionRecipe::*value) const {
  // False when there are no several, so a single recipe shows its own values.
  return std::ranges::any_of(
      several_, [&](const DimensionRecipe& each) { return each.*value != recipe.*value; });
}

const MessageMap& DimensionDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<DimensionDialog>(CDialog::GetMessageMap())
                              .command(follows, &DimensionDialog::OnFollows);
  return map;
}

bool DimensionDialog::OnInitDialog() {
  SetDlgItemText(wordsBox, words.value_or(""));
  enableItem(wordsBox, words.has_value());
  for (const auto& [control, value] : switches) {
    // Both dialogs share this table, and a control that one of them lacks is skipped. The third
    // state marks a value that differs.
    if (GetDlgItem(control))
      CheckDlgButton(control, differIn(value) ? BST_INDETERMINATE : int(recipe.*value));
  }
  // What follows belongs to dimensions; a callout has neither text places nor units here.
  if (isCallout()) return CDialog::OnInitDialog();

  if (!differIn(&DimensionRecipe::textPlace))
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
  // No unit is selected while they differ, and OnOK takes the -1 as no choice.
  if (!isAngle && differIn(&DimensionRecipe::units)) box.SetCurSel(-1);
  // New dimensions are in the unit of the rulers.
  enableItem(unitBox, (words || !several_.empty()) && !isAngle);
  enableItem(follows, words.has_value());
  // Run once by hand, as it otherwise comes only with a click: the words can't be typed while they
  // follow the measure.
  OnFollows();
  return CDialog::OnInitDialog();
}

void DimensionDialog::OnFollows() {
  enableItem(wordsBox, !IsDlgButtonChecked(follows));
}

void DimensionDialog::OnOK() {
  const auto choose = [&](auto value, auto chosen) {
    // Copies the member and its value, since the change is run after this function's locals are
    // gone.
    choices_.push_back([=](DimensionRecipe& one) { one.*value = chosen; });
  };
  for (const auto& [control, value] : switches) {
    const CWnd* const box = GetDlgItem(control);
    const int check = IsDlgButtonChecked(control);
    // Greyed boxes record nothing, so the units tick that was forced for an angle is not written
    // to any recipe.
    if (box && box->IsWindowEnabled() && check != BST_INDETERMINATE)
      choose(value, check == BST_CHECKED);
  }
  // Without any text there would be nothing to click on.
  if (const std::string typed = GetDlgItemText(wordsBox); words && !trimmed(typed).empty())
    words = typed;
  if (!isCallout()) {
    // Zero means that no button is chosen, and the places stay as they are. The third button gives
    // 2, the third TextPlace.
    if (const int place = GetCheckedRadioButton(firstPlace, lastPlace))
      choose(&DimensionRecipe::textPlace, DimensionRecipe::TextPlace(place - firstPlace));
    const int unit = GetDlgItem<CComboBox>(unitBox)->GetCurSel();
    // The position in the box is used as an index into units::lengths(), so the box must keep the
    // order in which it was filled.
    if (unit >= 0 && recipe.kind != DimensionRecipe::Kind::angular)
      choose(&DimensionRecipe::units, int(units::lengths()[unit]));
  }
  // The dialog's own recipe gets the same changes, so `recipe` holds the answer for a caller with
  // a single one.
  applyTo(recipe);
  CDialog::OnOK();
}
