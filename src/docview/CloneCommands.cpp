// Clones and their originals.

#include "document/Clones.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Masters.h"
#include "document/Reach.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "module/docview/CloneRevertDialog.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/NudgeSettings.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/ShowingObjects.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

namespace {

using document::Bar;
using document::Node;
using document::NodeId;
using document::Version;

void cloneObjects(WVGDoc& document) {
  restartBaseState();
  const Point offset = nudgeSettings(document).duplicateOffset;
  tools::report(LogClone(document, offset).result());
}

bool isClone(const Version&, const Node& node) {
  return masterOf(node) != document::noNode;
}

bool canSelectClone(const Version& version, NodeId clone) {
  return isFree(version, *version.find(clone), document::toClick | document::Bars{Bar::locked});
}

/// Who selects the shape of a body means also those of that.
std::vector<NodeId> clonesToSelect(const Version& version, NodeId object) {
  std::vector<NodeId> clones;
  for (const NodeId master : withBodies(version, {object}))
    std::ranges::copy_if(clonesOf(version, *version.find(master)), std::back_inserter(clones),
                         [&](NodeId id) { return canSelectClone(version, id); });
  return clones;
}

bool canSelectClones(const Version& version, const Node& node) {
  return !clonesToSelect(version, node.id).empty();
}

/// Where the user can go to it.
bool hasMasterInReach(const Version& version, const Node& clone) {
  const Node* const master = version.find(masterOf(clone));
  return master && isFree(version, *master, document::toClick - document::elsewhere);
}

/// The first one decides the page and the frame.
void SelectCloneMasters(WVGDoc& document) {
  document::Nodes masters;
  for (const NodeId id : document.selection().ids()) {
    const Version& version = document.version();
    const Node& clone = *version.find(id);
    if (hasMasterInReach(version, clone))
      masters.push_back(document.handle(shapeMeantBy(version, *version.find(masterOf(clone)))));
  }
  if (masters.empty()) return;
  if (const Result gone = goTo(document, masters.front().GetStaticID()); !gone)
    return tools::report(gone);
  std::erase_if(masters, [&](const WNodeHandle& master) {
    const Version& version = document.version();
    return !isFree(version, *version.find(master.GetStaticID()), document::toClick);
  });
  selection::choose(document, masters);
}

void SelectClones(WVGDoc& document) {
  const Version& version = document.version();
  document::Nodes clones;
  for (const NodeId master : document.selection().ids())
    for (const NodeId id : clonesToSelect(version, master)) clones.push_back(document.handle(id));
  selection::choose(document, clones);
}

/// What any of the selected clones keeps for itself.
document::OwnOfClone ownOfSelection(const WVGDoc& document) {
  const Version& version = document.version();
  document::OwnOfClone any;
  for (const NodeId id : clonesIn(version, document.selection().ids())) {
    const document::OwnOfClone& own = version.find(id)->details->links.own;
    any.fill |= own.fill;
    any.outline |= own.outline;
    any.shape |= own.shape || lacksMembers(version, id);
    any.transformation |= own.transformation;
    any.colourMask |= own.colourMask;
  }
  return any;
}

void RunCloneRevertDialog(WVGDoc& document) {
  if (const auto parts = ChooseCloneParts(ownOfSelection(document))) {
    tools::report(LogCloneRevertToMaster(document, *parts));
  }
}

template <bool (*test)(const Version&, const Node&)>
void updateWithAny(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(selection::any(document, test));
}

}  // namespace

void addCloneCommands(DocumentCommands& map) {
  map.command(cmd::clone, &cloneObjects)
      .command(cmd::selectOriginal, &SelectCloneMasters)
      .update(cmd::selectOriginal, &updateWithAny<hasMasterInReach>)
      .command(cmd::selectClones, &SelectClones)
      .update(cmd::selectClones, &updateWithAny<canSelectClones>)
      .command(cmd::revertToOriginal, &RunCloneRevertDialog)
      .update(cmd::revertToOriginal, &updateWithAny<isClone>);
}
