#include "module/technical/TechnicalPanels.h"

#include "base/Strings.h"
#include "module/technical/CProjectedAxesDockWnd.h"
#include "module/technical/WPelitrexTrimIntersectWeldDockWnd.h"
#include "module/technical/WTechnicalTransformationDocker.h"

namespace technical {

namespace {

constexpr GUID transformations = "259815bc-41a3-4e1f-9b0c-772a958243dd"_guid;
constexpr GUID axes = "28b4a595-af12-4199-aa2d-2d8e9a008b60"_guid;
constexpr GUID shaping = "5877bc8a-036f-45b4-978c-a9ded779052c"_guid;

using Page = WTechnicalTransformationDocker::Page;
using Shaping = WPelitrexTrimIntersectWeldDockWnd;

constexpr std::pair<UINT, Page> pages[] = {{35093, Page::move},  {35094, Page::rotate},
                                           {35095, Page::scale}, {35096, Page::flip},
                                           {35097, Page::skew},  {35099, Page::project}};
constexpr std::pair<UINT, Shaping::Operation> shapes[] = {{33889, Shaping::Operation::boundary},
                                                          {33894, Shaping::Operation::divide}};
constexpr UINT axesCommand = 41987;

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
                        .caption = loadString("transform.panel"),
                        .make = framework::panel<WTechnicalTransformationDocker>()});
  frame.registerDocker({.id = axes,
                        .caption = loadString("axes.panel"),
                        .make = framework::panel<CProjectedAxesDockWnd>(),
                        .command = axesCommand});
  frame.registerDocker(
      {.id = shaping, .caption = loadString("shaping.panel"), .make = framework::panel<Shaping>()});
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
