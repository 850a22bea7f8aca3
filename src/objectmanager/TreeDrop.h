// What becomes of layers, pages and objects that are dragged to another place of the drawing's
// tree.
#pragma once

#include "document/operations/Rollovers.h"
#include "module/docview/DocumentCommands.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/transfer/COleDropTarget.h"

namespace objectmanager {

struct TreeDrop {
  /// One layer, one page, or objects.
  document::Nodes dragged;
  WNodeHandle target;
  RowSpot::Side side = RowSpot::Side::on;
  /// What the objects are for, when the target is a rollover and one of its states was meant.
  document::MouseState state = document::MouseState::none;
  /// By the right button, which means that the user wants to choose.
  bool isAsked = false;

  /// What the user wants he has to say: also with objects that come onto a single other one.
  bool isOpen() const;
};

/// Not into itself, and not where such a thing never lies.
bool canDrop(const TreeDrop& drop);
/// As one step. Nothing happens with one that is open.
Result carryOut(WVGDoc& document, const TreeDrop& drop);
/// What the menu that opens then is about.
void leaveOpen(TreeDrop drop);
/// Comes to the window around the tree, with the place on the screen where that menu belongs.
constexpr UINT askAfterDrop = WM_USER + 0x73;

/// What is left of a group with one member is none any more, as when rows are dragged.
Result moveSelectionToLayer(WVGDoc& document, const WNodeHandle& layer);

/// The commands of that menu.
void addDropCommands(DocumentCommands& map);

/// Rows on their way within the tree.
COleDataSource offerRows(document::Nodes nodes);

/// Lets the user drop rows, and objects of the drawing itself, between the rows of a tree.
class TreeDropTarget : public COleDropTarget {
 public:
  unsigned OnDragOver(CWnd& tree, const COleDataObject& data, UINT keys, PixelPoint at) override;
  void OnDragLeave(CWnd& tree) override;
  bool OnDrop(CWnd& tree, const COleDataObject& data, unsigned effect, PixelPoint at) override;

 private:
  bool isByRightButton_ = false;
};

}  // namespace objectmanager
