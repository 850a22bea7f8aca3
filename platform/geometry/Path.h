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

/// Which areas a path fills that crosses itself or holds others: those that an odd number of its
/// lines surrounds, or all that it winds around.
enum class FillRule : std::uint8_t { evenOdd, nonZero };

/// How the curve passes through a node.
enum class Joint : std::uint8_t { cusp, smooth, symmetrical };

/// One byte: bits 6-7 the kind, 4-5 the joint, 3 the subpath is closed (on its first and its last
/// point), 2 a node of its own (on neither control points nor the point that closes a subpath),
/// 0 enabled (chosen for node editing).
class NodeType {
 public:
  constexpr NodeType() = default;
  constexpr explicit NodeType(std::uint8_t bits) : bits_(bits) {}
  constexpr NodeType(PointKind kind, Joint joint = Joint::cusp)
      : bits_(static_cast<std::uint8_t>(int(kind) << 6 | int(joint) << 4 |
                                        (kind == PointKind::control ? 0 : 0x04))) {}

  friend constexpr bool operator==(NodeType, NodeType) = default;

  constexpr std::uint8_t bits() const { return bits_; }
  constexpr PointKind kind() const { return PointKind(bits_ >> 6); }
  constexpr Joint joint() const { return Joint(std::min(bits_ >> 4 & 3, 2)); }
  constexpr bool isStart() const { return kind() == PointKind::start; }
  constexpr bool isControl() const { return kind() == PointKind::control; }
  constexpr bool isSegmentEnd() const { return !isStart() && !isControl(); }
  /// Control points are no nodes, nor is the point that closes a subpath: it repeats the first.
  constexpr bool isNode() const { return isStart() || (!isControl() && !isClosed()); }
  constexpr bool isClosed() const { return bits_ & 0x08; }
  constexpr bool isEnabled() const { return bits_ & 0x01; }

  constexpr void setKind(PointKind kind) {
    bits_ = static_cast<std::uint8_t>((bits_ & 0x3F) | int(kind) << 6);
    set(0x04, isNode());
  }
  constexpr void setJoint(Joint joint) {
    bits_ = static_cast<std::uint8_t>((bits_ & 0xCF) | int(joint) << 4);
  }
  /// Marks the first or the last point of a closed subpath.
  constexpr void setClosed(bool on) {
    set(0x08, on);
    set(0x04, isNode());
  }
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
  /// The box around all points, control points too: quick, and never too small. Bounds.h has the
  /// exact one.
  Rect pointBox() const;
  /// Every subpath begins with a start and consists of whole segments. All that a Path offers keeps
  /// it so; ask for points and types that come from outside.
  bool isWellFormed() const;
};

}  // namespace geometry
