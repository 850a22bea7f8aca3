// The drawing goes to the web, and its links open from here.

#include "filters/Outgoing.h"
#include "module/app/Occasions.h"
#include "module/links/LinkOpening.h"
#include "module/links/Links.h"
#include "module/web/LinkProperties.h"
#include "module/web/WHTMLExpDlgPropSheet.h"
#include "module/web/Web.h"
#include "module/web/WebImage.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

namespace web {

namespace {

void publishDrawing(WVGDoc& document) {
  if (!announce({Occasion::mayExport, &document})) return;
  WebExport choice = exportOf(document);
  WHTMLExpDlgPropSheet sheet(choice);
  const bool publishes = sheet.DoModal() == IDOK;
  if (!publishes && sheet.leftFor() == document::noNode) return;
  tools::report(remember(document, choice));
  publishes ? publish(document, choice) : links::showObject(document, sheet.leftFor());
}

void updatePublish(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(filters::hasOutgoingContent(document.version()) &&
            !document.GetSelectionInfo().IsEditingContainerContents());
}

/// Of the only selected object.
std::string selectedAddress(const WVGDoc& document) {
  const document::Node* const object = document.GetSelectionInfo().single();
  return object ? document::webAddressOf(*object).address : std::string();
}

}  // namespace

void addPublishCommands(DocumentCommands& map) {
  map.command(cmd::publishAsWebPage, &publishDrawing)
      .update(cmd::publishAsWebPage, &updatePublish)
      .command(cmd::alsoPublishAsWebPage, &publishDrawing)
      .update(cmd::alsoPublishAsWebPage, &updatePublish)
      .command(cmd::previewAsWebImage, &previewAsWebImage)
      .update(cmd::previewAsWebImage, &updatePublish)
      .command(cmd::openLinkInBrowser,
               [](WVGDoc& document) {
                 links::openLink(document, links::ClassifyAddress(selectedAddress(document)));
               })
      .update(cmd::openLinkInBrowser,
              [](WVGDoc& document, CCmdUI& ui) { ui.Enable(!selectedAddress(document).empty()); });
}

}  // namespace web
