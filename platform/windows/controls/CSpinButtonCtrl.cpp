#include "windows/controls/CSpinButtonCtrl.h"

#include <QSpinBox>

#include "windows/native/Control.h"

namespace {

QSpinBox* boxOf(const CWnd* window) {
  return qobject_cast<QSpinBox*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> CSpinButtonCtrl::makeNative(const CREATESTRUCT& create) {
  return native::makeControl("QSpinBox", this, native::widgetOf(create.parent));
}

void CSpinButtonCtrl::SetRange(int lowest, int highest) {
  if (QSpinBox* box = boxOf(this)) box->setRange(lowest, highest);
}

void CSpinButtonCtrl::SetPos(int position) {
  if (QSpinBox* box = boxOf(this)) box->setValue(position);
}

int CSpinButtonCtrl::GetPos() const {
  return boxOf(this) ? boxOf(this)->value() : 0;
}
