#include "module/animation/AnimationCommands.h"

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/operations/Arranging.h"
#include "document/operations/text/TextLog.h"
#include "document/snapping/ObjectPoints.h"
#include "effects/blend/KeyFrames.h"
#include "module/animation/FrameDialogs.h"
#include "module/app/WVGApp.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/SelectionTests.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/DockerEvents.h"
#include "names/commands.h"
#include "names/texts/animation.h"

using document::Node;
using document::PathType;
using document::TreeNodeType;
using document::Version;

namespace {

/// The frame in which an object is seen last.
int endOf(const Version& version, const Node& node) {
  const auto sequence = sequenceOf(version, node);
  return sequence.empty() ? spanOf(version, node).last : spanOfSequence(version, sequence).last;
}

bool isContour(const Version& version, const Node& node) {
  return effectFor(version, node, PathType::contour) != document::noNode;
}

bool isFreeGroup(const Version& version, const Node& node) {
  return node.treeNodeType == TreeNodeType::group && !isKeyFrame(version, node);
}

bool isFreeText(const Version& version, const Node& node) {
  // One that effects are made from, or that is a key frame, can't be taken apart.
  return node.pathType == PathType::artisticText && !document::isPartOfDimension(version, node) &&
         (!node.details || node.details->links.followers.empty());
}

bool isBlendAsWhole(const Version& version, const Node& node) {
  const Node* const blend = version.find(effectFor(version, node, PathType::blend));
  return blend && !isKeyFrameBlend(version, *blend);
}

void setLooping(WVGDoc& document) {
  tools::report(AnimationSetSelectionLooping(document, !isSelectionLooping(document)));
}

template <Result (*log)(const document::Subject&)>
void makeSequence(WVGDoc& document) {
  restartBaseState();
  tools::report(log(document));
}

template <SequenceKind kind>
void updateSequence(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(!document.IsAnimationPlaying() && IsValidSequenceSelection(document, kind));
}

bool canCreateFramesBetween(const WVGDoc& document) {
  return selection::any(document, [](const Version& version, const Node& node) {
    return isFree(version, node, document::toChange) && sequenceOf(version, node).empty() &&
           effects::canInsertKeyFrame(version, node, endOf(version, node));
  });
}

bool hasFramesBetween(const WVGDoc& drawing) {
  constexpr std::size_t most = 3;
  return drawing.selection().size() <= most && selection::any(drawing, &document::isKeyFrameBlend);
}

bool isTimelineOpen() {
  const CMainFrame* const frame = g_pVGApp->mainFrame();
  return frame && frame->dockerWindow(dockerIds::animation);
}

void updateWithTimeline(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(!document.IsAnimationPlaying() && isTimelineOpen());
}

void insertKeyFrame(WVGDoc& document) {
  const Result inserted = document.selection().isEmpty()
                              ? Result::failure(texts::animationNothingSelected)
                              : AnimationInsertKeyFrame(document, 0);
  // What is missing is found there.
  if (!inserted && !isTimelineOpen())
    g_pVGApp->mainFrame()->SendMessage(WM_COMMAND, cmd::animationTimeline);
  tools::report(inserted);
}

}  // namespace

Result AnimationInsertKeyFrame(WVGDoc& document, int mode) {
  const Node* const first = document.version().find(document.selection().first());
  const int frame =
      mode == 1 && first ? endOf(document.version(), *first) : document.GetActiveFrame();
  return LogKeyFrameInsert(document, frame, mode == 1).result();
}

Result AnimationDeleteKeyFrame(WVGDoc& document, int mode) {
  if (mode == 1) return LogKeyFrameDelete(document, true);
  // Of an object that is selected with all its key frames, the one that the user sees is meant.
  document::Nodes seen;
  for (const document::NodeId id : document.selection().ids()) {
    const Node* const node = document.version().find(id);
    if (node && isKeyFrame(document.version(), *node) &&
        isFree(document.version(), *node, document::toSee))
      seen.push_back(document.handle(id));
  }
  // Dimensions and callouts follow the key frames of their objects. Without one they would go.
  const auto isLine = [&](const WNodeHandle& each) {
    return isTiedLine(*document.version().find(each.GetStaticID()));
  };
  if (!std::ranges::all_of(seen, isLine)) std::erase_if(seen, isLine);
  const Result deleted = LogKeyFrameDelete({document, seen});
  if (deleted) document.TreeMgr()->restore(document.selection());
  return deleted;
}

