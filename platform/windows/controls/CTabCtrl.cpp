/*
 * Forwards the handling of tabs to the native bar behind the window, which keeps the tabs and the
 * choice. Calls that can change which tab is current run inside the bar's quietly, so that the
 * program's own changes are not told like the user's. Without a bar, indexes come back as -1 and
 * other answers are empty or 0.
 */
#include "windows/controls/CTabCtrl.h"

#include "windows/native/TabBar.h"
#include "windows/native/ThemeIcon.h"

namespace {

native::TabBar* barOf(const CWnd* window) {
  return dynamic_cast<native::TabBar*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> CTabCtrl::makeNative(const CREATESTRUCT& create) {
  return std::make_unique<native::TabBar>(this, native::widgetOf(create.parent));
}

int CTabCtrl::InsertItem(int index, const std::string& text, const std::string& icon) {
  native::TabBar* bar = barOf(this);
  if (!bar) return -1;
  // Qt makes the first tab of an empty bar the current one, so even inserting can change the
  // choice.
  return bar->quietly(
      [&] { return bar->insertTab(index, native::themeIcon(icon), native::toQt(text)); });
}

void CTabCtrl::DeleteItem(int index) {
  // Removing the current tab makes Qt choose another.
  if (native::TabBar* bar = barOf(this)) bar->quietly([&] { bar->removeTab(index); });
}

void CTabCtrl::SetItemText(int index, const std::string& text) {
  if (native::TabBar* bar = barOf(this)) bar->setTabText(index, native::toQt(text));
}

void CTabCtrl::SetItemIcon(int index, const std::string& icon) {
  if (native::TabBar* bar = barOf(this)) bar->setTabIcon(index, native::themeIcon(icon));
}

std::string CTabCtrl::GetItemText(int index) const {
  return barOf(this) ? barOf(this)->tabText(index).toStdString() : std::string();
}

int CTabCtrl::GetItemCount() const {
  return barOf(this) ? barOf(this)->count() : 0;
}
int CTabCtrl::GetCurSel() const {
  return barOf(this) ? barOf(this)->currentIndex() : -1;
}

void CTabCtrl::SetCurSel(int index) {
  if (native::TabBar* bar = barOf(this)) bar->quietly([&] { bar->setCurrentIndex(index); });
}

PixelRect CTabCtrl::GetItemRect(int index) const {
  return barOf(this) ? native::toPixels(barOf(this)->tabRect(index)) : PixelRect();
}
