/*
 * Shows several pages in one dialog, either under tabs with OK and Apply or as a wizard with Back,
 * Next and Finish. The sheet holds pointers to pages that it doesn't own, and page and sheet cut
 * the link to each other when either ends. A page gets its window when it is first shown, so
 * messages to the pages reach just those that the user has visited. Leaving a page goes through
 * its OnKillActive, which takes over the typed data and can refuse; tabs, wizard buttons, OK and
 * Apply depend on that answer.
 */
#include "windows/dialogs/CPropertySheet.h"

#include <QAbstractButton>
#include <QBoxLayout>
#include <QDialogButtonBox>
#include <QPushButton>
#include <QStackedWidget>
#include <algorithm>

#include "base/Strings.h"
#include "names/texts/dialogs.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListBox.h"
#include "windows/controls/CTabCtrl.h"
#include "windows/controls/WNumbox.h"
#include "windows/native/Control.h"
#include "windows/native/Dialog.h"

namespace {

// Null until makeNative has run. Only direct children are searched, so a stack of the same name
// inside a page isn't mistaken for that of the sheet.
QStackedWidget* stackOf(const CWnd* sheet) {
  const QWidget* widget = native::widgetOf(sheet);
  return widget ? widget->findChild<QStackedWidget*>("pages", Qt::FindDirectChildrenOnly) : nullptr;
}

/// Messages that order something, beside those from 0x5000 on.
bool isOrder(UINT message) {
  return message == WM_DESTROY || message == WM_MOVE || message == WM_SIZE || message == WM_CLOSE ||
         message == WM_COMMAND || (message >= 0x5000 && message < 0x6000);
}

/// Whether the user has just set something. A button that opens another window sets nothing.
bool isSetting(const CWnd& page, int control, int code) {
  // Codes that report a new value by themselves. A click counts only for buttons that can be
  // checked, such as check boxes.
  constexpr int changes[] = {EN_CHANGE, CBN_SELCHANGE, NBN_CHANGE,     NBN_STEP,
                             NBN_UNIT,  NBN_TYPE,      LBN_CHECKCHANGE};
  if (std::ranges::count(changes, code) > 0) return true;
  const auto* button = qobject_cast<QAbstractButton*>(native::widgetOf(page.GetDlgItem(control)));
  return code == BN_CLICKED && button && button->isCheckable();
}

void addWizardButton(QDialogButtonBox& box, int id, TextId text) {
  auto& button = static_cast<QPushButton&>(
      native::makeControl("QPushButton", nullptr, &box).release()->widget());
  button.setText(native::toQt(loadString(text)));
  button.setProperty("controlId", id);
  box.addButton(&button, QDialogButtonBox::ActionRole);
}

}  // namespace

CPropertyPage::CPropertyPage(int templateId, TextId caption)
    : CDialog(templateId), caption_(loadString(caption)) {}

CPropertyPage::~CPropertyPage() {
  // A sheet that owns its pages ends after them.
  if (sheet_) std::erase(sheet_->pages_, this);
}

const MessageMap& CPropertyPage::GetMessageMap() const {
  static const auto map = MessageMapOf<CPropertyPage>(CDialog::GetMessageMap())
                              .command(ID_APPLY_NOW, [](CPropertyPage& self) { self.OnOK(); });
  return map;
}

bool CPropertyPage::OnCommand(WPARAM wParam, LPARAM lParam) {
  // A page that is being made fills its controls itself. One that is shown may lead to another.
  const bool isShown = sheet_ && sheet_->GetActivePage() == this;
  const bool isHandled = CDialog::OnCommand(wParam, lParam);
  if (isShown && isSetting(*this, wParam.low(), wParam.high())) SetModified();
  return isHandled;
}

void CPropertyPage::SetModified(bool on) {
  // A page used as a dialog of its own has no sheet, and nothing happens.
  if (sheet_) sheet_->enableItem(ID_APPLY_NOW, on);
}

