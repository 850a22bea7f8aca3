// The outlines of objects, in their own coordinates and on the page.
#pragma once

#include "document/Effect.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "geometry/Path.h"

namespace document {

/// Whether pathOf() finds anything.
bool hasPath(const Node& object);
/// The same, and it is no part of a dimension or an effect.
bool canBeShaped(const Version& version, const Node& object);
/// What keeps an object out of new shapes, on whichever page it lies: nobody sees it there.
constexpr Bars toJoinShapes{Bar::hidden, Bar::otherState, Bar::otherFrame, Bar::faint};
/// In the object's own coordinates; of a text the outlines of its letters. Empty for objects that
/// have none or must keep the one that they have.
geometry::Path pathOf(const Node& object);

/// The letters of a text that share a fill and an outline, in the text's own coordinates.
struct Letters {
  std::shared_ptr<const fills::Fill> fill;
  std::shared_ptr<const fills::Outline> outline;
  geometry::Path path;
};
std::vector<Letters> lettersOf(const Node& text);

/// All there is in a node, which may be a group.
geometry::Path pathOnPage(const Version& version, const Node& node);
/// Whether one is seen within a face, as a hole or a label.
bool liesWithin(const Version& version, const Node& object, const Node& face);
/// From the outline of an object to where an area of the page cuts it: what was drawn on the top of
/// a body that was pulled up is meant for that. None where the body hides the outline.
std::optional<Matrix> wayToCut(const Version& version, const Node& object,
                               const geometry::Path& area);

/// Gives an object another path in its own coordinates. A bitmap is cut out by it; everything else
/// becomes a plain curve.
void setPath(Draft& draft, NodeId object, geometry::Path path);
void setPathOnPage(Draft& draft, NodeId object, geometry::Path path);
/// The same for good: what was given a shape of its own follows nothing any more.
void reshape(Draft& draft, NodeId object, geometry::Path path);
/// What is left of a whole, which may have moved since, is as light and as clear in each place as
/// that was: half of a shaded cylinder would become a thin one.
void keepShades(Draft& draft, NodeId rest, const Node& whole, const Matrix& moved = {});
/// A piece of a line has arrowheads only where the whole did.
void keepArrowheads(Draft& draft, NodeId piece, const Node& whole);
/// The same for what is left of a line. Several pieces become objects, so that no arrowheads show
/// beside the gaps: answers all of them.
std::vector<NodeId> partArrow(Draft& draft, NodeId rest, const Node& whole);
/// The effect of a whole on what is left of it, both on the page: a stroke is as thick in each
/// place as it was.
EffectPtr onRest(const EffectPtr& effect, const geometry::Path& whole, const geometry::Path& rest);
/// Ties lines anew that were tied to an object, or to its body, before it was cut: what is left has
/// not moved.
void keepTiesToRest(Draft& draft, const Version& before, NodeId object);
/// A new object that looks like a model, directly in front of `place`.
NodeId addLike(Draft& draft, NodeId model, NodeId place, geometry::Path path);
/// One node for all: the only one, or a group of them. noNode for none.
NodeId asOne(Draft& draft, const std::vector<NodeId>& nodes);

}  // namespace document
