#include "fills/WOutlineFlags.h"

namespace fills {

void update(Outline& outline, const Outline& from, WOutlineFlags parts) {
  const auto take = [&](std::uint32_t part, auto member) {
    if (parts.has(part)) outline.*member = from.*member;
  };
  take(WOutlineFlags::type, &Outline::kind);
  take(WOutlineFlags::behindFill, &Outline::behindFill);
  take(WOutlineFlags::scaleWithObject, &Outline::scalesWithObject);
  take(WOutlineFlags::caps, &Outline::cap);
  take(WOutlineFlags::join, &Outline::join);
  take(WOutlineFlags::join, &Outline::sharpestMitre);
  take(WOutlineFlags::width, &Outline::width);
  take(WOutlineFlags::nibStretch, &Outline::nibStretch);
  take(WOutlineFlags::nibAngle, &Outline::nibAngle);
  take(WOutlineFlags::colour, &Outline::colour);
  take(WOutlineFlags::colour, &Outline::colourStyle);
  take(WOutlineFlags::screen, &Outline::screen);
  take(WOutlineFlags::dashes, &Outline::dashes);
  take(WOutlineFlags::dashes, &Outline::dashOffset);
  take(WOutlineFlags::startArrow, &Outline::startArrow);
  take(WOutlineFlags::endArrow, &Outline::endArrow);
  take(WOutlineFlags::dotLength, &Outline::dotLength);
  take(WOutlineFlags::enhancedStyle | WOutlineFlags::penWidth, &Outline::wideLine);
}

}  // namespace fills
