// Commands for pictures that follow files.

#include "document/PictureLinks.h"
#include "module/docview/WVGDoc.h"
#include "module/links/LinkCommands.h"
#include "module/links/LinkedObjects.h"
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
  const auto add = [&map](UINT command, FileStep (*step)(WVGDoc&, const document::Nodes&)) {
    map.command(command,
                [step](WVGView& view) {
                  WVGDoc& document = *view.GetDocument();
                  doBesideWork(document, step(document, selectedPictures(document)));
                })
        .update(command, [](WVGView& view, CCmdUI& ui) {
          ui.Enable(!selectedPictures(*view.GetDocument()).empty());
        });
  };
  add(cmd::updateLinkedBitmap, &updateLinks);
  add(cmd::embedLinkedBitmap, &embedLinked);
}

}  // namespace links
