/*
 * Carries values between property records and the drawing. The Fill functions read the current
 * state into a record, and the others write back the parts that the bits in its changed field
 * name. The order in which the parts are applied matters, because later ones override what earlier
 * ones imply. Changes of several steps run inside document::allOrNothing and stop at the first
 * failure. Where pages share a sheet, the records hold the sides of the sheet, so shownPaper
 * multiplies the page and ApplyPropPageSize divides it again.
 */
#include "module/selection/SelectionRecords.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/OneStep.h"
#include "document/PaperTypes.h"
#include "document/Step.h"
#include "document/TUSR.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/PageSetup.h"
#include "module/docview/ViewExtras.h"
#include "module/selection/SelectionQuestions.h"
#include "module/selection/text/EditedText.h"
#include "module/selection/text/Placements.h"
#include "module/selection/text/TextAttributes.h"
#include "module/states/ToolMeasures.h"
#include "tools/connector/ConnectorTool.h"

namespace {

// Zero stands for a size that matches no known paper.
int paperTypeOf(std::int32_t width, std::int32_t height) {
  const document::PaperType* paper = document::paperOfSize(width, height);
  return paper ? paper->number : 0;
}

// The node must be a page: its details and page data are dereferenced without a test.
void takeSize(IDrawPageSetupData& setup, const document::Node& node) {
  const document::PageData& page = *node.details->page;
  setup.width = page.width;
  setup.height = page.height;
  setup.paperType = page.paperType;
}

// Applies the type first, then single sides, then the orientation, so that a named side overrides
// the paper and a named orientation has the last word. A type that is zero or not in the table
// leaves the size alone.
void changePaper(IDrawPageSetupData& page, const WPropPageSize& record) {
  const auto turn = [&page](bool isLandscape) {
    // Swaps the sides just when they lie the wrong way, so asking twice for the same orientation
    // does no harm. A square counts as upright, and swapping it changes nothing.
    if ((page.width > page.height) != isLandscape) std::swap(page.width, page.height);
  };
  if ((record.changed & WPropPageSize::type) && record.paperType != 0) {
    const auto papers = document::paperTypes();
    const auto paper = std::ranges::find(papers, record.paperType, &document::PaperType::number);
    if (paper != papers.end()) {
      // The table gives its papers in an orientation of its own, and the page is to keep the one
      // it has. A page of 297 by 210 that takes a paper listed as 148 by 210 becomes 210 by 148.
      const bool wasLandscape = page.width > page.height;
      page.width = paper->width;
      page.height = paper->height;
      turn(wasLandscape);
    }
  }
  if (record.changed & WPropPageSize::size) {
    // Only one side may be named.
    if (record.width > 0) page.width = record.width;
    if (record.height > 0) page.height = record.height;
  }
  if (record.changed & (WPropPageSize::type | WPropPageSize::size)) {
    // Looked up from the resulting sides and not taken from the record, since a side named along
    // with the type can make the page fit no paper, or another one.
    page.paperType = paperTypeOf(page.width, page.height);
  }
  if (record.changed & WPropPageSize::orientation) turn(record.isLandscape);
}

// The order decides between parts that touch the same field. Orientation may set the vertical
// position, which a vertical position in the same record then overrides; placement clears the
// offset and a change of side negates it, but a named offset replaces both results. A distance
// comes last, because it needs the vertical position to be byDistance.
void changeFitting(FITTEXTDATA& fit, const WPropFittedText& record) {
  using Orientation = FITTEXTDATA::Orientation;
  using Vertical = FITTEXTDATA::Vertical;
  const FITTEXTDATA& wanted = record.fit;
  if (record.changed & WPropFittedText::orientation) {
    fit.orientation = wanted.orientation;
    // Letters are bent about their baseline.
    const bool areBent =
        fit.orientation == Orientation::slanted || fit.orientation == Orientation::stretched;
    if (areBent && fit.vertical != Vertical::byDistance) fit.vertical = Vertical::baseline;
  }
  if (record.changed & WPropFittedText::vertical) fit.vertical = wanted.vertical;
  if (record.changed & WPropFittedText::placement) {
    fit.placement = wanted.placement;
    fit.offset = 0;
  }
  if (record.changed & WPropFittedText::side && fit.isOnOtherSide != wanted.isOnOtherSide) {
    // The curve is run through the other way, and the text is to stay where it is.
    fit.isOnOtherSide = wanted.isOnOtherSide;
    // An offset of 5 becomes -5, unless the record names an offset too.
    fit.offset = -fit.offset;
  }
  if (record.changed & WPropFittedText::offset) fit.offset = wanted.offset;
  if (record.changed & WPropFittedText::distance) {
    fit.distance = wanted.distance;
    fit.vertical = Vertical::byDistance;
  }
}

}  // namespace

