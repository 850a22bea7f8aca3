// The list of the desktop's other programs for graphics: in a menu, and below a button.

#include "application/OtherPrograms.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/AppCommands.h"
#include "module/frame/PropertyFields.h"
#include "tools/base/Creation.h"
#include "windows/menus/CMenu.h"

namespace {

constexpr UINT launcher = 32781;
constexpr UINT firstProgram = 37300;
constexpr UINT lastProgram = 37331;

/// As the list was shown last.
std::vector<OtherProgram> listed;

void readList() {
  listed = otherPrograms(toLower(g_pVGApp->GetAppName()));
  listed.resize(std::min<std::size_t>(listed.size(), lastProgram - firstProgram + 1));
}

void launch(WVGApp&, UINT command) {
  const std::size_t place = command - firstProgram;
  if (place < listed.size()) tools::report(start(listed[place]));
}

void updateProgram(WVGApp&, CCmdUI& ui) {
  const std::size_t place = ui.m_nID - firstProgram;
  if (place == 0) readList();
  if (place < listed.size()) ui.SetText(listed[place].name);
  updateCommandEnable(ui, place < listed.size());
}

void showList(CWnd& frame, const PixelRect& button) {
  readList();
  CMenu menu;
  for (UINT i = 0; i < listed.size(); ++i) menu.AppendMenu(firstProgram + i, listed[i].name);
  if (listed.empty()) menu.AppendMenu(firstProgram, loadString("programs.none"));
  menu.TrackPopupMenu(frame, {button.left, button.bottom});
}

}  // namespace

void addLauncherCommands(AppCommands& map) {
  map.commands(firstProgram, lastProgram, &launch)
      .updates(firstProgram, lastProgram, &updateProgram);
}

void registerLauncherButton(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(launcher, {framework::DropDown{&showList}});
}
