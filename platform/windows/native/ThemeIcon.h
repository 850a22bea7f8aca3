// Pictures for Qt's buttons, lists and menus.
#pragma once

#include <QIcon>
#include <string>

#include "surface/Bitmap.h"

namespace native {

/// An icon by its name, always in the colours of the present palette; empty where there is none.
QIcon themeIcon(const std::string& name);

QPixmap toPixmap(const CBitmap& picture);

}  // namespace native
