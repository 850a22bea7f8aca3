#include "module/objectmanager/RowButtons.h"

#include "document/OneStep.h"
#include "document/operations/BegunOnLayers.h"
#include "document/operations/Sounds.h"
#include "module/docview/LayerCommands.h"
#include "names/commands.h"

using document::Node;
using Mode = AUDIOSETTINGS::Mode;

namespace {

UINT commandOf(DrawingTree::Column column) {
  return column == DrawingTree::visible     ? cmd::layerVisible
         : column == DrawingTree::printable ? cmd::layerPrintable
                                            : cmd::layerEditable;
}

bool stateOf(const Node& node, DrawingTree::Column column) {
  if (document::soundRecipeOf(node)) return GetObjectAudioMode(node) != Mode::off;
  return column == DrawingTree::visible     ? node.flags.isVisibleItself
         : column == DrawingTree::printable ? node.flags.isPrintableItself
                                            : !node.flags.isLockedItself;
}

Result switchSound(WVGDoc& document, const Node& sound, bool state) {
  AUDIOSETTINGS settings = GetObjectAudioSettings(sound);
  settings.mode = state ? Mode::on : Mode::off;
  return LogAudioSettings(document, document.handle(sound), settings);
}

}  // namespace

Result RowButtons::push(WVGDoc& document, const CRowsCtrl& tree, RowId row,
                        DrawingTree::Column column, bool onPageOnly) {
  const Node& pushed = *document.version().find(row);
  const bool isSound = document::soundRecipeOf(pushed) != nullptr;
  std::vector<RowId> rows{row};
  if (!given_) {
    const std::vector<RowId> chosen = tree.selectedRows();
    if (std::ranges::count(chosen, row) > 0) rows = chosen;
    given_ = !stateOf(pushed, column);
  }
  if (!*given_ && column != DrawingTree::printable)
    keepWhatIsBegunOn(document, document.handles(rows));
  return document::allOrNothing(document, [&] {
    for (const RowId each : rows) {
      const Node* const node = document.version().find(each);
      if (!node || stateOf(*node, column) == *given_) continue;
      Result set;
      if (isSound && document::soundRecipeOf(*node)) {
        set = switchSound(document, *node, *given_);
      } else if (!isSound && node->treeNodeType == document::TreeNodeType::layer &&
                 canHaveLayerState(*node, commandOf(column))) {
        set =
            SetLayerState(document, document.handle(*node), commandOf(column), *given_, onPageOnly);
      }
      if (!set) return set;
    }
    return Result();
  });
}
