// The data of the clipboard and of drags between this program and Qt.
#pragma once

#include <QMimeData>
#include <QPointer>

#include "windows/transfer/COleDataSource.h"

namespace native {

/// That desktops put beside files which are to vanish where they were: a mark, and a list that
/// begins with a word.
constexpr std::string_view cutMark = "application/x-kde-cutselection";
constexpr std::string_view cutList = "x-special/gnome-copied-files";
constexpr std::string_view cutWord = "cut";

/// What somebody else offers, or we ourselves.
struct OfferedData {
  QPointer<const QMimeData> data;
};

unsigned toEffect(Qt::DropAction action);
unsigned toEffects(Qt::DropActions actions);
Qt::DropActions toActions(unsigned effects);
/// The first of several effects, as a single action.
Qt::DropAction toAction(unsigned effect);

}  // namespace native
