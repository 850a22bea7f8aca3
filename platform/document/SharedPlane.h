// On which drawing plane several things lie: there they are measured and changed together, and from
// there they are laid onto another one as a whole.
#pragma once

#include <functional>
#include <optional>

#include "document/CDrawingProfile.h"
#include "document/Draft.h"
#include "document/Version.h"

namespace document {

/// The plane on which the user draws.
EDrawingPlane planeInUse(const Version& version);
/// The drawing with the projection in which these parts were drawn, if that can be told and is
/// another one: they are measured there. `inUse` is the plane on which the user measures.
Version asDrawn(const Version& version, const std::vector<NodeId>& parts, const Matrix& inUse);
/// Shows `look` what is done to them in that projection.
void seeAsDrawn(const Draft& draft, const std::vector<NodeId>& parts, const Matrix& inUse,
                const std::function<void(const Draft&)>& look);
/// The plane of one projection that stands for that of another one. What is none of its planes
/// stays as it is.
Matrix planeIn(const CDrawingProfile& profile, const Matrix& plane, const CDrawingProfile& other);
/// The plane on which these are measured, turned, mirrored and stretched. It is that of their
/// plates and other faces: free lines, dimensions and what lies on the page go along. Free lines
/// alone lie on the plane in use. What shows a body is changed as it is seen, on the page.
EDrawingPlane planeOfAll(const Version& version, const std::vector<NodeId>& objects,
                         EDrawingPlane inUse);
/// What was done on a plane, seen flat there.
struct PlaneChange {
  Matrix matrix;
  EDrawingPlane plane = EDrawingPlane::flat;
};
/// What was done to something since it was drawn, or grouped. To several the same, as by turning a
/// whole cupboard on the page: none where they lie alike, or that can't be told.
std::optional<PlaneChange> changeSinceDrawn(const Version& version,
                                            const std::vector<NodeId>& objects);
/// Whether none of these tells on which plane it lies.
bool areFreeLines(const Version& version, const std::vector<NodeId>& objects, EDrawingPlane inUse);
/// A plane with the projection of its drawing.
struct DrawnPlane {
  CDrawingProfile profile;
  EDrawingPlane plane = EDrawingPlane::flat;

  Matrix matrix() const { return profile.matrixOf(plane); }
};
/// The plane in use, if objects that are copied there can be laid onto another one. None for what
/// lies elsewhere or shows a body: it looks the same wherever it comes.
std::optional<DrawnPlane> sharedPlane(const Version& version, const std::vector<NodeId>& objects,
                                      EDrawingPlane inUse);
/// The plane on which `change` turns an object. Half a turn does so on each: then it is that on
/// which the object lies.
DrawnPlane planeOfTurn(const Version& version, NodeId object, const Matrix& change);
/// Whether there are labels, arrows and the like among them that lie on the page, beside what was
/// drawn on a slanting plane.
bool haveUpright(const Version& version, const std::vector<NodeId>& objects,
                 const DrawnPlane& plane);
/// The outermost of these in an object, or that itself.
std::vector<NodeId> uprightIn(const Version& version, NodeId object, const DrawnPlane& plane);
/// What `change` on a slanting plane does to what comes along upright: it turns as much on the
/// page.
Matrix ofUpright(const Matrix& plane, const Matrix& change);
/// What is done to one of these when `change` works on a slanting plane: its middle goes along, and
/// `own` turns, mirrors or stretches it on the page.
Matrix comingAlong(const Version& version, NodeId upright, const Matrix& change, const Matrix& own);
/// Changes an object on a slanting plane, and all of these in it.
void changeOn(const DrawnPlane& plane, Draft& draft, NodeId object, const Matrix& change,
              const Matrix& own);
/// Whether the lines of a drawing that knows of no planes show a body in this projection.
bool isSeenInProjection(const Version& version, const std::vector<NodeId>& objects,
                        const CDrawingProfile& profile);

}  // namespace document
