/*
 * Lists the frames that a text runs through and lets macros measure, divide, link and separate
 * them. A collection stands either for all frames or for those that show its range, and it works
 * out that list anew for each request, so positions can shift when the text or its layout changes.
 * Its items are single frames bound to their own node, which read from the shared stream and
 * layout. Macros count frames and columns from 1 while the layout counts from 0, so the methods
 * convert between the two. Changes go through edit() or need().
 */
#include "module/automation/text/coVGTextFrames.h"

#include <algorithm>

#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/TextMeasures.h"
#include "document/operations/text/TextLog.h"
#include "module/automation/coVGShape.h"
#include "module/automation/curves/CurvePart.h"
#include "module/automation/text/coVGTextRange.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macro-text.h"
#include "names/texts/macros.h"
#include "names/texts/operations.h"

using text::Range;

document::Nodes coVGTextFrames::list() const {
  const text::Layout& layout = *stream().layout();
  const Range own = range();
  // Where the caret would stand.
  const auto line = own.isEmpty() ? layout.caretLine({own.begin}) : std::nullopt;
  document::Nodes frames;
  int index = 0;
  // index runs alongside the frames because the layout knows them by number, so it must advance
  // for frames that are left out too.
  for (WNodeHandle frame = stream().FirstFrame(); frame; frame = stream().NextFrame(frame)) {
    const Range shown = layout.shown(index);
    // A range and a frame must share at least one character; touching is not enough. For the range
    // 5 to 10 and a frame showing 10 to 20, the test is 10 < 10, and the frame is left out. An
    // empty range shares nothing with any frame, so the caret line decides instead.
    const bool hasPart = own.isEmpty()
                             ? line && line->frame == index
                             : std::max(own.begin, shown.begin) < std::min(own.end, shown.end);
    ++index;
    if (areAll_ || hasPart) frames.push_back(frame);
  }
  // What has no room belongs to the last one.
  if (frames.empty()) frames.push_back(stream().GetLastFrame());
  return frames;
}

ComPtr<coVGTextFrame> coVGTextFrames::item(int index) const {
  const document::Nodes frames = list();
  needWithin("Index", index, 1, int(frames.size()));
  return makeCom<coVGTextFrame>(drawing(), frames[std::size_t(index - 1)]);
}
ComPtr<com::Items> coVGTextFrames::each() const {
  return com::itemsOf(
      list(), [&](const WNodeHandle& frame) { return makeCom<coVGTextFrame>(drawing(), frame); });
}

ComPtr<coVGTextRange> coVGTextFrames::rangeOf(int index, int count) const {
  // There is no upper limit by the number of frames: an index past the end is taken as the last
  // frame further down, unlike in item().
  needWithin("Index", index, 1, INT32_MAX);
  needWithin("Count", count, -2, INT32_MAX);
  const document::Nodes frames = list();
  const auto shown = [&](int place) {
    return document::rangeOfFrame(
        *document().version().find(frames[std::size_t(place)].GetStaticID()));
  };
  const int last = int(frames.size()) - 1;
  const int from = std::min(index - 1, last);
  const int begin = shown(from).begin;
  // No frames asked for gives an empty range where the chosen frame begins.
  if (count == 0) return makeCom<coVGTextRange>(*this, Range{begin, begin});
  // Comparing with last - from avoids adding a huge count to from, which could overflow. With four
  // frames, index 2 and count 2 give from 1 and to 2; count 5 exceeds 3 - 1 and stops at 3, as
  // does a negative count.
  const int to = count < 0 || count > last - from ? last : from + count - 1;
  return makeCom<coVGTextRange>(*this, Range{begin, shown(to).end});
}

const com::Class& coVGTextFrames::type() {
  using F = coVGTextFrames;
  static const com::Class type(
      "TextFrames",
      {com::property("Item", &F::item, "Index", com::isDefault),
       com::property("_NewEnum", &F::each), com::property("Count", &F::count),
       com::property("Range", &F::rangeOf, "Index, Count=1"), com::property("All", &F::all),
       com::property("First", &F::first), com::property("Last", &F::last)});
  return type;
}

// ---- One of them

