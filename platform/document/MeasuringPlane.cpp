#include "document/MeasuringPlane.h"

#include <array>

#include "document/Bends.h"

namespace document {

namespace {

constexpr double tolerance = 1e-4;
constexpr std::array slanting = {EDrawingPlane::xy, EDrawingPlane::zy, EDrawingPlane::xz};

Matrix withoutMove(Matrix matrix) {
  matrix.c = matrix.f = 0;
  return matrix;
}

bool hasSquareAxes(const Matrix& m) {
  return std::abs(m.a * m.b + m.d * m.e) <= tolerance * std::hypot(m.a, m.d) * std::hypot(m.b, m.e);
}

/// It turns, mirrors and scales, but distorts nothing.
bool isSimilarity(const Matrix& m) {
  const double x = std::hypot(m.a, m.d), y = std::hypot(m.b, m.e);
  return hasSquareAxes(m) && std::abs(x - y) <= tolerance * x;
}

bool isRigid(const Matrix& m) {
  return isSimilarity(m) && std::abs(std::hypot(m.a, m.d) - 1) <= tolerance;
}

bool isNearIdentity(const Matrix& m) {
  return isRigid(m) && std::abs(m.a - 1) <= tolerance && std::abs(m.e - 1) <= tolerance;
}

}  // namespace

bool keepsLengths(const Matrix& plane, const Matrix& transformation,
                  const CDrawingProfile& profile) {
  // Something scaled could look like something laid onto a plane that only scales.
  if (isSimilarity(transformation)) return isRigid(transformation);
  const Matrix now = then(plane, withoutMove(transformation));
  return isRigid(now) || std::ranges::any_of(slanting, [&](EDrawingPlane each) {
           return isRigid(then(now, profile.planeOf(each).GetInverseMatrix()));
         });
}

Matrix measuringPlane(const Matrix& plane, const Matrix& transformation,
                      const CDrawingProfile& profile) {
  if (transformation.isTranslation()) return plane;
  if (!keepsLengths(plane, transformation, profile)) {
    return transformation.determinant() > 0
               ? then(plane, Matrix::rotation(transformation.rotationDegrees()))
               : plane;
  }
  Matrix now = then(plane, withoutMove(transformation));
  // A mirrored plane has the same lengths, but its texts could not be read.
  if (now.determinant() < 0) now = then(Matrix::scaling(-1, 1), now);
  if (isNearIdentity(now)) return {};
  for (const EDrawingPlane each : slanting) {
    const CDrawingPlane known = profile.planeOf(each);
    if (isNearIdentity(then(now, known.GetInverseMatrix()))) return known.GetMatrix();
  }
  return now;
}

std::optional<Matrix> planeUnder(const Node& object, const CDrawingProfile& profile) {
  const Matrix whole = withoutMove(wholeTransformation(object));
  if (!whole.isInvertible() || hasSquareAxes(whole)) return std::nullopt;
  for (const EDrawingPlane each : slanting) {
    const CDrawingPlane plane = profile.planeOf(each);
    if (hasSquareAxes(then(whole, plane.GetInverseMatrix()))) return plane.GetMatrix();
  }
  return std::nullopt;
}

Matrix wholeTransformation(const Node& object) {
  Matrix whole;
  if (object.details && object.details->bends) {
    for (const Bend& bend : object.details->bends->all) whole = then(whole, bend.before);
  }
  return then(whole, object.transformation);
}

}  // namespace document
