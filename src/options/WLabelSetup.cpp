/*
 * Edits one label sheet in memory while showing it in number boxes and a preview. A change in a
 * box is read into the label, then the switches for equal margins, centring and even gaps adjust
 * the dependent values, and the result goes back to the boxes and the preview. Each switch keeps a
 * copy of the sheet from when it was turned on, from which its values return when it is turned
 * off. OK closes the dialog only if the label is listed unchanged, was just removed, or gets
 * saved.
 */
#include "module/options/WLabelSetup.h"

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/controls/NameDialog.h"
#include "names/dialogs/LabelSetup.h"
#include "names/texts/labels.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"

namespace {

using enum dialogs::LabelSetup::Control;

constexpr double largestLength = 457'200'000;
constexpr int mostInLine = 99;

// These tables pair each box with the member that it edits. Initializing, showing, reading and the
// message map all loop over them, so a new box needs an entry here and is then handled throughout.
constexpr std::pair<int, std::int32_t LabelTemplate::*> sides[] = {
    {width, &LabelTemplate::width}, {height, &LabelTemplate::height}};
constexpr std::pair<int, std::int32_t LabelSheet::*> lengths[] = {
    {left, &LabelSheet::left},           {top, &LabelSheet::top},
    {right, &LabelSheet::right},         {bottom, &LabelSheet::bottom},
    {gapAcross, &LabelSheet::gapAcross}, {gapDown, &LabelSheet::gapDown}};
constexpr std::pair<int, int LabelSheet::*> counts[] = {{columns, &LabelSheet::columns},
                                                        {rows, &LabelSheet::rows}};

/// One of the two directions of a sheet.
struct Line {
  std::int32_t room;
  int count;
  std::int32_t size;
  // References into the label: what the methods set changes the label itself, which has to outlive
  // the line.
  std::int32_t &before, &after, &gap;

  // Shares what labels and gaps leave over between both margins. With room 210, three labels of 60
  // and gaps of 10, 200 are used and each margin becomes 5. If the labels need more than the room,
  // the margins are 0.
  void centre() {
    const std::int64_t used = std::int64_t(count) * size + std::int64_t(count - 1) * gap;
    before = after = std::int32_t(std::max<std::int64_t>(0, (room - used) / 2));
  }
  // Keeps the margins and divides the rest among the gaps, of which there is one fewer than
  // labels. With room 210, margins of 5 and three labels of 60, 20 are free and each gap becomes
  // 10. A single label has no gap, and leaving early avoids dividing by zero.
  void spread() {
    if (count < 2) return;
    const std::int64_t free = std::int64_t(room) - before - after - std::int64_t(count) * size;
    gap = std::int32_t(std::max<std::int64_t>(0, free / (count - 1)));
  }
};

std::array<Line, 2> linesOf(LabelTemplate& label) {
  LabelSheet& sheet = label.sheet;
  return {Line{sheet.width, sheet.columns, label.width, sheet.left, sheet.right, sheet.gapAcross},
          Line{sheet.height, sheet.rows, label.height, sheet.top, sheet.bottom, sheet.gapDown}};
}

}  // namespace

WLabelSetup::WLabelSetup(WLabelTemplates& all, LabelTemplate first, const WPageInfo& pages)
    : CDialog(dialogs::labelSetup), label(std::move(first)), all_(all), pages_(pages) {}

const MessageMap& WLabelSetup::GetMessageMap() const {
  // Built once and shared by all dialogs of this class, so nothing that belongs to one object may
  // go into it.
  static const auto map = [this] {
    MessageMapOf<WLabelSetup> map(CDialog::GetMessageMap());
    const auto followed = [&map](const auto& boxes) {
      for (const auto& [box, member] : boxes) map.control(NBN_CHANGE, box, &WLabelSetup::OnNumber);
    };
    followed(sides);
    followed(lengths);
    followed(counts);
    return map.control(CBN_SELENDOK, own, &WLabelSetup::OnOwn)
        .command(dialogs::LabelSetup::save, [](WLabelSetup& self) { self.save(); })
        .command(removeOwn, &WLabelSetup::OnRemove)
        .command(roundCorners, &WLabelSetup::OnNumber)
        .command(equal, &WLabelSetup::OnEqual)
        .command(centred, &WLabelSetup::OnCentred)
        .command(evenGaps, &WLabelSetup::OnEvenGaps);
  }();
  return map;
}

