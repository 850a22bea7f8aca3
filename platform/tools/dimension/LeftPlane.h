// What a length says on when its parts leave the plane on which it was measured, as a block does
// that is lifted off its base.
#pragma once

#include "document/Draft.h"
#include "document/Recipe.h"

namespace tools {

/// Macros set the depth of a body across first and up next. Whether one of the parts is between the
/// two, and leads along no axis for the moment.
bool isDepthHalfSet(const document::Draft& draft, const std::vector<document::Link>& ties);
/// What a dimension was before the first of these, once the second has led the body back along its
/// axis. `now` has its ends where they have gone. Others are as they are.
document::DimensionRecipe beforeDepthWasSet(const document::Draft& draft,
                                            const std::vector<document::Link>& ties,
                                            document::DimensionRecipe last,
                                            document::DimensionRecipe now);

/// An angle, and a length along an axis, stay on the plane on which they were measured: an end
/// whose part leaves that is led back there, apart from its corner. What is slanted only does where
/// an end was led away from its corner before. Tells whether a length has stayed there.
bool stayLevel(const document::Draft& draft, const document::DimensionRecipe& before,
               std::vector<document::Link>& ties, document::DimensionRecipe& recipe);

/// What runs askew on a plane, as from one bolt of a flange to another one, goes on as far as an
/// end has moved along an axis: one that leads out of that plane makes it a little longer. So does
/// what runs along an axis when an end moved on a plane without that. Tells whether it lies on
/// another plane then.
bool measureInSpace(const document::Draft& draft, const document::DimensionRecipe& before,
                    const std::vector<document::Link>& ties, document::DimensionRecipe& recipe);

/// The plane on which a way has its true length that leads `along` one of the drawing's axes, told
/// by its number, and `aside` on the plane out of which that leads: the one that is seen most
/// openly.
Matrix planeHolding(const CDrawingProfile& profile, std::size_t axis, RealPoint along,
                    RealPoint aside, const Matrix& last);

}  // namespace tools
