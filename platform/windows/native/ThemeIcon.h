// Pictures for Qt's buttons, lists and menus.
#pragma once

#include <QIcon>
#include <string>

#include "surface/Bitmap.h"

namespace native {

/// An icon by its name, always in the colours of the present palette; empty where there is none.
QIcon themeIcon(const std::string& name);

/// For menus, where texts must begin below each other: an entry without an icon has a check mark
/// while it is on.
QIcon menuIcon(const std::string& name);

QPixmap toPixmap(const CBitmap& picture);
/// Keeps its colours where it is chosen: Qt would tint them.
QIcon toIcon(const CBitmap& picture);

}  // namespace native
