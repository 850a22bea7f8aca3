/*
 * Copies and compares outlines part by part. One table pairs flags with members of Outline, and
 * both functions walk through it, so a member added there is copied and compared alike.
 */
#include "fills/WOutlineFlags.h"

#include "fills/Arrowhead.h"
#include "fills/WideLine.h"

namespace fills {
namespace {

template <class See>
void forEachPart(See&& see) {
  using F = WOutlineFlags;
  see(F::type, &Outline::kind);
  see(F::behindFill, &Outline::behindFill);
  see(F::scaleWithObject, &Outline::scalesWithObject);
  see(F::caps, &Outline::cap);
  see(F::join, &Outline::join);
  see(F::join, &Outline::sharpestMitre);
  see(F::width, &Outline::width);
  see(F::nibStretch, &Outline::nibStretch);
  see(F::nibAngle, &Outline::nibAngle);
  see(F::colour, &Outline::colour);
  see(F::screen, &Outline::screen);
  see(F::dashes, &Outline::dashes);
  see(F::dashes, &Outline::dashOffset);
  see(F::startArrow, &Outline::startArrow);
  see(F::endArrow, &Outline::endArrow);
  see(F::dotLength, &Outline::dotLength);
  // Either bit is enough for update to copy the wide line, while differences reports both.
  see(F::enhancedStyle | F::penWidth, &Outline::wideLine);
}

template <class Value>
bool isSame(const Value& a, const Value& b) {
  return a == b;
}
// Shared pointers are compared by what they point to: two nulls are the same, one null is a
// difference.
template <class Value>
bool isSame(const std::shared_ptr<const Value>& a, const std::shared_ptr<const Value>& b) {
  return a == b || (a && b && *a == *b);
}

}  // namespace

void update(Outline& outline, const Outline& from, WOutlineFlags parts) {
  forEachPart([&](std::uint32_t part, auto member) {
    if (parts.has(part)) outline.*member = from.*member;
  });
  // The style goes along with the colour but is not in the table, so differences does not compare
  // it.
  if (parts.has(WOutlineFlags::colour)) outline.colourStyle = from.colourStyle;
}

WOutlineFlags differences(const Outline& a, const Outline& b) {
  WOutlineFlags parts;
  forEachPart([&](std::uint32_t part, auto member) {
    if (!isSame(a.*member, b.*member)) parts.add(part);
  });
  return parts;
}

}  // namespace fills