ComPtr<coVGTextFrame> coVGTextFrame::frameOf(WNodeHandle frame) const {
  return frame ? makeCom<coVGTextFrame>(drawing(), frame) : nullptr;
}

ComPtr<coVGTextRange> coVGTextFrame::range() const {
  if (isEmpty()) return nullptr;
  return makeCom<coVGTextRange>(*this, stream().layout()->shown(index() - 1));
}
int coVGTextFrame::index() const {
  return data().details->frame + 1;
}

kvtVerticalJustification coVGTextFrame::verticalJustification() const {
  return kvtVerticalJustification(document::frameOf(data()).verticalAlignment);
}
void coVGTextFrame::setVerticalJustification(kvtVerticalJustification place) const {
  // Checked while still a plain number, before the cast to the text's own alignment type.
  needWithin("VerticalJustification", int(place), 0, int(kvtVerticalJustification::full));
  text::Frame frame = document::frameOf(data());
  frame.verticalAlignment = text::VerticalAlignment(place);
  // The first callback leaves the TEXT as it is and only reports success; the change is the
  // altered copy of the frame, written into the draft.
  edit([](TEXT&) { return true; }, {},
       [&](document::Draft& draft) { setFrame(draft, node().GetStaticID(), frame); });
}

bool coVGTextFrame::canSetColumns() const {
  return isFramed() && !isOnPath();
}
std::vector<text::Columns::Column> coVGTextFrame::columns() const {
  text::Columns own = stream().layout()->columns(index() - 1);
  // A layout without columns of its own counts as one column as wide as the frame, with no gutter.
  if (own.columns.empty()) own.columns = {{document::frameOf(data()).width, 0}};
  return measuredOnPage(std::move(own), data()).columns;
}
com::Width coVGTextFrame::columnWidth(int index) const {
  needWithin("Index", index, 1, columnCount());
  return columns()[std::size_t(index - 1)].width;
}
com::Width coVGTextFrame::columnGutter(int index) const {
  // The last column has no gutter to a next one, so a frame with a single column has no valid
  // index here.
  needWithin("Index", index, 1, columnCount() - 1);
  return columns()[std::size_t(index - 1)].gutter;
}

void coVGTextFrame::setColumns(int count, bool areEqual,
                               const std::optional<std::vector<double>>& given) const {
  const std::vector<double> measures = given.value_or(std::vector<double>());
  constexpr double smallestWidth = 0.25 * unitsPerInch, largestWidth = 1000.0 * unitsPerInch;
  constexpr double largestGutter = 200.0 * unitsPerInch;
  needWithin("NumColumns", count, 1, text::Columns::most);
  // Equal columns need one width and one gutter, or only the width for a single column. Unequal
  // ones need a width each and a gutter between neighbours: three columns take 2 * 3 - 1 = 5
  // numbers. Equal columns may also come without numbers and then get the usual gutter.
  const int needed = areEqual ? std::min(count, 2) : 2 * count - 1;
  const bool isUsual = areEqual && measures.empty();
  if (!isUsual && int(measures.size()) != needed)
    com::fail(E_INVALIDARG, texts::macroTextMeasures, {std::to_string(needed)});
  text::Columns columns{.areEqual = areEqual};
  for (int i = 0; i < int(measures.size()); ++i) {
    const bool isWidth = i % 2 == 0;
    const double lowest = isWidth ? smallestWidth : 0;
    const double highest = isWidth ? largestWidth : largestGutter;
    // The caller's numbers are in the units of units(), so the limits are divided by the factor
    // for the check, and the number is multiplied by it for storing.
    const double factor = units().factor[0];
    needNumber(isWidth ? "Width" : "Gutter", measures[std::size_t(i)], lowest / factor,
               highest / factor);
    const std::int32_t measure = toUnit(measures[std::size_t(i)] * factor);
    if (isWidth) {
      columns.columns.push_back({measure, 0});
    } else {
      // Numbers alternate from a width on, so the column that this gutter belongs to has just been
      // added.
      columns.columns.back().gutter = measure;
    }
  }
  if (areEqual) {
    // They fill the frame, so only what lies between them can be chosen.
    constexpr std::int32_t usualGutter = 5 * unitsPerMillimetre;
    const std::int32_t gutter = isUsual ? usualGutter : columns.columns.front().gutter;
    const std::vector<text::Columns::Column> now = this->columns();
    // Adds up all widths and gutters but the gutter after the last column. Two columns of 40 with
    // 10 between them give 90; three columns with gutters of 6 then get (90 - 12) / 3 = 26 each. A
    // given width is checked but not used here.
    double width = -now.back().gutter;
    for (const text::Columns::Column& column : now) width += column.width + column.gutter;
    // Wide gutters could use up the whole frame, so each column keeps a width of at least 1.
    const double each = std::max((width - double(gutter) * (count - 1)) / count, 1.0);
    columns.columns.assign(std::size_t(count), {toUnit(each), gutter});
  }
  // For a frame that cannot have columns the call ends quietly, but wrong arguments have already
  // failed by then.
  if (canSetColumns()) need(LogTextEditColumns(subject(), Each<TXT_Columns>::alike(columns)));
}

