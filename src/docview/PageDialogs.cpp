/*
 * Asks for the page numbers, names and sizes that the page commands need. The caller fills the
 * fields, OnInitDialog shows them in the controls, and after OK the caller reads the answers from
 * the same fields; the drawing is not changed here. The dialog for new pages extends the one for
 * the size, so its OnInitDialog and OnOK handle their own controls first and then pass on to the
 * base.
 */
#include "module/docview/PageDialogs.h"

#include <algorithm>
#include <cmath>

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "document/PageTree.h"
#include "module/app/Messages.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/SelectionQuestions.h"
#include "names/dialogs/DeletePages.h"
#include "names/dialogs/GoToPage.h"
#include "names/dialogs/InsertPages.h"
#include "names/dialogs/RenamePage.h"
#include "names/dialogs/ResizePage.h"
#include "names/texts/pages.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"

namespace {

// The dialog for new pages has these under the same ids.
using enum dialogs::ResizePage::Control;

// Sets bounds and value together, so it also serves to move the bounds of a box that is already
// shown.
void showNumber(CDialog& dialog, int control, int lowest, int highest, int value) {
  const NumberFormat format{.range = {double(lowest), double(highest)}, .unit = Unit::integer};
  dialog.GetDlgItem<WNumbox>(control)->Initialize(format, value);
}

// The box holds a floating-point value. Rounding keeps a 3 stored as 2.9999 from being cut down to
// 2.
int number(const CDialog& dialog, int control) {
  return int(std::lround(dialog.GetDlgItem<WNumbox>(control)->GetValue()));
}

}  // namespace

bool WGotoPageDialog::OnInitDialog() {
  showNumber(*this, dialogs::GoToPage::page, 1, pages_, page);
  return CDialog::OnInitDialog();
}

// The box is read first, because the base class ends the dialog.
void WGotoPageDialog::OnOK() {
  page = number(*this, dialogs::GoToPage::page);
  CDialog::OnOK();
}

void WRenamePageDialog::DoDataExchange(CDataExchange& dx) {
  DDX_Text(dx, dialogs::RenamePage::name, name);
  // Checks the name for at most 32 characters. It has to follow the exchange of the same control,
  // so that a failure leads back to that box.
  DDV_MaxChars(dx, dialogs::RenamePage::name, name, 32);
}

const MessageMap& WDeletePageDialog::GetMessageMap() const {
  static const auto map =
      MessageMapOf<WDeletePageDialog>(CDialog::GetMessageMap())
          .command(dialogs::DeletePages::range, &WDeletePageDialog::OnRange)
          .control(NBN_CHANGE, dialogs::DeletePages::first, &WDeletePageDialog::fitRanges)
          .control(NBN_CHANGE, dialogs::DeletePages::last, &WDeletePageDialog::fitRanges);
  return map;
}

bool WDeletePageDialog::OnInitDialog() {
  showNumber(*this, dialogs::DeletePages::first, 1, pages_, first);
  showNumber(*this, dialogs::DeletePages::last, first, pages_, last);
  // With two pages a range could only be the whole drawing, and one page has to stay.
  enableItem(dialogs::DeletePages::range, pages_ > 2);
  CheckDlgButton(dialogs::DeletePages::range, last > first);
  enableItem(dialogs::DeletePages::last, last > first);
  return CDialog::OnInitDialog();
}

void WDeletePageDialog::OnRange() {
  enableItem(dialogs::DeletePages::last, IsDlgButtonChecked(dialogs::DeletePages::range));
  fitRanges();
}

// Keeps first <= last <= pages_ by letting each box limit the other. Of 10 pages with the range 3
// to 5, the first box then allows 1 to 5 and the last box 3 to 10. If first is raised above last,
// last is lifted to it. Without a range last follows first, and first may go up to pages_. Both
// values are read before either box is set again.
void WDeletePageDialog::fitRanges() {
  const bool isRange = IsDlgButtonChecked(dialogs::DeletePages::range);
  first = number(*this, dialogs::DeletePages::first);
  last = isRange ? std::max(first, number(*this, dialogs::DeletePages::last)) : first;
  showNumber(*this, dialogs::DeletePages::first, 1, isRange ? last : pages_, first);
  showNumber(*this, dialogs::DeletePages::last, first, pages_, last);
}

// Fits the values once more, so that they match what the boxes hold now. Pages 1 to 4 of 4 would
// leave none: the warning appears and the dialog stays open for another choice.
void WDeletePageDialog::OnOK() {
  fitRanges();
  if (last - first + 1 < pages_) return CDialog::OnOK();
  ShowWarningText(loadString(texts::drawingKeepsOnePage));
}

const MessageMap& WResizePageDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<WResizePageDialog>(CDialog::GetMessageMap())
                              .control(NBN_CHANGE, boxWidth, &WResizePageDialog::OnSize)
                              .control(NBN_CHANGE, boxHeight, &WResizePageDialog::OnSize)
                              .control(NBN_UNIT, boxWidth, &WResizePageDialog::OnUnit)
                              .control(CBN_SELENDOK, paperList, &WResizePageDialog::OnPaper)
                              .command(portrait, &WResizePageDialog::OnTurn)
                              .command(landscape, &WResizePageDialog::OnTurn);
  return map;
}

bool WResizePageDialog::OnInitDialog() {
  const WPrefsDoc& rulers = GetActiveVGDoc()->version().preferences();
  // Sizes appear in the horizontal ruler's units, so a document must be active when this dialog
  // opens.
  boxes_.show(width, height, rulers.GetXRulerUnits(), rulerResolution(rulers),
              rulerResolution(rulers, true));
  GetDlgItem<WNumbox>(boxWidth)->SetCompanions({.unitChoice = unit});
  // Labels, and pages that share a sheet, are all as large as each other.
  const bool canDiffer = selection::CanPagesDiffer(*GetActiveVGDoc());
  for (const int control : {paperList, boxWidth, boxHeight, portrait, landscape}) {
    enableItem(control, canDiffer);
  }
  return CDialog::OnInitDialog();
}

// The choice of units hangs on the width box alone, so the height box has to be switched along
// with it.
void WResizePageDialog::OnUnit() {
  GetDlgItem<WNumbox>(boxHeight)->SetUnit(GetDlgItem<WNumbox>(boxWidth)->format().unit);
}

// Moves the size out of boxes_ into the fields that the caller reads once the dialog has closed.
void WResizePageDialog::OnOK() {
  boxes_.takeSize();
  width = boxes_.width();
  height = boxes_.height();
  CDialog::OnOK();
}

bool WInsertPageDialog::OnInitDialog() {
  // The count goes no further than the room that is left: with room for 3 more pages the box
  // allows 1 to 3. The room must be at least 1, which updateInsert sees to by greying out the
  // command.
  showNumber(*this, dialogs::InsertPages::count, 1, document::mostPages - pages_, count);
  showNumber(*this, dialogs::InsertPages::page, 1, pages_, page);
  // Clears the buttons with ids from before to after and then checks one, so these ids must be in
  // sequence.
  CheckRadioButton(dialogs::InsertPages::before, dialogs::InsertPages::after,
                   before ? dialogs::InsertPages::before : dialogs::InsertPages::after);
  return WResizePageDialog::OnInitDialog();
}

void WInsertPageDialog::OnOK() {
  count = number(*this, dialogs::InsertPages::count);
  page = number(*this, dialogs::InsertPages::page);
  before = GetCheckedRadioButton(dialogs::InsertPages::before, dialogs::InsertPages::after) ==
           dialogs::InsertPages::before;
  // Comes last, since it takes the size and then ends the dialog.
  WResizePageDialog::OnOK();
}
