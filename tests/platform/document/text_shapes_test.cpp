// Texts that run along objects, fill them or flow around them, and follow what becomes of these.
#include <gtest/gtest.h>

#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "document/Pick.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "document/ZAdadTransDoc.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Styles.h"
#include "document/operations/Symbols.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "geometry/Path.h"
#include "harness/Unlogged.h"
#include "platform/document/Dump.h"
#include "text/Layout.h"

using document::Draft;
using document::Node;
using document::NodeId;

namespace {

// Tests draw shapes and texts in unlogged edits, run an operation and then look at the layout that
// the document has made of it. Nodes are kept by id and looked up again after every change,
// because an edit may put another version in place.
class TextShapes : public testing::Test {
 protected:
  ZAdadTransDoc document;

  // The id has to be in the current version, since the result of the search is dereferenced
  // unchecked; ids of removed objects must not come here.
  const Node& node(NodeId id) const { return *document.version().find(id); }
  const text::Layout& layout(NodeId id) const { return *node(id).details->layout; }
  // A failed assertion leaves this helper but not the test that called it, which then goes on with
  // whatever the document holds.
  void edit(const std::function<void(Draft&)>& change) {
    ASSERT_TRUE(Unlogged::edit(document, [&](Draft& draft) {
      change(draft);
      return Result();
    }));
  }
  // Replaces the selection of the document, so a later call also changes what an operation on the
  // selection works with.
  document::Subject selected(std::vector<NodeId> ids) {
    document.TreeMgr()->restore(document::Selection(std::move(ids)));
    return document;
  }
  /// From the lower left corner.
  NodeId rectangle(Draft& draft, Point at, std::int32_t width, std::int32_t height) {
    geometry::Path path;
    path.moveTo({0, 0});
    path.lineTo({0, height});
    path.lineTo({width, height});
    path.lineTo({width, 0});
    path.close();
    Node shape;
    shape.pathType = document::PathType::rectangle;
    shape.path = std::make_shared<const geometry::Path>(std::move(path));
    // The path begins at the origin and the place is in the transformation alone, so a shape that
    // was neither turned nor stretched has a plain translation.
    shape.transformation = Matrix::translation(at.x, at.y);
    // New objects go in front of the layer, so the order of the calls in a test is the stacking
    // order.
    return draft.add(std::move(shape), document::Spot::frontOf(draft.version().data().activeLayer));
  }
  // For a box, the place is its upper left corner and lines run down from there with negative y;
  // for a free text it is where the words stand.
  NodeId addText(Draft& draft, std::string_view words, text::Frame frame, Point at = {}) {
    text::CharacterFormat format;
    for (text::Type& type : format.types) type.family = "Noto Sans";
    return document::addText(draft, text::Story::of(words, format), std::move(frame),
                             Matrix::translation(at.x, at.y),
                             document::Spot::frontOf(draft.version().data().activeLayer));
  }
  // Tests that fill a shape pass a size such as 1 by 1, because filling gives the text the box of
  // the shape instead.
  static text::Frame box(std::int32_t width, std::int32_t height) {
    text::Frame frame;
    frame.kind = text::Frame::Kind::box;
    frame.width = width;
    frame.height = height;
    return frame;
  }
  /// On the page.
  RealPoint firstLetter(NodeId id) const {
    // The glyph's matrix leads from the letter to the text and the node's from the text to the
    // page. The text needs at least one glyph, or there is no front to take.
    const text::PlacedGlyph letter = layout(id).contents(node(id).details->frame).glyphs.front();
    return node(id).transformation.map(letter.matrix.map(RealPoint{}));
  }
};

TEST_F(TextShapes, TextRunsAlongAnObjectWhereverThatGoes) {
  NodeId shape = 0;
  NodeId text = 0;
  // The text gets a place of its own at 50'000, 90'000, yet its letters must stand on the upper
  // edge at 400'000 once it runs along the shape.
  edit([&](Draft& draft) {
    shape = rectangle(draft, {0, 0}, 1'000'000, 400'000);
    text = addText(draft, "along the edge", {}, {50'000, 90'000});
    runAlong(draft, text, shape, {});
  });
  EXPECT_EQ(shapeOf(node(text)), shape);
  const RealPoint before = firstLetter(text);
  EXPECT_NEAR(before.y, 400'000, 2) << "above the upper edge";

  // Shifting the shape alone has to lay the text out again: the upper edge goes from 400'000 to
  // 470'000 and the letters with it.
  edit([&](Draft& draft) { draft.shift(shape, 30'000, 70'000); });
  EXPECT_NEAR(firstLetter(text).x, before.x + 30'000, 2);
  EXPECT_NEAR(firstLetter(text).y, 470'000, 2);
  // Moved together, it is not moved twice.
  edit([&](Draft& draft) {
    // The shape takes the text back to 400'000 by itself. If the shift of the text were added to
    // that, the letters would end up at 330'000.
    draft.shift(shape, -30'000, -70'000);
    draft.shift(text, -30'000, -70'000);
  });
  EXPECT_NEAR(firstLetter(text).x, before.x, 2);
  EXPECT_NEAR(firstLetter(text).y, before.y, 2);

  const std::string words = layout(text).story()->text();
  // Without its shape the text still has the form it had last. Standing alone then turns it into a
  // free text, and the words must survive the change of layout.
  edit([&](Draft& draft) { draft.remove(shape); });
  EXPECT_NEAR(firstLetter(text).y, before.y, 2) << "it keeps its form";
  edit([&](Draft& draft) { standAlone(draft, text); });
  EXPECT_EQ(layout(text).frames().front().kind, text::Frame::Kind::free);
  EXPECT_EQ(layout(text).story()->text(), words);
}

TEST_F(TextShapes, TextFillsAnObjectAndFlowsAnewWhenThatChanges) {
  NodeId shape = 0;
  NodeId text = 0;
  edit([&](Draft& draft) {
    shape = rectangle(draft, {100'000, 200'000}, 300'000, 500'000);
    text = addText(draft, "remove the four screws from the cover and lift it off", box(1, 1));
    fillShape(draft, text, shape);
  });
  const std::size_t lines = layout(text).lines(0).size();
  EXPECT_GT(lines, 3u);
  EXPECT_EQ(document.version().box(node(text)), document.version().box(node(shape)));
  // Scaling about the origin doubles the width from 300'000 to 600'000. The letters keep their
  // size, so the same words need fewer lines, and the text's box must follow that of the shape.
  edit([&](Draft& draft) { draft.transform(shape, Matrix::scaling(2, 1)); });
  EXPECT_LT(layout(text).lines(0).size(), lines);
  EXPECT_EQ(document.version().box(node(text)), document.version().box(node(shape)));
  // Artistic text has no frame to fill, so the conversion has to cut the tie to the shape as well.
  ASSERT_TRUE(LogTextConvertToArtistic({document, {document.handle(text)}}));
  EXPECT_EQ(shapeOf(node(text)), document::noNode);
}

TEST_F(TextShapes, WordsInAShapeLeaveItsOutlineToItAndMoveItAlong) {
  NodeId shape = 0, text = 0;
  edit([&](Draft& draft) {
    shape = rectangle(draft, {0, 0}, 300'000, 300'000);
    text = addText(draft, "cover", box(1, 1));
    fillShape(draft, text, shape);
  });
  // Finds the object under a place on the active page with a reach of 4'000, or noNode where there
  // is none.
  const auto hit = [&](Point place) {
    const document::Version& version = document.version();
    const Node& page = *version.find(version.data().activePage);
    const Node* const object = objectAt(version, page, place, 4'000);
    return object ? object->id : document::noNode;
  };
  EXPECT_EQ(hit({150'000, 150'000}), text);
  // On the left edge of the shape the outline wins over the words, whose box ends at the same
  // line; otherwise the shape could not be picked by its edge.
  EXPECT_EQ(hit({0, 150'000}), shape);
  EXPECT_EQ(hit({-20'000, 290'000}), document::noNode) << "beside the first letter";
  // Whether the words are moved alone or with their shape, both go 50'000 once. Were the move of
  // each passed on to the other, selecting both would give 100'000.
  for (const std::vector<NodeId>& moved : {std::vector{text}, {text, shape}}) {
    const Rect before = document.version().box(node(shape));
    ASSERT_TRUE(LogDistortMove(selected(moved), {50'000, 0}));
    EXPECT_EQ(document.version().box(node(shape)).left, before.left + 50'000);
    EXPECT_EQ(document.version().box(node(text)), document.version().box(node(shape)));
  }
}

TEST_F(TextShapes, DevicesInAPanelAreMeantRatherThanItsTitle) {
  // The panel is drawn once in front of the device and once behind it, and the title is in front
  // of all in both rounds. The stacking order must therefore not decide what is hit.
  for (const bool isPanelFirst : {false, true}) {
    NodeId panel = 0, device = 0, label = 0, title = 0;
    edit([&](Draft& draft) {
      const auto drawPanel = [&] { panel = rectangle(draft, {0, 0}, 900'000, 900'000); };
      if (isPanelFirst) drawPanel();
      device = rectangle(draft, {300'000, 300'000}, 300'000, 300'000);
      label = addText(draft, "pump", box(1, 1));
      fillShape(draft, label, device);
      if (!isPanelFirst) drawPanel();
      title = addText(draft, "cabinet", box(1, 1));
      fillShape(draft, title, panel);
    });
    const auto hit = [&](Point place) {
      const document::Version& version = document.version();
      // Something has to be at the place, as the result is used unchecked.
      return objectAt(version, *version.find(version.data().activePage), place, 4'000)->id;
    };
    EXPECT_EQ(hit({300'000, 400'000}), device);
    // This place is within both the device and the panel. The label of the inner shape is meant,
    // although the title of the outer one fills the area too and lies further in front.
    EXPECT_EQ(hit({450'000, 450'000}), label);
    EXPECT_EQ(hit({100'000, 100'000}), title);
    // The page is emptied for the next round, since leftovers would be hit in place of the new
    // objects.
    edit([&](Draft& draft) { draft.remove(panel), draft.remove(device); });
    edit([&](Draft& draft) { draft.remove(title), draft.remove(label); });
  }
}

TEST_F(TextShapes, WordsInAShapeAreTransformedWithIt) {
  NodeId shape = 0, text = 0;
  // Every call draws a new pair and points both ids to it, so the changes of one round do not add
  // up with those of the next.
  const auto draw = [&](Draft& draft) {
    shape = rectangle(draft, {100'000, 200'000}, 400'000, 200'000);
    text = addText(draft, "remove the four screws from the cover", box(1, 1));
    fillShape(draft, text, shape);
  };
  edit(draw);
  const std::size_t lines = layout(text).lines(0).size();
  // Stretched as other frames are, it flows anew.
  ASSERT_TRUE(LogDistortStretch({document, document.handles({shape, text})}, 0.5, 3, 0));
  // The frame goes from 400'000 by 200'000 to 200'000 by 600'000. The stretch is taken up by the
  // frame and not by the letters, so the node has no scaling and the narrower lines become more.
  EXPECT_TRUE(node(text).transformation.isTranslation());
  EXPECT_GT(layout(text).lines(0).size(), lines);

  // A side of an isometric drawing: the baseline rises by 0.5 for every 0.866 to the right, which
  // is 30 degrees, while upright lines stay upright.
  const Matrix plane{0.866, 0, 0, 0.5, 1, 0};
  for (const Matrix& way : {Matrix::scaling(0.3, 0.3), Matrix::scaling(-1, 1), plane}) {
    // Who has clicked within the shape has selected the words alone.
    for (const int which : {0, 1, 2}) {
      edit(draw);
      const std::vector<NodeId> choices[] = {{shape, text}, {text}, {shape}};
      ASSERT_TRUE(LogDistortMatrix(selected(choices[which]), way));
      // Unlike a stretch, a matrix goes into the transformation of the words, even when it mirrors
      // them. Vectors leave the translation out, so this compares the change of form alone, and
      // the line breaks stay as they were.
      EXPECT_EQ(node(text).transformation.mapVector({1, 1}), way.mapVector({1, 1}));
      EXPECT_EQ(layout(text).lines(0).size(), lines);
      EXPECT_FALSE(layout(text).overflows());
    }
  }
  edit(draw);
  // Only the words are selected, but the shape is stretched with them: its height goes from
  // 200'000 to 3 times that.
  ASSERT_TRUE(LogDistortStretch(selected({text}), 0.5, 3, 0));
  EXPECT_EQ(document.version().box(node(shape)).height(), 600'000);
  EXPECT_GT(layout(text).lines(0).size(), lines);

  // A whole flow chart gets smaller with all letters.
  edit(draw);
  NodeId legend = 0;
  edit([&](Draft& draft) { legend = addText(draft, "Nuts", box(400'000, 100'000)); });
  // With a further text beside the shape in the selection, an even stretch scales the letters too.
  // Frames of half the size with letters of the old size would need other line breaks or overflow.
  ASSERT_TRUE(LogDistortStretch(selected({shape, text, legend}), 0.5, 0.5));
  for (const NodeId each : {text, legend}) EXPECT_FALSE(layout(each).overflows());
  EXPECT_EQ(layout(text).lines(0).size(), lines);

  // Columns of a text only get more room.
  NodeId column = 0;
  edit([&](Draft& draft) { column = addText(draft, "Bolts", box(400'000, 100'000)); });
  const Matrix letters = node(legend).transformation;
  // Here no shape is selected, so the same kind of stretch enlarges the frames and leaves the
  // letters, and the scale in the transformation stays what the step before has made it.
  ASSERT_TRUE(LogDistortStretch(selected({legend, column}), 2, 2));
  EXPECT_EQ(node(legend).transformation.a, letters.a);
}

TEST_F(TextShapes, WhoTurnsAShapeOrTheWordsInItMeansBoth) {
  NodeId shape = 0, text = 0;
  edit([&](Draft& draft) {
    shape = rectangle(draft, {100'000, 200'000}, 400'000, 200'000);
    text = addText(draft, "Valve", box(1, 1));
    fillShape(draft, text, shape);
  });
  // Choosing either of the two has to turn both. The reset at the end of the first round matters
  // for the second, which would otherwise find 60 degrees instead of 30.
  for (const NodeId chosen : {shape, text}) {
    const document::Subject subject = selected({chosen});
    ASSERT_TRUE(LogDistortRotate(subject, 30 * angleUnitsPerDegree, {}));
    for (const NodeId id : {shape, text})
      EXPECT_NEAR(node(id).transformation.rotationDegrees(), 30, 1e-6);
    ASSERT_TRUE(LogDistortResetTransfo(subject));
    for (const NodeId id : {shape, text}) EXPECT_TRUE(node(id).transformation.isTranslation());
  }
  for (const NodeId chosen : {shape, text})
    for (const bool leavesOriginals : {false, true})
      ASSERT_TRUE(LogDistortStretch(selected({chosen}), -1, 1, 0, leavesOriginals));
  // Some of the stretches leave the originals and make copies, so all texts of the document are
  // looked at and not just the one whose id is known.
  for (const document::Node* const each : everyText(document.version()))
    EXPECT_TRUE(each->transformation.isTranslation()) << "it can be read in a mirrored arrow";
}

TEST_F(TextShapes, WordsInAMirroredShapeLeanAsItDoesAndCanBeRead) {
  for (const bool isInGroup : {false, true}) {
    // Mirrored from left to right, a baseline at 30 degrees points to 150; turned by 180 so that
    // it can be read, it is at -30. One at 90 degrees still points upwards, and one at 0 comes
    // back to 0.
    for (const int degrees : {0, 30, 90}) {
      SCOPED_TRACE(degrees);
      NodeId shape = 0, text = 0;
      edit([&](Draft& draft) {
        shape = rectangle(draft, {0, 0}, 1'000'000, 400'000);
        text = addText(draft, "Oil", box(1, 1));
        fillShape(draft, text, shape);
      });
      ASSERT_TRUE(LogDistortRotate(selected({shape}), degrees * angleUnitsPerDegree, {}));
      if (isInGroup) ASSERT_TRUE(LogGroup(selected({shape, text})));
      const document::Subject all = isInGroup ? document : selected({shape});
      ASSERT_TRUE(LogDistortStretch(all, -1, 1));
      const Matrix& look = node(text).transformation;
      // A negative determinant would mean that the letters themselves are mirrored.
      EXPECT_GT(look.determinant(), 0);
      EXPECT_NEAR(std::atan2(look.d, look.a) * 180 / M_PI, degrees == 30 ? -30 : degrees, 0.01);
      ASSERT_TRUE(LogDistortResetTransfo(all));
      const Matrix& cleared = node(text).transformation;
      EXPECT_GT(cleared.determinant(), 0);
      // Here a and d are the cosine and sine of the baseline's angle. Their sum is 1 for words to
      // the right or upwards and -1 for words to the left or downwards.
      EXPECT_GT(cleared.a + cleared.d, 0.9) << "it runs to the right or upwards";
    }
  }
}

TEST_F(TextShapes, ParagraphTextMakesWayForObjects) {
  NodeId text = 0;
  NodeId shape = 0;
  const std::string words =
      "Remove the four screws from the cover, lift it off towards the front and turn the shaft by "
      "hand until the mark on the wheel stands opposite the notch.";
  // The text covers heights from 0 to 400'000 and the shape the left part of its upper quarter, so
  // the first line is the one that has to move.
  edit([&](Draft& draft) {
    text = addText(draft, words, box(800'000, 400'000), {0, 400'000});
    shape = rectangle(draft, {0, 300'000}, 300'000, 100'000);
  });
  const std::string free = drawing::dump(document);
  EXPECT_NEAR(layout(text).lines(0).front().start.x, 0, 2);
  edit([&](Draft& draft) {
    draft.changeDetails(shape, [](document::Details& details) {
      details.wrap = std::make_shared<const CTxtRepelInfo>();
    });
  });
  // The shape ends at 300'000, and the default distance adds at least 20'000 to that.
  EXPECT_GE(layout(text).lines(0).front().start.x, 320'000);
  EXPECT_FALSE(layout(text).overflows());
  // A line beside it may need more letters than it has room for.
  document.GetDocPrefs()->SetMinCharsToBreak(1000);
  // No line beside the shape has room for 1000 letters, so the first one goes below it. Measured
  // from the top of the frame, that is past the shape's 100'000 and the distance of 20'000.
  // Changing the preference has to lay the text out again without any edit.
  EXPECT_LT(layout(text).lines(0).front().start.y, -120'000);
  document.GetDocPrefs()->SetMinCharsToBreak(3);
  EXPECT_GE(layout(text).lines(0).front().start.x, 320'000);

  // The object leaves, the text follows it, the object goes.
  edit([&](Draft& draft) { draft.shift(shape, 0, 900'000); });
  EXPECT_NEAR(layout(text).lines(0).front().start.x, 0, 2);
  edit([&](Draft& draft) { draft.shift(text, 0, 900'000); });
  EXPECT_GE(layout(text).lines(0).front().start.x, 320'000);
  // From far away too; and text may run over the edge.
  const auto keep = [&](std::int32_t distance) {
    edit([&](Draft& draft) {
      draft.changeDetails(shape, [&](document::Details& details) {
        details.wrap = std::make_shared<const CTxtRepelInfo>(
            CTxtRepelInfo{.style = text::Wrap::boxBoth, .offset = distance});
      });
    });
    return layout(text).lines(0).front().start.x;
  };
  edit([&](Draft& draft) { draft.shift(shape, -2'000'000, 0); });
  // The shape now ends at -1'700'000, so a distance of 2'100'000 reaches to 400'000. A search for
  // objects in the way that looks just at their boxes would miss it.
  EXPECT_GE(keep(2'100'000), 400'000);
  edit([&](Draft& draft) { draft.shift(shape, 2'000'000, 0); });
  // A negative distance lets the text 20'000 into the shape, which gives 300'000 - 20'000.
  EXPECT_NEAR(keep(-20'000), 280'000, 2'000);
  // What the text makes way for is now an instance of the symbol, and it has to keep the same
  // distance. Removing the instance sets the line free again.
  const auto symbol = LogSymbolCreate({document, {document.handle(shape)}}, "Cover");
  ASSERT_TRUE(symbol);
  EXPECT_NEAR(layout(text).lines(0).front().start.x, 280'000, 2'000);
  edit([&](Draft& draft) { draft.remove(symbol->GetStaticID()); });
  EXPECT_NEAR(layout(text).lines(0).front().start.x, 0, 2);
}

// Both texts ask others to make way. The free title cannot flow, so the paragraph yields to it;
// once the title is a paragraph too, each could flee from the other, and neither does.
TEST_F(TextShapes, OnlyTextsThatCouldBothFleeStayWhereTheyAre) {
  NodeId text = 0, title = 0;
  edit([&](Draft& draft) {
    text = addText(draft, "Oil it now and then", box(800'000, 300'000), {0, 300'000});
    title = addText(draft, "Wheel", {}, {0, 240'000});
    for (const NodeId each : {text, title}) {
      draft.changeDetails(each, [](document::Details& details) {
        details.wrap = std::make_shared<const CTxtRepelInfo>();
      });
    }
  });
  EXPECT_GT(layout(text).lines(0).front().start.x, 50'000);
  ASSERT_TRUE(LogTextConvertToParagraph({document, {document.handle(title)}}));
  EXPECT_NEAR(layout(text).lines(0).front().start.x, 0, 2);
}

TEST_F(TextShapes, WordsStayInTheGroupThatOthersMakeWayFor) {
  NodeId within = 0, caption = 0, outside = 0;
  document::Nodes members;
  edit([&](Draft& draft) {
    const NodeId shape = rectangle(draft, {0, 0}, 300'000, 300'000);
    within = addText(draft, "Oil it", box(100'000, 100'000));
    fillShape(draft, within, shape);
    caption = addText(draft, "Wheel", box(300'000, 60'000), {0, -10'000});
    outside = addText(draft, "Oil it now and then", box(800'000, 300'000), {0, 300'000});
    members = {document.handle(shape), document.handle(within), document.handle(caption)};
  });
  // The wrap is put on the group, not on its members. The words in the shape and the caption
  // belong to that group and must not flee from it, whereas the text outside starts beyond its
  // 300'000.
  const auto group = LogGroup({document, members});
  ASSERT_TRUE(group);
  ASSERT_TRUE(LogTextRepel({document, {*group}}, Each<CTxtRepelInfo>::alike({})));
  for (const NodeId own : {within, caption}) EXPECT_FALSE(layout(own).overflows());
  EXPECT_GE(layout(outside).lines(0).front().start.x, 300'000);
}

TEST_F(TextShapes, WordsAndTheShapesThatTheyFillAreGroupedTogether) {
  NodeId shapes[2], words[2];
  edit([&](Draft& draft) {
    for (const int i : {0, 1}) {
      shapes[i] = rectangle(draft, {i * 400'000, 0}, 300'000, 300'000);
      words[i] = addText(draft, "Oil it", box(100'000, 100'000));
      fillShape(draft, words[i], shapes[i]);
    }
  });
  // One pair is chosen by its words and the other by its shape. Grouping has to fetch the missing
  // partners and keep each shape directly behind its words.
  const auto group = LogGroup({document, {document.handle(words[0]), document.handle(shapes[1])}});
  ASSERT_TRUE(group);
  std::vector<NodeId> members;
  node(group->GetStaticID()).children.fromBack([&](NodeId id) { members.push_back(id); });
  EXPECT_EQ(members, (std::vector{shapes[0], words[0], shapes[1], words[1]}));
}

TEST_F(TextShapes, CopiesOfWordsHaveTheShapeThatTheyFill) {
  NodeId shape = 0, words = 0;
  edit([&](Draft& draft) {
    shape = rectangle(draft, {0, 0}, 300'000, 300'000);
    words = addText(draft, "Pump", box(100'000, 100'000));
    fillShape(draft, words, shape);
  });
  // Only the words are selected, yet each copy needs a shape of its own at the new place.
  ASSERT_TRUE(LogObjectDuplicate(selected({words}), {400'000, 0}));
  // The original words are selected again, as the distance counts from them and not from the first
  // copy. The last argument leaves the original where it is.
  ASSERT_TRUE(LogDistortMove(selected({words}), {800'000, 0}, true));
  const document::Version& version = document.version();
  std::vector<std::int32_t> places;
  version.find(node(shape).parent)->children.fromBack([&](NodeId id) {
    // Other objects give noNode, so this lists the shapes by way of the words in them, from back
    // to front. Copies that still filled the original shape would all be at 0.
    const NodeId filled = shapeFilledBy(node(id));
    if (filled != document::noNode) places.push_back(version.box(node(filled)).left);
  });
  EXPECT_EQ(places, (std::vector{0, 400'000, 800'000}));
}

TEST_F(TextShapes, WordsNeverGetBehindTheShapeThatTheyFill) {
  NodeId panel = 0, title = 0, device = 0;
  edit([&](Draft& draft) {
    device = rectangle(draft, {100'000, 100'000}, 100'000, 100'000);
    panel = rectangle(draft, {0, 0}, 300'000, 300'000);
    title = addText(draft, "Cabinet", box(100'000, 100'000));
    fillShape(draft, title, panel);
  });
  const auto order = [&] {
    std::vector<NodeId> nodes;
    document.version().find(node(panel).parent)->children.fromBack([&](NodeId id) {
      nodes.push_back(id);
    });
    return nodes;
  };
  // Both lists run from back to front. Panel and title pass the device as a pair, whichever of
  // them is chosen, and a step by one takes them past it together too.
  const std::vector before{device, panel, title}, behind{panel, title, device};
  ASSERT_TRUE(LogArrangeToBack({document, {document.handle(title)}}));
  EXPECT_EQ(order(), behind);
  ASSERT_TRUE(LogArrangeToFront({document, {document.handle(panel)}}));
  EXPECT_EQ(order(), before);
  ASSERT_TRUE(LogArrangeBackOne({document, {document.handle(title)}}));
  EXPECT_EQ(order(), behind);
  ASSERT_TRUE(LogArrangeForwardOne({document, {document.handle(panel)}}));
  EXPECT_EQ(order(), before);
}

TEST_F(TextShapes, WordsStayLegibleWhenTheyAreSelectedWithTheShapeThatTheyFill) {
  NodeId card = 0, words = 0;
  edit([&](Draft& draft) {
    card = rectangle(draft, {0, 0}, 300'000, 300'000);
    words = addText(draft, "Oil it", box(100'000, 100'000));
    fillShape(draft, words, card);
  });
  const auto before = node(words).fill;
  const fills::Fill yellow(colour::Colour::rgb(255, 255, 0));
  const document::Subject both{document, document.handles({card, words})};
  // Were the words to take the colour as well, they would vanish in the card. With both selected,
  // a fill is therefore meant for the shape.
  ASSERT_TRUE(LogLook(both, fills::alike(yellow)));
  EXPECT_EQ(*node(card).fill, yellow);
  EXPECT_EQ(node(words).fill, before);
  TXT_Attributes look;
  look.character.fill = std::make_shared<fills::Fill>(colour::Colour::white());
  // The fill has to be named in the set as well as given a value, as the set tells which fields
  // the style holds.
  look.set.add(text::Field::fill);
  ASSERT_TRUE(LogStyleNew(document, styles::Kind::graphic, "Card", look));
  ASSERT_TRUE(LogStyleApply(both, "Card"));
  EXPECT_EQ(*node(card).fill, fills::Fill(colour::Colour::white()));
  EXPECT_EQ(node(words).fill, before);
  // Selected without their shape, the words do take the colour.
  ASSERT_TRUE(LogLook({document, {document.handle(words)}}, fills::alike(yellow)));
  EXPECT_EQ(*node(words).fill, yellow);
  // What nobody sees is for both.
  ASSERT_TRUE(LogOverprintFill(both, true));
  EXPECT_TRUE(node(words).fill->overprints);
}

TEST_F(TextShapes, ParagraphTextMakesWayForWhatIsSeen) {
  const NodeId ownLayer = document.version().data().activeLayer;
  NodeId text = 0, shape = 0;
  edit([&](Draft& draft) {
    text = addText(draft, "Oil it now and then", box(800'000, 400'000), {0, 400'000});
    shape = rectangle(draft, {0, 200'000}, 300'000, 200'000);
    draft.changeDetails(shape, [](document::Details& details) {
      // Without a distance the text can start right at the shape's edge, so 300'000 is the limit
      // in the checks that follow.
      details.wrap = std::make_shared<const CTxtRepelInfo>(CTxtRepelInfo{.offset = 0});
    });
  });
  const auto begins = [&] { return layout(text).lines(0).front().start.x; };
  EXPECT_GE(begins(), 300'000);
  // The shape is hidden first by itself and then through its layer. Each round ends with the
  // object visible again, which the next steps rely on.
  for (const NodeId hidden : {shape, ownLayer}) {
    for (const bool isSeen : {false, true}) {
      edit([&](Draft& draft) {
        draft.change(hidden, [&](Node& node) { node.flags.isVisibleItself = isSeen; });
      });
      EXPECT_EQ(begins() >= 300'000, isSeen);
    }
  }
  // In a group that goes to a hidden layer.
  NodeId group = 0, hiddenLayer = 0;
  edit([&](Draft& draft) {
    const NodeId other = rectangle(draft, {0, 0}, 10'000, 10'000);
    const NodeId away = addLayer(draft, {.name = "Away"});
    // A layer has a node on each page; this looks up the one of the first page, which is where the
    // group can go.
    hiddenLayer = layerOnPage(draft.version(), *draft.version().pages().front(), away)->id;
    draft.change(hiddenLayer, [](Node& node) { node.flags.isVisibleItself = false; });
    Node around;
    around.treeNodeType = document::TreeNodeType::group;
    group = draft.add(std::move(around), document::Spot::frontOf(ownLayer));
    for (const NodeId member : {other, shape}) draft.move(member, document::Spot::frontOf(group));
  });
  // Neither the shape nor the group is changed itself. The move to a hidden layer must be enough
  // to let the text flow back, and the return enough to push it away again.
  for (const NodeId there : {hiddenLayer, ownLayer}) {
    edit([&](Draft& draft) { draft.move(group, document::Spot::frontOf(there)); });
    EXPECT_EQ(begins() >= 300'000, there == ownLayer);
  }
  // On a layer that all pages show.
  const auto layer = LogLayerCreate(document, {});
  ASSERT_TRUE(layer);
  // The text leaves the shape's layer first, so that this layer can be shown on all pages while
  // the text stays on its own.
  ASSERT_TRUE(LogLayerMoveTo({document, {document.handle(text)}}, *layer));
  for (const bool isOnAll : {true, false}) {
    ASSERT_TRUE(LogLayerOnAllPages(document, document.handle(ownLayer), isOnAll));
    EXPECT_GE(begins(), 300'000);
  }
  // A container shows a part of it.
  NodeId container = 0;
  edit([&](Draft& draft) { container = rectangle(draft, {0, 200'000}, 100'000, 200'000); });
  ASSERT_TRUE(LogInsetraPlaceInside({document, {document.handle(shape)}},
                                    document.handle(container), false));
  // The container is 100'000 wide and the shape in it 300'000. What is cut off is not seen, so the
  // text goes up to the container's edge.
  EXPECT_NEAR(begins(), 100'000, 2'000);
  edit([&](Draft& draft) {
    // The scaling comes before the placement, so the container grows from its left edge and now
    // ends at 200'000.
    draft.change(container, [](Node& node) {
      node.transformation = then(Matrix::scaling(2, 1), node.transformation);
    });
  });
  EXPECT_NEAR(begins(), 200'000, 2'000);
}

TEST_F(TextShapes, ParagraphsThatComeApartKeepTheirLinesBesideObjects) {
  for (const bool areOthersInTheWay : {true, false}) {
    NodeId text = 0;
    edit([&](Draft& draft) {
      text = addText(draft,
                     "Oil the wheel now and then and now and then again\n"
                     "Turn the wheel to the left and to the right\nStop",
                     box(800'000, 600'000), {0, 600'000});
      const NodeId shape = rectangle(draft, {0, 200'000}, 500'000, 320'000);
      // Others may make way for the text itself.
      draft.changeDetails(areOthersInTheWay ? shape : text, [](document::Details& details) {
        details.wrap = std::make_shared<const CTxtRepelInfo>();
      });
    });
    using Lines = std::vector<std::pair<std::string, Point>>;
    // Collects the words of each line with its start on the page. Pages are the common ground
    // here, as every piece of a text that has come apart has its own transformation. Places are
    // kept in steps of ten units.
    const auto linesOf = [&](NodeId id, Lines& lines) {
      for (const text::Line& line : layout(id).lines(0)) {
        const Point at = rounded(node(id).transformation.map(line.start));
        lines.emplace_back(layout(id).story()->text(line.range), Point{at.x / 10, at.y / 10});
      }
    };
    Lines before, after;
    linesOf(text, before);
    const auto made = LogTextBreakApart({document, {document.handle(text)}});
    ASSERT_TRUE(made);
    for (const WNodeHandle& each : *made) linesOf(each.GetStaticID(), after);
    // The pieces follow each other in the order of the paragraphs, so the lists can be compared as
    // they are: no line may break elsewhere or shift.
    EXPECT_EQ(after, before);
    edit([&](Draft& draft) {
      for (const WNodeHandle& each : *made) draft.remove(each.GetStaticID());
    });
  }
}

TEST_F(TextShapes, FramesOfConvertedAndJoinedTextsHaveRoomForAllWords) {
  NodeId free = 0, first = 0, second = 0;
  edit([&](Draft& draft) {
    free = addText(draft, "Oil the wheel", {}, {0, 300'000});
    const NodeId shape = rectangle(draft, {100'000, 200'000}, 500'000, 320'000);
    draft.changeDetails(shape, [](document::Details& details) {
      details.wrap = std::make_shared<const CTxtRepelInfo>();
    });
    first = addText(draft, "Turn it", box(300'000, 60'000), {1'000'000, 300'000});
    second = addText(draft, "Stop", box(300'000, 60'000), {1'000'000, 200'000});
  });
  // As a paragraph, the text has to make way for the shape that starts 100'000 to its right. A
  // frame of just the size of the free words would be too small.
  ASSERT_TRUE(LogTextConvertToParagraph({document, {document.handle(free)}}));
  EXPECT_FALSE(layout(free).overflows());
  // The first text takes in the second. Its frame was 60'000 high for one line and has to grow for
  // the other.
  ASSERT_TRUE(LogTextCombine({document, {document.handle(first), document.handle(second)}}));
  EXPECT_FALSE(layout(first).overflows());
}

}  // namespace
