// The commands of a frame as Qt's menus and bars show them.
#pragma once

#include <QAction>
#include <QMenu>
#include <QPointer>
#include <unordered_map>

#include "framework/Commands.h"

namespace framework {

/// Each command has one action, whose state all menus and bars share. What is clicked goes to the
/// frame as WM_COMMAND.
class Actions : public QObject {
 public:
  Actions(CFrameWnd& frame, const std::function<std::string(UINT)>& describe)
      : frame_(frame), describe_(describe) {}

  /// Called before a command is sent.
  std::function<void()> beforeCommand;

  QAction& of(UINT command);

  /// Asks the program for the state of a command and shows it.
  void refresh(QAction& action);

  /// All that are open.
  static void closeMenus();
  /// Deletes it, though not before the command has ended that it may have started.
  static void discard(QMenu& menu);
  /// F1 in a menu that is open tells of the chosen command.
  void answerHelpIn(QMenu& menu) { menu.installEventFilter(this); }

  /// 0 for actions that are no commands.
  static UINT commandOf(const QAction& action);

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override;

 private:
  struct Entry {
    QAction* action = nullptr;
    /// What it is called now: by the table, or by the last answer of a handler.
    std::string caption;
  };

  void run(QAction& action);
  static void rename(Entry& entry, const std::string& caption);

  static inline int running_ = 0;
  static inline std::vector<QPointer<QMenu>> discarded_;

  CFrameWnd& frame_;
  const std::function<std::string(UINT)>& describe_;
  std::unordered_map<UINT, Entry> actions_;
};

}  // namespace framework
