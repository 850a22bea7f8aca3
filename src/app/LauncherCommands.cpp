// The list of the desktop's other programs for graphics: in a menu, and below a button.

#include "application/OtherPrograms.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/AppCommands.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "tools/base/Creation.h"
#include "windows/menus/CMenu.h"

namespace {

/// As the list was shown last.
std::vector<OtherProgram> listed;

void readList() {
  listed = otherPrograms(toLower(g_pVGApp->GetAppName()));
  // Each program needs a command number of its own. Both ends of the range count, hence the 1, and
  // the minimum keeps a short list from being filled up with empty entries.
  listed.resize(std::min<std::size_t>(listed.size(),
                                      cmd::lastLaunchedProgram - cmd::firstLaunchedProgram + 1));
}

void launch(WVGApp&, UINT command) {
  // The number is a place in the list as it was last read, so the list is not read again here.
  const std::size_t place = command - cmd::firstLaunchedProgram;
  if (place < listed.size()) tools::report(start(listed[place]));
}

void updateProgram(WVGApp&, CCmdUI& ui) {
  const std::size_t place = ui.m_nID - cmd::firstLaunchedProgram;
  // The first command of the range refreshes the list for those after it, so it has to be updated
  // before them.
  if (place == 0) readList();
  if (place < listed.size()) ui.SetText(listed[place].name);
  updateCommandEnable(ui, place < listed.size());
}

void showList(CWnd& frame, const PixelRect& button) {
  readList();
  CMenu menu;
  for (UINT i = 0; i < listed.size(); ++i)
    menu.AppendMenu(cmd::firstLaunchedProgram + i, listed[i].name);
  // This entry borrows the first command's number; choosing it starts nothing, since launch finds
  // no place 0 in an empty list.
  if (listed.empty()) menu.AppendMenu(cmd::firstLaunchedProgram, loadString(texts::programsNone));
  menu.TrackPopupMenu(frame, {button.left, button.bottom});
}

}  // namespace

void addLauncherCommands(AppCommands& map) {
  map.commands(cmd::firstLaunchedProgram, cmd::lastLaunchedProgram, &launch)
      .updates(cmd::firstLaunchedProgram, cmd::lastLaunchedProgram, &updateProgram);
}

void registerLauncherButton(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(cmd::otherPrograms, {framework::DropDown{&showList}});
}
