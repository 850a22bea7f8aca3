// Texts that run along other objects or fill them, and objects that paragraph text makes way for.
// Both are looked after in the step that changes either of them.
#pragma once

#include <unordered_set>

#include "document/Draft.h"
#include "text/Frame.h"

/// How paragraph text flows around an object.
struct CTxtRepelInfo {
  text::Wrap style = text::Wrap::contourBoth;
  std::int32_t offset = 20'000;  ///< kept free around the object

  friend bool operator==(const CTxtRepelInfo&, const CTxtRepelInfo&) = default;
};

namespace document {

/// Offsets of text around objects are never greater. Below 0 the text runs over their edges.
constexpr std::int32_t greatestWrapOffset = 600 * 254'000;

/// Lets a text run along the outline of an object.
void runAlong(Draft& draft, NodeId text, NodeId shape, const FITTEXTDATA& fit);
/// Prepares a text that runs along an object to run along another one, so that it begins where it
/// does now. False when the other one doesn't pass there.
bool runOnAlong(Draft& draft, NodeId text, NodeId shape);
/// Lets a paragraph text fill an object; its frame becomes as large as the object.
void fillShape(Draft& draft, NodeId text, NodeId shape);
/// The same for who writes there: words in a member of a group go wherever that goes.
void writeInShape(Draft& draft, NodeId text, NodeId shape);
/// For a shape that was cut, or has other nodes: words along its outline stay where they are, and
/// those inside go on in the piece that lies where they have their middle.
void keepWords(Draft& draft, NodeId shape, const std::vector<NodeId>& pieces);
/// Words on the top of a body hold on to that side of it from now on: it won't follow its shape.
void stayOnTop(Draft& draft, NodeId body);
/// Takes the text off its object: it stands in a line, or in a box, where it was.
void standAlone(Draft& draft, NodeId text);
/// The object whose outline a text follows or fills; noNode when there is none.
NodeId shapeOf(const Node& text);
/// The same of one that fills it, and only then.
NodeId shapeFilledBy(const Node& node);
/// And of one that runs along its outline.
NodeId lineUnder(const Node& node);
bool isOnConnector(const Version& version, const Node& text);
/// How long its first line is.
double widthOfWords(const Node& text);
/// Those among some objects that fill another one of these: what is for shapes is for that.
std::unordered_set<NodeId> wordsInOthers(const Version& version, const std::vector<NodeId>& all);

/// Whether lines run to the right, or upwards.
bool runsForward(const Matrix& letters);
/// Whether they stand on their head: upright lines can be read either way.
bool standsOnHead(const Matrix& letters);
/// Letters that have come to lie in mirror writing, turned round so that they can be read.
Matrix readOn(const Matrix& mirrored, bool isForward = true);
/// The same for all words in shapes and on connectors that an object consists of.
void readOn(Draft& draft, NodeId object);

/// The node that makes text flow around an object: the object itself, a group that it lies in, or
/// the shape from which its body was made. Null when text takes no notice of it.
const Node* repelling(const Version& version, const Node& object);
/// Around such a node and the body that was made from it.
Rect repellingBox(const Version& version, const Node& node);

/// Prepares a drawing to be shown to others: whatever is hidden or comes to light there from now
/// on, its texts keep their lines.
void keepLines(Draft& draft);

/// Gives a text the frame that its surroundings leave it.
void settleText(Draft& draft, NodeId text);
/// The paragraph texts that a change of what lies in an area may concern.
void collectTexts(const Version& version, const Node& page, const Rect& area,
                  std::vector<NodeId>& texts);
/// Whether a text has another place or frame than it had, or is bent otherwise.
bool hasMoved(const Node* before, const Node& text);

}  // namespace document
