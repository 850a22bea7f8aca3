// Pages: added, deleted, moved, and their paper.
#include <tuple>

#include "document/DocumentData.h"
#include "document/operations/Pages.h"
#include "module/recording/Statements.h"

using document::NodeId;
using document::noNode;

namespace {

// An empty handle stands for the page that is active after the step.
NodeId pageOr(const WNodeHandle& page, const Done& done) {
  return page == WNodeHandle() ? done.after.data().activePage : page.GetStaticID();
}

/// Of the page that is looked at; null when it has none.
const document::PageBackground* pictureOf(const document::Version& version) {
  // The page's own background goes before the master page's, even if it is no picture: a page with
  // a plain colour gives null although the master page has a picture. The result points into the
  // version and must not outlive it.
  const auto& own = version.find(version.data().activePage)->details->page->background;
  const auto& background = own ? own : version.masterPage().details->page->background;
  const bool isPicture = background && background->kind == document::PageBackground::Kind::image;
  return isPicture ? background.get() : nullptr;
}

// Bundles the settings so that two versions can be compared with a single !=.
auto layoutOf(const document::Version& version) {
  const WPrefsDoc& preferences = version.preferences();
  return std::tuple(preferences.GetPageBorderVisible(), preferences.GetPageLayout(),
                    preferences.GetFacingPages(), preferences.GetLeftPageFirst());
}

/// A page that is only turned keeps its size, whatever that is in other drawings.
void writeSize(VBARecord& macro, const std::string& page, const document::Node* before,
               const IDrawPageSetupData& data) {
  const document::PageData* const was = before ? before->details->page.get() : nullptr;
  // Turned means that width and height have changed places: 210 by 297 becoming 297 by 210 writes
  // only the orientation. A square page looks the same either way, so it gets SetSize, as does a
  // page without a former state.
  if (was && data.width != data.height && data.width == was->height && data.height == was->width) {
    macro.WriteLine(
        page, ".Orientation = ", macro.Constant("kvtPageOrientation", data.width > data.height));
  } else {
    macro.WriteLine(page, ".SetSize ", macro.Width(data.width), ", ", macro.Height(data.height));
  }
}

}  // namespace

void writePageCreation(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawPageCreateData>();
  const auto pages = done.before.pages();
  // The page number counts from 1 and refers to the drawing before the step, where the new pages
  // don't exist yet.
  const NodeId reference = pages.at(std::size_t(data.page - 1))->id;
  // A variable or ActivePage is preferred, because its Index is worked out when the macro runs;
  // the fixed number is the last resort.
  const std::string index = macro.HasVariable(reference) ? macro.VariableOf(reference) + ".Index"
                            : macro.GetPagePath(reference) == "ActivePage"
                                ? "ActivePage.Index"
                                : std::to_string(data.page);
  const std::string document = macro.GetDocumentPath();
  // Others are as large as the pages that the drawing has.
  const auto& first = *done.after.find(idsOf(data.pages).front())->details->page;
  const Point size = first.hasOwnSize ? Point{first.width, first.height} : Point();
  std::string last;
  // One call inserts all the pages and returns the first; the others are reached from there. Three
  // pages give InsertPagesEx(3, ...) for the first variable, then .Next of the first and .Next of
  // the second. This needs the ids in page order.
  for (const NodeId page : idsOf(data.pages)) {
    const std::string name = macro.DeclarePageVariable(page);
    if (last.empty()) {
      macro.WriteLine("Set ", name, " = ", document, ".InsertPagesEx(", std::to_string(data.count),
                      ", ", boolText(data.isBefore), ", ", index, ", ", macro.Width(size.x), ", ",
                      macro.Height(size.y), ")");
    } else {
      macro.WriteLine("Set ", name, " = ", last, ".Next");
    }
    last = name;
  }
  // The macro goes on there, whether the user went along or not.
  macro.SetCurrentPage(done.after, idsOf(data.pages).front());
  // What was selected before is not carried over to the new page.
  macro.SetCurrentSelection({});
}

