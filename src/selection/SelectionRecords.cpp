#include "module/selection/SelectionRecords.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/PaperTypes.h"
#include "document/TUSR.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/PageSetup.h"
#include "module/selection/SelectionQuestions.h"
#include "module/selection/text/Placements.h"
#include "module/selection/text/TextAttributes.h"

namespace {

int paperTypeOf(std::int32_t width, std::int32_t height) {
  const document::PaperType* paper = document::paperOfSize(width, height);
  return paper ? paper->number : 0;
}

void changePaper(IDrawPageSetupData& page, const WPropPageSize& record) {
  const auto turn = [&page](bool isLandscape) {
    if ((page.width > page.height) != isLandscape) std::swap(page.width, page.height);
  };
  if (record.changed & WPropPageSize::type) {
    const auto papers = document::paperTypes();
    const auto paper = std::ranges::find(papers, record.paperType, &document::PaperType::number);
    if (paper != papers.end()) {
      const bool wasLandscape = page.width > page.height;
      page.width = paper->width;
      page.height = paper->height;
      turn(wasLandscape);
    }
  }
  if (record.changed & WPropPageSize::size) {
    page.width = record.width;
    page.height = record.height;
  }
  if (record.changed & (WPropPageSize::type | WPropPageSize::size)) {
    page.paperType = paperTypeOf(page.width, page.height);
  }
  if (record.changed & WPropPageSize::orientation) turn(record.isLandscape);
}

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
    fit.offset = -fit.offset;
  }
  if (record.changed & WPropFittedText::offset) fit.offset = wanted.offset;
  if (record.changed & WPropFittedText::distance) {
    fit.distance = wanted.distance;
    fit.vertical = Vertical::byDistance;
  }
}

}  // namespace

void FillPropPageSize(const WVGDoc& document, WPropPageSize& record) {
  const document::Version& version = document.version();
  const document::PageData& page = *version.find(version.data().activePage)->details->page;
  record = {.paperType = paperTypeOf(page.width, page.height),
            .isLandscape = page.width > page.height,
            .width = page.width,
            .height = page.height};
}

Result ApplyPropPageSize(WVGDoc& document, const WPropPageSize& record) {
  const IDrawPageSetupData before = pageSetupOf(document);
  IDrawPageSetupData page = before;
  changePaper(page, record);
  if (page.width == before.width && page.height == before.height) return {};
  if (document.GetSelectionInfo().IsEditingText()) restartBaseState();
  page.forCurrentPage = page.forCurrentPage && selection::CanPagesDiffer(document);
  if (!page.forCurrentPage) return LogPageSetup(document, page);
  return record.changed == WPropPageSize::orientation
             ? LogPageOrientation(document, record.isLandscape)
             : LogPageSize(document, page.width, page.height, page.paperType);
}

void FillPropFittedText(WVGDoc& document, WPropFittedText& record) {
  if (const auto frame = TUSRGetFrameAttributes(currentText(document).fitted)) {
    record = {.fit = frame->fit, .isPathClosed = isOnClosedCurve(*frame)};
  }
}

Result ApplyPropFittedText(WVGDoc& document, const WPropFittedText& record) {
  return changeFit(document, [&record](FITTEXTDATA& fit) { changeFitting(fit, record); });
}
