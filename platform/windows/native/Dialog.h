// The widget of dialogs, and the files that fill it.
#pragma once

#include <QDialog>
#include <filesystem>

#include "windows/native/Window.h"

class QDialogButtonBox;

namespace native {

/// Of the frame that the window manager draws: before a window is shown, nobody knows its own.
constexpr int titleHeight = 32;

/// Stands alone or, as a page, inside another window. Escape and Enter are the commands IDCANCEL
/// and that of the default button.
class Dialog : public Native<QDialog> {
 public:
  Dialog(CWnd* object, QWidget* parent);

  void reject() override;
  /// Wide enough for its title.
  QSize sizeHint() const override;

  bool isPage() const { return !isWindow(); }
  bool isInDialog() const;
  /// Makes it a part of its parent.
  void becomePage() { setWindowFlags(Qt::Widget); }
  /// Gives the focus to the first control, ready for typing.
  void focusFirst();

 protected:
  void keyPressEvent(QKeyEvent* event) override;
  /// On small screens it opens no larger than what is free there.
  void showEvent(QShowEvent* event) override;

 private:
  void chooseDefault();
};

/// Gives the standard buttons of a box their ids and makes them controls. They stand in the order
/// of the desktop, with its texts.
void makeControls(QDialogButtonBox& box);

/// Puts the controls of a file from Qt Designer into a dialog. A file whose outermost widget is no
/// QDialog makes a page. It gets a Help button when there is help on `topic`. False when the file
/// is not there or damaged: the log tells why.
bool loadDialog(const std::filesystem::path& file, Dialog& dialog, int topic);

}  // namespace native
