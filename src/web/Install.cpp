// Drawings as web pages: what objects are there, and how pages get into a folder or onto a server.

#include "module/frame/PropertyFields.h"
#include "module/web/ExportPresets.h"
#include "module/web/Rollovers.h"
#include "module/web/Web.h"

namespace web {

void install() {
  addFields(&registerLinkFields);
  registerLinkSection();
  addCommands<WVGDoc>(&addLinkCommands);
  addCommands<WVGDoc>(&addLinkMenu);
  addCommands<WVGDoc>(&addPublishCommands);
  addFields(&registerBookmarksPanel);
  addFormTool();
  addFields(&registerFormFields);
  registerFormSections();
  installExportPresets();
  addActiveTool();
  registerActiveSection();
  addRolloverCommands();
  addRolloverPreview();
  addFields(&registerRolloverFields);
  registerRolloverSection();
  showLinkAreas();
}

}  // namespace web