bool CPropertyPage::OnSetActive() {
  return true;
}

bool CPropertyPage::OnKillActive() {
  // What is still being typed is taken first, so UpdateData reads the final values. False keeps
  // the page in front.
  return takeTyped() && UpdateData();
}

void CPropertyPage::OnOK() {
  // Within a sheet the window is ended by the sheet, after the pages have been told. Only a page
  // that stands alone closes itself.
  if (!sheet_) CDialog::OnOK();
}

void CPropertyPage::OnCancel() {
  if (!sheet_) CDialog::OnCancel();
}

CPropertySheet::CPropertySheet(TextId caption, CWnd* parent, int firstPage)
    : CPropertySheet(loadString(caption), parent, firstPage) {}

CPropertySheet::CPropertySheet(std::string caption, CWnd* parent, int firstPage)
    : CDialog(0, parent), firstPage_(firstPage), caption_(std::move(caption)) {}

CPropertySheet::~CPropertySheet() {
  // The window goes first, while the pages still know their sheet. Then the link is cut, so a page
  // that lives longer doesn't reach for the sheet.
  if (*this) DestroyWindow();
  for (CPropertyPage* page : pages_) page->sheet_ = nullptr;
}

void CPropertySheet::AddPage(CPropertyPage& page) {
  page.sheet_ = this;
  pages_.push_back(&page);
  // Without a window yet, OnInitDialog adds the entry later.
  if (*this) addToNavigation(page);
}

void CPropertySheet::RemovePage(CPropertyPage& page) {
  const int index = GetPageIndex(&page);
  if (index < 0) return;
  // Another page comes to the front before this one goes: the one before it, or for the first page
  // the second.
  if (index == active_ && GetPageCount() > 1) SetActivePage(index > 0 ? index - 1 : 1);
  pages_.erase(pages_.begin() + index);
  // Keeps the index on the same page after the gap closes. If 0 is removed, page 1 was made active
  // above and is now 0. With the last page gone it becomes -1, for none.
  if (active_ >= index) --active_;
  page.sheet_ = nullptr;
  if (auto* tabs = GetDlgItem<CTabCtrl>(sheetTabs)) tabs->DeleteItem(index);
  if (page) page.DestroyWindow();
}

CPropertyPage* CPropertySheet::GetPage(int index) const {
  // Takes any index, also the -1 that stands for no page.
  return index >= 0 && index < GetPageCount() ? pages_[index] : nullptr;
}

int CPropertySheet::GetPageIndex(const CPropertyPage* page) const {
  const auto found = std::find(pages_.begin(), pages_.end(), page);
  return found == pages_.end() ? -1 : static_cast<int>(found - pages_.begin());
}

bool CPropertySheet::mayLeave() {
  CPropertyPage* const page = GetActivePage();
  return !page || page->OnKillActive();
}

bool CPropertySheet::SetActivePage(int index) {
  CPropertyPage* const page = GetPage(index);
  QStackedWidget* const stack = stackOf(this);
  if (!page || !stack) return false;
  if (index == active_) return true;
  // The old page is asked before the new one is made or told, so a refusal changes nothing.
  if (!mayLeave()) return false;
  // Made on the first visit. If that fails, the old page stays active.
  if (!*page) {
    if (!page->Create(page->templateId(), this)) return false;
    stack->addWidget(native::widgetOf(page));
  }
  if (!page->OnSetActive()) return false;
  // Set only when nothing can refuse any more, and before the navigation is told, so a call back
  // for the same page would return at once.
  active_ = index;
  stack->setCurrentWidget(native::widgetOf(page));
  showInNavigation(index);
  return true;
}

