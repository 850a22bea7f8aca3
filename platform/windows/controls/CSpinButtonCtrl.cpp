/*
 * Hands the range and the position of a whole number to the native field behind the window, which
 * alone keeps them. Without such a field the setters do nothing and GetPos answers 0, just as for
 * a real 0.
 */
#include "windows/controls/CSpinButtonCtrl.h"

#include "windows/native/Control.h"
#include "windows/native/NumberField.h"

namespace {

native::NumberField* fieldOf(const CWnd* window) {
  return dynamic_cast<native::NumberField*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> CSpinButtonCtrl::makeNative(const CREATESTRUCT& create) {
  return native::makeControl("QSpinBox", this, native::widgetOf(create.parent));
}

void CSpinButtonCtrl::SetRange(int lowest, int highest) {
  if (native::NumberField* field = fieldOf(this)) field->setRange(lowest, highest);
}

void CSpinButtonCtrl::SetPos(int position) {
  if (native::NumberField* field = fieldOf(this)) field->setValue(position);
}

int CSpinButtonCtrl::GetPos() const {
  const native::NumberField* field = fieldOf(this);
  return field ? field->meant() : 0;
}
