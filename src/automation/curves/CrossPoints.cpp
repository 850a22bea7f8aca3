/*
 * Hands the places where two paths cross to macros, as a list and as single objects. The list
 * keeps plain places, and both the lookup by index and the enumeration wrap them in new objects
 * when asked. The stored places don't follow later changes to the curve.
 */
#include "module/automation/curves/CrossPoints.h"

#include "module/automation/coVGPeer.h"

ComPtr<coVGCrossPoint> coVGCrossPoints::item(int index) const {
  constexpr int last = -11;
  // With four places -11 becomes 4; 0 is left as it is for the range check below.
  if (index < 0) index = index == last ? count() : 1;
  needWithin("Index", index, 1, count());
  return made(places_[std::size_t(index - 1)]);
}
ComPtr<com::Items> coVGCrossPoints::each() const {
  return com::itemsOf(places_, [&](const Place& place) { return made(place); });
}

const com::Class& coVGCrossPoint::type() {
  using C = coVGCrossPoint;
  static const com::Class type("CrossPoint", {
                                                 com::property("PositionX", &C::positionX),
                                                 com::property("PositionY", &C::positionY),
                                                 com::property("Offset", &C::offset),
                                             });
  return type;
}

const com::Class& coVGCrossPoints::type() {
  using C = coVGCrossPoints;
  static const com::Class type("CrossPoints",
                               {
                                   com::property("Item", &C::item, "Index", com::isDefault),
                                   com::property("_NewEnum", &C::each),
                                   com::property("Count", &C::count),
                               });
  return type;
}
