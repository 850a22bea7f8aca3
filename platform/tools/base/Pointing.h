// What lies under the pointer, and what is selected.
#pragma once

#include "application/snapping/CSnappingManager.h"
#include "document/Reach.h"
#include "document/Version.h"

class CZozivorDoc;
class CZozivorView;

namespace tools {

/// The frontmost object at a place of the view's page, or no farther from it than some pixels. Null
/// when there is none.
const document::Node* objectAt(const CZozivorView& view, Point place, double pixels = 4);
/// All of them, the frontmost first.
std::vector<const document::Node*> objectsAt(const CZozivorView& view, Point place,
                                             double pixels = 4);
/// The smallest closed outline around a place, filled or not, of those that are free to something;
/// null when there is none.
const document::Node* outlineAround(const CZozivorView& view, Point place,
                                    document::Bars to = document::toReshape);

/// What a click there means: the frontmost object, or a shape without a fill around the place, as
/// far as the user wants these to be found inside. Null for the page.
const document::Node* clickedAt(const CZozivorView& view, Point place);

/// The page that the user works on; null while a drawing has none.
const document::Node* activePage(const document::Version& version);
/// The dimension or the effect that an object is a part of, or else the object itself.
const document::Node& wholeOf(const document::Version& version, const document::Node& object);
/// Whether tools may give an object another outline.
bool canReshape(const document::Version& version, const document::Node& object);
/// An object whose outline can be cut, and the way from that to where it is seen.
struct Cuttable {
  document::NodeId object = document::noNode;
  Matrix way;
};
/// Such objects in an area: the selected ones, or all when none of those lies there.
std::vector<Cuttable> cuttableIn(const CZozivorDoc& document, const geometry::Path& area);

/// By itself, with a group that it lies in, or with the shape of its body.
bool isSelected(const CZozivorDoc& document, const document::Node& node);
/// The points of the selected objects, by which these can be held.
CSnappingManager::How pointsOfSelection(const CZozivorDoc& document);
/// That of such places of the selected objects which a pointer there means, if any.
std::optional<document::Snapped> placeOnSelection(const CZozivorView& view, Point near,
                                                  document::SnapKinds kinds);
/// Whether the hand misses a point or a side of what is selected by no more than it may, where
/// another object lies behind that, has an edge there, too, or is only near: the pointer shows it.
/// Who is nearer to the middle of the other object means that.
bool isMeantBeside(const CZozivorView& view, const document::Snapped& own,
                   const document::Node& other, Point pointed);
/// Null when none or several are selected, and when only another frame shows it.
const document::Node* onlySelected(const CZozivorDoc& document);
/// The one that leads those that are selected and seen.
const document::Node* firstSelected(const CZozivorDoc& document);
/// As one change of the selection; the first one leads it.
void selectOnly(CZozivorDoc& document, const std::vector<document::NodeId>& nodes);

}  // namespace tools
