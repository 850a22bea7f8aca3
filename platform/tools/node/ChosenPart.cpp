/*
 * Works out on copies what a command would make of the edited curve, which itself stays as it is.
 * Most commands see a clicked segment as chosen, through path(); deleting, adding and breaking use
 * the clicked segment or place directly.
 */
#include "tools/node/ChosenPart.h"

#include "geometry/Nodes.h"
#include "geometry/Subpaths.h"
#include "names/commands.h"

namespace tools {

using geometry::Path;

Path ChosenPart::path() const {
  Path path = curve_.path();
  if (clicked_) geometry::setEnabled(path, clicked_->point);
  return path;
}

bool ChosenPart::can(const NodeCommand& command) const {
  if (!clicked_) return command.isPossible(curve_.path());
  // A click can be broken anywhere, as after() first adds a node there.
  return command.id == cmd::breakCurve || command.isPossible(path());
}

std::optional<Path> ChosenPart::after(const NodeCommand& command, const Matrix& plane) const {
  Path changed = curve_.path();
  if (clicked_ && command.id == cmd::deleteNodes) {
    deleteSegment(changed, clicked_->point);
    return changed;
  }
  if (clicked_ && (command.id == cmd::addNodes || command.id == cmd::breakCurve)) {
    geometry::addNode(changed, clicked_->point, clicked_->t);
    if (command.id == cmd::breakCurve) geometry::breakNodes(changed);
    return changed;
  }
  changed = path();
  // Aligned and alike is what looks so on the drawing plane.
  const Matrix toPlane = then(curve_.toPage(), plane.inverted());
  // A mere shift leaves alignment as it is, so it needs no detour; without an inverse there would
  // be no way back.
  const bool isTurned = !toPlane.isTranslation() && toPlane.isInvertible();
  if (isTurned) changed.transform(toPlane);
  if (!command.change(changed)) return std::nullopt;
  if (isTurned) changed.transform(toPlane.inverted());
  return changed;
}

std::pair<Path, Path> ChosenPart::subpaths() const {
  const Path whole = path();
  std::pair<Path, Path> parts;
  for (const geometry::Subpath& subpath : geometry::subpathsOf(whole)) {
    const Path part = geometry::extracted(whole, subpath);
    (geometry::enabledCount(part) > 0 ? parts.first : parts.second).append(part);
  }
  return parts;
}

bool ChosenPart::canBeExtracted() const {
  if (curve_.isBent()) return false;
  const auto [chosen, others] = subpaths();
  // Both sides are needed: with every subpath chosen, nothing would be left to extract from.
  return !chosen.isEmpty() && !others.isEmpty();
}

std::pair<Path, Path> ChosenPart::extracted() const {
  auto parts = subpaths();
  for (Path* const part : {&parts.first, &parts.second}) part->transform(curve_.toPage());
  return parts;
}

}  // namespace tools
