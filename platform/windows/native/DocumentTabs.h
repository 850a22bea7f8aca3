// The tabs of open documents. Qt makes them anew whenever the windows become tabs again.
#pragma once

#include <QMdiArea>
#include <QTabBar>

namespace native {

inline void setUpTabs(const QMdiArea& area) {
  auto* const tabs = area.findChild<QTabBar*>({}, Qt::FindDirectChildrenOnly);
  if (!tabs) return;
  tabs->setExpanding(false);
  // What is dragged over one opens its document, where it can be dropped.
  tabs->setAcceptDrops(true);
  tabs->setChangeCurrentOnDrag(true);
}

}  // namespace native
