// The drawing planes on which dimensions measure what is drawn.
#pragma once

#include <optional>
#include <vector>

#include "document/CDrawingProfile.h"
#include "document/Recipe.h"
#include "document/Version.h"

namespace document {

/// Whether `transformation` only turns, mirrors and scales on a plane, or stretches along its axes.
bool staysOnPlane(const Matrix& plane, const Matrix& transformation);

/// Whether `transformation` leaves all lengths as they are, measured before and after on their
/// planes.
bool keepsLengths(const Matrix& plane, const Matrix& transformation,
                  const CDrawingProfile& profile);

/// How much larger all becomes that is turned, mirrored or stretched on a slanting plane; only
/// stretched to one side, it doesn't. None for what leaves its plane, or lies flat. Who knows the
/// plane tells it.
std::optional<double> growthOnPlane(const Matrix& transformation, const CDrawingProfile& profile,
                                    const std::optional<Matrix>& known = std::nullopt);

/// The slanting plane onto which something flat was laid. None where it was changed otherwise.
std::optional<Matrix> planeLaidOnto(const Matrix& transformation, const CDrawingProfile& profile);

bool isSkewed(const Matrix& transformation);
/// Whether an object is skewed, and otherwise than by being turned and then stretched on the page.
bool isSkewedOffPage(const Matrix& transformation);
/// Whether both are the same plane, maybe turned.
bool isTurned(const Matrix& plane, const Matrix& other);
/// Whether the front lies as the page does, as in cabinet projection.
bool isFrontFlat(const CDrawingProfile& profile);
/// Whether a way runs along an axis of a plane.
bool runsAlongAxes(RealPoint way, const Matrix& plane);
/// Whether all that a dimension measures does.
bool runsAlongAxes(const DimensionRecipe& dimension, const Matrix& plane);
/// Whether it says 0, as between the tops of two blocks that have become equally high. Its ends lie
/// in line with each other then, and may run along the other axis: that is not what is measured.
bool measuresNothing(const DimensionRecipe& dimension);
void measureOn(const Matrix& plane, DimensionRecipe& dimension);
/// Gives a dimension the plane on which it measures once `transformation` has moved its places.
/// What runs along an axis says the same on two planes: it goes with the one that moves as a whole,
/// and stands on that as before. Its text lies where `transformation` brings it to its place then.
/// Tells by how much all has grown; nothing where it was stretched or skewed.
std::optional<double> layAlong(DimensionRecipe& dimension, const Matrix& transformation,
                               const CDrawingProfile& profile);
/// The recipe of what is transformed on the page, if it tells places there.
Recipe movedAlong(const Recipe& recipe, const Matrix& transformation,
                  const CDrawingProfile& profile);

/// Whether an object was drawn flat and then laid onto its plane. Groups, symbols and free lines
/// are in themselves as they lay on the plane where they were made.
bool isFlatInItself(const Node& object);
/// The slanting plane on which an object was drawn. None for what is flat, and for free lines: they
/// don't tell.
std::optional<Matrix> planeUnder(const Node& object, const CDrawingProfile& profile);
/// The projection in which a shape was drawn that lies on none of the drawing's planes. Only one
/// that shows things as an eye sees them tells that, by how long it shows their sides.
std::optional<CDrawingProfile> otherProjectionUnder(const Node& shape, const CDrawingProfile& now);
/// The plane on which an object was drawn, the page among them. Shapes with measures, texts,
/// pictures and symbols tell it by how they lie. Of free lines nobody knows, unless they were laid
/// onto a plane.
std::optional<Matrix> ownPlaneOf(const Node& object, const CDrawingProfile& profile);
/// The same, also of free lines that lead around along its axes, as the window of a van.
std::optional<Matrix> faceUnder(const Node& object, const CDrawingProfile& profile);
/// The same, or all planes along whose axes most sides of free lines run, as the front and the top
/// for the window of a car: of these the one is meant on which a body has a face around it.
std::vector<Matrix> likelyFacesUnder(const Node& object, const CDrawingProfile& profile);
/// Other free lines don't tell their plane: they lie on any out of which bodies lead that stand
/// there.
bool mayLieOn(const Matrix& plane, const Node& object, const CDrawingProfile& profile);
bool surelyLiesOn(const Matrix& plane, const Node& object, const CDrawingProfile& profile);
/// Has an object that was turned, mirrored or stretched remember its plane when it doesn't tell
/// that any more, and forget it when it may have left that. `movedOn` is the slanting plane on
/// which it was changed.
void rememberPlane(Node& object, const Matrix& before, const CDrawingProfile& profile,
                   const std::optional<Matrix>& movedOn);
/// The plane that the curves have to remember which a shape or a text becomes.
std::optional<Matrix> planeOfCurvesFrom(const Node& shape, const CDrawingProfile& profile);
/// Whether words that run this way are read neither from below nor from the right.
bool isUpsideDown(RealPoint way);
/// By how many degrees an object is turned. What only faces the other way isn't.
double turnOf(const Matrix& transformation);
/// How an object has been turned and stretched on its plane since it was drawn, be it there, on the
/// page or on another plane from which it was laid onto this one.
Matrix changeSinceDrawn(const Node& object, const Matrix& plane, const CDrawingProfile& profile);

}  // namespace document
