// The underlined letters by which the keyboard chooses in menus.
#pragma once

#include <QAction>
#include <QList>

namespace framework {

/// Gives each entry a letter that no other has: the first of a word where one is free.
void giveLetters(const QList<QAction*>& entries);

}  // namespace framework
