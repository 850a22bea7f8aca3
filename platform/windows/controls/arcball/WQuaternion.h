// Directions and rotations in space: x to the right, y up, z towards the viewer.
#pragma once

#include <algorithm>
#include <cmath>

struct WVector3D {
  double x = 0;
  double y = 0;
  double z = 0;

  friend bool operator==(const WVector3D&, const WVector3D&) = default;
  friend WVector3D operator-(const WVector3D& a, const WVector3D& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
  }
  friend WVector3D operator+(const WVector3D& a, const WVector3D& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
  }
  friend WVector3D operator*(const WVector3D& a, double factor) {
    return {a.x * factor, a.y * factor, a.z * factor};
  }

  double dot(const WVector3D& other) const { return x * other.x + y * other.y + z * other.z; }
  WVector3D cross(const WVector3D& other) const {
    return {y * other.z - z * other.y, z * other.x - x * other.z, x * other.y - y * other.x};
  }
  double length() const { return std::sqrt(dot(*this)); }
};

/// A rotation about the axis (x, y, z) by twice the arc cosine of w. Its length is 1.
struct WQuaternion {
  double x = 0;
  double y = 0;
  double z = 0;
  double w = 1;

  friend bool operator==(const WQuaternion&, const WQuaternion&) = default;

  /// What turns a ball that is dragged from one of its points to another: by twice the angle
  /// between them, so that a drag across the whole ball turns it once.
  static WQuaternion RotationCreate(const WVector3D& from, const WVector3D& to) {
    const WVector3D axis = from.cross(to);
    return WQuaternion{axis.x, axis.y, axis.z, from.dot(to)}.NoError();
  }

  /// The same without the errors that add up in calculations.
  WQuaternion NoError() const {
    const double length = std::sqrt(x * x + y * y + z * z + w * w);
    return length > 0 ? WQuaternion{x / length, y / length, z / length, w / length} : WQuaternion();
  }
  /// First `first`, then this one.
  WQuaternion operator*(const WQuaternion& first) const {
    return {w * first.x + x * first.w + y * first.z - z * first.y,
            w * first.y - x * first.z + y * first.w + z * first.x,
            w * first.z + x * first.y - y * first.x + z * first.w,
            w * first.w - x * first.x - y * first.y - z * first.z};
  }
  WVector3D rotate(const WVector3D& v) const {
    const WVector3D axis{x, y, z};
    const WVector3D side = axis.cross(v) * 2;
    return v + side * w + axis.cross(side);
  }
  /// In radians.
  double RotationTheta() const { return 2 * std::acos(std::clamp(w, -1.0, 1.0)); }
};
