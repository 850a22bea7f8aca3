#include "application/StatusTexts.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/Pick.h"
#include "names/texts/status.h"

using document::Node;
using document::Version;
using geometry::NodeType;

namespace status {

namespace {

const Node* activeLayer(const Version& version) {
  return version.find(version.data().activeLayer);
}

}  // namespace

std::string GetLayerDisplayName(const Version& version, const Node& layer) {
  const bool isShared = layer.flags.master || layer.parent == version.masterPage().id;
  return isShared && layer.pathType == document::PathType::none
             ? filled(loadString(texts::onLayerOfAllPages), {layer.name()})
             : layer.name();
}

std::string onLayer(const std::string& subject, const Version& version, const Node& layer) {
  // Not "on layer Layer 1".
  const bool saysSo = startsWithIgnoringCase(layer.name(), loadString(texts::statusLayer));
  return filled(saysSo ? loadString(texts::statusOn) : loadString(texts::onLayer),
                {subject, GetLayerDisplayName(version, layer)});
}

std::string layerHint(const Version& version, const std::string& subject) {
  const Node* layer = activeLayer(version);
  if (!layer) return {};
  if (std::string warning = layerWarning(version); !warning.empty()) return warning;
  const std::string made = filled(loadString(texts::statusNew), {subject});
  return onLayer(version.data().openContainers.empty()
                     ? made
                     : filled(loadString(texts::statusInContainer), {made}),
                 version, *layer);
}

std::string layerWarning(const Version& version) {
  if (!activeLayer(version) || placeOfNewObjects(version)) return {};
  const Node* const layer = layerInUse(version, *version.find(placeInUse(version)));
  return filled(layer->flags.isLockedItself ? loadString(texts::lockedLayerCannotBeDrawnOn)
                                            : loadString(texts::statusHiddenLayer),
                {GetLayerDisplayName(version, *layer)});
}

std::string ellipseAngles(const Measures& measures, Angle start, Angle end) {
  const auto degrees = [](Angle angle) {
    return std::fmod(std::fmod(double(angle) / angleUnitsPerDegree, 360) + 360, 360);
  };
  const double from = degrees(start);
  const double to = degrees(end);
  const double sweep = from < to ? to - from : to - from + 360;
  return filled(loadString(texts::fromToInAll),
                {measures.angle(from), measures.angle(to), measures.angle(sweep)});
}

double roundness(double width, double height, double radius) {
  const double side = std::min(std::abs(width), std::abs(height));
  return side > 0 ? std::min(radius * 200 / side, 100.0) : 0;
}

std::string rectangleCorner(const Measures& measures, double width, double height, double radius) {
  const long percent = std::lround(roundness(width, height, radius));
  return filled(loadString(texts::cornerRadius),
                {measures.across(radius), std::to_string(percent)});
}

std::string nodeCount(const geometry::Path& path) {
  const auto nodes = std::ranges::count_if(path.types, &NodeType::isNode);
  const auto parts = std::ranges::count_if(path.types, &NodeType::isStart);
  return nodeCount(std::size_t(nodes), std::size_t(parts));
}

std::string nodeCount(std::size_t nodes, std::size_t parts, bool isPolygon) {
  const TextId text = isPolygon   ? parts > 1 ? texts::nodesOfPolygonInParts : texts::nodesOfPolygon
                      : parts > 1 ? texts::nodesInParts
                                  : texts::nodeCount;
  return filled(loadString(text), {std::to_string(nodes), std::to_string(parts)});
}

std::string chosenCount(std::size_t nodes, std::size_t parts) {
  return filled(loadString(parts > 1 ? texts::nodesChosenInParts : texts::nodesChosen),
                {std::to_string(nodes), std::to_string(parts)});
}

std::string nodeText(NodeType type) {
  constexpr TextId joints[] = {texts::cornerJoint, texts::smoothJoint, texts::symmetricalJoint};
  const TextId kind = type.isStart()
                          ? type.isClosed() ? texts::firstNodeOfClosedCurve : texts::firstNode
                      : type.kind() == geometry::PointKind::line ? texts::nodeAfterLine
                                                                 : texts::nodeAfterCurve;
  return filled(loadString(kind), {loadString(joints[int(type.joint())])});
}

std::string chosenNodes(const Measures& measures, const geometry::Path& path,
                        const Matrix& toPage) {
  std::size_t nodes = 0, parts = 0, last = 0;
  bool isPartCounted = false;
  for (std::size_t i = 0; i < path.types.size(); ++i) {
    const NodeType type = path.types[i];
    if (type.isStart()) isPartCounted = false;
    if (!type.isNode() || !type.isEnabled()) continue;
    ++nodes;
    parts += !std::exchange(isPartCounted, true);
    last = i;
  }
  if (nodes == 0) return {};
  if (nodes == 1) {
    return filled(
        loadString(texts::statusAt),
        {nodeText(path.types[last]), measures.place(toPage.map(RealPoint(path.points[last])))});
  }
  return chosenCount(nodes, parts);
}

std::string FormatSelectionBoundsText(const Measures& measures, const Rect& box,
                                      std::optional<RealPoint> size) {
  if (box.isEmpty()) return {};
  const RealPoint told = size.value_or(RealPoint{double(box.width()), double(box.height())});
  return filled(loadString(texts::sizeAndCentre),
                {measures.size(told.x, told.y), measures.place(box.centre())});
}

}  // namespace status
