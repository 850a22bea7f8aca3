/*
 * Lets several property pages edit one common set of page settings and writes it to the drawing as
 * a single step. The first page to be seen reads the settings from the active drawing, and those
 * seen later share them. Each page changes the common values, converting between paper, layout,
 * page and label sizes as it goes. On OK the last of the seen pages compares them with their
 * earlier state and applies the difference, all of it or nothing.
 */
#include "module/options/WPageInfo.h"

#include <set>
#include <tuple>

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PageData.h"
#include "document/PaperTypes.h"
#include "document/operations/DocumentPreferences.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/display/CRulerGridBehavior.h"
#include "module/display/RulerUnits.h"
#include "module/docview/PageSetup.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "names/texts/labels.h"
#include "tools/base/Creation.h"

namespace {

constexpr UINT damagedFiles = WM_USER + 1;

bool hasOwnBackground(const WVGDoc& document) {
  const document::Version& version = document.version();
  return version.find(version.data().activePage)->details->page->background != nullptr;
}

// Returns the first failure, at which the remaining steps are skipped. The earlier state serves
// only to find out what has changed.
Result apply(WVGDoc& document, const WPageInfo& info, const WPageInfo& before) {
  const auto [across, down] = std::pair(info.setup.horizontalUnits, info.setup.verticalUnits);
  const bool hasOtherUnits =
      across != before.setup.horizontalUnits || down != before.setup.verticalUnits;
  const bool hasOtherPixels =
      info.resolution != before.resolution || info.resolutionUp != before.resolutionUp;
  IDrawPageSetupData setup = info.setup;
  // The lines of the grid have to stay where they are.
  setup.horizontalUnits = document.version().preferences().GetXRulerUnits();
  // The old units go along with the setup here; new ones are set separately at the end.
  setup.verticalUnits = document.version().preferences().GetYRulerUnits();
  // Pages may have a size of their own.
  const auto sizeOf = [](const IDrawPageSetupData& each) {
    return std::tie(each.paperType, each.width, each.height, each.forCurrentPage);
  };
  setup.changesSize = sizeOf(info.setup) != sizeOf(before.setup);
  // What lies on one sheet, or side by side, has to be of one size.
  const auto areAlike = [](const WPageInfo& each) {
    return each.isForLabels() || each.setup.hasFacingPages ||
           pagesOnSheet(each.setup) != std::pair(1, 1);
  };
  // Checked before and after the change, because leaving labels or a shared sheet also concerns
  // all pages.
  if (areAlike(info) || areAlike(before)) setup.forCurrentPage = false;
  setup.changesBackground = !(info.setup.background == before.setup.background);
  return document::allOrNothing(document, [&] {
    Result changed;
    if (setup.forCurrentPage && setup.changesSize) {
      // A size for the current page alone is given to those pages directly. The general step after
      // it must then leave the size alone, or it would reach every page.
      for (const WNodeHandle& page : pagesMeant(document)) {
        if (changed)
          changed = LogPageSize(document, setup.width, setup.height, setup.paperType, page);
      }
      setup.changesSize = false;
    }
    setup.forCurrentPage = false;
    if (changed) changed = ApplyPageInfoToDocument(document, setup, info.addsFrame);
    if (changed && setup.changesBackground && hasOwnBackground(document)) {
      // The user expects the background on the page that he looks at too.
      setup.forCurrentPage = true;
      // Only the background is meant to reach this page in the second pass; its size has been
      // dealt with.
      setup.changesSize = false;
      changed = LogPageSetup(document, setup);
    }
    if (!changed) return changed;
    return LogPreferences(document, [&](WPrefsDoc& preferences) {
      setLabelSheet(preferences, info.labels);
      // Units and resolution are written only if changed here, so that differing values in the
      // drawing aren't touched needlessly.
      if (hasOtherUnits) setRulerUnits(preferences, across, down);
      if (hasOtherPixels) {
        preferences.SetHPixelResolution(info.resolution.perKilometre());
        preferences.SetVPixelResolution(info.resolutionUp.perKilometre());
      }
    });
  });
}

}  // namespace

