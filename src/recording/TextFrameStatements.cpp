// Texts as objects: the frames that they stand in, what they run along or fill, and what becomes of
// whole texts.
#include <algorithm>

#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/TextMeasures.h"
#include "document/TextShapes.h"
#include "document/operations/Containers.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextData.h"
#include "module/automation/TextOnPathEffect.h"
#include "module/automation/coVGPeer.h"
#include "module/recording/Statements.h"
#include "module/selection/text/Placements.h"
#include "text/Curve.h"

using document::Node;
using document::NodeId;
using document::PathType;
using text::Frame;

namespace {

bool isFramed(const Node& node) {
  return isText(node) && node.pathType == PathType::paragraphText;
}

// Texts without a frame of their own count as alone, and framesOf is asked only about framed ones.
// Linking refuses a second frame that isn't alone, and separating skips those that are.
bool isAlone(const document::Version& version, const Node& text) {
  return !isFramed(text) || framesOf(version, text).size() == 1;
}

/// One column is as good as none.
text::Columns columnsOf(const Frame& frame) {
  // Both states become the same empty value, so a change from none to one is no difference and
  // writes no statement.
  return frame.columns.columns.size() > 1 ? frame.columns : text::Columns();
}

/// "2, True, Array(40.000000, 5.000000)"
std::string columnsText(const VBARecord& macro, const Node& text) {
  constexpr std::int32_t narrowest = unitsPerInch / 4;
  // The width of an inch is only a filler here, for a single equal column takes the whole frame.
  if (columnsOf(document::frameOf(text)).columns.empty())
    return joined("1, True, Array(", macro.Width(unitsPerInch), ")");
  // As they are seen: those that are kept may fill a frame of another width.
  const text::Columns all =
      measuredOnPage(text.details->layout->columns(text.details->frame), text);
  std::string list;
  // Equal columns are told by the first width and gutter alone. Unequal ones alternate: widths of
  // 40 and 60 with a gutter of 5 between them give 40, 5, 60.
  for (std::size_t i = 0; i < (all.areEqual ? 1 : all.columns.size()); ++i) {
    const text::Columns::Column& column = all.columns[i];
    // Equal ones fill the frame, whatever width is told.
    if (column.width < narrowest && !all.areEqual) throw Unrecordable();
    list += joined(list.empty() ? "" : ", ", macro.Width(std::max(column.width, narrowest)));
    // The last column has no gutter after it. The test counts all columns, so the single round for
    // equal ones still writes theirs.
    if (i + 1 < all.columns.size()) list += ", " + macro.Width(column.gutter);
  }
  return joined(std::to_string(all.columns.size()), ", ", boolText(all.areEqual), ", Array(", list,
                ")");
}

// Writes only the members in which the two fits differ. Callers with a new text pass an empty fit
// as the earlier one, and get all that departs from the defaults.
void writeFit(VBARecord& macro, const std::string& text, const Frame& frame, const FITTEXTDATA& now,
              const FITTEXTDATA& before) {
  std::vector<std::string> members;
  const auto add = [&](const char* member, const std::string& value) {
    members.push_back(joined(member, " = ", value));
  };
  // The place across the path is told either by a distance or by a named position, and this
  // decides which of the two members may be written.
  const bool isFree = now.vertical == FITTEXTDATA::Vertical::byDistance;
  if (now.orientation != before.orientation)
    add("Orientation", std::to_string(numberOf(now.orientation)));
  // A change to byDistance is written even if the number stayed the same, because no other member
  // tells of it.
  if (isFree && (now.vertical != before.vertical || now.distance != before.distance))
    add("DistanceFromPath", macro.Width(now.distance));
  if (!isFree && now.vertical != before.vertical)
    add("VerticalPlacement", std::to_string(numberOf(now.vertical)));
  // On a closed curve the placement becomes a quadrant. On an open one the macro counts from one
  // less, so a placement of 3 is written as 2.
  if (now.placement != before.placement) {
    const bool isClosed = isOnClosedCurve(frame);
    add(isClosed ? "Quadrant" : "Placement",
        std::to_string(isClosed ? quadrantOf(now.placement) : now.placement - 1));
  }
  if (now.offset != before.offset) add("Offset", macro.Width(now.offset));
  if (now.isOnOtherSide != before.isOnOtherSide)
    add("PlaceOnOtherSide", boolText(now.isOnOtherSide));
  macro.WriteMembers(text + ".Effects.TextOnPathEffect.TextOnPath", members);
}

// Measures of the fit are taken as they look on the page, with the text's transformation applied.
// Both sides of a comparison must come through here, or a scaled text would seem changed.
FITTEXTDATA fitOf(const Node& text) {
  return text::fitOnPage(document::frameOf(text).fit, text.transformation);
}

/// What they run along or fill, or noNode.
NodeId shapeAround(const Node& text) {
  return document::frameOf(text).kind == Frame::Kind::box ? document::noNode
                                                          : document::shapeOf(text);
}

}  // namespace