namespace {

/// Moves and stretches the objects from their box into another one.
Result fit(WVGDoc& document, const Rect& to, bool leavesOriginals) {
  const Rect from = document.GetSelectionInfo().GetSelectionBBox();
  const auto factor = [](std::int64_t now, std::int64_t before) {
    // A box without extent in one direction, such as that of a level line, can't be stretched to
    // another one there, and dividing by zero must be avoided. The factor 1 leaves that direction
    // as it is.
    return before == 0 || now == 0 ? 1.0 : double(now) / double(before);
  };
  const double across = factor(std::int64_t(to.right) - to.left, from.width());
  const double up = factor(std::int64_t(to.top) - to.bottom, from.height());
  const bool stretches = across != 1 || up != 1;
  if (stretches) {
    if (Result done =
            LogDistortStretch(document, across, up, document::lowerLeftOfBox, leavesOriginals);
        !done)
      return done;
  }
  // Stretching holds the lower left corner, so the way can be taken from the old box. From 10..30
  // to 50..90 the factor is 2, which gives 10..50, and moving by 40 then gives 50..90.
  const Point way{to.left - from.left, to.bottom - from.bottom};
  // If the stretching already left the originals behind, the move must not leave another set.
  return way == Point() ? Result() : LogDistortMove(document, way, leavesOriginals && !stretches);
}

Result moveCentre(WVGDoc& document, Point centre) {
  if (document.GetSelectionInfo().single()) return LogObjectMoveCentre(document, centre);
  document.setSelectionCentre(RealPoint(centre));
  return {};
}

}  // namespace

Result changeSelection(WVGDoc& document, const WPropCommon& record, bool leavesOriginals) {
  const auto changes = [&record](unsigned change) { return (record.changed & change) != 0; };
  // Passes the wish for copies to the first step that asks and false to later ones, so that one
  // change does not leave several sets of copies.
  const auto copies = [&leavesOriginals] { return std::exchange(leavesOriginals, false); };
  // Without a centre in the record, the rotation uses the one that the selection had before the
  // first step.
  const Point centre = changes(WPropCommon::centreOfRotation)
                           ? record.centre
                           : document.GetSelectionInfo().GetSelectionCentre();
  const Angle across = changes(WPropCommon::skewAcross) ? record.horizontalSkew : 0;
  const Angle up = changes(WPropCommon::skewUp) ? record.verticalSkew : 0;
  const auto change = [&] {
    Result done;
    if (changes(WPropCommon::bounds)) done = fit(document, record.box, copies());
    if (done && changes(WPropCommon::turn) && record.rotation != 0)
      done = LogDistortRotate(document, record.rotation, centre, copies());
    if (done && (across != 0 || up != 0))
      done = LogDistortSkew(document, across, up, record.referencePoint, copies());
    // Set last, so that the centre named in the record is what remains after the other steps.
    if (done && changes(WPropCommon::centreOfRotation)) done = moveCentre(document, centre);
    return done;
  };
  return withEditedText(document, [&] { return document::allOrNothing(document, change); });
}

Result changeRectangle(WVGDoc& document, const WPropRectangle& record) {
  using document::RectangleRecipe;
  return changeSelectedMeasures<RectangleRecipe>(document, [&record](RectangleRecipe& rectangle) {
    // Roundness is a percentage of half the shorter side. In a rectangle of 200 by 100 the most is
    // 50, so a roundness of 40 gives a radius of 20. Bit i of changed belongs to corner i, and
    // values beyond 0 to 100 are clamped.
    const double most = std::min(rectangle.width, rectangle.height) / 2.0;
    for (std::size_t i = 0; i < record.roundness.size(); ++i) {
      if (record.changed >> i & 1)
        rectangle.corners[i] = toUnit(std::clamp(record.roundness[i], 0.0, 100.0) / 100 * most);
    }
  });
}

Result changeConnectorLines(WVGDoc& document, const WPropConnectorLines& record) {
  if (!(record.changed & WPropConnectorLines::form)) return {};
  return document::changeEach(document, document::Operation::replaceObject,
                              [&](document::Draft& draft, document::NodeId id) {
                                tools::setConnectorAngled(draft, id, record.isAngled);
                              });
}