bool WLabelSetup::OnInitDialog() {
  const NumberFormat length = pages_.lengths(0, largestLength);
  for (const auto& [box, member] : sides) GetDlgItem<WNumbox>(box)->Initialize(length, 0);
  for (const auto& [box, member] : lengths) GetDlgItem<WNumbox>(box)->Initialize(length, 0);
  for (const auto& [box, member] : counts) {
    GetDlgItem<WNumbox>(box)->Initialize({.range = {1, mostInLine}, .unit = Unit::integer}, 1);
  }
  // The preview has to be attached before show() hands it the sheet.
  preview_.SubclassDlgItem(preview, *this);
  showOwn();
  show();
  return CDialog::OnInitDialog();
}

void WLabelSetup::showOwn() {
  CComboBox& list = *GetDlgItem<CComboBox>(own);
  list.ResetContent();
  for (const WLabelTemplates::Maker& maker : all_.makers()) {
    if (maker.name != WLabelTemplates::user()) continue;
    for (const LabelTemplate& each : maker.labels) list.AddString(each.sheet.name);
  }
  const bool isOwn = label.sheet.maker == WLabelTemplates::user();
  // Selects nothing for a label of another maker, and removal is then disabled below.
  list.SetCurSel(isOwn ? list.FindStringExact(label.sheet.name) : -1);
  enableItem(own, list.GetCount() > 0);
  enableItem(removeOwn, list.GetCurSel() >= 0);
}

void WLabelSetup::show() {
  for (const auto& [box, member] : sides) GetDlgItem<WNumbox>(box)->SetValue(label.*member);
  for (const auto& [box, member] : lengths) {
    GetDlgItem<WNumbox>(box)->SetValue(label.sheet.*member);
  }
  for (const auto& [box, member] : counts) GetDlgItem<WNumbox>(box)->SetValue(label.sheet.*member);
  CheckDlgButton(roundCorners, label.sheet.isRounded);
  enableControls();
  preview_.show(label.sheet.width, label.sheet.height, drawingOf(label));
}

// Greys what a switch determines. Centring sets all four margins, so it also disables the switch
// for equal ones.
void WLabelSetup::enableControls() {
  const bool isCentred = IsDlgButtonChecked(centred), isEven = IsDlgButtonChecked(evenGaps);
  const bool isEqual = IsDlgButtonChecked(equal);
  for (const int control : {int(left), int(top), int(equal)}) enableItem(control, !isCentred);
  for (const int control : {right, bottom}) enableItem(control, !isCentred && !isEqual);
  enableItem(gapAcross, !isEven && label.sheet.columns > 1);
  enableItem(gapDown, !isEven && label.sheet.rows > 1);
  // A switch that is on stays enabled even with a single label, or it could not be turned off
  // again.
  enableItem(evenGaps, isEven || label.sheet.columns > 1 || label.sheet.rows > 1);
}

void WLabelSetup::takeNumbers() {
  const auto read = [this](int box) { return toUnit(GetDlgItem<WNumbox>(box)->GetValue()); };
  // Those that were not touched keep what the boxes round.
  const auto take = [](std::int32_t& value, std::int32_t shown) {
    // A box may show a length rounded, and reading it back would shift the label slightly. If 1001
    // comes back as 1000, 1001 stays; if it comes back as 990, the user has changed it. Otherwise
    // an untouched label would no longer equal its entry in the list, and OK would ask to save it.
    if (std::abs(value - shown) > 1) value = shown;
  };
  for (const auto& [box, member] : sides) take(label.*member, read(box));
  for (const auto& [box, member] : lengths) take(label.sheet.*member, read(box));
  for (const auto& [box, member] : counts) label.sheet.*member = read(box);
  label.sheet.isRounded = IsDlgButtonChecked(roundCorners);
}

// The order counts: spreading needs the final right and bottom margins, and centring needs the
// final gaps. With both switches on, centring last also shares out what the division of the gaps
// left over.
void WLabelSetup::adapt() {
  if (IsDlgButtonChecked(equal)) {
    label.sheet.right = label.sheet.left;
    label.sheet.bottom = label.sheet.top;
  }
  for (Line& line : linesOf(label)) {
    if (IsDlgButtonChecked(evenGaps)) line.spread();
    if (IsDlgButtonChecked(centred)) line.centre();
  }
  show();
}

