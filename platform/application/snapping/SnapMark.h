// Shows where the pointer has snapped to and why: a mark for the kind of the place, its name, and
// the guides that led there.
#pragma once

#include <array>

#include "application/snapping/CSnapTip.h"
#include "application/transient/TransientObject.h"
#include "document/snapping/SnapFinder.h"

class CZozivorView;

namespace Tarmis {

class SnapMark : public CBaseTransientObject {
 public:
  explicit SnapMark(const CZozivorView& view);
  SnapMark(const SnapMark&) = delete;
  SnapMark& operator=(const SnapMark&) = delete;

  /// What is seen beside the guides.
  struct Seen {
    bool mark = true;
    /// In words: the kind of the place, and how it lies to the start of its guide.
    bool name = true;
    bool distance = true;
    bool angle = true;
  };
  void show(const document::Snapped& snapped, Seen seen);
  void dropTips();
  /// What else is told at the pointer stands behind it.
  const CSnapTip& lastTip() const { return *lastTip_; }
  void Draw(IDrawingSurface& surface) override;

 private:
  void drawGuide(IDrawingSurface& surface, const document::SnapLine& line) const;
  void drawMark(IDrawingSurface& surface) const;
  std::string measures(const document::SnapLine& guide, Seen wanted) const;
  void placeTips();

  const CZozivorView& view_;
  document::Snapped snapped_;
  bool hasMark_ = true;
  /// The name, and the measures along each of two guides that cross.
  std::array<CSnapTip, 3> tips_;
  std::array<Point, 3> anchors_;
  const CSnapTip* lastTip_ = &tips_.front();
};

/// Guides that the user has asked for: they show before the pointer finds them.
class LastingGuides : public CBaseTransientObject {
 public:
  void add(RealPoint place, RealPoint way);
  void clear() { lines_.clear(); }
  void Draw(IDrawingSurface& surface) override;

 private:
  struct Line {
    RealPoint place;
    RealPoint way;
  };
  std::vector<Line> lines_;
};

/// The ends of a line through a place that reaches as far as the view.
std::array<Point, 2> acrossView(const IDrawingSurface& surface, RealPoint place, RealPoint way);
/// Such a line, dotted.
void DrawSnapLine(IDrawingSurface& surface, RealPoint place, RealPoint way);

/// "Midpoint"; empty for what speaks for itself.
std::string nameOf(document::SnapKind kind);
/// "On a midpoint", for the status bar.
std::string hintOf(document::SnapKind kind);

}  // namespace Tarmis
