/*
 * Reads the page set-up out of a drawing, logs a changed one, and draws rectangles that frame a
 * page or a given box. pageSetupOf gathers size, layout and background from the preferences, the
 * active page and the master page; the record can be altered and handed back to
 * ApplyPageInfoToDocument. That one logs it and, if asked, adds frames within the same group, so
 * the frames have to be measured after the new size is in. The frames go through addFrame, which
 * checks that new objects may be placed before it adds one.
 */
#include "module/docview/PageSetup.h"

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PageTree.h"
#include "document/PaperTypes.h"
#include "document/Step.h"
#include "module/app/WVGApp.h"
#include "module/docview/PageCommands.h"
#include "module/docview/ViewExtras.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/pages.h"
#include "print/Faces.h"
#include "tools/base/Creation.h"

namespace {

using document::Spot;

// The rectangle is described by its size alone and then moved to the lower left corner of the box.
// A box from 100 to 400 across and from 200 to 600 up gives a shape of 300 by 400, shifted by 100
// and 200.
Result addFrame(WVGDoc& document, const Rect& box, const Spot& spot) {
  const document::RectangleRecipe size{toUnit(double(box.width())), toUnit(double(box.height()))};
  document::Node frame = tools::shapeOf(document::PathType::rectangle, document::Recipe(size),
                                        Matrix::translation(box.left, box.bottom));
  frame.outline = std::make_shared<fills::Outline>();
  const auto made =
      document::addObjects(document, document::Operation::createObject, document::Selects::added,
                           [&](document::Draft& draft) -> Outcome<std::vector<document::NodeId>> {
                             if (const auto open = placeOfNewObjects(draft.version()); !open)
                               return open.result();
                             // The node is moved into the draft, so this function can deliver it
                             // just once.
                             return std::vector{draft.add(std::move(frame), spot)};
                           });
  return made.result();
}

/// The active page comes last, so that its frame stays selected.
Result addPageFrames(WVGDoc& document) {
  // The latest version is needed here: ApplyPageInfoToDocument has just logged a new size in the
  // same group, and the frame must fit the page as it is now.
  const document::Version version = document.latest();
  // Inside an open container there is one frame, at the back of the place in use, even if the
  // active page has a facing one.
  if (!version.data().openContainers.empty()) {
    const document::Node& page = *version.find(version.data().activePage);
    return addFrame(document, page.details->page->area(), Spot::backOf(placeInUse(version)));
  }
  const document::Node& layer = *version.find(version.data().activeLayer);
  const auto framePage = [&](int number) {
    // Page numbers start at 1, the list of pages at 0.
    const document::Node& page = *version.pages()[number - 1];
    // A layer may be locked on one page alone.
    const auto place = placeOfNewObjects(version.atPage(page));
    return place ? addFrame(document, page.details->page->area(), Spot::backOf(*place))
                 : place.result();
  };
  const Spread spread = currentSpread(document);
  const int own = currentPageNumber(document);
  // The sum of both ends less the own number is the other page: on the spread of 4 and 5 with 5
  // active, 4 + 5 - 5 = 4. On a master layer this is skipped and one frame is made. If the other
  // page fails, the active one is not tried.
  if (spread.first != spread.last && !layer.flags.master) {
    if (Result made = framePage(spread.first + spread.last - own); !made) return made;
  }
  return framePage(own);
}

}  // namespace

// The result has at least one page, which pageSetupOf relies on when it takes the front one.
document::Nodes pagesMeant(const WVGDoc& document) {
  document::Nodes pages = chosenPages(document);
  if (pages.empty()) pages.push_back(document.handle(document.version().data().activePage));
  return pages;
}

IDrawPageSetupData pageSetupOf(const WVGDoc& document) {
  const document::Version& version = document.version();
  const WPrefsDoc& preferences = version.preferences();
  const bool isForOne = g_pVGApp->GetAppPrefs().GetApplyToCurrentPage();
  const document::PageData& page = *version.find(version.data().activePage)->details->page;
  // Three cases: with the switch for one page, the first page meant, which may be another than the
  // active one; otherwise the active page if it has a size of its own; otherwise the size that new
  // pages get.
  const document::PageData& size =
      isForOne          ? *version.find(pagesMeant(document).front().GetStaticID())->details->page
      : page.hasOwnSize ? page
                        : version.data().newPage;
  // The background of the active page goes before that of the master page. If neither has one, a
  // default PageBackground is handed out below.
  const auto& background =
      (page.background ? page : *version.masterPage().details->page).background;
  return {.paperType = size.paperType,
          .width = size.width,
          .height = size.height,
          .isBorderVisible = preferences.GetPageBorderVisible(),
          .layout = preferences.GetPageLayout(),
          .hasFacingPages = preferences.GetFacingPages(),
          .isLeftPageFirst = preferences.GetLeftPageFirst(),
          .horizontalUnits = preferences.GetXRulerUnits(),
          .verticalUnits = preferences.GetYRulerUnits(),
          .printsBackground = preferences.GetPrintAndExportPageBackground(),
          .bleed = preferences.GetBleed(),
          .background = background ? *background : document::PageBackground(),
          .forCurrentPage = isForOne};
}

// A size that belongs to no known paper is no envelope.
bool isEnvelope(std::int32_t width, std::int32_t height) {
  const document::PaperType* const paper = document::paperOfSize(width, height);
  return paper && paper->isEnvelope;
}

// Columns and rows count from 0, so the largest one plus 1 is their number: fields in columns 0
// and 1 make 2 pages beside each other. Labels are taken as a single page, whatever the layout
// says. For other papers the layout must be 1 or more.
std::pair<int, int> pagesOnSheet(const IDrawPageSetupData& setup) {
  // Layouts are counted from 1.
  const auto fields = print::fieldsOf(setup.paperType == document::labelPaper
                                          ? print::Arrangement::single
                                          : print::Arrangement(setup.layout - 1));
  return {std::ranges::max(fields, {}, &print::Field::column).column + 1,
          std::ranges::max(fields, {}, &print::Field::row).row + 1};
}

Result ApplyPageInfoToDocument(WVGDoc& document, const IDrawPageSetupData& setup, bool addsFrame) {
  return document::allOrNothing(document, [&] {
    const Result logged = LogPageSetup(document, setup);
    // If the set-up could not be logged, its failure is returned and no frame is tried.
    return logged && addsFrame ? addPageFrames(document) : logged;
  });
}

Result AddPageFrame(WVGDoc& document) {
  // Facing pages take two separate additions; the group makes them one step that succeeds or fails
  // as a whole.
  return document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(loadString(texts::pagesFrame));
    return addPageFrames(document);
  });
}

Result addFrameAround(WVGDoc& document, const Rect& box) {
  return addFrame(document, box, Spot::frontOf(placeInUse(document.version())));
}
