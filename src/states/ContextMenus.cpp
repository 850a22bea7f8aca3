/*
 * Chooses which context menu to open and hands it to the main frame. A right click comes through
 * showViewContextMenu, which asks the tool in use first, then looks for an object under the
 * pointer, and at last falls back to page or desktop. The keyboard command takes the selection
 * instead, and both end in showMenu. What a menu was opened for stays in `asked`, a single record
 * that the next menu overwrites and that GetContextMenuNode reads.
 */
#include "module/states/ContextMenus.h"

#include "application/text/OnscreenText.h"
#include "document/DocumentData.h"
#include "document/Reach.h"
#include "document/operations/Rollovers.h"
#include "module/app/WVGApp.h"
#include "module/display/ZAdadTabBehavior.h"
#include "module/docview/ViewCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/selection/ObjectTopics.h"
#include "module/states/ToolMeasures.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/commands.h"
#include "tools/base/LetterState.h"
#include "tools/base/Pointing.h"
#include "tools/base/SelectionBox.h"
#include "tools/pick/Picking.h"
#include "windows/Keys.h"

namespace {

using document::Node;
using document::PathType;
using document::TreeNodeType;

constexpr GUID desktopMenu = "a7ab62d3-19c0-44fe-ba34-915f326344d2"_guid;
constexpr GUID nodesMenu = "5a3d6dc1-e3ad-49af-be19-04281e1e2a2d"_guid;
constexpr GUID lettersMenu = "47bcf2ba-eae1-4dc6-9db3-b827cfde0dcb"_guid;
constexpr GUID eyedropperMenu = "9f01603d-f5ed-4bf6-a317-041396790fa2"_guid;
constexpr GUID zoomMenu = "81654ea1-21c6-4b92-92ab-aef5967cdcba"_guid;
constexpr GUID blendMenu = "8a5f6c77-be4e-4803-a173-98e7cddbfb98"_guid;
constexpr GUID editedTextMenu = "53ac2b4e-95c0-4cf2-abbc-363fbba3606d"_guid;
constexpr GUID lockedMenu = "38be0c3e-2472-480a-80c0-c37400ed91c4"_guid;
constexpr GUID webObjectMenu = "6aff1a85-0b32-4c63-8dc8-8ef6a3dec518"_guid;

/// What the last menu was asked for.
struct {
  // In drawing coordinates, not in pixels.
  Point place;
  WNodeHandle object;
} asked;

void showMenu(WVGView& view, const GUID& menu, PixelPoint at, const WNodeHandle& object) {
  // Set first, so that GetContextMenuNode already answers for this menu while the frame refreshes
  // and shows it.
  asked = {view.ZoomMgr()->toDrawing(at), object};
  // Bars and panels have to follow what was selected for it before the menu holds them up.
  CMainFrame& frame = *g_pVGApp->mainFrame();
  frame.refresh();
  // The frame takes screen coordinates, while `at` is counted in the view.
  frame.showContextMenu(menu, view.ClientToScreen(at));
}

// The order of the tests decides. Groups and symbol instances are told by their tree node type,
// and an object with a shown mouse state gets the web menu before its path type is looked at, even
// if it is a bitmap.
GUID menuForOne(const Node& object) {
  if (object.treeNodeType == TreeNodeType::group)
    return "ef1ceb01-6cdd-4660-a394-e023c7394658"_guid;
  if (object.treeNodeType == TreeNodeType::symbolInstance) {
    return "8965887a-6244-4785-abfb-1065cd3e9bb7"_guid;
  }
  if (document::shownStateOf(object) != document::MouseState::none) return webObjectMenu;
  switch (object.pathType) {
    case PathType::formObject:
    case PathType::activeObject:
      return webObjectMenu;
    case PathType::dimension:
      return "5b0c1f3e-7a42-4d8e-9c61-2f4d8a7e3b15"_guid;
    case PathType::artisticText:
      return "812c5b74-7fa6-46d5-9407-345d211e346b"_guid;
    case PathType::paragraphText:
      return "f43488a9-5144-46fb-91d4-74ce0b2efc52"_guid;
    case PathType::bitmap:
      return "746d20b6-2e4a-42a3-828d-7503029f9ee8"_guid;
    case PathType::guideline:
      return "60fc1bd6-9a76-422f-8d50-c810052df6cb"_guid;
    case PathType::embedded:
      return "85beac3f-255a-4fe5-89e7-d9159264a338"_guid;
    default:
      return "b3646177-602e-405c-9325-fa3606269fd0"_guid;
  }
}

// Locked comes before everything else, then the blend tool on a blend, then the number of selected
// objects. With several selected, `object` alone stands for the rest: a link group there brings
// its own menu.
GUID menuForSelection(const WVGDoc& document, const Node& object) {
  if (!isFree(document.version(), object, {document::Bar::locked})) return lockedMenu;
  if (isToolInUse(cmd::blendTool) && object.pathType == PathType::blend) return blendMenu;
  if (document.selection().size() <= 1) return menuForOne(object);
  return object.treeNodeType == TreeNodeType::linkGroup
             ? "42f20cde-a3ce-4cfd-8e48-e2c6667ca671"_guid
             : "b67fd2fe-283f-40b5-8372-2ac4da829c2c"_guid;
}

/// None where the selection decides.
std::optional<GUID> menuOfTool(WVGView& view) {
  if (isToolInUse(cmd::nodeTool)) {
    const IDrawState* const state = view.GetStateMachine()->GetStateAt(0);
    // Without a current state the node tool falls back to its nodes menu.
    return state && state->GetStateID() == tools::letterState ? lettersMenu : nodesMenu;
  }
  if (isToolInUse(cmd::eyedropperTool) || isToolInUse(cmd::paintBucketTool)) return eyedropperMenu;
  if (isToolInUse(cmd::zoomTool) || isToolInUse(cmd::panTool)) return zoomMenu;
  // A text that is being edited counts like a tool with its own menu. Otherwise the empty result
  // leaves the choice to the caller.
  return OnscreenText::of(*view.GetDocument()) ? std::optional(editedTextMenu) : std::nullopt;
}

/// For the keyboard: that of what is selected, in its middle.
void showMenuOfSelection(WVGView& view) {
  const WVGDoc& document = *view.GetDocument();
  const Node* first = document.version().find(document.selection().first());
  // The tool's own menu wins over the selection here too. With nothing selected it is the page's
  // menu.
  const GUID menu =
      menuOfTool(view).value_or(first ? menuForSelection(document, *first) : pageMenu);
  const PixelRect room = view.GetClientRect();
  const PixelPoint middle =
      view.zoom().toPixels(rounded(document.GetSelectionInfo().GetSelectionBBox().centre()));
  // The middle of the selection may be scrolled out of sight. The menu then opens in the middle of
  // the view, at 400, 300 for a view of 800 by 600 pixels.
  const PixelPoint at =
      first && room.contains(middle) ? middle : PixelPoint{room.width() / 2, room.height() / 2};
  showMenu(view, menu, at, first ? document.handle(*first) : WNodeHandle());
}

/// With Control the next smaller part of a group, as for a click.
const Node* objectForMenu(WVGView& view, PixelPoint at) {
  if (isKeyDown(VK_CONTROL)) return tools::pickedAt(view, {.pixel = at, .control = true});
  return tools::FindObjectUnderRightPress(view, at);
}

}  // namespace