void writePageDeletion(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawPageDeleteData>();
  const auto pages = done.before.pages();
  // The given page is either the last or the first of those deleted: page 3 with a count of 2
  // deletes 3 and 2 if isLast is set, otherwise 4 and 3.
  const int last = data.isLast ? data.page : data.page + data.count - 1;
  // From the last to the first: so the others keep their numbers.
  for (int page = last; page > last - data.count; --page)
    macro.WriteLine(macro.GetPagePath(pages.at(std::size_t(page - 1))->id, true), ".Delete");
  // The current place may have been on a deleted page, so it is forgotten.
  macro.SetCurrentPlace(noNode, noNode);
}

void writePageMove(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawPageMoveData>();
  macro.WriteLine(macro.GetPagePath(data.page.GetStaticID()), ".MoveTo ",
                  std::to_string(data.newIndex));
}

// Writes both measures even if the page was only turned, unlike writeSize.
void writePageSize(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawPageSizeData>();
  macro.WriteLine(macro.GetPagePath(pageOr(data.page, done)), ".SetSize ", macro.Width(data.width),
                  ", ", macro.Height(data.height));
}

void writePageOrientation(VBARecord& macro, const Done& done, const char*) {
  const auto& data = done.as<IDrawPageOrientationData>();
  macro.WriteLine(macro.GetPagePath(pageOr(data.page, done)),
                  ".Orientation = ", macro.Constant("kvtPageOrientation", data.isLandscape));
}

void writePageSetup(VBARecord& macro, const Done& done, const char*) {
  using Kind = document::PageBackground::Kind;
  const auto& data = done.as<IDrawPageSetupData>();
  // The page is activated before its path is asked for, so that the path fits the state in which
  // the following lines run.
  if (data.forCurrentPage) macro.RecordActivatePage(done.after.data().activePage);
  const std::string page = data.forCurrentPage ? macro.GetPagePath(done.after.data().activePage)
                                               : macro.GetDocumentPath() + ".MasterPage";
  const NodeId active = done.after.data().activePage;
  // Null if the active page did not exist before the step; writeSize then writes the full size.
  const document::Node* const before = done.before.find(active);
  if (data.changesSize)
    writeSize(macro, page, data.forCurrentPage ? before : &done.before.masterPage(), data);
  // The page that is looked at changes too, also one that had a size of its own.
  if (!data.forCurrentPage && data.changesSize && before && before->details->page->hasOwnSize)
    writeSize(macro, macro.GetPagePath(active), before, data);
  // Compared with the state before the step, so that only settings that really change become
  // members.
  const WPrefsDoc& preferences = done.before.preferences();
  std::vector<std::string> members;
  if (data.printsBackground != preferences.GetPrintAndExportPageBackground())
    members.push_back("PrintExportBackground = " + boolText(data.printsBackground));
  if (data.bleed != preferences.GetBleed()) members.push_back("Bleed = " + macro.Width(data.bleed));
  // A picture is left out here and reported as unsupported further down.
  if (data.changesBackground && data.background.kind != Kind::image) {
    const bool isColour = data.background.kind == Kind::colour;
    members.push_back("Background = " + macro.Constant("kvtPageBackground", isColour));
    if (isColour) members.push_back("Color" + macro.ColourAssign(data.background.colour));
  }
  macro.WriteMembers(page, members);
  // What macros have no members for.
  const document::PageBackground* const picture = pictureOf(done.after);
  // Reported only if the picture is new or differs from the one before; setting the same picture
  // again leaves no note. The test for null comes first because the comparison reads through the
  // pointer.
  if (data.changesBackground && picture &&
      !(pictureOf(done.before) && *picture == *pictureOf(done.before)))
    macro.WriteUnsupported("PageBackground");
  // Any difference in the four layout settings gives one note, however many of them changed.
  if (layoutOf(done.before) != layoutOf(done.after)) macro.WriteUnsupported("PageLayout");
}

// Going to another page becomes nothing but an activation, of the active page after the step if
// the data names none.
void writePageChange(VBARecord& macro, const Done& done, const char*) {
  macro.RecordActivatePage(pageOr(done.as<IDrawPageCleanupDesktopData>().page, done));
}
