// Controls: Qt widgets that tell their dialog what the user does with them.
#pragma once

#include <QApplication>
#include <QFocusEvent>

#include "windows/native/Window.h"

namespace native {

/// `Object` is the class through which the program works with such a control.
template <class Widget, class Object>
class Control : public Native<Widget> {
 public:
  /// What the control tells when the focus comes and goes; 0 for nothing.
  struct FocusCodes {
    int set = 0;
    int kill = 0;
  };

  explicit Control(CWnd* object, QWidget* parent = nullptr, FocusCodes codes = {})
      : Native<Widget>(object, parent), codes_(codes) {}

 protected:
  std::unique_ptr<CWnd> makeObject() override { return std::make_unique<Object>(); }

  bool event(QEvent* event) override {
    const bool handled = Native<Widget>::event(event);
    const bool comes = event->type() == QEvent::FocusIn;
    if (!comes && event->type() != QEvent::FocusOut) return handled;
    // The control's own list or menu takes the focus only for a moment.
    const bool stays = static_cast<QFocusEvent*>(event)->reason() == Qt::PopupFocusReason;
    const int code = comes ? codes_.set : codes_.kill;
    if (code != 0 && !stays) this->tell(code);
    return handled;
  }

  // When a part of the control goes that has the keyboard, such as a cell that is being edited, Qt
  // would give that to any other window.
  bool focusNextPrevChild(bool next) override {
    const QWidget* const holder = QApplication::focusWidget();
    const bool isGone = holder && holder != this && !holder->isVisible();
    if (!isGone || !this->isVisible() || !this->isAncestorOf(holder))
      return Native<Widget>::focusNextPrevChild(next);
    this->setFocus();
    return true;
  }

 private:
  FocusCodes codes_;
};

/// Makes a control by the name of its class in Qt Designer; null where that is no control.
std::unique_ptr<Window> makeControl(std::string_view designerClass, CWnd* object, QWidget* parent);

}  // namespace native