void WLabelSetup::OnNumber() {
  takeNumbers();
  adapt();
}

void WLabelSetup::OnEqual() {
  LabelSheet& sheet = label.sheet;
  if (IsDlgButtonChecked(equal)) {
    // Taken before adapt() overwrites the right and bottom margins. Left and top are not restored
    // later, since this switch leaves them alone.
    beforeEqual_ = sheet;
  } else {
    sheet.right = beforeEqual_.right;
    sheet.bottom = beforeEqual_.bottom;
  }
  adapt();
}

void WLabelSetup::OnCentred() {
  LabelSheet& sheet = label.sheet;
  if (IsDlgButtonChecked(centred)) {
    // All four margins are kept, as centring replaces them all.
    beforeCentred_ = sheet;
  } else {
    for (const auto margin :
         {&LabelSheet::left, &LabelSheet::top, &LabelSheet::right, &LabelSheet::bottom}) {
      sheet.*margin = beforeCentred_.*margin;
    }
  }
  // If equal margins are still switched on, they are applied again to the restored values.
  adapt();
}

void WLabelSetup::OnEvenGaps() {
  if (IsDlgButtonChecked(evenGaps)) {
    beforeEven_ = label.sheet;
  } else {
    label.sheet.gapAcross = beforeEven_.gapAcross;
    label.sheet.gapDown = beforeEven_.gapDown;
  }
  adapt();
}

void WLabelSetup::OnOwn() {
  const CComboBox& list = *GetDlgItem<CComboBox>(own);
  // Without a selection the list gives -1, which is raised to the first entry.
  const LabelTemplate* const chosen =
      all_.find(WLabelTemplates::user(), list.GetLBText(std::max(0, list.GetCurSel())));
  if (!chosen) return;
  label = *chosen;
  // The switches go off before anything is adapted, so that the chosen sheet appears exactly as it
  // was saved.
  for (const int control : {equal, centred, evenGaps}) CheckDlgButton(control, false);
  showOwn();
  show();
}

bool WLabelSetup::save() {
  takeNumbers();
  if (const Result usable = WLabelTemplates::check(label); !usable) {
    tools::report(usable);
    return false;
  }
  const bool isOwn = label.sheet.maker == WLabelTemplates::user();
  // Only the user's own sheets suggest their name; for one of another maker he has to think of
  // one.
  const std::string name =
      askForName(texts::saveLabel, isOwn ? label.sheet.name : "", &WLabelTemplates::checkName);
  if (name.empty()) return false;
  // No is the default button, so Enter alone replaces nothing.
  if (all_.find(WLabelTemplates::user(), name) &&
      AfxMessageBox(filled(loadString(texts::replaceLabel), {name}),
                    MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) != IDYES) {
    return false;
  }
  // Works on a copy, so that the label keeps its old name if saving fails.
  LabelTemplate named = label;
  named.sheet.name = name;
  const Outcome<LabelTemplate> saved = all_.save(std::move(named));
  tools::report(saved.result());
  if (!saved) return false;
  // Takes over the entry as the list returned it, so that OnOK() finds it equal.
  label = *saved;
  showOwn();
  show();
  return true;
}

void WLabelSetup::OnRemove() {
  const std::string name = label.sheet.name;
  if (AfxMessageBox(filled(loadString(texts::deleteLabel), {name}),
                    MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) != IDYES) {
    return;
  }
  tools::report(all_.remove(name));
  // The numbers stay in the boxes, but the label no longer belongs to a list entry.
  label.sheet.maker = label.sheet.name = "";
  // Copied after the name is cleared, since OnOK() compares it with the nameless label. Any later
  // change to the numbers makes the two differ, and OK offers to save again.
  removed_ = label;
  showOwn();
}

void WLabelSetup::OnOK() {
  takeNumbers();
  const LabelTemplate* const listed = all_.find(label.sheet.maker, label.sheet.name);
  // Who has deleted a label does not want to save it again.
  const bool isKnown = (listed && *listed == label) || removed_ == label;
  // save() runs only for a label that isn't known. If it returns false, the dialog stays open.
  if (isKnown || save()) CDialog::OnOK();
}
