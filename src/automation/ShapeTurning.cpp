// How shapes are turned and skewed.
#include "document/Log.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "module/automation/ShapeMembers.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

com::X ShapeMembers::rotationCentreX() const {
  return rotationCentre().x;
}
com::Y ShapeMembers::rotationCentreY() const {
  return rotationCentre().y;
}
void ShapeMembers::setRotationCentreX(com::X x) {
  keepRotationCentre({x, rotationCentre().y});
}
void ShapeMembers::setRotationCentreY(com::Y y) {
  keepRotationCentre({rotationCentre().x, y});
}
void ShapeMembers::setRotationCentre(com::X x, com::Y y) {
  keepRotationCentre({x, y});
}

Point ShapeMembers::rotationCentre() const {
  if (subject().empty()) return reference();
  return drawing()->rotationCentre.get().value_or(rounded(box().centre()));
}
void ShapeMembers::keepRotationCentre(Point centre) {
  if (!subject().empty()) drawing()->rotationCentre.set(centre);
}

void ShapeMembers::turn(Angle angle, Point centre) {
  if (angle == 0) return;
  place([&](const document::Subject& objects) {
    return LogDistortRotate(objects, angle, centre, leavesOriginals());
  });
}
void ShapeMembers::rotate(double degrees, int onPlane) {
  const Angle angle = angleOf(degrees);
  if (onPlane == 0) return turn(angle, rotationCentre());
  if (angle == 0 || hasNothing()) return;
  place([&](const document::Subject& objects) {
    IDrawRotateData data{.angle = angle,
                         .leavesOriginals = leavesOriginals(),
                         .ground = ground(onPlane),
                         .isAboutMiddle = true};
    return document::log(objects, document::Operation::rotate, data);
  });
}
void ShapeMembers::rotateAbout(double degrees, com::X x, com::Y y) {
  turn(angleOf(degrees), {x, y});
}

void ShapeMembers::skew(double degreesX, double degreesY, int onPlane) {
  const Angle x = angleOf(degreesX), y = angleOf(degreesY);
  place([&](const document::Subject& objects) {
    return LogDistortProjectedSkew(objects, ground(onPlane), x, y,
                                   drawing()->settings.get().referencePoint, leavesOriginals());
  });
}
void ShapeMembers::skewAbout(double degreesX, double degreesY, com::X x, com::Y y) {
  const Matrix skewing =
      Matrix::skewing(toDegrees(angleOf(degreesX)), toDegrees(angleOf(degreesY)), Point{x, y});
  if (hasNothing() || hasFromOthers(Given::place)) return;
  need(leavesOriginals() ? LogObjectDuplicateBy({document(), subject()}, skewing).result()
                         : LogDistortMatrix(operands(), skewing));
}

void ShapeMembers::transformAbout(double d11, double d12, double d21, double d22, com::X x,
                                  com::Y y) {
  needFinite({d11, d12, d21, d22});
  Matrix matrix{d11, d12, 0, d21, d22, 0};
  if (!matrix.isInvertible()) com::fail(E_INVALIDARG, texts::automationFlattens);
  const RealPoint centre = Point{x, y};
  const RealPoint moved = centre - matrix.map(centre);
  matrix.c = moved.x;
  matrix.f = moved.y;
  place([&](const document::Subject& objects) { return LogDistortMatrix(objects, matrix); });
}

std::vector<com::Row> ShapeMembers::turningRows() {
  using S = ShapeMembers;
  using com::method;
  using com::property;
  return {
      property("RotationCenterX", &S::rotationCentreX, &S::setRotationCentreX),
      property("RotationCenterY", &S::rotationCentreY, &S::setRotationCentreY),
      method("SetRotationCenter", &S::setRotationCentre, "X, Y"),
      method("Rotate", &S::rotate, "Angle, OnPlane=0"),
      method("RotateEx", &S::rotateAbout, "Angle, CenterX, CenterY"),
      method("Skew", &S::skew, "AngleX, AngleY=0, OnPlane=0"),
      method("SkewEx", &S::skewAbout, "AngleX, AngleY, CenterX, CenterY"),
      method("ClearTransformations", &S::operate<LogDistortResetTransfo>),
  };
}
