// Shows where the pointer has snapped to and why: a mark for the kind of the place, its name, and
// the guides that led there.
#pragma once

#include "application/transient/TransientObject.h"
#include "document/snapping/SnapFinder.h"

class CZozivorView;

namespace Tarmis {

class SnapMark : public CBaseTransientObject {
 public:
  explicit SnapMark(const CZozivorView& view) : view_(view) {}

  /// What is told in words: the kind of the place, and how it lies to the start of its guide.
  struct Tips {
    bool name = true;
    bool distance = true;
    bool angle = true;
  };
  void show(const document::Snapped& snapped, Tips tips);
  void Draw(IDrawingSurface& surface) override;

 private:
  void drawGuide(IDrawingSurface& surface, const document::SnapLine& line, int row) const;
  std::string measures(RealPoint flat) const;

  const CZozivorView& view_;
  document::Snapped snapped_;
  Tips tips_;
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

/// "Midpoint"; empty for what speaks for itself.
std::string nameOf(document::SnapKind kind);
/// "On a midpoint", for the status bar.
std::string hintOf(document::SnapKind kind);

}  // namespace Tarmis
