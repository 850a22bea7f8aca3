// What a length says on when its parts leave the plane on which it was measured, as a block does
// that is lifted off its base.
#pragma once

#include "document/Draft.h"
#include "document/Recipe.h"

namespace tools {

/// Whether a way leads along an axis of a plane. Rounding alone tells no way.
bool leadsAlong(RealPoint way, const Matrix& plane);

/// What is measured along an axis runs along it on each of its planes.
document::DimensionRecipe::Kind kindOn(const Matrix& plane, document::DimensionRecipe before);

/// What ran along an axis and has an end that moved along one, too, is measured on the plane of
/// both. So gears stay as far apart when one is pulled out of their face: it looks as if it had
/// moved there as far across as up, which it has when the user dragged it on that plane. `isPulled`
/// when he has led an end to another place himself. Tells whether there is such a plane.
bool measureOnPlaneOfBoth(const document::Draft& draft, const document::DimensionRecipe& before,
                          const std::vector<document::Link>& ties, bool isPulled,
                          document::DimensionRecipe& recipe);

/// An end of a slanted dimension that was led away from its corner lies level with the other one,
/// and goes along when that leaves their plane. An angle stays on its plane when a part is pulled
/// out of that: its ends are led back there.
void stayLevel(const document::Draft& draft, const document::DimensionRecipe& before,
               std::vector<document::Link>& ties, document::DimensionRecipe& recipe);

/// What runs askew on a plane, as from one bolt of a flange to another one, goes on as far as an
/// end has moved along an axis: one that leads out of that plane makes it a little longer. Tells
/// whether it lies on another plane then.
bool measureInSpace(const document::Draft& draft, const document::DimensionRecipe& before,
                    const std::vector<document::Link>& ties, document::DimensionRecipe& recipe);

/// A width, depth or height changes only as far as its parts have moved along its axis. Then it is
/// measured on the plane that leads from one to the other. Where that is seen from its edge, an end
/// goes on to another corner of its part. Tells whether it is known where they have gone.
bool measureAlongAxis(const document::Draft& draft, const document::DimensionRecipe& before,
                      std::vector<document::Link>& ties, document::DimensionRecipe& recipe);

}  // namespace tools
