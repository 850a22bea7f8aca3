#include "module/docview/WSmartDupMan.h"

#include <set>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/MeasuringPlane.h"
#include "document/NodeIds.h"
#include "document/Reach.h"
#include "document/SharedPlane.h"
#include "document/Stacking.h"
#include "document/Within.h"
#include "document/operations/Objects.h"
#include "document/snapping/ObjectPoints.h"
#include "module/docview/NudgeSettings.h"
#include "module/docview/ViewInUse.h"
#include "module/docview/WVGDoc.h"

namespace {

using document::Node;
using document::PathType;

/// What is copied may be selected with its shadow or body, or without; either means the same.
std::set<document::NodeId> shapesOf(const document::Version& version,
                                    const document::Nodes& objects) {
  const auto shapes = withPartners(version, document::idsOf(objects), document::Partners::controls);
  return {shapes.begin(), shapes.end()};
}

/// All that lies in some objects but for what effects add, which is made anew; the hindmost first:
/// so copies lie as their originals do. Of a dimension, which may get more lines or fewer, the
/// first one.
std::vector<const Node*> partsIn(const document::Version& version, const document::Nodes& objects) {
  const std::set<document::NodeId> shapes = shapesOf(version, objects);
  std::vector<const Node*> parts;
  for (const document::NodeId shape : inStackingOrder(version, {shapes.begin(), shapes.end()})) {
    forEachWithin(version, *version.find(shape), [&](const Node& each) {
      const bool isDimension = each.pathType == PathType::dimension;
      if (each.children.isEmpty())
        parts.push_back(&each);
      else if (isDimension)
        parts.push_back(version.find(each.children.front()));
      return !isDimension && !isEffectGroup(each);
    });
  }
  return parts;
}

}  // namespace

WSmartDupMan::WSmartDupMan(WVGDoc& document)
    : document_(document), selectionChanged_(document.selectionChanged.listen([this] {
        const document::Version& version = document_.version();
        if (!copies_.empty() &&
            shapesOf(version, document_.TreeMgr()->selectedNodes()) != shapesOf(version, copies_))
          OnUnselect();
      })) {}

std::optional<Matrix> WSmartDupMan::lastChange() const {
  if (copies_.empty()) return std::nullopt;
  const document::Version& version = document_.version();
  const auto originals = partsIn(version, originals_), copies = partsIn(version, copies_);
  // Labels come along upright, the words of a dimension turn where they can be read, connectors are
  // led anew, and framed text only gets a wider frame.
  const document::DrawnPlane plane{version.data().drawingProfile, planeInUse(document_)};
  const auto part = std::ranges::find_if(originals, [&](const Node* each) {
    return !isPartOfDimension(version, *each) && !document::isTiedLine(*each) &&
           each->pathType != PathType::paragraphText &&
           (plane.matrix().isIdentity() || uprightIn(version, each->id, plane).empty());
  });
  const std::size_t told = part == originals.end() ? 0 : std::size_t(part - originals.begin());
  if (told >= std::min(originals.size(), copies.size())) return std::nullopt;
  const Node &original = *originals[told], &copy = *copies[told];
  if (original.path != copy.path || !original.transformation.isInvertible()) return std::nullopt;
  return then(original.transformation.inverted(), copy.transformation);
}

Result WSmartDupMan::duplicate() {
  const document::Nodes originals =
      document_.handles(nodesMeant(document_.version(), document::selectedNow(document_),
                                   document::toMove, document::Partners::together));
  const std::optional<Matrix> change = lastChange();
  const Point offset = nudgeSettings(document_).duplicateOffset;
  document::MeasuringGround ground = groundOfSelection(document_);
  if (change && !document::staysOnPlane(ground.plane().GetMatrix(), *change)) ground = {};
  const auto copies = change ? LogObjectDuplicateBy(document_, *change, ground)
                             : LogObjectDuplicate(document_, offset);
  if (!copies) return copies.result();
  originals_ = originals;
  copies_ = *copies;
  return {};
}
