// The room that a frame has for lines.
//
// Lines count in the frame's flow: `along` runs with the lines from the edge where they begin to
// the right, `depth` downwards from the top edge. Vertical writing turns the flow by a quarter.
#pragma once

#include <optional>
#include <vector>

#include "text/Curve.h"
#include "text/Frame.h"

namespace text {

struct Span {
  double begin = 0;
  double end = 0;

  double length() const { return end - begin; }
};

class Area {
 public:
  /// Where text begins at the right, so do its columns.
  explicit Area(const Frame& frame, bool isVertical = false, bool runsLeft = false);

  /// In the order in which they are read.
  int columnCount() const { return int(columns_.size()); }
  Span column(int index) const { return columns_[index]; }
  /// Which one it is counted from the left, and the other way round.
  int fromLeft(int column) const { return runsLeft_ ? columnCount() - 1 - column : column; }
  /// From the top edge to the lower one; infinite in the open plane.
  double depth() const { return depth_; }
  /// The baseline of a column's first line whose letters rise so high, and reach so low: 0 or less.
  double firstBaseline(int column, double ascent, double descent) const;
  /// Lets a column begin lower, with more room between its lines.
  void lower(int column, double top, double between);
  double between(int column) const { return lowered_.empty() ? 0 : lowered_[column].between; }
  /// Whether a line is still in the frame.
  bool holds(double baseline, double descent, bool isFirst) const;
  /// The longest line that a column can take.
  double widest(int column) const { return widest_[column]; }
  /// That a line needs where it makes way for an obstacle.
  int fewestLetters() const { return fewestLetters_; }
  /// Every line of a column has the same room.
  bool isUniform() const { return edges_.empty() && obstacles_.empty() && slant_ == 0; }
  const std::optional<Curve>& curve() const { return curve_; }

  /// The stretches of a column that are free all the way between two depths, in the order in which
  /// they are along the line.
  std::vector<Span> room(int column, double top, double bottom) const;

  /// Maps something `width` long that begins at (0, 0), with x along the line and y upwards, from
  /// its place in the flow to the frame.
  Matrix placed(double along, double depth, double width) const;
  /// The place of the flow that lies under a point of the frame: x along, y the depth.
  RealPoint flowAt(RealPoint point) const;

 private:
  struct Edge {
    RealPoint a;
    RealPoint b;
  };
  struct Blocked {
    std::vector<Edge> edges;  ///< of the outline, or of the box around it
    Wrap wrap;
    double distance;
    Span across{};  ///< from side to side
  };

  struct Lowered {
    double top = 0;
    double between = 0;
  };

  void measureWidest();
  static std::vector<Edge> edgesOf(const geometry::Path& path, const Matrix& matrix);
  /// What the edges cover between two heights.
  static std::optional<Span> within(const Edge& edge, double low, double high);
  std::vector<Span> inside(double low, double high) const;

  Frame::Kind kind_;
  bool runsLeft_ = false;
  double depth_ = 0;
  double slant_ = 0;  ///< shift of the lines for each unit of depth
  Matrix flow_;       ///< from the flow, with y upwards, to the frame
  std::vector<Span> columns_;
  std::vector<double> widest_;
  std::vector<Edge> edges_;  ///< of a shape
  std::vector<Blocked> obstacles_;
  int fewestLetters_ = 0;
  std::vector<Lowered> lowered_;  ///< for each column, or for none
  std::optional<Curve> curve_;
  FITTEXTDATA fit_;
};

}  // namespace text
