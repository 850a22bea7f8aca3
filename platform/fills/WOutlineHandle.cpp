/*
 * Keeps an outline behind a shared pointer to a constant value. Setters either alter a copy and
 * swap the pointer or put a whole new outline in place, and the getters read whatever the pointer
 * holds at the time.
 */
#include "fills/WOutlineHandle.h"

#include <algorithm>

#include "fills/Library.h"

using fills::Outline;
using fills::OutlineKind;

WOutlineHandle::WOutlineHandle() : WOutlineHandle(Outline()) {}

WOutlineHandle::WOutlineHandle(Outline outline)
    : outline_(std::make_shared<const Outline>(std::move(outline))) {}

WOutlineHandle::WOutlineHandle(fills::OutlinePtr outline) : outline_(std::move(outline)) {
  // Null means no outline here, unlike the default constructor, which takes the values of a fresh
  // Outline.
  static const auto none = std::make_shared<const Outline>(Outline::none());
  if (!outline_) outline_ = none;
}

// Whoever holds the old value keeps it.
template <class Change>
void WOutlineHandle::change(Change change) {
  auto changed = std::make_shared<Outline>(*outline_);
  change(*changed);
  outline_ = std::move(changed);
}

int WOutlineHandle::GetCGEType() const {
  return int(outline_->kind) | (outline_->behindFill ? behindFill : 0) |
         (outline_->scalesWithObject ? scalesWithObject : 0);
}

// No outline wins over all other kinds. Enhanced counts if there is a wide line to draw; otherwise
// the dashes decide, whatever the type asks for: a dashed type with an empty pattern becomes
// solid. Either of the two extra bits that is missing is switched off.
void WOutlineHandle::SetCGEType(int type) {
  change([&](Outline& outline) {
    outline.behindFill = type & behindFill;
    outline.scalesWithObject = type & scalesWithObject;
    if (type & int(OutlineKind::none)) {
      outline.kind = OutlineKind::none;
    } else if (type & int(OutlineKind::enhanced) && outline.wideLine) {
      outline.kind = OutlineKind::enhanced;
    } else {
      outline.kind = outline.dashes.isEmpty() ? OutlineKind::solid : OutlineKind::dashed;
    }
  });
}

void WOutlineHandle::SetCGEOutline(Outline outline) {
  outline_ = std::make_shared<const Outline>(std::move(outline));
}

// Width, colour and dashes stay, so a later SetCGEType can bring the line back as it was.
void WOutlineHandle::SetToNoOutline() {
  change([](Outline& outline) { outline.kind = OutlineKind::none; });
}

void WOutlineHandle::SetWidth(std::int32_t width) {
  change([&](Outline& outline) { outline.width = std::max(0, width); });
}

void WOutlineHandle::SetOverprint(bool on) {
  change([&](Outline& outline) { outline.overprints = on; });
}

int WOutlineHandle::GetLeftArrowStyle() const {
  return fills::Library::ofProgram().numberOf(outline_->startArrow);
}

int WOutlineHandle::GetRightArrowStyle() const {
  return fills::Library::ofProgram().numberOf(outline_->endArrow);
}

// A number out of range changes nothing. A valid one replaces the whole outline, including
// settings made before.
bool WOutlineHandle::SetPresetPen(int number) {
  if (number < 0 || number >= fills::presetPens) return false;
  SetCGEOutline(fills::presetPen(number));
  return true;
}

bool operator==(const WOutlineHandle& a, const WOutlineHandle& b) {
  return a.outline_ == b.outline_ || *a.outline_ == *b.outline_;
}