// Tells whether a macro can put the text into its shape. Texts that fill no shape pass at once.
bool canFill(const document::Version& version, const Node& text) {
  const Node& shape = *version.find(document::shapeOf(text));
  if (document::frameOf(text).kind != Frame::Kind::shape) return true;
  const auto isOther = [&](NodeId id) {
    // The text itself may already be among the followers of the shape, so it is left out. Only
    // another text that fills the same shape stands in the way.
    return id != text.id && document::shapeFilledBy(*version.find(id)) == shape.id;
  };
  return document::canHoldObjects(shape) &&
         std::ranges::none_of(shape.details->links.followers, isOther);
}

// Gives a text that the macro has just made its surroundings, then the rest of its frame. The
// frame passed as made is what the macro's text already has, so only departures from it are
// written.
void writeNewFrame(VBARecord& macro, const Node& text, const Frame& made) {
  const Frame& now = document::frameOf(text);
  const std::string name = macro.GetShapePath(text.id);
  if (now.kind == Frame::Kind::shape) {
    // Here the shape is the object and the text the argument. For a path below it is the other way
    // round.
    macro.WriteLine(macro.GetShapePath(document::shapeOf(text)), ".PlaceTextInside ", name);
  } else if (now.kind == Frame::Kind::curve) {
    macro.WriteLine(name, ".Text.FitToPath ", macro.GetShapePath(document::shapeOf(text)));
    // The text must be on the path first, since the members written here belong to its effect
    // there.
    writeFit(macro, name, now, fitOf(text), {});
  }
  writeFrame(macro, text, made);
}

void writeFrame(VBARecord& macro, const Node& text, const Frame& before) {
  if (!isFramed(text)) return;
  const Frame& now = document::frameOf(text);
  const std::string frame = macro.GetShapePath(text.id) + ".Text.Frame";
  // Columns are compared as they are kept, but columnsText writes them as they are laid out. Text
  // along a path is passed over, as its columns can't be seen.
  if (now.kind != Frame::Kind::curve && columnsOf(now) != columnsOf(before))
    macro.WriteLine(frame, ".SetColumns ", columnsText(macro, text));
  if (now.verticalAlignment != before.verticalAlignment)
    macro.WriteLine(frame, ".VerticalJustification = ",
                    macro.Constant("kvtVerticalJustification", int(now.verticalAlignment)));
}

// Writes what an edit did to the frame, in order: the fit along a path, then columns and
// alignment, and last the size and place if the user changed them by hand.
void writeFrameChange(VBARecord& macro, const Done& done, const Node& before, const Node& now) {
  const Frame &was = document::frameOf(before), &frame = document::frameOf(now);
  // A frame that has become another kind, or has gone to another shape, is marked as unsupported,
  // and nothing else about it is written.
  if (was.kind != frame.kind || document::shapeOf(before) != document::shapeOf(now))
    return macro.WriteUnsupported("TextEdit");
  if (frame.kind == Frame::Kind::curve)
    writeFit(macro, macro.GetShapePath(now.id), frame, fitOf(now), fitOf(before));
  writeFrame(macro, now, was);
  // A frame that fits itself to other words does so for macros, too, and free text keeps its place.
  const bool isByHand = before.details->story == now.details->story &&
                        (frame.kind == Frame::Kind::box || frame.kind == Frame::Kind::free) &&
                        (before.transformation != now.transformation || was.width != frame.width ||
                         was.height != frame.height || was.slant != frame.slant);
  if (!isByHand) return;
  const Matrix &from = before.transformation, &to = now.transformation;
  // Size and position can describe only upright frames. With a turn or scale on either side, or a
  // new slant, the two numbers of each call wouldn't be enough.
  if (!from.isTranslation() || !to.isTranslation() || was.slant != frame.slant)
    return macro.WriteUnsupported("TextEdit");
  const Rect box = done.after.box(now);
  macro.RecordReferencePoint(document::centreOfBox);
  // The size comes first and the position after it, both measured at the centre. If a frame grows
  // from 40 to 60 wide and its left edge stays, SetSize leaves the centre and SetPosition then
  // shifts it by 10. That is why the position is written for a mere change of size, too.
  if (was.width != frame.width || was.height != frame.height)
    macro.RecordSelectionCall({now.id}, joined("SetSize ", macro.Width(double(box.width())), ", ",
                                               macro.Height(double(box.height()))));
  const Point centre = document::referencePoint(box, document::centreOfBox);
  macro.RecordSelectionCall({now.id},
                            joined("SetPosition ", macro.X(centre.x), ", ", macro.Y(centre.y)));
}

