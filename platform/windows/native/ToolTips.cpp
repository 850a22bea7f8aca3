/*
 * Asks a window for its tool tip by message and hands the answer to Qt, beside a switch that holds
 * for the whole program.
 */
#include "windows/native/ToolTips.h"

#include <QTextDocument>
#include <QToolTip>

#include "windows/native/Window.h"

namespace native {

namespace {

bool enabled = true;

}  // namespace

void enableToolTips(bool on) {
  enabled = on;
}

bool areToolTipsEnabled() {
  return enabled;
}

QString toToolTip(std::string_view text) {
  const QString plain = toQt(text);
  return Qt::mightBeRichText(plain) ? Qt::convertFromPlainText(plain) : plain;
}

bool showToolTip(const QHelpEvent& event, QWidget& widget, HWND window) {
  // Goes out with only the place filled in; a text that is still empty afterwards means there is
  // nothing to show.
  ToolTip tip{toPixels(event.pos()), {}, {}};
  SendMessage(window, WM_TOOLTIP, tip);
  if (tip.text.empty()) return false;
  QToolTip::showText(event.globalPos(), toToolTip(tip.text), &widget, toQt(tip.area));
  return true;
}

}  // namespace native
