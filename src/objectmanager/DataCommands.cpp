/*
 * Ties the commands for object data to their handlers: those of the document open dialogs or clear
 * everything, those of the frame act on the current field of the docker panel. Clearing asks the
 * user first, then runs a logged operation and reports its result.
 */
#include "module/objectmanager/DataCommands.h"

#include <map>

#include "base/Strings.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/operations/ObjectData.h"
#include "module/app/WVGApp.h"
#include "module/frame/DockerEvents.h"
#include "module/objectmanager/FieldEditor.h"
#include "module/objectmanager/WDataManager.h"
#include "module/objectmanager/WObjDataDockWnd.h"
#include "names/commands.h"
#include "names/texts/objectmanager.h"
#include "tools/base/Creation.h"

namespace {

bool isAgreed(TextId question) {
  return AfxMessageBox(loadString(question), MB_OKCANCEL | MB_ICONQUESTION) == IDOK;
}

/// Those that say anything and are not locked, by how many others lie around each: an operation
/// passes over what lies within another one of its objects.
std::map<int, document::Nodes> talkingObjects(const WVGDoc& document) {
  std::map<int, document::Nodes> objects;
  const document::Version& version = document.version();
  for (const document::Node* const node : everything(version)) {
    if (!node->details || !node->details->data || !isFree(version, *node, document::toChange))
      continue;
    // Parents are counted up to the root, so an object in a group is one deeper than the group.
    // The map hands out outer objects before inner ones, and no list holds both an object and
    // something inside it.
    int depth = 0;
    for (auto around = version.parent(*node); around; around = version.parent(*around)) ++depth;
    objects[depth].push_back(document.handle(*node));
  }
  return objects;
}

void clearAll(WVGDoc& document) {
  if (!isAgreed(texts::dataClearAll)) return;
  const auto objects = talkingObjects(document);
  if (objects.empty()) return;
  // One operation runs for each depth, but allOrNothing binds them together. After a failure the
  // remaining depths are skipped, and that failure is what the call returns.
  tools::report(document::allOrNothing(document, [&] {
    Result result;
    for (const auto& [depth, nodes] : objects) {
      if (result) result = LogObjectDataClearAllData({document, nodes});
    }
    return result;
  }));
}

/// It lists no blends, dimensions and the like.
void updateTable(WVGDoc& document, CCmdUI& ui) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  const auto isLeftOut = [&](document::NodeId id) {
    const document::Version& version = document.version();
    return objectmanager::dataTargetOf(version, *version.find(id)).treeNodeType ==
           document::TreeNodeType::linkGroup;
  };
  // One selected object that leads to anything but a link group keeps the command enabled.
  ui.Enable(info.HasSelection() && !info.HasGuideline() &&
            !(info.HasLinkGroup() && std::ranges::all_of(document.selection().ids(), isLeftOut)));
}

WObjDataDockWnd* panel(const CMainFrame& frame) {
  // Null when there is no such docker window or it is of another class, so callers must test it.
  return dynamic_cast<WObjDataDockWnd*>(frame.dockerWindow(dockerIds::objectData));
}

void clearValue(CMainFrame& frame) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  const WObjDataDockWnd* const data = panel(frame);
  const document::DataField* const field = data ? data->currentField() : nullptr;
  const document::Node* const object = document ? objectmanager::dataTarget(*document) : nullptr;
  // The question comes last, so the user is not asked when there is no field or no object to
  // clear.
  if (!field || !object || !isAgreed(texts::dataClearValue)) return;
  tools::report(LogObjectDataClearData({*document, {document->handle(*object)}}, {field->name}));
}

}  // namespace

void addDataCommands(DocumentCommands& map) {
  map.command(cmd::editDataFields, [](WVGDoc& document) { FieldEditor(document).DoModal(); })
      .command(cmd::objectDataTable, [](WVGDoc& document) { WDataManager(document).DoModal(); })
      .update(cmd::objectDataTable, &updateTable)
      .command(cmd::clearAllObjectData, &clearAll);
}

void addDataPanelCommands(FrameCommands& map) {
  map.command(cmd::clearDataValue, &clearValue)
      .update(cmd::clearDataValue, [](CMainFrame& frame, CCmdUI& ui) {
        const WObjDataDockWnd* const data = panel(frame);
        ui.Enable(data && data->currentField());
      });
}
