/*
 * Gives the first part its percentage of the height or width, stacked below 420 pixels of width
 * and side by side from there on; a drag of the border changes the percentage, and a turn applies
 * it again.
 */
#include "windows/native/Splitter.h"

namespace native {

Splitter::Splitter(CWnd* object, QWidget* parent) : Control(object, parent) {
  isGroup = true;
  setChildrenCollapsible(false);
  setOrientation(Qt::Vertical);
  connect(this, &QSplitter::splitterMoved, this,
          [this](int position) { share_ = 100 * position / std::max(room(), 1); });
}

void Splitter::setShare(int share) {
  share_ = share;
  // Of 600 pixels a share of 30 gives 180 to the first part and leaves 420.
  const int first = room() * share / 100;
  QList<int> sizes{first};
  // All others have the rest: those that are hidden take nothing of it.
  for (int i = 1; i < count(); ++i) sizes.append(room() - first);
  setSizes(sizes);
}

void Splitter::resizeEvent(QResizeEvent* event) {
  constexpr int wide = 420;
  const auto wanted = width() < wide ? Qt::Vertical : Qt::Horizontal;
  const bool turns = orientation() != wanted;
  if (turns) setOrientation(wanted);
  Control::resizeEvent(event);
  if (turns) setShare(share_);
}

}  // namespace native
