/*
 * Fills the frame's command map with what the menus can do to the tree panel: send the selection
 * to a layer, switch a preference, or run a method of the panel. Two tables hold the last two
 * kinds, and one loop over each registers a handler together with an update that greys or ticks
 * the menu entry. The panel is looked up afresh in each call and no pointer to it is kept, so it
 * may be closed between two commands.
 */
#include "module/objectmanager/TreeCommands.h"

#include "module/app/News.h"
#include "module/app/WVGApp.h"
#include "module/frame/DockerEvents.h"
#include "module/objectmanager/WObjMgrDockWnd.h"
#include "names/commands.h"

namespace {

/// Null while it is closed.
WObjMgrDockWnd* panel(const CMainFrame& frame) {
  // A docker of another class gives null here just as a missing one does, so callers need only the
  // one test.
  return dynamic_cast<WObjMgrDockWnd*>(frame.dockerWindow(dockerIds::objectManager));
}

struct View {
  UINT command;
  bool (*get)(const WPrefsApp&);
  void (*set)(WPrefsApp&, bool);
};
constexpr View views[] = {
    {cmd::showObjectDetails, [](const WPrefsApp& all) { return all.GetDisplayObjectProperties(); },
     [](WPrefsApp& all, bool on) { all.SetDisplayObjectProperties(on); }},
    {cmd::showSelectionInList, [](const WPrefsApp& all) { return all.GetExpandToShowSelection(); },
     [](WPrefsApp& all, bool on) { all.SetExpandToShowSelection(on); }},
    {cmd::layersOnly, [](const WPrefsApp& all) { return all.GetShowLayersManagerView(); },
     [](WPrefsApp& all, bool on) { all.SetShowLayersManagerView(on); }}};

struct Work {
  UINT command;
  void (*run)(WObjMgrDockWnd&);
  /// Closes branches, of which a list of layers has none.
  bool needsPages = false;
  /// Menus elsewhere have it too.
  bool opensPanel = false;
};
constexpr Work works[] = {
    {cmd::renameLayer, [](WObjMgrDockWnd& tree) { tree.RenameLayer(); }, false, true},
    {cmd::goToItem, [](WObjMgrDockWnd& tree) { tree.ActivateCaretItem(); }},
    {cmd::showPagesAndLayers, [](WObjMgrDockWnd& tree) { tree.CollapseToTopLevel(); }, true},
    {cmd::collapseAll, [](WObjMgrDockWnd& tree) { tree.CollapseAll(); }, true},
    {cmd::showLayersOnEveryPage, [](WObjMgrDockWnd& tree) { tree.CollapseAllButPage(); }, true}};

void pickLayer(CMainFrame& frame, UINT command) {
  // Opened first, so that the lookup below can find the panel even if it was closed.
  frame.showDocker(dockerIds::objectManager, true);
  if (WObjMgrDockWnd* tree = panel(frame)) tree->PickLayer(command);
}

}  // namespace

void addTreeCommands(FrameCommands& map) {
  for (const UINT command : {cmd::moveToLayer, cmd::copyToLayer}) {
    map.command(command, &pickLayer).update(command, [](CMainFrame&, CCmdUI& ui) {
      const WVGDoc* const document = GetActiveVGDocIfIdle();
      ui.Enable(document && LayerPicking::canStart(*document));
    });
  }
  for (const View& view : views) {
    // The handlers keep a reference to the table entry. That holds because the tables are
    // constants of the whole program's lifetime; a local table would be gone by the time a command
    // runs.
    map.command(view.command,
                [&view](CMainFrame&) {
                  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
                  view.set(preferences, !view.get(preferences));
                  news().anythingChanged.tell();
                })
        .update(view.command, [&view](CMainFrame& frame, CCmdUI& ui) {
          ui.Enable(panel(frame) != nullptr);
          ui.SetCheck(view.get(g_pVGApp->GetAppPrefs()));
        });
  }
  for (const Work& work : works) {
    map.command(work.command,
                [&work](CMainFrame& frame) {
                  if (work.opensPanel) frame.showDocker(dockerIds::objectManager, true);
                  if (WObjMgrDockWnd* tree = panel(frame)) work.run(*tree);
                })
        .update(work.command, [&work](CMainFrame& frame, CCmdUI& ui) {
          // With the panel closed and a document idle, renameLayer stays enabled, as its handler
          // opens the panel, while goToItem is greyed. With the layers view on, collapseAll is
          // greyed even though the panel is open.
          ui.Enable((panel(frame) || (work.opensPanel && GetActiveVGDocIfIdle())) &&
                    !(work.needsPages && g_pVGApp->GetAppPrefs().GetShowLayersManagerView()));
        });
  }
}
