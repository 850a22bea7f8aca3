/*
 * Gives macros a point that is tied to a shape or stands free, and hands it on as a place or as
 * the end of a line. shape_ decides which it is: a tied point passes on its place and index, a
 * free one is moved to the origin of the page that uses it. Setting a coordinate clears shape_, so
 * a tied point can become free but not tied again.
 */
#include "module/automation/coVGSnapPoint.h"

#include "module/automation/coVGPeer.h"
#include "module/automation/curves/coVGCurve.h"
#include "module/automation/curves/coVGNode.h"
#include "names/texts/macros.h"

com::Units coVGSnapPoint::units() const {
  if (drawing()) return DocumentBound::units();
  const double factor = GetUnitFactor(std::int32_t(coVGPeer::instance()->unit()));
  return {{factor, factor}, {}};
}
Point coVGSnapPoint::placeFor(const com::Units& user) const {
  if (shape_) return place_;
  const com::Units own = units();
  // Keeps the distance to the origin: x 20 with its own origin at 100 becomes 220 for a user with
  // the origin at 300.
  return {place_.x + user.origin[0] - own.origin[0], place_.y + user.origin[1] - own.origin[1]};
}
tools::End coVGSnapPoint::endFor(const com::Units& user) const {
  if (!shape_) return {placeFor(user)};
  return {place_, shape_.GetStaticID(), index_};
}
ComPtr<coVGPeer> coVGSnapPoint::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGShape> coVGSnapPoint::parent() const {
  return boundTo<coVGShape>(drawing(), shape_);
}
ComPtr<coVGNode> coVGSnapPoint::node() const {
  if (!shape_) return nullptr;
  if (index_ < 0) com::fail(E_FAIL, texts::automationWrongKind);
  const ComPtr<coVGCurve> curve = parent()->curve();
  // index_ counts all points of the path, so numberOf has to turn it into the node's number.
  return makeCom<coVGNode>(curve, curve->path()->nodes().numberOf(std::size_t(index_)));
}
void coVGSnapPoint::setX(com::X x) {
  place_.x = x;
  shape_ = {};
}
void coVGSnapPoint::setY(com::Y y) {
  place_.y = y;
  shape_ = {};
}

const com::Class& coVGSnapPoint::type() {
  using S = coVGSnapPoint;
  using com::property;
  static const com::Class type("SnapPoint",
                               {
                                   property("Application", &S::application, "", com::unchecked),
                                   property("Parent", &S::parent),
                                   property("PositionX", &S::x, &S::setX),
                                   property("PositionY", &S::y, &S::setY),
                                   property("IsFree", &S::isFree),
                                   property("Node", &S::node),
                               });
  return type;
}
