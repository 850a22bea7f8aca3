/*
 * Counts the waits that are running, so that nested ones set Qt's override cursor once and the
 * last to end restores it.
 */
#include "windows/CWaitCursor.h"

#include <QGuiApplication>
#include <utility>

namespace {

int waiting = 0;

void askToWait() {
  if (waiting++ == 0) QGuiApplication::setOverrideCursor(Qt::WaitCursor);
}

void endWait() {
  if (--waiting == 0) QGuiApplication::restoreOverrideCursor();
}

}  // namespace

CWaitCursor::CWaitCursor() {
  askToWait();
}
CWaitCursor::~CWaitCursor() {
  endWait();
}

bool CWaitCursor::isShown() {
  return QGuiApplication::overrideCursor() != nullptr;
}

// With 2 waits running, the count becomes 0 here and the destructor puts 2 back.
CWaitCursor::Pause::Pause() : waiting_(std::exchange(waiting, 0)) {
  if (waiting_ > 0) QGuiApplication::restoreOverrideCursor();
}

CWaitCursor::Pause::~Pause() {
  waiting = waiting_;
  if (waiting > 0) QGuiApplication::setOverrideCursor(Qt::WaitCursor);
}
