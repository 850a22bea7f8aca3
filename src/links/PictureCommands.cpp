// Commands for pictures that follow files.

#include "document/PictureLinks.h"
#include "module/docview/WVGDoc.h"
#include "module/links/LinkCommands.h"
#include "module/links/PictureLinking.h"
#include "names/commands.h"

namespace links {

namespace {

/// Of what is selected.
document::Nodes selectedPictures(const WVGDoc& document) {
  document::Nodes pictures;
  for (const WNodeHandle& node : document.handles(document.selection().ids())) {
    const document::Node* const object = document.version().find(node.GetStaticID());
    if (object && document::isLinkedPicture(*object) && !object->flags.locked)
      pictures.push_back(node);
  }
  return pictures;
}

}  // namespace

void addPictureCommands(ViewCommands& map) {
  map.command(cmd::updateLinkedBitmap,
              [](WVGView& view) {
                updatePictures(*view.GetDocument(), selectedPictures(*view.GetDocument()));
              })
      .command(cmd::embedLinkedBitmap, [](WVGView& view) {
        embedPictures(*view.GetDocument(), selectedPictures(*view.GetDocument()));
      });
  for (const UINT command : {cmd::updateLinkedBitmap, cmd::embedLinkedBitmap}) {
    map.update(command, [](WVGView& view, CCmdUI& ui) {
      ui.Enable(!selectedPictures(*view.GetDocument()).empty());
    });
  }
}

}  // namespace links