Result AnimationSetSelectionLooping(WVGDoc& document, bool isLooping) {
  return LogObjectTimeLineLoop(document, isLooping);
}

bool isSelectionLooping(const WVGDoc& document) {
  return selection::any(document, [](const Version&, const Node& node) {
    const auto timeLine = timeLineOf(node);
    return timeLine && timeLine->loop;
  });
}

Result LogTextToAnimationSequence(WVGDoc& document) {
  return document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(document::Operation::sequenceFromGroup);
    // Lines first, then words, then letters.
    if (const auto lines = LogTextBreakApart(document); !lines) return lines.result();
    while (LogTextBreakApart(document)) continue;
    if (const auto group = LogGroup(document); !group) return group.result();
    return LogAnimationSequenceFromGroup(document);
  });
}

bool IsValidSequenceSelection(const WVGDoc& document, SequenceKind kind) {
  switch (kind) {
    case SequenceKind::blend:
      return selection::all(document, &isBlendAsWhole);
    case SequenceKind::contour:
      return selection::all(document, &isContour);
    case SequenceKind::group:
      return selection::all(document, &isFreeGroup);
    case SequenceKind::text:
      return selection::all(document, &isFreeText);
  }
  return false;
}

void addAnimationCommands(DocumentCommands& map) {
  map.command(cmd::insertKeyFrame, &insertKeyFrame)
      .command(cmd::createInBetweenFrames,
               [](WVGDoc& document) { tools::report(AnimationInsertKeyFrame(document, 1)); })
      .command(cmd::deleteKeyFrame,
               [](WVGDoc& document) { tools::report(AnimationDeleteKeyFrame(document, 0)); })
      .command(cmd::removeInBetweenFrames,
               [](WVGDoc& document) { tools::report(AnimationDeleteKeyFrame(document, 1)); })
      .command(cmd::sequenceFromBlend, &makeSequence<LogAnimationSequenceFromBlend>)
      .command(cmd::sequenceFromContour, &makeSequence<LogAnimationSequenceFromContour>)
      .command(cmd::sequenceFromGroup, &makeSequence<LogAnimationSequenceFromGroup>)
      .command(cmd::sequenceFromText,
               [](WVGDoc& document) {
                 restartBaseState();
                 tools::report(LogTextToAnimationSequence(document));
               })
      .command(cmd::loopSequence, &setLooping)
      .command(cmd::insertFrames, [](WVGDoc&) { WInsertFrameDialog().DoModal(); })
      .command(cmd::deleteFrames, [](WVGDoc&) { WDeleteFrameDialog().DoModal(); })
      .command(cmd::labelFrame, [](WVGDoc&) { WLabelFrameDialog().DoModal(); });
  map.update(cmd::insertKeyFrame,
             [](WVGDoc& document, CCmdUI& ui) {
               // Where there is no place for one, the command says what is missing.
               ui.Enable(!document.IsAnimationPlaying());
             })
      .update(cmd::deleteKeyFrame,
              [](WVGDoc& document, CCmdUI& ui) {
                ui.Enable(!document.IsAnimationPlaying() &&
                          document.GetSelectionInfo().CanDeleteKeyFrame());
              })
      .update(cmd::createInBetweenFrames,
              [](WVGDoc& document, CCmdUI& ui) {
                ui.Enable(!document.IsAnimationPlaying() && canCreateFramesBetween(document));
              })
      .update(cmd::removeInBetweenFrames,
              [](WVGDoc& document, CCmdUI& ui) {
                ui.Enable(!document.IsAnimationPlaying() && hasFramesBetween(document));
              })
      .update(cmd::sequenceFromBlend, &updateSequence<SequenceKind::blend>)
      .update(cmd::sequenceFromContour, &updateSequence<SequenceKind::contour>)
      .update(cmd::sequenceFromGroup, &updateSequence<SequenceKind::group>)
      .update(cmd::sequenceFromText, &updateSequence<SequenceKind::text>)
      .update(cmd::loopSequence, [](WVGDoc& document, CCmdUI& ui) {
        ui.Enable(!document.selection().isEmpty() && !document.IsAnimationPlaying());
        ui.SetCheck(isSelectionLooping(document));
      });
  for (const UINT command : {cmd::insertFrames, cmd::deleteFrames, cmd::labelFrame})
    map.update(command, &updateWithTimeline);
}
