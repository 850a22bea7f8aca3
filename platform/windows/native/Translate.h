// Turns Qt's events into messages.
#pragma once

#include <QEvent>
#include <vector>

#include "windows/Message.h"

class QKeyEvent;

namespace native {

struct Translated {
  UINT message = 0;
  WPARAM wParam;
  LPARAM lParam;
};

/// The messages of an event, in their order. Most events have none.
std::vector<Translated> translate(const QEvent& event, const QWidget& widget);

/// Whether a handler may keep the event from Qt. Others only tell what has happened already.
bool canBeKept(QEvent::Type type);

int keyCode(const QKeyEvent& event);
/// What the desktop calls it; Qt does not tell the two Shift keys apart.
constexpr quint32 symbolOfRightShift = 0xFFE2;

/// MK_ values.
UINT heldKeys(Qt::MouseButtons buttons, Qt::KeyboardModifiers modifiers);

}  // namespace native
