// Delete, copies, and what is selected.

#include "document/DocumentData.h"
#include "document/Pick.h"
#include "document/TextFrames.h"
#include "document/operations/Objects.h"
#include "document/operations/Transforms.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/SelectionTests.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"

namespace {

using document::PathType;

constexpr UINT deleteCommand = 33555;

/// The tool in use knows what is meant: a letter, a node or the selected objects.
void deleteMeant(WVGDoc&) {
  SMDispatchMessage(deleteCommand);
}

void duplicateObjects(WVGDoc& document) {
  const WPrefsDoc& preferences = *document.GetDocPrefs();
  const Point offset{preferences.GetDupOffsetX(), preferences.GetDupOffsetY()};
  tools::report(LogObjectDuplicate(document, offset).result());
}

void cloneObjects(WVGDoc& document) {
  tools::report(LogClone(document, true).result());
}

void clearTransformations(WVGDoc& document) {
  tools::report(LogDistortResetTransfo(document));
}

void updateWithSelection(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.TreeMgr()->NumSelected() > 0);
}

/// Objects right on the layers of the active page.
std::vector<const document::Node*> objectsOf(const WVGDoc& document) {
  const document::Version& version = document.version();
  const document::Node* page = version.find(version.data().activePage);
  if (!page) return {};
  return document::objectsTouching(version, *page, version.paintedBox(*page));
}

template <bool (*isMeant)(const document::Node&)>
void selectObjects(WVGDoc& document) {
  const auto objects = objectsOf(document);
  CTreeMgr& tree = *document.TreeMgr();
  tree.ClearSel();
  for (const document::Node* node : objects) {
    if (isMeant(*node)) tree.SelectNode(document.handle(*node));
  }
}

bool isAny(const document::Node& node) {
  return node.pathType != PathType::guideline;
}
bool isGuideline(const document::Node& node) {
  return node.pathType == PathType::guideline;
}

void updateWithObjects(WVGDoc& document, CCmdUI& ui) {
  const document::Version& version = document.version();
  const document::Node* page = version.find(version.data().activePage);
  ui.Enable(page && !version.paintedBox(*page).isEmpty());
}

}  // namespace

void addEditCommands(DocumentCommands& map) {
  map.command(deleteCommand, &deleteMeant)
      .command(33556, &duplicateObjects)
      .command(33557, &cloneObjects)
      .command(33601, &clearTransformations);
  for (const UINT command : {deleteCommand, 33556u, 33557u, 33601u}) {
    map.update(command, &updateWithSelection);
  }
  map.command(34023, &selectObjects<isAny>)
      .command(33559, &selectObjects<isAny>)
      .command(33592, &selectObjects<isGuideline>)
      .command(33593, &selectObjects<document::isText>);
  for (const UINT command : {34023u, 33559u, 33592u, 33593u}) {
    map.update(command, &updateWithObjects);
  }
}
