#include "windows/controls/CProgressCtrl.h"

#include <QProgressBar>

#include "windows/native/Control.h"

namespace {

QProgressBar* barOf(const CWnd* window) {
  return qobject_cast<QProgressBar*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> CProgressCtrl::makeNative(const CREATESTRUCT& create) {
  return native::makeControl("QProgressBar", this, native::widgetOf(create.parent));
}

void CProgressCtrl::SetRange(int lowest, int highest) {
  if (QProgressBar* bar = barOf(this)) bar->setRange(lowest, highest);
}

void CProgressCtrl::SetPos(int position) {
  if (QProgressBar* bar = barOf(this)) bar->setValue(position);
}

int CProgressCtrl::GetPos() const {
  return barOf(this) ? barOf(this)->value() : 0;
}