void coVGTextFrame::linkTo(ComPtr<coVGShape> target) const {
  needFramed();
  if (!target || target->node() == node()) throw com::Error(E_INVALIDARG);
  if (target->drawing() != drawing()) com::fail(E_INVALIDARG, texts::automationOtherDrawing);
  const WNodeHandle to = target->target();
  if (to.GetPathType() != document::PathType::paragraphText)
    com::fail(E_NOINTERFACE, texts::automationWrongKind);
  // Already linked in this order, so there is nothing to do and no operation is made.
  if (stream().NextFrame(node()) == to) return;
  need(document::allOrNothing(document(), [&] {
    // A target that has a neighbour in some chain is taken out of it first. Linking is tried only
    // if that worked, and both steps run within one allOrNothing() call.
    const bool isLinked = nextFrameOf(to) || previousFrameOf(to);
    Result linked = isLinked ? LogTextSeparateFrames({document(), {to}}) : Result();
    if (linked) linked = LogTextLinkFrames(node(), to);
    return linked;
  }));
}
void coVGTextFrame::unlink() const {
  // Nothing comes before the first frame that it could be separated from.
  if (isFirst()) return;
  if (!isFree(document().version(), data(), document::toChange))
    need(document::refused(texts::operationNoObject));
  // The story is split at this frame, so the frame is named by its static ID within the draft.
  need(LogTextEdit(node(), [this](TEXT&, document::Draft& draft) {
    splitStory(draft, node().GetStaticID());
    return true;
  }));
}

ComPtr<coVGShape> coVGTextFrame::container() const {
  // Uses the same lookup as isInsidePath(), as path() relies on pathOfText() alone and isOnPath()
  // on isFittedText().
  return shapeOf(shapeFilledBy(node()));
}
ComPtr<coVGShape> coVGTextFrame::path() const {
  return shapeOf(pathOfText(node()));
}
bool coVGTextFrame::isInsidePath() const {
  return bool(shapeFilledBy(node()));
}
bool coVGTextFrame::isOnPath() const {
  return isFittedText(node());
}

const com::Class& coVGTextFrame::type() {
  using F = coVGTextFrame;
  using com::method;
  using com::property;
  static const com::Class type(
      "TextFrame",
      {property("Range", &F::range), property("Previous", &F::previous), property("Next", &F::next),
       property("Index", &F::index), property("IsEmpty", &F::isEmpty),
       property("IsFirst", &F::isFirst), property("IsLast", &F::isLast),
       property("VerticalJustification", &F::verticalJustification, &F::setVerticalJustification),
       property("CanSetColumns", &F::canSetColumns), property("ColumnCount", &F::columnCount),
       property("ColumnWidth", &F::columnWidth, "Index"),
       property("ColumnGutter", &F::columnGutter, "Index"),
       method("SetColumns", &F::setColumns, "NumColumns, EqualWidths, WidthsAndGutters"),
       method("LinkTo", &F::linkTo, "Target"), method("UnLink", &F::unlink),
       property("Container", &F::container), property("IsInsidePath", &F::isInsidePath),
       property("IsOnPath", &F::isOnPath), property("Path", &F::path)});
  return type;
}