struct WSPageInfoPageBase::Shared {
  WPageInfo before, now;
  // Changing these shows the new unit in the view.
  std::shared_ptr<CRulerGridBehavior> rulers = rulersOfSheet(*GetActiveVGView());
  /// Those that the user has looked at, and those of them that have taken their values.
  int pages = 0, ready = 0;
};

bool WPageInfo::IsEqual(const WPageInfo& other) const {
  const auto all = [](const WPageInfo& info) {
    const IDrawPageSetupData& setup = info.setup;
    return std::tie(setup.paperType, setup.width, setup.height, setup.isBorderVisible, setup.layout,
                    setup.hasFacingPages, setup.isLeftPageFirst, setup.printsBackground,
                    setup.horizontalUnits, setup.verticalUnits, setup.bleed, setup.background,
                    setup.forCurrentPage, info.resolution, info.resolutionUp, info.addsFrame);
  };
  // On normal paper labels are only remembered.
  return all(*this) == all(other) && (!isForLabels() || labels == other.labels);
}

bool WPageInfo::isForLabels() const {
  return setup.paperType == document::labelPaper;
}

// Paper is remembered only when coming from normal paper. When going from one label to another,
// the size in the setup is a label's, and storing it would lose the paper to return to.
void WPageInfo::useLabel(const LabelTemplate& label) {
  if (!isForLabels()) {
    widthBefore_ = setup.width;
    heightBefore_ = setup.height;
    hadFacingPages_ = setup.hasFacingPages;
  }
  setup.paperType = document::labelPaper;
  setup.width = label.width;
  setup.height = label.height;
  setup.hasFacingPages = false;
  labels = label.sheet;
  labelWidth_ = label.width;
  labelHeight_ = label.height;
}

// For labels the setup holds the current size; on normal paper it holds the paper's, so the
// remembered one is used.
LabelTemplate WPageInfo::label() const {
  return isForLabels() ? LabelTemplate{setup.width, setup.height, labels}
                       : LabelTemplate{labelWidth_, labelHeight_, labels};
}

void WPageInfo::useNormalPaper() {
  if (!isForLabels()) return;
  const WPrefsDoc& ofNewDrawings = g_pVGApp->GetDefaultDocPrefs();
  labelWidth_ = setup.width;
  labelHeight_ = setup.height;
  // Has to come before the resizing, which does nothing as long as the pages are labels.
  setup.paperType = 0;
  // Zero means that the drawing had labels from the start, so there is no earlier paper and that
  // of new drawings is taken.
  if (widthBefore_ > 0) {
    resizePages(widthBefore_, heightBefore_);
    setup.hasFacingPages = hadFacingPages_;
  } else {
    // Their pages may share a sheet.
    const auto [columns, rows] = pagesOnSheet({.layout = ofNewDrawings.GetPageLayout()});
    // usePaper() expects the whole sheet and divides it by this drawing's layout, so the page size
    // is first multiplied by the layout of new drawings.
    usePaper({ofNewDrawings.GetPaperWidth() * columns, ofNewDrawings.GetPaperHeight() * rows});
  }
}

WPageInfo::Paper WPageInfo::paper() const {
  const auto [columns, rows] = pagesOnSheet(setup);
  return {setup.width * columns, setup.height * rows};
}

bool WPageInfo::canHaveLayout() const {
  const auto [width, height] = paper();
  return !isForLabels() && (setup.layout != wholePaper || !isEnvelope(width, height));
}

void WPageInfo::usePaper(const Paper& paper) {
  // An envelope isn't divided, and the layout has to be reset before the parts are counted.
  if (isEnvelope(paper.width, paper.height)) setup.layout = wholePaper;
  const auto [columns, rows] = pagesOnSheet(setup);
  resizePages(paper.width / columns, paper.height / rows);
}

void WPageInfo::useLayout(int layout) {
  if (layout == setup.layout) return;
  // The sheet must be read before the layout changes, since it is reckoned from the page size and
  // the layout. An undivided page 1000 wide gives a sheet of 1000, and two columns then make pages
  // of 500. Read afterwards, the sheet would seem 2000 wide.
  const Paper sheet = paper();
  setup.layout = layout;
  usePaper(sheet);
}

