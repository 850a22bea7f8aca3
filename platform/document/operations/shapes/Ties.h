// What dimensions and connectors hold on to when an object gets another shape, or gives way to
// others.
#pragma once

#include <functional>

#include "document/Draft.h"
#include "document/EffectGroups.h"

namespace document {

/// Whether connectors lead to it: others go round it. A connector itself is no device.
bool isDevice(const Version& version, const Node& node);

/// Whether it ties the end of a dimension or a connector to an object.
bool isTie(const Node& follower, const Link& link);

/// Whether each node of an outline means what it did, though it may lie elsewhere: one that runs
/// backwards now, or begins at another node, has them in another order.
bool hasSameNodes(const Node& was, const Node& is);

/// Whether a place is a corner of the end of a body that lies opposite its shape, also where the
/// outline of that is seen to run right in front of it.
bool isCornerOfOtherEnd(const Version& version, const Node& shape, const Node& body,
                        RealPoint place, RealPoint depth);

/// How much of the way from a shape to the other end of its body a place on a part of that has
/// gone: of the sides that run there the one is seen that begins nearest to the lid. None for other
/// objects, and where the sides don't run side by side.
std::optional<double> partOfDepth(const Version& version, const Node& piece, RealPoint place);

/// How far a place on a piece of one body goes when that is joined to another one, which may be
/// less deep.
RealPoint wayInto(const Node& body, const Version& version, const Node& piece, RealPoint place);

/// Whether a point of that name, such as the centre, lies where it did.
bool isSamePoint(const Version& before, const Node& was, const Version& now, const Node& is,
                 int point);

/// Where an end of a dimension or a connector lies on the page.
std::optional<RealPoint> endOf(const Node& line, LinkRole role);

/// Where on its object an end holds that lies there, or that was led away.
RealPoint heldPlace(const Version& version, const Link& tie, RealPoint end);

/// Where a place on an object lies once an envelope, a perspective or the like has bent that
/// otherwise. None where nothing has, and for places that have no image.
std::optional<RealPoint> placeAfterBending(const Node& was, const Node& is, RealPoint place);

/// Where a place on the outline of a free curve lies once nodes of that were moved: at the same
/// part of its segment. None where no node was, and for places beside the outline.
std::optional<RealPoint> placeAfterMovingNodes(const Node& was, const Node& is, RealPoint place);

/// The tie of a follower as it goes on when the object that it leads to gives way to others, or
/// gets another shape: `before` still has the old one. What was tied to a node, or to the middle of
/// a line, holds on to the point that lies there now, or else to the nearest object as a whole.
/// Only what stands for the old object by itself also stands for its centre and its corners, unless
/// these were told by its measures and lie elsewhere now.
Link heldOn(const Draft& draft, const Version& before, const Node& follower, const Link& tie,
            const std::vector<NodeId>& heirs, bool standsForIt);

/// The tie to the point of the object at which the end lies. Once both were turned, that may be
/// another one than it says. None where there is no point.
std::optional<Link> heldByPlace(const Version& version, const Node& follower, Link tie);

/// The one of several nodes that lies nearest to a place.
NodeId nearest(const Version& version, const std::vector<NodeId>& nodes, RealPoint place);

/// The same for one tie to an object that may have got other nodes, or was drawn anew.
Link keptTie(const Draft& draft, const Version& before, const Node& follower, const Link& tie,
             NodeId heir);

/// To be called for an object whose nodes have become others, or stand in another order. A node
/// that was only moved takes along what is tied to it.
void keepTiesToNodes(Draft& draft, const Version& before, NodeId object);
/// For one whose outline is bent otherwise now: what was tied to a node goes where that is taken.
void keepTiesToBent(Draft& draft, const Version& before, NodeId object);
/// For one that goes when it has cut others: what was tied to it holds on to these, such as to the
/// edge of a hole.
void leaveTies(Draft& draft, const Version& before, NodeId object,
               const std::vector<NodeId>& heirs);
/// The same for one that is gone already, and has left the ends that were tied to it in the air.
void tieToHeirs(Draft& draft, const Version& before, NodeId object,
                const std::vector<NodeId>& heirs);
/// The dimensions and callouts that are tied to objects, or to what lies in them, and don't lie
/// there themselves.
std::vector<NodeId> linesOn(const Version& version, const std::vector<NodeId>& objects);
/// For such lines, when what they tell about is seen as another object, maybe elsewhere: they go
/// that way, and hold on to `heirOf` what they were tied to once `change` is done.
void tieAnew(Draft& draft, const std::vector<NodeId>& lines, const Matrix& way,
             const std::function<void()>& change, const std::function<NodeId(NodeId)>& heirOf);
/// For a shape from which a body has just been pulled up: lines that tell about what that hides go
/// along to its top.
void raiseTies(Draft& draft, NodeId shape);
/// For a body that goes and leaves its shape: lines that tell about its top come down again.
void lowerTies(Draft& draft, NodeId body, const std::function<void()>& change);
/// For one that is deleted: what was tied to it holds on to others with the same outline there,
/// such as to the hole that it has cut before.
void leaveTiesToOutline(Draft& draft, NodeId object);
/// For parts of a live effect, of which there are more or fewer now: what was tied to one holds on
/// to the one that lies there, or else to the one that runs as it did.
void keepTiesToParts(Draft& draft, const Version& before, const std::vector<NodeId>& objects,
                     const std::vector<NodeId>& parts);
/// For the sides of a body that is turned or mirrored, of which others are seen then: what was tied
/// amid their edges holds on the shape, and lies as far from its corner as before.
void holdOnShape(Draft& draft, const std::vector<NodeId>& parts);
/// For parts of an effect that was turned or mirrored, or whose shape has nodes elsewhere, and that
/// has these others now, the hindmost first: what was tied to a corner holds on to the one that
/// lies where it went.
void takeTiesAlong(Draft& draft, const Version& before, const std::vector<NodeId>& objects,
                   const std::vector<NodeId>& parts, const PlaceNow& placeNow, bool isBody);
/// For one that was cut, and of which these pieces are left, itself among them: its nodes are
/// others however many there are.
void keepTiesToPieces(Draft& draft, const Version& before, NodeId object,
                      const std::vector<NodeId>& pieces);

}  // namespace document
