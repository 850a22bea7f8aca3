// What commands can do with the part of the edited curve that the user means: its chosen nodes, or
// a segment that he has clicked.
#pragma once

#include "tools/node/EditedCurve.h"
#include "tools/node/NodeCommands.h"

namespace tools {

class ChosenPart {
 public:
  ChosenPart(const EditedCurve& curve, const std::optional<EditedCurve::Hit>& clicked)
      : curve_(curve), clicked_(clicked) {}

  bool can(const NodeCommand& command) const;
  /// The outline after it; none when it changes nothing. Nodes are aligned on the drawing plane.
  std::optional<geometry::Path> after(const NodeCommand& command, const Matrix& plane) const;

  bool canBeExtracted() const;
  /// The subpaths with a chosen node, and the others, as they lie on the page.
  std::pair<geometry::Path, geometry::Path> extracted() const;

 private:
  /// The click chooses its segment.
  geometry::Path path() const;
  std::pair<geometry::Path, geometry::Path> subpaths() const;

  const EditedCurve& curve_;
  const std::optional<EditedCurve::Hit>& clicked_;
};

}  // namespace tools