// ---- Operations on whole texts

void writeTextShape(VBARecord& macro, const Done& done, const char*) {
  // With a fit the text goes along the shape's outline, without one it goes inside. Both objects
  // are asked for before their paths are used in statements.
  const auto& data = done.as<IDrawTextShapeData>();
  const NodeId text = data.text.GetStaticID(), shape = data.shape.GetStaticID();
  macro.NeedWords(text);
  macro.Need({shape});
  const Node &before = *done.before.find(text), &now = *done.after.find(text);
  const std::string name = macro.GetShapePath(text);
  // The version after the operation is asked, where the text already has its new shape.
  if (!canFill(done.after, now)) throw Unrecordable();
  if (!data.fit) {
    // Macros don't put it where it is.
    const bool isThere =
        document::frameOf(before).kind == Frame::Kind::shape && document::shapeOf(before) == shape;
    if (isThere) return;
    macro.WriteLine(macro.GetShapePath(shape), ".PlaceTextInside ", name);
    return macro.SetCurrentSelection({});
  }
  const Frame& frame = document::frameOf(now);
  if (document::frameOf(before).kind == Frame::Kind::curve) {
    // Macros lay no text along another path that has one already.
    if (shapeAround(before) != shape) throw Unrecordable();
  } else {
    // A text that comes from elsewhere is put on the path first, so that the fit written below has
    // a path to refer to. One that was already there gets only the changes.
    macro.WriteLine(name, ".Text.FitToPath ", macro.GetShapePath(shape));
  }
  writeFit(macro, name, frame, fitOf(now), fitOf(before));
}

void writeFrameLink(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawTextLinkFramesData>();
  const NodeId first = data.first.GetStaticID(), second = data.second.GetStaticID();
  macro.NeedWords(first);
  macro.NeedWords(second);
  // Macros take a frame out of its own story before.
  if (!isAlone(done.before, *done.before.find(second))) throw Unrecordable();
  macro.WriteLine(macro.GetShapePath(first), ".Text.Frame.LinkTo ", macro.GetShapePath(second));
}

void writeFrameSeparation(VBARecord& macro, const Done& done, const char*) {
  Objects linked = done.objects;
  // Frames that stand alone have nothing to break. They are dropped before their words are asked
  // for, and if none is left, no statement is written.
  std::erase_if(linked, [&](NodeId id) { return isAlone(done.before, *done.before.find(id)); });
  for (const NodeId id : linked) macro.NeedWords(id);
  if (linked.empty()) return;
  macro.RecordSelectionCall(linked, "BreakApart");
  macro.SetCurrentSelection({});
}

void writeColumns(VBARecord& macro, const Done& done, const char*) {
  macro.Need(done.objects);
  // Along a path nobody sees them, and macros set none.
  for (const NodeId id : done.objects) {
    // A single text along a path refuses the whole operation, whatever the other objects are.
    const Node& text = *done.before.find(id);
    if (isText(text) && document::frameOf(text).kind == Frame::Kind::curve) throw Unrecordable();
  }
  // columnsText may refuse a text because of a narrow column. All lines are therefore made before
  // the first is written, so that no part of the change stands in the macro alone.
  std::vector<std::string> lines;
  for (const NodeId id : done.objects) {
    const Node& text = *done.after.find(id);
    if (isFramed(text))
      lines.push_back(macro.GetShapePath(id) + ".Text.Frame.SetColumns " +
                      columnsText(macro, text));
  }
  for (const std::string& line : lines) macro.WriteLine(line);
}

void writeFitToFrame(VBARecord& macro, const Done& done, const char*) {
  // The filter works on a copy, because callOnTexts takes its objects from the whole Done and the
  // caller's must stay as it is.
  Done framed = done;
  // An empty one had nothing to fit.
  std::erase_if(framed.objects, [&](NodeId id) {
    const Node& text = *done.before.find(id);
    return !isFramed(text) || text.details->story->isEmpty();
  });
  callOnTexts(macro, framed, "ApplyStreamCommand");
}

