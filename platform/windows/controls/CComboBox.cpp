/*
 * Drives a QComboBox, which holds the entries, their data and the choice; nothing is kept here.
 * Each method looks the box up anew, and without one the setters do nothing and the getters give
 * -1, 0 or an empty value. Methods that change the entries or the choice block the box's signals
 * meanwhile, so that handlers hear only of what the user does. Both searches share findBehind, and
 * SelectString joins a search with SetCurSel.
 */
#include "windows/controls/CComboBox.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QLineEdit>
#include <QSignalBlocker>

#include "windows/native/ComboBox.h"
#include "windows/native/Control.h"
#include "windows/native/SampleDelegate.h"
#include "windows/native/ThemeIcon.h"

namespace {

QComboBox* boxOf(const CWnd* window) {
  return qobject_cast<QComboBox*>(native::widgetOf(window));
}

// Null also for a box whose text cannot be edited, as Qt gives only editable ones a line edit.
QLineEdit* fieldOf(const CWnd* window) {
  const QComboBox* box = boxOf(window);
  return box ? box->lineEdit() : nullptr;
}

// Searches from the entry after `after` to the end and does not wrap round. With 3 entries, -1
// starts at place 0, while 2 leaves nothing to search and gives -1.
int findBehind(const QComboBox* box, const std::string& text, int after, Qt::MatchFlags how) {
  if (!box || after + 1 >= box->count()) return -1;
  const auto found = box->model()->match(box->model()->index(after + 1, box->modelColumn()),
                                         Qt::DisplayRole, native::toQt(text), 1, how);
  return found.isEmpty() ? -1 : found.front().row();
}

}  // namespace

std::unique_ptr<native::Window> CComboBox::makeNative(const CREATESTRUCT& create) {
  return native::makeControl("QComboBox", this, native::widgetOf(create.parent));
}

int CComboBox::InsertString(int index, const std::string& text) {
  QComboBox* box = boxOf(this);
  if (!box) return -1;
  const QSignalBlocker quiet(box);
  // Qt chooses the first entry of an empty box by itself.
  const int chosen = box->currentIndex();
  // A negative index appends, and one too large is cut to the end: with 3 entries both -1 and 7
  // give place 3, which is also the answer.
  const int place = index < 0 ? box->count() : std::min(index, box->count());
  box->insertItem(place, native::toQt(text));
  // Only a box without a choice is set back; otherwise Qt keeps the chosen entry, even when the
  // insertion moves it.
  if (chosen < 0) box->setCurrentIndex(-1);
  return place;
}

void CComboBox::DeleteString(int index) {
  QComboBox* box = boxOf(this);
  if (!box) return;
  const QSignalBlocker quiet(box);
  // Qt ignores an index outside the list. When the chosen entry goes, Qt may choose another, and
  // the blocker keeps that quiet.
  box->removeItem(index);
}

void CComboBox::ResetContent() {
  QComboBox* box = boxOf(this);
  if (!box) return;
  const QSignalBlocker quiet(box);
  box->clear();
}

void CComboBox::SetStrings(const std::vector<std::string>& texts) {
  QComboBox* box = boxOf(this);
  if (!box) return;
  const QSignalBlocker quiet(box);
  QStringList entries;
  for (const std::string& text : texts) entries += native::toQt(text);
  box->clear();
  box->addItems(entries);
  // addItems on the emptied box has made Qt choose the first entry.
  box->setCurrentIndex(-1);
}

int CComboBox::GetCount() const {
  return boxOf(this) ? boxOf(this)->count() : 0;
}

std::string CComboBox::GetLBText(int index) const {
  return boxOf(this) ? boxOf(this)->itemText(index).toStdString() : std::string();
}

void CComboBox::SetItemData(int index, Parameter data) {
  if (QComboBox* box = boxOf(this)) box->setItemData(index, QVariant::fromValue(std::move(data)));
}

Parameter CComboBox::GetItemData(int index) const {
  // An entry for which no data was set gives a default Parameter.
  return boxOf(this) ? boxOf(this)->itemData(index).value<Parameter>() : Parameter();
}

void CComboBox::SetItemIcon(int index, const std::string& name) {
  if (QComboBox* box = boxOf(this)) box->setItemIcon(index, native::themeIcon(name));
}

void CComboBox::SetItemBitmap(int index, const CBitmap& picture) {
  QComboBox* const box = boxOf(this);
  if (!box) return;
  // The icon size belongs to the whole box, so it only grows: 16 x 16 and a picture of 24 x 12
  // give 24 x 16. Pictures set earlier keep their room.
  box->setIconSize(box->iconSize().expandedTo({picture.size().width, picture.size().height}));
  box->setItemIcon(index, native::toIcon(picture));
}

void CComboBox::SetSamples(ListSample sample) {
  if (QComboBox* box = boxOf(this)) native::showSamples(*box, std::move(sample));
}

int CComboBox::FindStringExact(const std::string& text, int after) const {
  // Exact means the whole text, not its case: without MatchCaseSensitive Qt takes "Arial" and
  // "ARIAL" for the same. FindString ignores case too.
  return findBehind(boxOf(this), text, after, Qt::MatchFixedString);
}

int CComboBox::FindString(const std::string& start, int after) const {
  return findBehind(boxOf(this), start, after, Qt::MatchStartsWith);
}

int CComboBox::GetCurSel() const {
  return boxOf(this) ? boxOf(this)->currentIndex() : -1;
}

void CComboBox::SetCurSel(int index) {
  QComboBox* box = boxOf(this);
  if (!box) return;
  const QSignalBlocker quiet(box);
  // With -1 no entry is chosen.
  box->setCurrentIndex(index);
}

int CComboBox::SelectString(const std::string& start) {
  // Searches from the top, whatever is chosen now, so of several entries with this beginning the
  // first one wins.
  const int found = FindString(start);
  if (found >= 0) SetCurSel(found);
  return found;
}

void CComboBox::LeaveOpeningToOwner() {
  // Only the program's own box class has this switch; another QComboBox goes on opening its list.
  if (auto* box = dynamic_cast<native::ComboBox*>(boxOf(this))) box->hasList = false;
}

bool CComboBox::GetDroppedState() const {
  return boxOf(this) && boxOf(this)->view()->isVisible();
}

void CComboBox::LimitText(int characters) {
  if (QLineEdit* field = fieldOf(this)) field->setMaxLength(characters);
}
