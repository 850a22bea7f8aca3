// Short explanations that appear beside the pointer.
#pragma once

#include <QHelpEvent>

#include "windows/CWnd.h"

namespace native {

/// Text for Qt, which would take some names for markup.
QString toToolTip(std::string_view text);

/// Asks a window what it wants to tell about the place where the pointer rests, and shows it. False
/// when that is nothing.
bool showToolTip(const QHelpEvent& event, QWidget& widget, HWND window);

void enableToolTips(bool on);
bool areToolTipsEnabled();

}  // namespace native
