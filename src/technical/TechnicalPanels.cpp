#include "module/technical/TechnicalPanels.h"

#include "base/Strings.h"
#include "module/frame/DockerEvents.h"
#include "module/technical/CProjectedAxesDockWnd.h"
#include "module/technical/WPelitrexTrimIntersectWeldDockWnd.h"
#include "module/technical/WTechnicalTransformationDocker.h"
#include "names/commands.h"
#include "names/texts/technical.h"

namespace technical {

namespace {

constexpr GUID axes = "28b4a595-af12-4199-aa2d-2d8e9a008b60"_guid;
constexpr GUID shaping = "5877bc8a-036f-45b4-978c-a9ded779052c"_guid;
using dockerIds::transformations;

using Page = WTechnicalTransformationDocker::Page;
using Shaping = WPelitrexTrimIntersectWeldDockWnd;

constexpr std::pair<UINT, Page> pages[] = {
    {cmd::moveByValue, Page::move},   {cmd::rotateByValue, Page::rotate},
    {cmd::scaleByValue, Page::scale}, {cmd::flip, Page::flip},
    {cmd::skewByValue, Page::skew},   {cmd::projectOntoPlane, Page::project}};
constexpr std::pair<UINT, Shaping::Operation> shapes[] = {
    {cmd::drawBoundary, Shaping::Operation::boundary},
    {cmd::divideIntoSegments, Shaping::Operation::divide}};

/// The command of a page that is shown already closes the panel.
template <auto& rows, const GUID& docker, auto current, auto choose>
void togglePage(CMainFrame& frame, UINT command) {
  const auto wanted = std::ranges::find(rows, command, [](const auto& row) { return row.first; });
  const bool isShown = frame.isDockerVisible(docker) && current() == wanted->second;
  choose(wanted->second);
  frame.showDocker(docker, !isShown);
}

template <auto& rows, const GUID& docker, auto current>
void updatePage(CMainFrame& frame, CCmdUI& ui) {
  const auto row = std::ranges::find(rows, ui.m_nID, [](const auto& each) { return each.first; });
  ui.Enable(true);
  ui.SetCheck(frame.isDockerVisible(docker) && current() == row->second);
}

}  // namespace

void registerPanels(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker({.id = transformations,
                        .caption = loadString(texts::transformPanel),
                        .make = framework::panel<WTechnicalTransformationDocker>()});
  frame.registerDocker({.id = axes,
                        .caption = loadString(texts::axesPanel),
                        .make = framework::panel<CProjectedAxesDockWnd>(),
                        .command = cmd::projectedAxes});
  frame.registerDocker({.id = shaping,
                        .caption = loadString(texts::shapingPanel),
                        .make = framework::panel<Shaping>()});
}

void addPanelCommands(FrameCommands& map) {
  for (const auto& [command, page] : pages) {
    map.command(command, &togglePage<pages, transformations, &WTechnicalTransformationDocker::page,
                                     &WTechnicalTransformationDocker::setPage>)
        .update(command,
                &updatePage<pages, transformations, &WTechnicalTransformationDocker::page>);
  }
  for (const auto& [command, operation] : shapes) {
    map.command(command,
                &togglePage<shapes, shaping, &Shaping::GetOperation, &Shaping::SetOperation>)
        .update(command, &updatePage<shapes, shaping, &Shaping::GetOperation>);
  }
}

}  // namespace technical