const MessageMap& CPropertySheet::GetMessageMap() const {
  static const auto map =
      MessageMapOf<CPropertySheet>(CDialog::GetMessageMap())
          .command(ID_APPLY_NOW, [](CPropertySheet& self) { self.OnApply(); })
          .command(ID_WIZBACK, [](CPropertySheet& self) { self.turn(-1); })
          .command(ID_WIZNEXT, [](CPropertySheet& self) { self.turn(1); })
          .command(ID_WIZFINISH, &CPropertySheet::finish)
          .notify(TCN_SELCHANGING, sheetTabs, [](CPropertySheet& self, NMTAB& change) {
            // The answer true forbids the change, hence the negation: the tab stays where it is if
            // the page can't be left or shown.
            return !self.SetActivePage(change.now);
          });
  return map;
}

std::unique_ptr<native::Window> CPropertySheet::makeNative(const CREATESTRUCT& create) {
  auto dialog = std::make_unique<native::Dialog>(this, native::widgetOf(create.parent));
  dialog->setWindowTitle(native::toQt(caption_));
  dialog->setProperty("isWizard", isWizard_);
  auto* rows = new QVBoxLayout(dialog.get());
  auto* book =
      new QBoxLayout(isNavigationLeft() ? QBoxLayout::LeftToRight : QBoxLayout::TopToBottom);
  // The pages get the spare height, and the buttons below keep theirs.
  rows->addLayout(book, 1);
  if (auto navigation = makeNavigation()) {
    QWidget& widget = navigation.release()->widget();
    // The number by which the tabs are found again when pages are added, shown or removed.
    widget.setProperty("controlId", sheetTabs);
    book->addWidget(&widget);
  }
  auto* stack = new QStackedWidget;
  // stackOf searches for this name.
  stack->setObjectName("pages");
  book->addWidget(stack, 1);

  auto* buttons = new QDialogButtonBox;
  buttons->setStandardButtons(isWizard_ ? QDialogButtonBox::Cancel | QDialogButtonBox::Help
                                        : QDialogButtonBox::Ok | QDialogButtonBox::Cancel |
                                              QDialogButtonBox::Apply | QDialogButtonBox::Help);
  native::makeControls(*buttons);
  if (isWizard_) {
    addWizardButton(*buttons, ID_WIZBACK, texts::wizardBack);
    addWizardButton(*buttons, ID_WIZNEXT, texts::wizardNext);
    addWizardButton(*buttons, ID_WIZFINISH, texts::wizardFinish);
  }
  rows->addWidget(buttons);
  return dialog;
}

void CPropertySheet::OnHelp(int control) {
  if (CPropertyPage* page = GetActivePage()) page->SendMessage(WM_HELP, control);
}

std::unique_ptr<native::Window> CPropertySheet::makeNavigation() {
  // A wizard has no tabs, so the lookups of sheetTabs find nothing and the navigation calls do
  // nothing.
  return isWizard_ ? nullptr : native::makeControl("QTabBar", nullptr, nullptr);
}

void CPropertySheet::addToNavigation(CPropertyPage& page) {
  // Tabs and pages must stay in the same order, as the index of a tab is used as that of the page.
  if (auto* tabs = GetDlgItem<CTabCtrl>(sheetTabs)) tabs->InsertItem(-1, page.caption());
}

void CPropertySheet::showInNavigation(int page) {
  if (auto* tabs = GetDlgItem<CTabCtrl>(sheetTabs)) tabs->SetCurSel(page);
}

bool CPropertySheet::OnInitDialog() {
  // If the sheet is opened a second time, the old index would make SetActivePage return early, and
  // no page would be made.
  active_ = -1;
  for (CPropertyPage* page : pages_) addToNavigation(*page);
  enableItem(ID_APPLY_NOW, false);
  // A negative first page means the first one. An index past the end shows none, as SetActivePage
  // refuses it.
  SetActivePage(std::max(firstPage_, 0));
  CDialog::OnInitDialog();
  auto* const page = dynamic_cast<native::Dialog*>(native::widgetOf(GetActivePage()));
  if (page) page->focusFirst();
  // False tells that the focus has been set here already.
  return !page;
}

