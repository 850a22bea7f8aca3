/*
 * Holds a menu as plain items and builds a QMenu from them each time it opens. In choose(), fill()
 * asks the owner for the state of each command, then the message loop runs until the menu closes.
 * TrackPopupMenu sends the chosen command to the owner. setCommandLooks must come before the
 * AppendMenu calls that rely on it, as the look goes into the item there.
 */
#include "windows/menus/CMenu.h"

#include <QMenu>

#include "windows/MessageLoop.h"
#include "windows/UsersTurn.h"
#include "windows/native/ThemeIcon.h"
#include "windows/native/Window.h"

namespace {

std::function<CommandLook(UINT)>& commandLooks() {
  static std::function<CommandLook(UINT)> find;
  return find;
}

/// A text as Qt shows it: a single & would underline the next letter, and keys stand behind a tab.
QString shown(const std::string& text, const std::string& keys) {
  const QString caption = native::toQt(text).replace('&', "&&");
  return keys.empty() ? caption : caption + '\t' + native::toQt(keys);
}

void fill(QMenu& menu, const std::vector<CMenu::Item>& items, CWnd& owner) {
  for (const CMenu::Item& item : items) {
    if (item.isGap()) {
      menu.addSeparator();
      continue;
    }
    if (!item.items.empty()) {
      fill(*menu.addMenu(native::menuIcon(item.icon), shown(item.text, {})), item.items, owner);
      continue;
    }
    CCmdUI state(item.command);
    state.DoUpdate(owner, false);
    // The owner's text and enabled state go before the item's own. The check is an "or": an item
    // marked as checked stays so whatever the owner says.
    const std::string& text = state.text().empty() ? item.text : state.text();
    QAction* entry = menu.addAction(native::menuIcon(item.icon), shown(text, item.keys));
    entry->setData(item.command);
    entry->setEnabled(state.isAnswered() ? state.isEnabled() : item.enabled);
    entry->setCheckable(item.checked || state.check() != 0);
    entry->setChecked(item.checked || state.check() != 0);
  }
}

}  // namespace

void setCommandLooks(std::function<CommandLook(UINT)> find) {
  commandLooks() = std::move(find);
}

// The reference holds until the next item is appended, which may move them all.
CMenu::Item& CMenu::AppendMenu(UINT command, std::string text, std::string icon) {
  Item& item = items.emplace_back();
  item.command = command;
  // Only an empty text asks for the command's look. An icon that is passed in still replaces the
  // one from the look.
  if (text.empty() && commandLooks()) {
    CommandLook look = commandLooks()(command);
    item.text = std::move(look.caption);
    item.icon = std::move(look.icon);
    item.keys = std::move(look.keys);
  } else {
    item.text = std::move(text);
  }
  if (!icon.empty()) item.icon = std::move(icon);
  return item;
}

CMenu::Item& CMenu::AppendPopup(std::string text, CMenu menu) {
  Item& item = items.emplace_back();
  item.text = std::move(text);
  item.items = std::move(menu.items);
  return item;
}

UINT CMenu::choose(CWnd& owner, PixelPoint at) const {
  const UsersTurn turn;
  QWidget* const widget = native::widgetOf(&owner);
  if (!widget) return 0;
  const HWND window = owner.GetSafeHwnd();
  // The owner may end while its menu is open, and takes the menu along.
  const QPointer<QMenu> menu(new QMenu(widget));
  fill(*menu, items, owner);
  UINT chosen = 0;
  // Qt passes the signals of submenus up to this menu, so one connection serves all levels.
  // `chosen` stays 0 when the menu closes without a choice.
  QObject::connect(menu, &QMenu::triggered,
                   [&](const QAction* entry) { chosen = entry->data().toUInt(); });
  QObject::connect(menu, &QMenu::hovered, [&](const QAction* entry) {
    SendMessage(window, WM_MENUSELECT, entry->data().toUInt());
  });
  SendMessage(window, WM_ENTERMENULOOP);
  menu->popup(native::toQt(at));
  // popup() returns at once, so the loop does the waiting. The pointer turns null if the owner
  // takes the menu along, and deleting null is harmless.
  messageLoop::run([&] { return menu && menu->isVisible(); });
  delete menu;
  SendMessage(window, WM_EXITMENULOOP);
  return chosen;
}

UINT CMenu::TrackPopupMenu(CWnd& owner, PixelPoint at) const {
  // Taken before the menu opens, since the owner may be gone when choose() returns.
  const HWND window = owner.GetSafeHwnd();
  const UINT command = choose(owner, at);
  if (command != 0) SendMessage(window, WM_COMMAND, command);
  return command;
}
