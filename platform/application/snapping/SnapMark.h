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

  void show(const document::Snapped& snapped, bool withName);
  void Draw(IDrawingSurface& surface) override;

 private:
  void drawGuide(IDrawingSurface& surface, const document::SnapLine& line) const;

  const CZozivorView& view_;
  document::Snapped snapped_;
  bool withName_ = true;
};

/// "Midpoint"; empty for what speaks for itself.
std::string nameOf(document::SnapKind kind);
/// "On a midpoint", for the status bar.
std::string hintOf(document::SnapKind kind);

}  // namespace Tarmis
