/*
 * Registers the panels for transforming, projected axes and shaping, and connects commands to
 * them. The transformation and shaping panels have several pages or operations behind one docker,
 * so tables pair each command with its page, and togglePage and updatePage work on whichever table
 * they are given. Each transformation page is also registered as a panel of its own, under the id
 * in pageIds. That id serves code outside as well, through the functions set in GetDockerCommands.
 */
#include "module/technical/TechnicalPanels.h"

#include "application/IVGDockerCommands.h"
#include "base/Strings.h"
#include "module/app/News.h"
#include "module/app/WVGApp.h"
#include "module/frame/DockerEvents.h"
#include "module/technical/CProjectedAxesDockWnd.h"
#include "module/technical/WPelitrexTrimIntersectWeldDockWnd.h"
#include "module/technical/WTechnicalTransformationDocker.h"
#include "names/commands.h"
#include "names/texts/technical.h"

namespace technical {

namespace {

// These need static storage: their addresses stand in furtherCommands, and shaping is a template
// argument by reference.
constexpr GUID axes = "28b4a595-af12-4199-aa2d-2d8e9a008b60"_guid;
constexpr GUID shaping = "5877bc8a-036f-45b4-978c-a9ded779052c"_guid;
using dockerIds::transformations;

using Page = WTechnicalTransformationDocker::Page;
using Shaping = WPelitrexTrimIntersectWeldDockWnd;

// Two commands lead to the flip page, so both are checked while it is shown.
constexpr std::pair<UINT, Page> pages[] = {
    {cmd::moveByValue, Page::move},   {cmd::rotateByValue, Page::rotate},
    {cmd::scaleByValue, Page::scale}, {cmd::flip, Page::flip},
    {cmd::skewByValue, Page::skew},   {cmd::projectOntoPlane, Page::project},
    {cmd::mirrorByValue, Page::flip}};
/// Each has a panel of its own too.
constexpr std::pair<GUID, Page> pageIds[] = {
    {"9d966bb8-87b4-4b3e-828b-524941ae0804"_guid, Page::move},
    {"bb03c6a5-ca42-40d4-b554-ab933342a8c9"_guid, Page::rotate},
    {"afdccb78-d98d-4ab6-a8cc-f9effb63cdd4"_guid, Page::scale},
    {"218aaeab-deaa-434f-a6c7-c1a0a505d6bc"_guid, Page::flip},
    {"c6d21a4b-a678-4b80-b4d4-b778a70b75ba"_guid, Page::skew},
    {"3b194e1a-adce-4855-9ad2-9d63fa18f77c"_guid, Page::project}};
// The row found is read without a test for the end, so a new page needs a row in pageIds before
// its id can be asked for.
constexpr GUID idOf(Page page) {
  return std::ranges::find(pageIds, page, &std::pair<GUID, Page>::second)->first;
}
/// Commands for panels that stand in no menu. Bars and keys can have them; some are further names
/// by which macros and bars of other versions know a panel.
constexpr std::pair<UINT, const GUID*> furtherCommands[] = {
    {cmd::alsoProjectedAxes, &axes},      {cmd::alsoObjectProperties, &dockerIds::properties},
    {cmd::movePanel, &pageIds[0].first},  {cmd::rotatePanel, &pageIds[1].first},
    {cmd::scalePanel, &pageIds[2].first}, {cmd::flipPanel, &pageIds[3].first},
    {cmd::skewPanel, &pageIds[4].first},  {cmd::projectPanel, &pageIds[5].first}};
// The commands registered in addShapingPanelCommands are exactly these rows, so the search in
// togglePage finds its row. A further operation needs only a line here.
constexpr std::pair<UINT, Shaping::Operation> shapes[] = {
    {cmd::trim, Shaping::Operation::trim},
    {cmd::intersect, Shaping::Operation::intersect},
    {cmd::weld, Shaping::Operation::weld},
    {cmd::trimHiddenParts, Shaping::Operation::trimHidden},
    {cmd::trimFrontObject, Shaping::Operation::trimFront},
    {cmd::trimBackObject, Shaping::Operation::trimBack},
    {cmd::drawBoundary, Shaping::Operation::boundary},
    {cmd::divideIntoSegments, Shaping::Operation::divide}};

/// A page in a panel of its own, to stand beside others.
template <Page only>
struct OnePage : WTechnicalTransformationDocker {
  // The page is part of the type because framework::panel is given a type and no arguments.
  OnePage() : WTechnicalTransformationDocker(only) {}
};
// No command is given here: the commands for these single panels are connected through
// furtherCommands.
template <Page page>
void registerPage(WCmnUI_FrameWrkMgr& frame, TextId caption) {
  frame.registerDocker({.id = idOf(page),
                        .caption = loadString(caption),
                        .make = framework::panel<OnePage<page>>()});
}

/// A panel that the user has closed stays closed.
void showPage(const GUID& id) {
  CMainFrame& frame = *g_pVGApp->mainFrame();
  if (!frame.isDockerOpen(transformations)) return;
  const auto known = std::ranges::find(pageIds, id, &std::pair<GUID, Page>::first);
  // An id that belongs to no page leads to the move page.
  WTechnicalTransformationDocker::setPage(known == std::end(pageIds) ? Page::move : known->second);
  frame.showDocker(transformations, true);
}

/// The command of a page that is shown already closes the panel.
template <auto& rows, const GUID& docker, auto current, auto choose>
void togglePage(UINT command) {
  // Sets the page or operation that belongs to the command and shows the docker, or hides it if
  // just that page was in view. With rotate shown, the command for scale changes the page and
  // leaves the panel open, while the command for rotate closes it.
  CMainFrame& frame = *g_pVGApp->mainFrame();
  // The command must be in the table, as the row is read without a test for the end.
  const auto wanted = std::ranges::find(rows, command, [](const auto& row) { return row.first; });
  // Worked out before the new page is set; afterwards the two would be equal whatever was shown
  // before.
  const bool isShown = frame.isDockerVisible(docker) && current() == wanted->second;
  choose(wanted->second);
  frame.showDocker(docker, !isShown);
  // One that was open already shows it now, and not with the next change of the drawing.
  news().anythingChanged.tell();
}

template <auto& rows, const GUID& docker, auto current>
void updatePage(CCmdUI& ui) {
  const CMainFrame& frame = *g_pVGApp->mainFrame();
  const auto row = std::ranges::find(rows, ui.m_nID, [](const auto& each) { return each.first; });
  ui.Enable(true);
  // A page that is set in a hidden panel is not checked, so the mark tells what the user can see.
  ui.SetCheck(frame.isDockerVisible(docker) && current() == row->second);
}

}  // namespace

void registerPanels(WCmnUI_FrameWrkMgr& frame) {
  WTechnicalTransformationDocker::beginAnew();
  // The only one of these panels that is open at first.
  frame.registerDocker({.id = transformations,
                        .caption = loadString(texts::transformPanel),
                        .make = framework::panel<WTechnicalTransformationDocker>(),
                        .isOpenAtFirst = true,
                        .command = cmd::technicalTransformation});
  registerPage<Page::move>(frame, texts::transformMove);
  registerPage<Page::rotate>(frame, texts::transformRotate);
  registerPage<Page::scale>(frame, texts::transformScale);
  registerPage<Page::flip>(frame, texts::transformFlip);
  registerPage<Page::skew>(frame, texts::transformSkew);
  registerPage<Page::project>(frame, texts::transformProject);
  // Lets other code ask for the current page by id and set it, without knowing the type of the
  // panel.
  GetDockerCommands().GetTransformPageGuid = [] {
    return idOf(WTechnicalTransformationDocker::page());
  };
  GetDockerCommands().ShowTransformPage = &showPage;
  frame.registerDocker({.id = axes,
                        .caption = loadString(texts::axesPanel),
                        .make = framework::panel<CProjectedAxesDockWnd>(),
                        .command = cmd::projectedAxes});
  frame.registerDocker({.id = shaping,
                        .caption = loadString(texts::shapingPanel),
                        .make = framework::panel<Shaping>(),
                        .command = cmd::shaping});
}

// Commands that lead to a page go through togglePage, which may change the page instead of closing
// the panel. Those in furtherCommands have a docker to themselves and simply switch it.
void addPanelCommands(FrameCommands& map) {
  using Docker = WTechnicalTransformationDocker;
  for (const auto& [command, page] : pages) {
    // The lambda captures nothing: it gets the id of the command when it runs and finds the page
    // in the table by that.
    map.command(command,
                [](CMainFrame&, UINT id) {
                  togglePage<pages, transformations, &Docker::page, &Docker::setPage>(id);
                })
        .update(command, [](CMainFrame&, CCmdUI& ui) {
          updatePage<pages, transformations, &Docker::page>(ui);
        });
  }
  // Some rows point into pageIds by index, so the order there has to stay in step with
  // furtherCommands.
  for (const auto& [command, docker] : furtherCommands) {
    // Capturing the pointer is enough, since the ids it leads to last as long as the program.
    map.command(command, [docker](CMainFrame& frame) { frame.ToggleDocker(*docker); })
        .update(command, [docker](CMainFrame& frame, CCmdUI& ui) {
          ui.Enable();
          ui.SetCheck(frame.isDockerVisible(*docker));
        });
  }
}

// Works as the commands for pages do, but in the map for documents. The document itself is not
// used, since the operation is kept by the panel.
void addShapingPanelCommands(DocumentCommands& map) {
  for (const auto& [command, operation] : shapes) {
    map.command(command,
                [](WVGDoc&, UINT id) {
                  togglePage<shapes, shaping, &Shaping::GetOperation, &Shaping::SetOperation>(id);
                })
        .update(command, [](WVGDoc&, CCmdUI& ui) {
          // Both the table and the docker are those of togglePage above; if they differed, the
          // mark would belong to another panel.
          updatePage<shapes, shaping, &Shaping::GetOperation>(ui);
        });
  }
}

}  // namespace technical
