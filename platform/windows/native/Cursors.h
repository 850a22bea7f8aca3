// What the pointer looks like.
#pragma once

#include "windows/CWnd.h"

class QWidget;

namespace native {

/// Costs next to nothing when the widget shows it already.
void showCursor(QWidget& widget, Cursor cursor);

}  // namespace native
