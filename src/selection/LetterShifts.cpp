#include "module/selection/LetterShifts.h"

#include <cmath>

#include "module/docview/WVGDoc.h"
#include "text/Attributes.h"
#include "tools/base/StateMachine.h"

namespace {

constexpr int movingLetters = 18;

int MulDivRound(double a, double b, double c) {
  return toUnit(std::floor(a * b / c + 0.5));
}

/// In whole per cent of the size of the type. Letters on a curve go other ways than the pointer.
int draggedShift(double RealPoint::*axis) {
  const SelectionPreview* drag = SMGetPreview();
  if (!drag || SMGetCurrentStateID(SMGetActiveStateMachine()) != movingLetters) return 0;
  const WSelectionInfo& info = GetActiveVGDoc()->GetSelectionInfo();
  const text::CharacterFormat& look = info.GetPropText().character;
  const std::int32_t size = look.type(text::scriptGroup(look.language)).size;
  if (info.HasFittedText() || size <= 0) return 0;
  return MulDivRound(drag->change.map(RealPoint()).*axis, 100, size);
}

}  // namespace

framework::NumberField followingDraggedLetters(framework::NumberField field,
                                               double RealPoint::*axis) {
  field.value = [before = std::move(field.value), axis] {
    std::optional<double> shift = before();
    if (shift) *shift += draggedShift(axis) * (text::whole / 100.0);
    return shift;
  };
  return field;
}
