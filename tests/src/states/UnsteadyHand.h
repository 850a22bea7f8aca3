// A hand that draws at random, and misses what it points at by some pixels.
#pragma once

#include <random>
#include <vector>

#include "base/Folders.h"
#include "document/DrawingProfilePreset.h"
#include "document/operations/Projection.h"
#include "geometry/Segment.h"
#include "src/states/Hand.h"

/// What is seen as one line: one side, or all quarters of a circle.
using SeenLine = std::vector<geometry::Segment>;

inline std::vector<SeenLine> linesOf(const geometry::Path& path, const Matrix& place,
                                     bool isCircle) {
  std::vector<SeenLine> lines;
  for (const geometry::SegmentPlace each : segmentsOf(path)) {
    if (!isCircle || lines.empty()) lines.emplace_back();
    lines.back().push_back(each.segment().mapped(place));
  }
  return lines;
}

inline RealPoint nearestOn(const SeenLine& line, RealPoint place) {
  geometry::Segment::Nearest nearest{.squaredDistance = HUGE_VAL};
  for (const geometry::Segment& part : line) {
    const auto there = part.nearest(place);
    if (there.squaredDistance < nearest.squaredDistance) nearest = there;
  }
  return nearest.point;
}

class UnsteadyHand : public Hand {
 public:
  UnsteadyHand(RunningProgram& program, int seed)
      : Hand(program), knowsAllProjections(seed > 1000), random_(unsigned(seed)) {}

  int number(int below) { return int(random_() % unsigned(below)); }
  int between(int least, int most) { return least + number(most - least + 1); }
  template <class Value>
  Value oneOf(const std::vector<Value>& all) {
    return all[std::size_t(number(int(all.size())))];
  }

  /// Isometric as it is, or one of others: dimetric or cabinet.
  void chooseProjection(int known = 2) {
    if (knowsAllProjections) return chooseAnyProjection();
    const int chosen = number(known);
    if (chosen == 0) return;
    const DrawingProfileParams dimetric{.xAxis = 353 * angleUnitsPerDegree,
                                        .zAxis = 221 * angleUnitsPerDegree,
                                        .xScale = 0.943,
                                        .yScale = 0.943,
                                        .zScale = 0.471};
    const DrawingProfileParams cabinet{
        .xAxis = 0, .zAxis = 225 * angleUnitsPerDegree, .xScale = 1, .yScale = 1, .zScale = 0.5};
    EXPECT_TRUE(
        LogDrawingProfile(program_.document(), CDrawingProfile(chosen == 1 ? dimetric : cabinet)));
  }

  /// Of those that come with the program, also from the left and from below.
  void chooseAnyProjection() {
    std::vector<std::filesystem::path> presets;
    for (const auto& file :
         std::filesystem::directory_iterator(folders::program() / "presets/DrawingProfile"))
      presets.push_back(file.path());
    std::ranges::sort(presets);
    const auto chosen = LoadDrawingProfilePreset(oneOf(presets));
    ASSERT_TRUE(chosen);
    EXPECT_TRUE(LogDrawingProfile(program_.document(), CDrawingProfile(*chosen)));
  }

  /// From near or far, so that all places are in view; and nearer where he doesn't see from there
  /// what he means. No if he never does.
  template <class Sees>
  bool look(const std::vector<RealPoint>& places, const Sees& seesThem) {
    geometry::Box all;
    for (const RealPoint place : places) all.include(place);
    for (double around = oneOf(distances); around > 4; around /= 4) {
      program_.view().ZoomMgr()->ZoomToRect(all.grown(around * unitsPerMillimetre).outer());
      if (seesThem()) return true;
    }
    return false;
  }

  /// Whether nobody takes one of them for the other: they are the same, or far enough apart.
  bool tells(RealPoint place, RealPoint other) const {
    const double distance = length(other - place);
    return distance < 0.02 * unitsPerMillimetre || distance > apart * pixel();
  }
  /// Nor takes the place for one on a line, or for an end of it.
  bool tells(RealPoint place, const SeenLine& line) const {
    const auto isApart = [&](const geometry::Segment& part) {
      return !part.isLine || (tells(place, part.start) && tells(place, part.end));
    };
    return tells(place, nearestOn(line, place)) && std::ranges::all_of(line, isApart);
  }

  Point near(RealPoint place) {
    const int ways = 2 * misses + 1, right = number(ways) - misses, up = number(ways) - misses;
    return beside(rounded(place), right, up);
  }
  void clickNear(RealPoint place) { click(near(place)); }
  void dragNear(RealPoint from, RealPoint to) {
    const Point start = near(from), end = near(to);
    drag(start, end);
  }

  /// Those with seeds from 1001 on do.
  const bool knowsAllProjections;
  /// So many millimetres are seen around what he looks at.
  std::vector<double> distances{20, 40, 70};
  /// At most by so many pixels.
  int misses = 2;
  /// So many it takes to tell one place from another. Who drags something misses twice: where he
  /// takes it, and where he lets it go.
  int apart = 8;

 private:
  std::mt19937 random_;
};
