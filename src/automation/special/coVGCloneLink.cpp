#include "module/automation/special/coVGCloneLink.h"

#include "document/Clones.h"
#include "document/operations/Objects.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/coVGShape.h"

using document::OwnOfClone;

coVGCloneLink::coVGCloneLink(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
    : ShapePart(type(), std::move(drawing), node, [](const document::Node& each) {
        return document::masterOf(each) != document::noNode;
      }) {}

ComPtr<coVGShape> coVGCloneLink::original() const {
  return shapeOf(document::masterOf(data()));
}

template <auto part>
bool coVGCloneLink::isLinked() const {
  OwnOfClone without = data().details->links.own;
  part(without, false);
  return without == data().details->links.own;
}
template <auto part>
void coVGCloneLink::link(bool on) const {
  if (!on) return;
  OwnOfClone parts;
  part(parts, true);
  takeOver(parts);
}
void coVGCloneLink::linkAll() const {
  takeOver({true, true, true, true, true});
}
void coVGCloneLink::takeOver(OwnOfClone parts) const {
  need(LogCloneRevertToMaster(subject(), parts));
}

const com::Class& coVGCloneLink::type() {
  using C = coVGCloneLink;
  using com::property;
  constexpr auto fill = [](OwnOfClone& own, bool is) { own.fill = is; };
  constexpr auto outline = [](OwnOfClone& own, bool is) { own.outline = is; };
  constexpr auto shape = [](OwnOfClone& own, bool is) { own.shape = is; };
  constexpr auto transformation = [](OwnOfClone& own, bool is) { own.transformation = is; };
  constexpr auto colourMask = [](OwnOfClone& own, bool is) { own.colourMask = is; };
  static const com::Class type(
      "CloneLink",
      {property("Application", &C::application, "", com::unchecked), property("Parent", &C::shape),
       property("CloneParent", &C::original),
       property("FillLinked", &C::isLinked<fill>, &C::link<fill>),
       property("OutlineLinked", &C::isLinked<outline>, &C::link<outline>),
       property("ShapeLinked", &C::isLinked<shape>, &C::link<shape>),
       property("TransformLinked", &C::isLinked<transformation>, &C::link<transformation>),
       property("BitmapColorMaskLinked", &C::isLinked<colourMask>, &C::link<colourMask>),
       com::method("RestoreAllLinks", &C::linkAll)});
  return type;
}
