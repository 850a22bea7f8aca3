#include "fills/Alike.h"

#include "fills/Arrowhead.h"
#include "fills/WideLine.h"

namespace fills {

Each<Fill> alike(const Fill& fill) {
  const auto take = [](Fill& own, const Fill& wanted) {
    const bool overprints = own.overprints && !wanted.isNone();
    own = wanted;
    own.overprints |= overprints;
  };
  return Each<Fill>(take, fill).orNew(fill);
}

Each<Outline> alike(const Outline& pen) {
  return pen.isNone() ? Each<Outline>::gone() : alike(pen, WOutlineFlags::all());
}

Each<Outline> alike(const Outline& pen, WOutlineFlags parts) {
  const auto take = [](Outline& own, const Outline& wanted, const WOutlineFlags& taken) {
    update(own, wanted, taken);
  };
  return Each<Outline>(take, pen, parts).orNew(Outline::none());
}

std::optional<Fill> givenToAll(const Each<Fill>& each) {
  static const Fill plain(colour::Colour::white()), fountain = defaultFill(FillKind::fountain);
  const std::optional<Fill> one = each.of(&plain), other = each.of(&fountain);
  if (one != other) return std::nullopt;
  return one.value_or(Fill());
}

namespace {

/// Nothing of it is as usual.
Outline unusual() {
  Outline pen(1, colour::Colour::white());
  pen.kind = OutlineKind::enhanced;
  pen.behindFill = pen.scalesWithObject = true;
  pen.cap = geometry::Cap::square;
  pen.join = geometry::Join::bevelled;
  pen.nibStretch = 1;
  pen.nibAngle = pen.sharpestMitre = 1;
  pen.dashes = {1, 2, 3};
  pen.dotLength = pen.dashOffset = 1;
  pen.startArrow = pen.endArrow = std::make_shared<const Arrowhead>();
  pen.wideLine = std::make_shared<const WideLine>();
  pen.screen.frequency = 1;
  return pen;
}

}  // namespace

WOutlineFlags givenToAll(const Each<Outline>& each) {
  static const Outline usual, other = unusual();
  const std::optional<Outline> one = each.of(&usual), two = each.of(&other);
  if (!one || !two) return one || two ? WOutlineFlags() : WOutlineFlags::type;
  WOutlineFlags parts = differences(usual, other);
  parts.remove(differences(*one, *two).parts());
  return parts;
}

}  // namespace fills
