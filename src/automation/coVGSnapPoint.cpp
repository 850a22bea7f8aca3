#include "module/automation/coVGSnapPoint.h"

#include "module/automation/coVGPeer.h"

com::Units coVGSnapPoint::units() const {
  if (drawing()) return drawing()->units();
  const double factor = GetUnitFactor(std::int32_t(coVGPeer::instance()->unit()));
  return {{factor, factor}, {}};
}
ComPtr<coVGPeer> coVGSnapPoint::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGShape> coVGSnapPoint::parent() const {
  return boundTo<coVGShape>(drawing(), shape_);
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
                               });
  return type;
}
