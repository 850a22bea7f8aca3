/*
 * Lets the user edit one layer or several and collects the differences in changes, without
 * touching the layers itself. OnInitDialog fills the controls from the first layer and from what
 * all have in common, enableControls keeps apart the controls that exclude each other, and OnOK
 * compares the controls with the layers once more before it closes. The table of switches joins a
 * check box to the flag it shows and to the field it fills, so that filling and reading back
 * follow the same rows.
 */
#include "module/docview/LayerDialog.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/LayerData.h"
#include "document/PageTree.h"
#include "document/ZAdadTransDoc.h"
#include "module/app/Messages.h"
#include "module/controls/DialogItems.h"
#include "names/commands.h"
#include "names/dialogs/LayerProperties.h"
#include "names/texts/editing.h"
#include "panels/ColourDialog.h"
#include "panels/Swatch.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListBox.h"

using document::Node;
using document::PathType;

namespace {

using enum dialogs::LayerProperties::Control;
// A limit for typing, not for names that exist: a name of 40 letters raises the limit of the box
// to 40, one of 10 leaves it at 32.
constexpr int longestName = 32;

// The field is optional: as long as it is empty, that property was not changed by the user.
struct Switch {
  int box;
  bool (*isOn)(const Node& layer);
  std::optional<bool> IDrawLayerEditData::*change;
};

constexpr Switch switches[] = {
    {visible, [](const Node& layer) { return layer.flags.isVisibleItself; },
     &IDrawLayerEditData::isVisible},
    {printable, [](const Node& layer) { return layer.flags.isPrintableItself; },
     &IDrawLayerEditData::isPrintable},
    {editable, [](const Node& layer) { return !layer.flags.isLockedItself; },
     &IDrawLayerEditData::isEditable},
    {overridesColours, [](const Node& layer) { return layer.details->layer->overridesColours; },
     &IDrawLayerEditData::overridesColour},
    {master, [](const Node& layer) { return layer.flags.master; }, &IDrawLayerEditData::isMaster},
};

}  // namespace

LayerPropertiesDialog::LayerPropertiesDialog(document::Nodes layers)
    : WTrackingDlg(dialogs::layerProperties) {
  // The layers are kept in changes itself, where the members read them and from where the command
  // gets them along with the edits.
  changes.layers = std::move(layers);
}

const MessageMap& LayerPropertiesDialog::GetMessageMap() const {
  // Built once, at the first call. The page limit, the master box and the name all lead to
  // enableControls, since a change to one can lock the others.
  static const auto map = MessageMapOf<LayerPropertiesDialog>(WTrackingDlg::GetMessageMap())
                              .command(thisPageOnly, &LayerPropertiesDialog::enableControls)
                              .command(master, &LayerPropertiesDialog::enableControls)
                              .control(EN_CHANGE, nameBox, &LayerPropertiesDialog::enableControls)
                              .command(colourButton, &LayerPropertiesDialog::OnColour)
                              .command(setUp, &LayerPropertiesDialog::OnSetUp);
  return map;
}

std::vector<const Node*> LayerPropertiesDialog::layers() const {
  std::vector<const Node*> nodes;
  for (const WNodeHandle& layer : changes.layers) {
    // Looked up at each call and not stored, because the command that OnSetUp sends may change the
    // document while the dialog is open.
    nodes.push_back(layer.GetDocument()->version().find(layer.GetStaticID()));
  }
  return nodes;
}

int LayerPropertiesDialog::stateOf(int box) const {
  // The box has to be one from the table, as the search result is used untested. Of three layers,
  // none with the flag gives unchecked, three give checked, and one or two give mixed.
  const auto isOn = std::ranges::find(switches, box, &Switch::box)->isOn;
  const auto on = std::ranges::count_if(layers(), [&](const Node* layer) { return isOn(*layer); });
  return on == 0                            ? BST_UNCHECKED
         : on == std::ssize(changes.layers) ? BST_CHECKED
                                            : BST_INDETERMINATE;
}

bool LayerPropertiesDialog::holds(PathType kind) const {
  return std::ranges::count(changes.layers, kind, &WNodeHandle::GetPathType) > 0;
}

// With several layers the box holds a placeholder, which must not pass for a name. Spaces at the
// ends do not count as a change.
bool LayerPropertiesDialog::isRenamed() const {
  return changes.layers.size() == 1 &&
         trimmed(GetDlgItemText(nameBox)) != changes.layers.front().GetName();
}

