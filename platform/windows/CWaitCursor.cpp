#include "windows/CWaitCursor.h"

#include <QGuiApplication>

#include "windows/CWnd.h"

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

UsersTurn::UsersTurn() : waiting_(waiting) {
  CWnd::ReleaseCapture();
  if (waiting > 0) QGuiApplication::restoreOverrideCursor();
  waiting = 0;
}

UsersTurn::~UsersTurn() {
  waiting = waiting_;
  if (waiting > 0) QGuiApplication::setOverrideCursor(Qt::WaitCursor);
}
