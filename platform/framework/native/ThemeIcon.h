// Icons for Qt's buttons and menus, always in the colours of the present palette.
#pragma once

#include <QIcon>
#include <string>

namespace framework {

/// Empty where there is no icon of that name.
QIcon themeIcon(const std::string& name);

}  // namespace framework
