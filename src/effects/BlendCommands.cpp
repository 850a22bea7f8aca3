// Blends on paths, and in parts.

#include "document/KeyFrames.h"
#include "effects/blend/Blend.h"
#include "module/docview/CommandSteps.h"
#include "module/effects/Effects.h"
#include "module/states/TargetPicking.h"
#include "names/commands.h"
#include "names/texts/prompts.h"

namespace {

using document::LinkRole;
using document::Node;
using document::NodeId;

/// The only one that the selection shows or controls; null for none.
const Node* selectedBlend(const WVGDoc& document) {
  const document::Version& version = document.version();
  return version.find(
      effectMeantBy(version, document::selectedNow(document), document::PathType::blend));
}

Result changePath(WVGDoc& document, const WNodeHandle& path) {
  const Node* blend = selectedBlend(document);
  if (!blend) return {};
  return LogBlend({document, {document.handle(*blend)}},
                  {.path = path, .leavesPath = !path, .bringsEnds = true})
      .result();
}

/// Steps lie in their order in the group.
WNodeHandle middleStep(const WVGDoc& document) {
  const Node* blend = selectedBlend(document);
  const std::size_t steps = blend ? blend->children.size() : 0;
  return steps < 3 ? WNodeHandle() : document.handle(blend->children.at(steps / 2));
}

bool isBetweenBlends(const WVGDoc& document) {
  const document::Version& version = document.version();
  const Node* object = document.GetSelectionInfo().single();
  bool starts = false, ends = false;
  for (const NodeId id : object ? effectsOn(version, *object) : std::vector<NodeId>()) {
    const Node& group = *version.find(id);
    if (group.pathType != document::PathType::blend) continue;
    starts |= group.details->links.find(LinkRole::start) == object->id;
    ends |= group.details->links.find(LinkRole::end) == object->id;
  }
  return starts && ends;
}

}  // namespace

void addBlendPathPicking() {
  addTargetCommand(cmd::blendOnPath, &changePath, texts::promptBlendPath);
}

void addBlendCommands(DocumentCommands& map) {
  map.update(cmd::blendOnPath,
             [](WVGDoc& document, CCmdUI& ui) { ui.Enable(selectedBlend(document)); })
      .command(cmd::blendOffPath, [](WVGDoc& document) { tools::report(changePath(document, {})); })
      .update(cmd::blendOffPath,
              [](WVGDoc& document, CCmdUI& ui) {
                const Node* blend = selectedBlend(document);
                ui.Enable(blend && blend->details->links.find(LinkRole::path) != document::noNode);
              })
      .command(
          cmd::splitBlend,
          [](WVGDoc& document) { tools::report(LogBlendSplit(document, middleStep(document))); })
      .update(cmd::splitBlend,
              [](WVGDoc& document, CCmdUI& ui) { ui.Enable(bool(middleStep(document))); })
      .command(cmd::fuseBlends,
               [](WVGDoc& document) {
                 tools::report(LogBlendFuse(document, document.TreeMgr()->FirstSelected()));
               })
      .update(cmd::fuseBlends,
              [](WVGDoc& document, CCmdUI& ui) { ui.Enable(isBetweenBlends(document)); });
}
