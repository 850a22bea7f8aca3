// The edges of text frames and columns under the mouse.
#include "document/TextEdges.h"
#include "document/operations/text/TextLog.h"

#include <gtest/gtest.h>

#include "document/TUSR.h"
#include "document/ZAdadTransDoc.h"

using document::TextEdge;
using Zone = document::TextEdge::Zone;

namespace {

// One two-column text is built anew for each test, in page coordinates whose y grows upwards. The
// helpers probe it with the mouse, drag its edges through a logged edit and read the resulting
// columns back.
class TextEdges : public testing::Test {
 protected:
  ZAdadTransDoc document;
  /// 600 by 400, with two columns of 250.
  WNodeHandle text = createFramedText(document, {100'000, 900'000, 700'000, 500'000});

  TextEdges() {
    EXPECT_TRUE(setColumns(text, {{{250'000, 100'000}, {250'000, 0}}, false}));
    setWords(text, "Lift the cover off and turn the shaft");
  }
  // In order: first column, gutter, second column. Together they fill the frame, so 250'000 +
  // 100'000 + 250'000 gives its 600'000.
  std::vector<std::int32_t> widths() const {
    const auto frame = *frameOfText(text);
    const auto& columns = frame.columns.columns;
    return {columns[0].width, columns[0].gutter, columns[1].width};
  }
  bool dragged(TextEdge edge, Point offset) {
    return LogTextEdit(text,
                       [&](TEXT&, document::Draft& draft) {
                         return dragTextEdge(draft, text.GetStaticID(), edge, offset);
                       })
        .ok();
  }
  // The mouse reaches 2'000 around the point, so an edge is hit without being met exactly.
  std::optional<TextEdge> at(Point point) const {
    return document::textEdgeAt(text, Rect::between(point, point).grown(2'000));
  }
};

// Columns meet the gutter at 100'000 + 250'000 = 350'000 and 450'000. The point at 102'000 is
// within reach of the start edge, but the first line of words is there and wins.
TEST_F(TextEdges, AreFoundWhereNoTextIs) {
  const struct {
    Point point;
    std::optional<TextEdge> edge;
  } cases[] = {
      {{300'000, 900'000}, {{Zone::top, 0}}},
      {{300'000, 500'000}, {{Zone::bottom, 0}}},
      {{100'000, 600'000}, {{Zone::start, 0}}},
      {{700'000, 600'000}, {{Zone::end, 1}}},
      {{350'000, 600'000}, {{Zone::columnEnd, 0}}},
      {{450'000, 600'000}, {{Zone::columnStart, 0}}},
      {{200'000, 600'000}, {}},
      {{102'000, 870'000}, {}},
      {{1'000'000, 600'000}, {}},
  };
  for (const auto& c : cases) EXPECT_EQ(at(c.point), c.edge) << c.point.x << ' ' << c.point.y;
  EXPECT_TRUE(document::isInTextFrame(text, {101'000, 501'000}));
  EXPECT_FALSE(document::isInTextFrame(text, {99'000, 501'000}));
  EXPECT_TRUE(document::isInTextFrame(text, {99'000, 501'000}, 2'000));
}

TEST_F(TextEdges, AreDraggedAndStopAtNothing) {
  // The preview has to be taken before the edit, as it starts from the frame of that moment; both
  // must end in the same box.
  const auto drag = [&](TextEdge edge, Point offset) {
    const Rect shown = document::draggedFrame(text, edge, offset).pointBox();
    EXPECT_TRUE(dragged(edge, offset));
    EXPECT_EQ(text.GetObjectBBox(), shown);
  };
  drag({Zone::top, 0}, {7, 50'000});
  EXPECT_EQ(text.GetObjectBBox(), (Rect{100'000, 950'000, 700'000, 500'000}));
  // The sideways edges take the column next to them along: the first shrinks to 200'000, while the
  // gutter and the second column keep their widths.
  drag({Zone::start, 0}, {50'000, 7});
  EXPECT_EQ(text.GetObjectBBox(), (Rect{150'000, 950'000, 700'000, 500'000}));
  EXPECT_EQ(widths(), (std::vector{200'000, 100'000, 250'000}));
  drag({Zone::columnEnd, 0}, {-30'000, 0});
  EXPECT_EQ(widths(), (std::vector{170'000, 130'000, 250'000}));
  // The gutter has 130'000 left to give, so the column stops there and grows from 250'000 to
  // 380'000.
  drag({Zone::columnStart, 0}, {-900'000, 0});
  EXPECT_EQ(widths(), (std::vector{170'000, 0, 380'000}));
  // The frame is 450'000 high; dragged past its top it keeps a height of 1, and its words.
  drag({Zone::bottom, 0}, {0, 900'000});
  EXPECT_EQ(text.GetObjectBBox().height(), 1);
  EXPECT_EQ(wordsIn(text), "Lift the cover off and turn the shaft");
  // There is no column 5, so the edit fails.
  EXPECT_FALSE(dragged({Zone::end, 5}, {1, 1}));
}

TEST_F(TextEdges, OfVerticalTextAreThoseOfItsFrame) {
  TXT_SetAttributes change;
  change.isVertical = true;
  change.set = {text::Field::verticalWriting};
  ASSERT_TRUE(textOf(text)->ApplyAttributes(change));
  EXPECT_EQ(at({350'000, 600'000}), std::nullopt);
  EXPECT_EQ(at({700'000, 510'000}), (TextEdge{Zone::end, 0}));
  // The start edge stops one unit before the end edge, and the columns keep the widths they had
  // before.
  EXPECT_TRUE(dragged({Zone::start, 0}, {900'000, 0}));
  EXPECT_EQ(text.GetObjectBBox(), (Rect{699'999, 900'000, 700'000, 500'000}));
  EXPECT_EQ(widths(), (std::vector{250'000, 100'000, 250'000}));
}

}  // namespace