void addContextMenuCommand(ViewCommands& map) {
  map.command(cmd::contextMenu, &showMenuOfSelection);
}

// Goes past showMenu: there is no view to convert from, `at` is on the screen already, and the
// tool in use has no say. The place that is kept is the middle of the selection, not the point of
// the click.
void showSelectionContextMenu(const WVGDoc& document, PixelPoint at) {
  const Node* first = document.version().find(document.selection().first());
  asked = {rounded(document.GetSelectionInfo().GetSelectionBBox().centre()),
           first ? document.handle(*first) : WNodeHandle()};
  g_pVGApp->mainFrame()->showContextMenu(first ? menuForSelection(document, *first) : pageMenu, at);
}

void showViewContextMenu(WVGView& view, PixelPoint at) {
  ZAdadStateMachine* machine = view.GetStateMachine();
  WVGDoc& document = *view.GetDocument();
  const Node* page = document.version().find(document.version().data().activePage);
  if (!machine || !page) return;

  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  // With these preferences the right button zooms out, and no menu opens.
  if ((isToolInUse(cmd::zoomTool) && preferences.GetButton2ZoomOut()) ||
      (isToolInUse(cmd::panTool) && preferences.GetPanButton2ZoomOut())) {
    // Posted, so the zoom runs from the message loop after this click has been dealt with.
    return AfxGetMainWnd()->PostMessage(WM_COMMAND, cmd::zoomOut);
  }
  GUID menu;
  WNodeHandle clicked;
  // A tool's menu leaves the selection alone and `clicked` empty, so GetContextMenuNode names no
  // object for it.
  if (const std::optional<GUID> own = menuOfTool(view)) {
    menu = *own;
  } else if (const Node* object = objectForMenu(view, at)) {
    clicked = document.handle(*object);
    // A right click on one of three selected objects keeps all three, and the menu is for several.
    // An object outside the selection becomes the only one, unless Shift is held.
    const bool isSelected = document.selection().contains(object->id);
    if (!isSelected && isKeyDown(VK_SHIFT)) {
      document.TreeMgr()->SelectNode(clicked);
    } else if (!isSelected) {
      tools::selectOnly(document, {object->id});
    }
    // Has to follow the change of selection, since menuForSelection reads how many objects are
    // selected.
    menu = menuForSelection(document, *object);
  } else {
    const Point place = view.ZoomMgr()->toDrawing(at);
    // Nothing was hit: inside the page's area it is the page's menu, beside it the desktop's.
    menu = page->details->page->area().contains(place) ? pageMenu : desktopMenu;
  }
  showMenu(view, menu, at, clicked);
}

int helpTopicAt(WVGView& view, PixelPoint at) {
  // Looks up the object as a right click without Control does, but selects nothing. Where there is
  // none, the command id of the page setup serves as the topic.
  const Node* const object = tools::FindObjectUnderRightPress(view, at);
  return object ? topicsOf(view.GetDocument()->version(), {object->id}).front()
                : int(cmd::pageSetup);
}

// Stays as it was until the next menu is asked for. Empty when that menu was opened for no object.
WNodeHandle GetContextMenuNode() {
  return asked.object;
}