void WPageInfo::resizePages(std::int32_t width, std::int32_t height) {
  if (isForLabels()) return;
  const document::PaperType* const paper = document::paperOfSize(width, height);
  setup.width = width;
  setup.height = height;
  // A size that matches no known paper gets the number 0.
  setup.paperType = paper ? paper->number : 0;
}

const MessageMap& WSPageInfoPageBase::GetMessageMap() const {
  static const auto map = MessageMapOf<WSPageInfoPageBase>(CPropertyPage::GetMessageMap())
                              .message(damagedFiles, &WSPageInfoPageBase::OnTellOfDamaged);
  return map;
}

void WSPageInfoPageBase::tellOfDamaged(const std::vector<std::string>& files) {
  // Lasts as long as the program, so opening the options again doesn't repeat a warning.
  static std::set<std::string> told;
  for (const std::string& each : files) {
    if (told.insert(each).second) damaged_ += '\n' + each;
  }
  // Posted rather than shown here, so that the caller finishes before the message box opens.
  if (!damaged_.empty()) PostMessage(damagedFiles);
}

void WSPageInfoPageBase::OnTellOfDamaged() {
  ShowWarningText(filled(loadString(texts::labelsDamaged), {std::exchange(damaged_, {})}));
}

bool WSPageInfoPageBase::OnInitDialog() {
  // Holds no ownership: the shared values go with the last page that uses them, and the next time
  // the options open they are read anew.
  static std::weak_ptr<Shared> open;
  shared_ = open.lock();
  if (!shared_) {
    open = shared_ = std::make_shared<Shared>();
    const WVGDoc& document = *GetActiveVGDoc();
    const WPrefsDoc& preferences = document.version().preferences();
    WPageInfo& now = shared_->now;
    now.setup = pageSetupOf(document);
    now.labels = labelSheetOf(preferences);
    now.resolution = rulerResolution(preferences);
    now.resolutionUp = rulerResolution(preferences, true);
    shared_->before = now;
  }
  // Counts the pages whose OnOK() is to be awaited. Pages that were never seen have nothing to
  // contribute.
  ++shared_->pages;
  return CPropertyPage::OnInitDialog();
}

WPageInfo& WSPageInfoPageBase::GetPageInfo() const {
  return shared_->now;
}

void WSPageInfoPageBase::chooseUnit(Unit unit) {
  IDrawPageSetupData& setup = shared_->now.setup;
  setup.horizontalUnits = setup.verticalUnits = unit;
  shared_->rulers->across.unit = shared_->rulers->down.unit = unit;
}

void WSPageInfoPageBase::followRulers() {
  const auto& [across, down] = std::tie(shared_->rulers->across.unit, shared_->rulers->down.unit);
  if (shared_->now.setup.horizontalUnits == across && shared_->now.setup.verticalUnits == down)
    return;
  // The other page sets it.
  for (WPageInfo* const info : {&shared_->now, &shared_->before}) {
    info->setup.horizontalUnits = across;
    info->setup.verticalUnits = down;
  }
}

// Compares each page with the first.
bool WSPageInfoPageBase::canBeLabels() const {
  const std::vector<const document::Node*> pages = GetActiveVGDoc()->version().pages();
  const auto sizeOf = [](const document::Node* page) { return page->details->page->area(); };
  return GetPageInfo().isForLabels() || std::ranges::all_of(pages, [&](const document::Node* page) {
           return sizeOf(page) == sizeOf(pages.front());
         });
}

void WSPageInfoPageBase::OnOK() {
  // With three pages seen, the first two calls only count to 1 and 2, and the third applies
  // everything. A derived page therefore has to store its values before it calls this.
  if (++shared_->ready == shared_->pages) {
    // Starts the count again for the next time the values are taken while the pages stay open.
    shared_->ready = 0;
    WPageInfo& info = shared_->now;
    if (!info.IsEqual(shared_->before)) {
      tools::report(apply(*GetActiveVGDoc(), info, shared_->before));
      g_pVGApp->GetAppPrefs().SetApplyToCurrentPage(info.setup.forCurrentPage);
    }
    // The frame is added once for each request. With it cleared and the new state remembered, the
    // next round finds no difference unless something changes.
    info.addsFrame = false;
    shared_->before = info;
  }
  CPropertyPage::OnOK();
}
