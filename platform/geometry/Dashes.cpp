// A line parted into dashes.
#include <algorithm>

#include "geometry/Runs.h"
#include "geometry/Stroke.h"

namespace geometry {

namespace {

/// Finer patterns than this many dashes in a subpath could not be told from a whole line.
constexpr double mostDashes = 100000;

/// Where in the pattern the pen is.
class Pattern {
 public:
  /// An odd number of lengths is gone through twice, so that dashes and gaps change places. A dash
  /// of no length is a dot.
  explicit Pattern(const std::vector<double>& lengths) {
    for (std::size_t i = 0; i < lengths.size() * (1 + lengths.size() % 2); ++i) {
      const double length = lengths[i % lengths.size()];
      lengths_.push_back(length > 0 ? length : i % 2 == 0 ? 1 : 0);
      period_ += lengths_.back();
    }
  }

  double period() const { return period_; }
  bool isDash() const { return at_ % 2 == 0; }
  double left() const { return left_; }
  void advance(double distance) { left_ -= distance; }
  void next() {
    at_ = (at_ + 1) % lengths_.size();
    left_ = lengths_[at_];
  }
  void start(double offset) {
    offset = std::fmod(offset, period_);
    if (offset < 0) offset += period_;
    at_ = 0;
    left_ = lengths_[0];
    while (offset >= left_) {
      offset -= left_;
      next();
    }
    left_ -= offset;
  }

 private:
  std::vector<double> lengths_;
  double period_ = 0;
  std::size_t at_ = 0;
  double left_ = 0;
};

void appendRun(Path& path, std::span<const Segment> segments, bool closed) {
  if (segments.empty()) return;
  path.moveTo(rounded(segments.front().start));
  for (const Segment& s : segments) appendSegment(path, s);
  if (closed) path.close();
}

void appendDashes(std::span<const Segment> segments, bool closed, Pattern& pattern, Path& path) {
  const bool beginsInDash = pattern.isDash();
  std::vector<Segment> dash, firstDash;
  bool isFirst = true;
  const auto finish = [&] {
    // The first dash of a closed line may yet turn out to be the end of the last.
    if (isFirst && beginsInDash && closed) {
      firstDash.swap(dash);
    } else {
      appendRun(path, dash, false);
    }
    isFirst = false;
    dash.clear();
  };

  for (const Segment& segment : segments) {
    const double length = segment.length();
    double reached = 0, from = 0;
    while (reached + pattern.left() < length) {
      reached += pattern.left();
      const double to = segment.parameterAt(reached);
      if (pattern.isDash()) {
        dash.push_back(segment.part(from, to));
        finish();
      }
      pattern.next();
      from = to;
    }
    if (pattern.isDash()) dash.push_back(from == 0 ? segment : segment.part(from, 1));
    pattern.advance(length - reached);
  }
  const bool unbroken = isFirst && beginsInDash;
  dash.insert(dash.end(), firstDash.begin(), firstDash.end());
  appendRun(path, dash, closed && unbroken);
}

}  // namespace

Path dashed(const Path& path, const std::vector<double>& dashes, double offset) {
  if (dashes.empty()) return path;
  Pattern pattern(dashes);
  Path result;
  const Runs runs(path, Matrix());
  for (const Runs::Run& run : runs.runs()) {
    const auto segments = runs.segments(run);
    double length = 0;
    for (const Segment& s : segments) length += s.length();
    if (segments.empty()) {
      result.moveTo(rounded(run.start));
    } else if (length > pattern.period() * mostDashes) {
      appendRun(result, segments, run.closed);
    } else {
      pattern.start(offset);
      appendDashes(segments, run.closed, pattern, result);
    }
  }
  return result;
}

}  // namespace geometry