Result changeLiveShape(WVGDoc& document, const WPropLiveShape& record) {
  using document::LiveShapeRecipe;
  return changeSelectedMeasures<LiveShapeRecipe>(document, [&record](LiveShapeRecipe& shape) {
    // The kind must come first: it replaces the whole recipe by the usual one, keeping just the
    // width and height, and would wipe out controls set before it.
    if (record.changed & WPropLiveShape::kind)
      shape = LiveShapeRecipe::usual(record.recipe.kind, shape.width, shape.height);
    if (record.changed & WPropLiveShape::controls) shape.controls = record.recipe.controls;
  });
}

namespace {

/// Whose pages share a sheet sets the sides of that.
IDrawPageSetupData shownPaper(const WVGDoc& document) {
  IDrawPageSetupData paper = pageSetupOf(document);
  // With two columns and one row, a page of 100 by 200 is shown as a sheet of 200 by 200.
  const auto [columns, rows] = pagesOnSheet(paper);
  paper.width *= columns;
  paper.height *= rows;
  return paper;
}

}  // namespace

void FillPropPageSize(const WVGDoc& document, WPropPageSize& record) {
  const IDrawPageSetupData page = shownPaper(document);
  // Labels keep their own type, which a lookup by size would not give.
  record = {.paperType = page.paperType == document::labelPaper
                             ? document::labelPaper
                             : paperTypeOf(page.width, page.height),
            .isLandscape = page.width > page.height,
            .width = page.width,
            .height = page.height};
}

// Sizes belong either to single pages or to the whole document. In the first case each page meant
// gets a step of its own; in the second, one page setup is logged for all. A record that leaves
// the sides as they were makes no step.
Result ApplyPropPageSize(WVGDoc& document, const WPropPageSize& record) {
  // Does more than ask: it applies the record to the page it is given and then tells whether the
  // sides have changed.
  const auto changed = [&record](IDrawPageSetupData& page) {
    const auto before = std::pair(page.width, page.height);
    changePaper(page, record);
    return std::pair(page.width, page.height) != before;
  };
  IDrawPageSetupData page = pageSetupOf(document);
  const bool isForEach = page.forCurrentPage && selection::CanPagesDiffer(document);
  if (!isForEach) {
    page = shownPaper(document);
    if (!changed(page)) return {};
    // Must precede pagesOnSheet, which goes by the page as it is now, so that the division below
    // follows the new layout.
    if (isEnvelope(page.width, page.height)) page.layout = wholePaper;
    const auto [columns, rows] = pagesOnSheet(page);
    if (columns * rows > 1) {
      // Undoes the multiplication in shownPaper, since the setup holds the sides of one page. The
      // type was that of the sheet and has to be looked up again.
      page.width /= columns;
      page.height /= rows;
      page.paperType = paperTypeOf(page.width, page.height);
    }
    // Comes after the test for a change, so that a record without effect does not disturb the text
    // being edited.
    if (document.GetSelectionInfo().IsEditingText()) restartBaseState();
    page.forCurrentPage = false;
    page.changesBackground = false;
    return LogPageSetup(document, page);
  }
  const document::Nodes pages = pagesMeant(document);
  return document::allOrNothing(document, [&] {
    Result done;
    for (const WNodeHandle& each : pages) {
      // Starts again from the page's own size, or the result for the page before would be carried
      // over to this one.
      takeSize(page, *document.version().find(each.GetStaticID()));
      // After a failure the remaining pages are passed over, and the failure is what gets
      // returned.
      if (!done || !changed(page)) continue;
      if (document.GetSelectionInfo().IsEditingText()) restartBaseState();
      // Turning has a step of its own, used when orientation is the sole bit set. Together with a
      // type or size, the sides are already turned in page.
      done = record.changed == WPropPageSize::orientation
                 ? LogPageOrientation(document, record.isLandscape, each)
                 : LogPageSize(document, page.width, page.height, page.paperType, each);
    }
    return done;
  });
}

void FillPropFittedText(WVGDoc& document, WPropFittedText& record) {
  const WNodeHandle text = currentText(document).fitted;
  // Without a frame the record stays as the caller passed it.
  if (const auto frame = frameOfText(text))
    record = {.fit = fitOfText(text), .isPathClosed = isOnClosedCurve(*frame)};
}

Result ApplyPropFittedText(WVGDoc& document, const WPropFittedText& record) {
  return changeFit(document, [&record](text::Frame& frame) {
    // A copy for each frame, because dropping the placement for one must not affect the next.
    WPropFittedText own = record;
    // Closed curves have other places than open ones.
    if (isOnClosedCurve(frame) != record.isPathClosed) own.changed &= ~WPropFittedText::placement;
    changeFitting(frame.fit, own);
  });
}