// Calls a member of Text once for each story among the objects, and passes over objects that
// aren't texts. The words of all texts are asked for before the first call is written.
void callOnTexts(VBARecord& macro, const Done& done, const char* member) {
  for (const NodeId id : done.objects)
    if (isText(*done.before.find(id))) macro.NeedWords(id);
  std::vector<NodeId> stories;
  macro.RecordOnEach(done.objects, [&](NodeId id) {
    const Node& text = *done.before.find(id);
    if (!isText(text)) return;
    // All frames of a story have one text.
    const NodeId first = framesOf(done.before, text).front();
    if (std::ranges::count(stories, first) > 0) return;
    stories.push_back(first);
    macro.WriteLine(macro.GetShapePath(id), ".Text.", member);
  });
}

void writeTextKind(VBARecord& macro, const Done& done, const char*) {
  // Each round keeps the texts that aren't yet of the wanted kind: first those without frames,
  // then the framed ones. A mixed selection so gets both calls, each on its own part.
  for (const bool toFrames : {true, false}) {
    Done alike = done;
    std::erase_if(alike.objects, [&](NodeId id) {
      const Node& text = *done.before.find(id);
      return !isText(text) || isFramed(text) == toFrames;
    });
    // Macros refuse texts without words.
    for (const NodeId id : alike.objects)
      if (done.before.find(id)->details->story->isEmpty()) throw Unrecordable();
    callOnTexts(macro, alike, toFrames ? "ConvertToParagraph" : "ConvertToArtistic");
  }
}

void writeCase(VBARecord& macro, const Done& done, const char*) {
  const text::Case wanted = done.as<IDrawTextChangeCaseData>().wanted;
  // The case is applied here to the whole of the old story and the result compared with the new
  // one. If only two of five letters were changed, the two differ, and the words are written
  // instead. Objects that aren't texts don't count against it.
  const bool areWhole = std::ranges::all_of(done.objects, [&](NodeId id) {
    const Node &before = *done.before.find(id), &now = *done.after.find(id);
    if (!isText(before)) return true;
    const text::Story& story = *before.details->story;
    return *text::changeCase(story, {0, story.length()}, wanted).story == *now.details->story;
  });
  // Of marked letters the words tell it.
  if (!areWhole) return writeText(macro, done, "");
  // The joined string lives until the call has returned, so callOnTexts may use the pointer but
  // mustn't keep it.
  callOnTexts(macro, done, joined("Story.ChangeCase ", std::to_string(int(wanted))).c_str());
}

void writeCombinedTexts(VBARecord& macro, const Done& done, const char*) {
  Objects texts = done.objects;
  std::erase_if(texts, [&](NodeId id) { return !isText(*done.before.find(id)); });
  // Macros make curves of those that differ in kind, or lie on other objects.
  const bool areFramed = isFramed(*done.before.find(texts.at(0)));
  for (const NodeId id : texts) {
    macro.NeedWords(id);
    const Node& text = *done.before.find(id);
    // One text along a path or inside a shape is enough to refuse, even if all are of the same
    // kind.
    if (isFramed(text) != areFramed || document::shapeOf(text) != document::noNode)
      throw Unrecordable();
  }
  macro.WriteLine(macro.RecordSelectionChange(texts, VBARecord::noRange | VBARecord::ordered).text,
                  ".Combine");
  macro.SetCurrentSelection({});
}

void writeWrap(VBARecord& macro, const Done& done, const char*) {
  macro.Need(done.objects);
  for (const NodeId id : done.objects) {
    // Gives null for objects without details as well as for those without a wrap, so both count as
    // having none.
    const auto wrapOf = [id](const document::Version& version) {
      const Node& object = *version.find(id);
      return object.details ? object.details->wrap : nullptr;
    };
    const auto before = wrapOf(done.before), now = wrapOf(done.after);
    // Nothing is written for objects that kept their wrap, though others in the selection changed.
    if (before == now) continue;
    // A wrap that was taken away is written as style -1, and without an offset, since there is
    // none to read.
    std::vector<std::string> members{"TextWrap = " + std::to_string(now ? int(now->style) : -1)};
    if (now) members.push_back("TextWrapOffset = " + macro.Width(now->offset));
    macro.WriteMembers(macro.GetShapePath(id), members);
  }
}
