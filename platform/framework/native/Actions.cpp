#include "framework/native/Actions.h"

#include <QApplication>
#include <QKeyEvent>

#include "names/commands.h"
#include "windows/CWinApp.h"
#include "windows/native/Focus.h"
#include "windows/native/ThemeIcon.h"
#include "windows/native/Window.h"

namespace framework {

namespace {

/// "Save as…" with its keys and a sentence that tells what it does.
QString tipOf(const Command& command, const std::string& caption) {
  QString tip = "<b>" + native::toQt(caption).toHtmlEscaped() + "</b>";
  if (!command.keys.empty()) tip += "&nbsp; " + native::toQt(command.keys).toHtmlEscaped();
  if (!command.tip.empty()) tip += "<br>" + native::toQt(command.tip).toHtmlEscaped();
  return tip;
}

/// A text as Qt shows it: a single & would underline the next letter, and keys stand behind a tab.
QString menuText(const std::string& caption, const std::string& keys) {
  QString text = native::toQt(caption).replace('&', "&&");
  if (!keys.empty()) text += '\t' + native::toQt(keys);
  return text;
}

}  // namespace

UINT Actions::commandOf(const QAction& action) {
  return action.data().toUInt();
}

QAction& Actions::of(UINT id) {
  Entry& entry = actions_[id];
  if (entry.action) return *entry.action;
  auto* action = entry.action = new QAction(this);
  action->setData(id);
  // Keys come from the frame's own table; a shortcut here would win over it.
  if (const Command* command = Commands::all().find(id)) {
    action->setStatusTip(native::toQt(command->tip));
    action->setIcon(native::menuIcon(command->icon));
    action->setCheckable(command->kind == Command::Kind::toggle ||
                         command->kind == Command::Kind::choice);
    // There a tick says that it is on.
    if (command->kind == Command::Kind::toggle) action->setIconVisibleInMenu(false);
    rename(entry, command->caption);
  } else {
    // An entry of a list, which has nothing to show yet.
    action->setIcon(native::menuIcon({}));
    action->setVisible(false);
  }
  connect(action, &QAction::triggered, this, [this, action] { run(*action); });
  return *action;
}

void Actions::rename(Entry& entry, const std::string& caption) {
  if (caption == entry.caption) return;
  entry.caption = caption;
  const Command* command = Commands::all().find(commandOf(*entry.action));
  entry.action->setText(menuText(caption, command ? command->keys : std::string()));
  if (command) entry.action->setToolTip(tipOf(*command, caption));
  entry.action->setIconText(native::toQt(caption));
  entry.action->setVisible(!caption.empty());
}

void Actions::run(QAction& action) {
  const QPointer<Actions> living(this);
  const UINT command = commandOf(action);
  // As a step it would end what can be redone.
  if (command == cmd::redo || command == cmd::redoSteps) native::forgetHalfTyped();
  // What is taken from a field now may leave the command without sense.
  beforeCommand();
  CCmdUI state(command);
  state.DoUpdate(frame_);
  ++running_;
  if (state.isEnabled()) frame_.SendMessage(WM_COMMAND, state.m_nID);
  if (--running_ == 0) {
    for (QMenu* const menu : std::exchange(discarded_, {})) {
      if (menu) menu->deleteLater();
    }
  }
  // The click has turned a toggle by itself: whether it is on, the program says.
  if (living) refresh(action);
}

void Actions::closeMenus() {
  while (QWidget* const open = QApplication::activePopupWidget()) {
    if (!open->close()) return;
  }
}

void Actions::discard(QMenu& menu) {
  if (running_ == 0) return menu.deleteLater();
  discarded_.emplace_back(&menu);
}

bool Actions::eventFilter(QObject* watched, QEvent* event) {
  if (event->type() != QEvent::KeyPress || static_cast<QKeyEvent*>(event)->key() != Qt::Key_F1) {
    return false;
  }
  const QAction* const chosen = static_cast<QMenu*>(watched)->activeAction();
  const UINT command = chosen && !chosen->menu() ? commandOf(*chosen) : 0;
  closeMenus();
  AfxGetApp()->ShowHelp(int(command), 0);
  return true;
}

void Actions::refresh(QAction& action) {
  const UINT id = commandOf(action);
  if (id == 0) return;
  CCmdUI state(id);
  state.DoUpdate(frame_);
  action.setEnabled(state.isEnabled());
  if (state.check() != 0) action.setCheckable(true);
  action.setChecked(state.check() != 0);
  const Command* command = Commands::all().find(id);
  if (!command && describe_) action.setStatusTip(native::toQt(describe_(id)));
  rename(actions_[id], state.text().empty() && command ? command->caption : state.text());
}

}  // namespace framework