bool LayerPropertiesDialog::OnInitDialog() {
  const Node& first = *layers().front();
  const bool isOne = changes.layers.size() == 1;
  SetWindowText(isOne ? filled(loadString(texts::settingsOfLayer), {first.name()})
                      : loadString(texts::settingsOfSeveralLayers));
  // A longer name may have come from another program.
  GetDlgItem<CEdit>(nameBox)->LimitText(std::max<int>(longestName, first.name().size()));
  SetDlgItemText(nameBox, isOne ? first.name() : loadString(texts::severalLayers));
  // A box gets its third state only if it starts out mixed; the user can then go back to leaving
  // the layers as they differ. The others just switch between on and off.
  for (const Switch& each : switches) {
    CheckDlgButton(each.box, stateOf(each.box));
    SetDlgCheckboxThreeState(*this, each.box, stateOf(each.box) == BST_INDETERMINATE);
  }
  GetDlgItem<CButton>(colourButton)->SetBitmap(swatches::ofColour(first.details->layer->colour));
  // The grid and the guides do not override colours, and when one of them is edited alone it gets
  // a button for its own options.
  const bool isHelp = holds(PathType::gridLayer) || holds(PathType::guidesLayer);
  enableItem(printable, !holds(PathType::gridLayer));
  enableItem(editable, !holds(PathType::gridLayer));
  enableItem(overridesColours, !isHelp);
  showItem(setUp, isOne && isHelp);
  enableControls();
  return WTrackingDlg::OnInitDialog();
}

// Names, and being on every page, are the same for all pages.
void LayerPropertiesDialog::enableControls() {
  const bool areOrdinary =
      std::ranges::all_of(layers(), [](const Node* layer) { return isOrdinaryLayer(*layer); });
  const bool isForAll = areOrdinary && !IsDlgButtonChecked(thisPageOnly);
  enableItem(nameBox, isForAll && changes.layers.size() == 1);
  enableItem(nameLabel, isForAll && changes.layers.size() == 1);
  enableItem(master, isForAll);
  // Works against the lines above: a limit to this page locks name and master, and a changed name
  // or master locks the limit. Typing the old name again, or setting master back, frees it.
  enableItem(thisPageOnly, !isRenamed() && IsDlgButtonChecked(master) == stateOf(master));
}

void LayerPropertiesDialog::OnColour() {
  // Starts with the colour picked earlier in this dialog, or else that of the first layer. If the
  // user picks none, the field stays empty and layers of different colours keep theirs.
  ColourDialog dialog(changes.colour.value_or(layers().front()->details->layer->colour));
  if (dialog.DoModal() != IDOK) return;
  changes.colour = dialog.colour;
  GetDlgItem<CButton>(colourButton)->SetBitmap(swatches::ofColour(dialog.colour));
}

void LayerPropertiesDialog::OnSetUp() {
  // Sent, not posted: the call returns when the options command is done. Visibility is then read
  // again, as that command may have changed it.
  AfxGetMainWnd()->SendMessage(
      WM_COMMAND, holds(PathType::gridLayer) ? cmd::gridOptions : cmd::guidelineOptions);
  CheckDlgButton(visible, stateOf(visible));
}

void LayerPropertiesDialog::OnOK() {
  // An earlier OK may have been refused after the name was stored. Without the reset, that name
  // would go out even if the user has typed the old one again.
  changes.name.reset();
  if (isRenamed()) {
    changes.name = trimmed(GetDlgItemText(nameBox));
    const document::Version& version = changes.layers.front().GetDocument()->version();
    if (const Result allowed = checkLayerName(version, *layers().front(), *changes.name);
        !allowed) {
      ShowWarningText(allowed.reason());
      GetDlgItem<CEdit>(nameBox)->SetFocus();
      GetDlgItem<CEdit>(nameBox)->SetSel({0, int(GetDlgItemText(nameBox).size())});
      // The dialog stays open, with the refused name selected for retyping.
      return;
    }
  }
  for (const Switch& each : switches) {
    const int state = GetDlgCheckState(*this, each.box);
    // Boxes left mixed or as they were fill no field. With one of two layers visible the box
    // starts mixed: checking it makes isVisible true for both, leaving it alone changes neither.
    if (state != BST_INDETERMINATE && state != stateOf(each.box)) {
      changes.*each.change = state == BST_CHECKED;
    }
  }
  changes.onThisPageOnly = IsDlgButtonChecked(thisPageOnly);
  WTrackingDlg::OnOK();
}
