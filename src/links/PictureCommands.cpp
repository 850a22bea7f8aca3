// Commands for pictures that follow files.

#include "document/KeyFrames.h"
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
  for (const WNodeHandle& node : document.handles(document::selectedNow(document))) {
    // The version gives null for a node it does not hold, so the result is tested before anything
    // is asked of it.
    const document::Node* const object = document.version().find(node.GetStaticID());
    if (object && document::isLinkedPicture(*object) && canBeUpdated(document.version(), *object))
      pictures.push_back(node);
  }
  return pictures;
}

}  // namespace

// Both the enabling and the work start from selectedPictures, read anew each time. A command is
// enabled only when its work would get at least one picture: with five objects selected and one of
// them a linked picture that can be updated, it gets that one.
void addPictureCommands(ViewCommands& map) {
  const auto add = [&map](UINT command, auto work) {
    map.command(command,
                [work](WVGView& view) {
                  WVGDoc& document = *view.GetDocument();
                  work(document, selectedPictures(document));
                })
        .update(command, [](WVGView& view, CCmdUI& ui) {
          ui.Enable(!selectedPictures(*view.GetDocument()).empty());
        });
  };
  add(cmd::updateLinkedBitmap, [](WVGDoc& document, const document::Nodes& pictures) {
    doBesideWork(document, updateLinks(document, pictures));
  });
  // Embedding starts its own work, whereas updateLinks gives back something that doBesideWork has
  // to be handed.
  add(cmd::embedLinkedBitmap, &embedBesideWork);
}

}  // namespace links
