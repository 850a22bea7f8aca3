// The one form in which outlines pass through the program: points in document units, and beside
// each point a byte that says what it is.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/Geometry.h"

namespace geometry {

/// What a point is. A line adds one point, a cubic curve three (control, control, end).
enum class PointKind : std::uint8_t { start, line, curve, control };

/// How the curve passes through a node.
enum class Joint : std::uint8_t { cusp, smooth, symmetrical };

/// One byte: bits 6-7 the kind, 4-5 the joint, 3 the subpath is closed (on its first and its last
/// point), 2 an end of a subpath, 0 enabled (chosen for node editing).
class NodeType {
 public:
  constexpr NodeType() = default;
  constexpr explicit NodeType(std::uint8_t bits) : bits_(bits) {}
  constexpr NodeType(PointKind kind, Joint joint = Joint::cusp)
      : bits_(static_cast<std::uint8_t>(int(kind) << 6 | int(joint) << 4)) {}

  friend constexpr bool operator==(NodeType, NodeType) = default;

  constexpr std::uint8_t bits() const { return bits_; }
  constexpr PointKind kind() const { return PointKind(bits_ >> 6); }
  constexpr Joint joint() const { return Joint(std::min(bits_ >> 4 & 3, 2)); }
  constexpr bool isNode() const { return kind() != PointKind::control; }
  constexpr bool isClosed() const { return bits_ & 0x08; }
  constexpr bool isEnabled() const { return bits_ & 0x01; }

  constexpr void setKind(PointKind kind) {
    bits_ = static_cast<std::uint8_t>((bits_ & 0x3F) | int(kind) << 6);
  }
  constexpr void setJoint(Joint joint) {
    bits_ = static_cast<std::uint8_t>((bits_ & 0xCF) | int(joint) << 4);
  }
  constexpr void setClosed(bool on) { set(0x08, on); }
  constexpr void setEnd(bool on) { set(0x04, on); }
  constexpr void setEnabled(bool on) { set(0x01, on); }

 private:
  constexpr void set(int bit, bool on) {
    bits_ = static_cast<std::uint8_t>(on ? bits_ | bit : bits_ & ~bit);
  }

  std::uint8_t bits_ = 0;
};

/// Any number of subpaths, each a run from one start point to the next.
struct Path {
  std::vector<Point> points;
  std::vector<NodeType> types;

  friend bool operator==(const Path&, const Path&) = default;

  bool isEmpty() const { return points.empty(); }

  void moveTo(Point p);
  void lineTo(Point p);
  void curveTo(Point control1, Point control2, Point end);
  /// Ends the last subpath where it began; adds a line when the two places differ.
  void close();
  void append(const Path& other);

  void transform(const Matrix& matrix);
  /// The box around all points, control points too: quick, and never too small.
  Rect pointBox() const;
};

}  // namespace geometry
