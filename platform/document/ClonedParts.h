// What a clone takes from its master, for those who bring clones in line: each of these does so
// with one part of it, but for what the clone has of its own.
#pragma once

#include "document/Draft.h"

namespace document {

struct DimensionRecipe;

template <class Value>
bool isSame(const std::shared_ptr<const Value>& a, const std::shared_ptr<const Value>& b) {
  return a == b || (a && b && *a == *b);
}

// ClonedLook.cpp

bool hasSameShape(const Node& a, const Node& b);
/// A body turns its object in space. That is no part of the form: most clones have no such body, or
/// one of their own.
Node laidFlat(const Node& object);
/// All but how it lies.
void takeLook(Draft& draft, NodeId clone, NodeId master);
/// Another symbol may have taken the master's place.
void takeSymbol(Draft& draft, NodeId clone, NodeId master);

// ClonedPlaces.cpp

/// But for what calculating makes of it.
bool isNear(const Matrix& a, const Matrix& b);
/// For the member of a cloned group. None for a clone that stands alone.
std::optional<Matrix> wayAround(const Version& version, const Node& clone, const Node& master);
/// When its master is moved: members of a cloned group go along, unless somebody has put them
/// elsewhere.
bool staysInPlace(const Version& version, const Node& clone, const Node& master);
/// Turned like its master, and in a cloned group in the same place, too.
Matrix placeLikeMaster(const Version& version, const Node& clone, const Node& master);
/// Whether a clone keeps its place for itself after a change that was made to it.
bool hasOwnPlace(const Version& earlier, const Node& before, const Version& version,
                 const Node& after, const Node& master);
/// With all that is in it, unless it lies in a way of its own. Answers whether it has to be led
/// back to its middle: nothing of the master has stayed where it was.
bool layLikeMaster(Draft& draft, NodeId clone, NodeId master);
/// How far something was led elsewhere just now: its clones stay behind.
RealPoint wayLed(const Draft& draft, NodeId object);

// ClonedTexts.cpp

/// Whether the master stands free now and its clone in a frame, or the other way round. Who has
/// changed that in the clone alone keeps it.
bool isTextConverted(const Draft& draft, const Node& clone, const Node& master);
void takeWords(Draft& draft, NodeId clone, const Node& master);
/// A figure that somebody has made bold in a clone, or moved there, goes on telling the size: what
/// came anew into its words looks as they do here.
void followFigure(Draft& draft, NodeId clone, const Node& master);
/// In a cloned group text runs along, or fills, what stands for the object that its master has been
/// put on. Who has put the clone elsewhere keeps that until then.
void takePath(Draft& draft, NodeId clone, const Node& master);
/// Size, columns, outline and place of the words in a frame change with those of the master, each
/// until it is another one in the clone. Answers whether the words run along another line now.
bool takeFrame(Draft& draft, NodeId clone, const Node& master);

// ClonedLines.cpp

bool isDimension(const Node& node);
/// A cloned dimension measures what its master does, there where it lies itself. Other clones stay
/// when their master is only moved, and so does this one. Where the master has become curves, so
/// does the clone.
void takeMeasures(Draft& draft, NodeId clone, NodeId master);
/// A dimension or a connector goes on with those that were in the same clone when that is none any
/// more: what its master is tied to moves without them. So it does when somebody moves or reshapes
/// these in the clone. False when there are none.
bool tieToOthers(Draft& draft, NodeId clone, bool isLeft);
/// A group that has lost its master goes on alone. Its members may still follow theirs, but for the
/// parts that a dimension makes itself now: all but words that were written there.
void leaveWithMembers(Draft& draft, NodeId clone);
/// A dimension that makes its parts itself needs its words as such, whatever their master has
/// become.
bool isNeededAsText(const Version& version, const Node& clone, const Node& master);

// ClonedOrder.cpp

/// What a member of a clone follows, or did so before this change: that may be gone by now.
NodeId followedBy(const Draft& draft, const Version& before, NodeId member);
/// Whether somebody has put the members of a clone into another order than they had in the master.
bool hasOwnOrder(const Draft& draft, const Version& before, NodeId clone);
/// Lays them on each other as in the master.
void orderMembers(Draft& draft, const Version& before, NodeId clone, bool isOwn);

}  // namespace document