void CPropertySheet::OnOK() {
  if (!mayLeave()) return;
  // Comes after the data of the active page was accepted. The answers aren't looked at, so a page
  // can hold the sheet open only through OnKillActive.
  SendToAllPages(WM_COMMAND, IDOK);
  EndDialog(IDOK);
}

void CPropertySheet::OnApply() {
  if (!mayLeave()) return;
  SendToAllPages(WM_COMMAND, ID_APPLY_NOW);
  // Otherwise the keyboard would go on to the next button, which is "Help".
  if (CWnd* const apply = GetDlgItem(ID_APPLY_NOW); apply && apply->HasFocus())
    GetDlgItem(IDOK)->SetFocus();
  // After the pages have stored their data, as their handlers may have marked them changed again,
  // and after the focus has left the button that this disables.
  for (CPropertyPage* page : pages_) page->SetModified(false);
}

void CPropertySheet::OnCancel() {
  // All pages with a window are asked before one of them is told. A refusal thus leaves none half
  // cancelled.
  for (CPropertyPage* page : pages_) {
    if (*page && !page->OnQueryCancel()) return;
  }
  SendToAllPages(WM_COMMAND, IDCANCEL);
  EndDialog(IDCANCEL);
}

void CPropertySheet::SetWizardButtons(int buttons) {
  // Finish takes the place of Next, so one of the two is visible. PSWIZB_BACK with
  // PSWIZB_DISABLEDFINISH shows Finish greyed and Back enabled.
  const bool showsFinish = buttons & (PSWIZB_FINISH | PSWIZB_DISABLEDFINISH);
  enableItem(ID_WIZBACK, buttons & PSWIZB_BACK);
  enableItem(ID_WIZNEXT, buttons & PSWIZB_NEXT);
  enableItem(ID_WIZFINISH, buttons & PSWIZB_FINISH);
  showItem(ID_WIZNEXT, !showsFinish);
  showItem(ID_WIZFINISH, showsFinish);
  SetDefID(showsFinish ? ID_WIZFINISH : ID_WIZNEXT);
}

void CPropertySheet::turn(int direction) {
  CPropertyPage* const page = GetActivePage();
  if (!page) return;
  // The page answers -1 to stay, 0 for its neighbour or the template of the page to go to. This
  // runs before OnKillActive, which SetActivePage calls, so the data hasn't been taken over yet.
  const int templateId = direction > 0 ? page->OnWizardNext() : page->OnWizardBack();
  if (templateId == -1) return;
  const auto named = std::find_if(pages_.begin(), pages_.end(), [&](const CPropertyPage* each) {
    return templateId != 0 && each->templateId() == templateId;
  });
  // An unknown template also leads to the neighbour. From page 2 a step back gives 1; a step
  // beyond either end is refused by SetActivePage.
  SetActivePage(named == pages_.end() ? active_ + direction
                                      : static_cast<int>(named - pages_.begin()));
}

void CPropertySheet::finish() {
  CPropertyPage* const page = GetActivePage();
  // The data is taken over before OnWizardFinish can use it. The dialog ends with ID_WIZFINISH
  // rather than IDOK, which callers have to compare with.
  if (mayLeave() && (!page || page->OnWizardFinish())) EndDialog(ID_WIZFINISH);
}

LRESULT CPropertySheet::SendToAllPages(UINT message, WPARAM wParam, LPARAM lParam) {
  const bool combineByAnd = isOrder(message);
  // For orders the answers are joined by "and", so a single 0 makes the whole 0; for others by
  // "or", so 1 and 4 give 5. Without a page that has a window, the answer is 1 or 0.
  std::int64_t answer = combineByAnd ? 1 : 0;
  // Goes through a copy, because a page may add or remove pages while it handles the message.
  for (CPropertyPage* page : std::vector(pages_)) {
    if (!*page) continue;
    const std::int64_t own = page->SendMessage(message, wParam, lParam).number();
    answer = combineByAnd ? answer & own : answer | own;
  }
  return answer;
}
