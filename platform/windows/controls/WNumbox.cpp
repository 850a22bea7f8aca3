/*
 * Passes calls on to the native numeric box, which holds format, value and style. Without one,
 * setters change nothing and getters answer with a default. Changes to a part of the format, such
 * as the range, go through SetFormat as a whole.
 */
#include "windows/controls/WNumbox.h"

#include "windows/native/NumericBox.h"

namespace {

native::NumericBox* boxOf(const CWnd* window) {
  return dynamic_cast<native::NumericBox*>(native::widgetOf(window));
}

}  // namespace

std::unique_ptr<native::Window> WNumbox::makeNative(const CREATESTRUCT& create) {
  return std::make_unique<native::NumericBox>(this, native::widgetOf(create.parent));
}

void WNumbox::Initialize(NumberFormat format, double value) {
  // The format comes first, so that the value is moved into the new range and not into the old
  // one.
  SetFormat(std::move(format));
  SetValue(value);
}

const NumberFormat& WNumbox::format() const {
  // The caller gets a reference, so this has to outlive the call.
  static const NumberFormat none;
  return boxOf(this) ? boxOf(this)->format() : none;
}

void WNumbox::SetFormat(NumberFormat format) {
  if (native::NumericBox* box = boxOf(this)) box->setFormat(std::move(format));
}

bool WNumbox::SetUnit(Unit unit) {
  if (!units::isValid(unit)) return false;
  // Starts from a copy, so that the rest of the format stays.
  NumberFormat changed = format();
  changed.unit = unit;
  SetFormat(std::move(changed));
  return true;
}

bool WNumbox::SetDefaultUnit(Unit unit) {
  if (!units::isValid(unit)) return false;
  if (native::NumericBox* box = boxOf(this)) box->setDefaultUnit(unit);
  // Tells that the unit is valid, even if there was no box to take it.
  return true;
}

void WNumbox::SetRange(units::Range range) {
  NumberFormat changed = format();
  changed.range = range;
  SetFormat(std::move(changed));
}

void WNumbox::SetTextLimit(int characters) {
  if (native::NumericBox* box = boxOf(this)) box->setTextLimit(characters);
}

void WNumbox::SetStyle(unsigned style) {
  if (native::NumericBox* box = boxOf(this)) box->setBehaviour(style);
}

unsigned WNumbox::style() const {
  return boxOf(this) ? boxOf(this)->behaviour() : 0;
}

void WNumbox::SetCompanions(Companions companions) {
  if (native::NumericBox* box = boxOf(this)) box->setCompanions(companions);
}

void WNumbox::SetValidator(Validator validator) {
  if (native::NumericBox* box = boxOf(this)) box->validator = std::move(validator);
}

void WNumbox::SetValue(double value) {
  if (native::NumericBox* box = boxOf(this)) box->setValue(value);
}

double WNumbox::GetValue() {
  native::NumericBox* box = boxOf(this);
  if (!box) return 0;
  // Reading can change the box, as it takes in what was typed; with NBS_DEFERRED the typed text is
  // left alone.
  if (!(box->behaviour() & NBS_DEFERRED)) box->commit();
  return box->value();
}

void WNumbox::SetAmbiguous() {
  if (native::NumericBox* box = boxOf(this)) box->setAmbiguous();
}

bool WNumbox::IsAmbiguous() const {
  return boxOf(this) && boxOf(this)->isAmbiguous();
}

std::string WNumbox::refusal() const {
  return boxOf(this) ? boxOf(this)->refusal() : std::string();
}
