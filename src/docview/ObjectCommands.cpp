// Objects that are joined, parted and turned into others.

#include "module/docview/ObjectCommands.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/Clones.h"
#include "document/KeyFrames.h"
#include "document/NodeIds.h"
#include "document/OneStep.h"
#include "document/PictureLinks.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/Arranging.h"
#include "document/operations/Bitmaps.h"
#include "document/operations/Containers.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Separating.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/Shaping.h"
#include "document/operations/text/TextLog.h"
#include "filters/CutTexts.h"
#include "geometry/Subpaths.h"
#include "module/app/WVGApp.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/files/Losses.h"
#include "module/selection/NodeTests.h"
#include "module/selection/ObjectDescription.h"
#include "names/commands.h"
#include "names/texts/frame.h"
#include "panels/WCuiGetProfileDialog.h"
#include "raster/Image.h"
#include "text/Layout.h"
#include "tools/base/Creation.h"

namespace {

using document::Node;
using document::NodeId;
using document::PathType;
using document::Version;

// The version is not needed here, but the tests share one signature so that selection::all and
// selection::any can take any of them.
bool isFramedText(const Version&, const Node& node) {
  return node.pathType == PathType::paragraphText;
}

// Text with links is tied to something else, such as a path or a master, and does not count as
// loose.
bool isLooseText(const Version&, const Node& node) {
  return node.pathType == PathType::artisticText && node.details->links.isEmpty();
}

// The frames include the node itself, so a text in a single frame gives 1 and is not linked.
bool isLinkedFrame(const Version& version, const Node& node) {
  return isFramedText(version, node) && framesOf(version, node).size() > 1;
}

// The path is tested before it is read. One subpath is a whole already, so at least two are needed
// for something to part.
bool hasSeveralSubpaths(const Version&, const Node& node) {
  return (node.pathType == PathType::curve || node.pathType == PathType::bitmap) && node.path &&
         subpathsOf(*node.path).size() > 1;
}

void breakApart(WVGDoc& document) {
  // Puts the tool back to its base state before the objects it may be working on are replaced.
  restartBaseState();
  tools::report(breakObjectsApart(document).result());
}

bool CanBreakApartSelection(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  const Node* const single = info.single();
  // Wants exactly one object. Several selected objects can still enable the command through the
  // other two tests in updateBreakApart.
  if (!single || info.GetNumSelected() != 1 || info.IsFirstSelectedControlLink()) return false;
  // Texts have rules of their own: a clone, a text fitted to a path or the text of a dimension
  // depends on something else and is turned down here.
  if (isText(*single)) {
    return !selection::isClone(*single) && !selection::isFittedText(*single) &&
           !info.IsDimensionTextSelected() && canBreakTextApart(info.GetFirstSelected());
  }
  return !info.IsSingleObjectInGroup() && hasSeveralSubpaths(document.version(), *single);
}

/// A master parts from its clones when one of them is selected, too.
bool CanSeparateSelection(const WVGDoc& document) {
  return document.GetSelectionInfo().HasSelection() &&
         selection::any(document, document::isSeparableAlone);
}

void updateBreakApart(WVGDoc& document, CCmdUI& ui) {
  // The three conditions stand for the ways that breakObjectsApart can go; a new way there needs a
  // test here, or the command stays grey.
  ui.Enable(CanBreakApartSelection(document) || CanSeparateSelection(document) ||
            selection::all(document, isLinkedFrame));
  if (ui.isEnabled())
    ui.SetText(filled(loadString(texts::breakApartKind), {GetSelectionDescriptionText(document)}));
}

/// Groups that hold nothing but such, in groups of their own or not.
bool isGroupOfTexts(const Version& version, const Node& node) {
  // An empty group has to be excluded by hand, since all_of holds for nothing at all.
  if (node.treeNodeType != document::TreeNodeType::group || node.children.size() == 0) return false;
  // A single text with links, or any other kind of object, at whatever depth, makes the whole
  // group fail, and it then stays together.
  return std::ranges::all_of(everythingIn(version, {node.id}), [](const Node* member) {
    return isText(*member) ? member->details->links.isEmpty()
                           : member->treeNodeType == document::TreeNodeType::group;
  });
}

/// What holds for nothing but texts is of no use to their curves.
Result ungroupTexts(WVGDoc& document, std::vector<NodeId>& objects) {
  // Each pass opens one level, and the list is changed in place for the caller. Take group 1 with
  // text 2 and group 3, which holds text 4: the first pass leaves 2 and 3, the second 2 and 4, and
  // the third finds no group and returns.
  for (;;) {
    // Held by value and taken anew in each pass, because LogUngroup changes the document and the
    // next pass must see the members in their new places.
    const Version version = document.latest();
    std::vector<NodeId> parted;
    document::Nodes groups;
    for (const NodeId id : objects) {
      const Node& node = *version.find(id);
      if (!isGroupOfTexts(version, node)) {
        parted.push_back(id);
        continue;
      }
      groups.push_back(document.handle(id));
      version.forEachChild(node, [&](const Node& member) { parted.push_back(member.id); });
    }
    if (groups.empty()) return {};
    if (const auto done = LogUngroup({document, groups}); !done) return done.result();
    // Replaced just after the step has succeeded, so that a failure leaves the caller's list as it
    // was in this pass.
    objects = std::move(parted);
  }
}

/// Clones of texts in many colours, which would go on following their masters.
Result separateColouredClones(WVGDoc& document, const std::vector<NodeId>& objects) {
  const Version& version = document.version();
  document::Nodes clones;
  for (const NodeId id : objects) {
    // Looks at the listed objects themselves, not into groups, so texts that were grouped have to
    // be ungrouped before this is called.
    const Node& node = *version.find(id);
    if (isText(node) && masterOf(node) != document::noNode &&
        hasSeveralColours(document.handle(id)))
      clones.push_back(document.handle(id));
  }
  // With no such clones there is nothing to separate, and that counts as success.
  return clones.empty() ? Result() : LogSeparateLink({document, clones}).result();
}

}  // namespace

Outcome<document::Nodes> combineObjects(const document::Subject& objects) {
  const Version& version = objects.document().version();
  const std::vector<NodeId> ids = selection::idsOf(objects);
  // The texts must all be of one kind. A framed text together with a loose one, or a text with a
  // curve, goes to LogCombine instead.
  const bool areTexts =
      selection::all(version, ids, isFramedText) || selection::all(version, ids, isLooseText);
  return areTexts ? LogTextCombine(objects) : LogCombine(objects);
}

Outcome<document::Nodes> breakObjectsApart(const document::Subject& objects) {
  const Version& version = objects.document().version();
  const std::vector<NodeId> ids = selection::idsOf(objects);
  // The order of the tests decides what happens to a mixed selection. Linked frames go first, but
  // just when all objects are such; next, one separable object is enough; then comes one with
  // several subpaths; the rest is treated as text. A separable object with a curve of two subpaths
  // therefore ends in LogSeparateLink, and the curve is not broken apart in the same call.
  if (selection::all(version, ids, isLinkedFrame)) {
    if (Result separated = LogTextSeparateFrames(objects); !separated) return separated;
    // The frames remain the same objects, so their old ids are the result.
    return objects.document().handles(ids);
  }
  if (selection::any(version, ids, document::isSeparableAlone)) return LogSeparateLink(objects);
  return selection::any(version, ids, hasSeveralSubpaths) ? LogBreakApart(objects)
                                                          : LogTextBreakApart(objects);
}

Outcome<document::Nodes> convertObjectsToCurves(const document::Subject& objects) {
  // Casting to a reference throws if the document is of another type, so this works for subjects
  // of a WVGDoc alone.
  WVGDoc& document = dynamic_cast<WVGDoc&>(objects.document());
  document::Nodes curves;
  const Result done = document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(document::Operation::convertToCurves);
    // Only now: a text that was begun without letters is gone when a step begins.
    const Version version = document.latest();
    // Starts with the objects given and grows by the other frames of their texts, since a text
    // that runs through several frames is converted as a whole. With frames 5, 6 and 7 linked and
    // 5 and 6 selected, the list becomes 5, 6, 7: the count keeps frames already listed from being
    // added twice.
    std::vector<NodeId> all = selection::idsOf(objects);
    for (const NodeId id : selection::idsOf(objects)) {
      const Node& text = *version.find(id);
      if (!isFramedText(version, text)) continue;
      std::ranges::copy_if(framesOf(version, text), std::back_inserter(all),
                           [&](NodeId frame) { return std::ranges::count(all, frame) == 0; });
    }
    // Ungrouping must come first: separateColouredClones does not look inside groups and would
    // miss the clones in them.
    if (Result parted = ungroupTexts(document, all); !parted) return parted;
    if (Result parted = separateColouredClones(document, all); !parted) return parted;
    const auto made = LogConvertToCurves({document, document.handles(all)});
    if (!made) return made.result();
    curves = *made;
    // The selection moves to the curves just when the subject was the selection. A caller that
    // passes other objects keeps what was selected.
    if (objects.isSelection())
      document.TreeMgr()->restore(document::Selection(document::idsOf(curves)));
    return Result();
  });
  // After a failure the curves gathered so far are of no use, as the step that made them has not
  // been kept.
  if (!done) return done;
  return curves;
}

namespace {

/// Words that have no room in their frames have no curves either: the user reads which would go.
void convertToCurves(WVGDoc& document) {
  const Version version = document.latest();
  std::vector<NodeId> frames;
  // Looks inside groups as well. The last frame of the chain stands for the text, because words
  // that fit in no frame are lost after it.
  for (const Node* const text : everythingIn(version, document.selection().ids()))
    if (isFramedText(version, *text) && text->details->layout->overflows())
      frames.push_back(framesOf(version, *text).back());
  // Nothing overflows in most drawings, and then the outgoing version with its search for cut
  // texts is not made at all.
  const auto cut = frames.empty() ? std::vector<filters::CutText>()
                                  : filters::cutTextsOf(filters::Outgoing::made(version).with(
                                        {.objects = std::move(frames)}));
  // The conversion runs after the user has accepted what would be lost; otherwise the document is
  // not touched.
  if (acceptLosses(filters::describe(cut))) produce<convertObjectsToCurves>(document);
}

/// What is tied to the selected objects stays as it looks now: their clones, and the dimensions
/// that measure them.
void separateAndDelete(WVGDoc& document) {
  // Held by value, so that the nodes found in it stay valid while the loop runs.
  const Version version = document.latest();
  document::Nodes tied;
  const std::vector<NodeId> selected = document::selectedNow(document);
  for (const NodeId id : selected) {
    const Node& node = *version.find(id);
    if (!node.details) continue;
    for (const NodeId follower : node.details->links.followers) {
      // A follower that is selected too will be deleted with the rest, so it need not be parted
      // first. Of the others, those that cannot be separated are left to LogObjectDelete.
      const bool isOther = !document.selection().contains(follower);
      if (isOther && document::isSeparable(version, *version.find(follower))) {
        tied.push_back(document.handle(follower));
      }
    }
  }
  // Separating comes before deleting, because the followers take their looks from objects that
  // must still be there. Both make one step, named after the deletion, and if the separation fails
  // nothing is deleted.
  tools::report(document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(document::Operation::deleteObjects);
    if (!tied.empty()) {
      if (const auto apart = LogSeparateLink({document, tied}); !apart) return apart.result();
    }
    // Deletes what was selected at the start, not the followers that have just been parted.
    return LogObjectDelete({document, document.handles(selected)});
  }));
}

// Pictures.

void convertByProfile(WVGDoc& document) {
  WCuiGetProfileDialog dialog(g_pVGApp->GetAppColorInfo());
  if (dialog.DoModal() == IDOK)
    tools::report(LogConvertByICCProfile(document, dialog.file().string()));
}

void updateConvertByProfile(WVGDoc& document, CCmdUI& ui) {
  const Node* single = document.GetSelectionInfo().single();
  // The tests depend on their order: the image is read after hasOwnPixels has held. Pictures of
  // any kind but RGB leave the command grey.
  ui.Enable(single && hasOwnPixels(*single) &&
            single->details->image->kind() == raster::Kind::rgb &&
            isFree(document.version(), *single, document::toChange));
}

void updateCrop(WVGDoc& document, CCmdUI& ui) {
  const Node* single = document.GetSelectionInfo().single();
  ui.Enable(single && canBeCropped(*single) &&
            isFree(document.version(), *single, document::toChange));
}

void updateCloseCurve(WVGDoc& document, CCmdUI& ui) {
  const Node* const single = document.GetSelectionInfo().single();
  // One open subpath is enough, even if the others are closed already. The path is tested before
  // it is read.
  ui.Enable(single && single->pathType == PathType::curve && single->path &&
            geometry::hasOpenSubpath(*single->path) &&
            isFree(document.version(), *single, document::toChange));
}

// Containers.

/// The selected one, or the one that the selection lies in.
WNodeHandle meantContainer(const WVGDoc& document) {
  const Version& version = document.version();
  // Taken through selectedNow; an empty list gives an empty handle, which callers must test before
  // they look the container up.
  const std::vector<NodeId> selected = document::selectedNow(document);
  if (selected.empty()) return {};
  const Node* first = version.find(selected.front());
  // A filled container selected alone means itself, even if it lies in another one. With several
  // objects selected, the container around the first is meant, and the others are not compared
  // with it.
  const bool isSelected = selected.size() == 1 && contentsOf(version, *first);
  const Node* container = isSelected ? first : containerOf(version, *first);
  // A rollover is nothing without its pictures.
  const bool isFrame = container && shownStateOf(*container) == document::MouseState::none;
  return isFrame ? document.handle(*container) : WNodeHandle();
}

void toggleAutoTransform(WVGDoc& document) {
  const WNodeHandle container = meantContainer(document);
  // Reads the present state and sets the opposite. updateAutoTransform disables the command where
  // no container is meant.
  tools::report(setContentsFollow({document, {container}}, !contentsFollow(container)));
}

void updateAutoTransform(WVGDoc& document, CCmdUI& ui) {
  const WNodeHandle container = meantContainer(document);
  const Version& version = document.version();
  // The handle is tested before the lookup, so that an empty one disables the command and is never
  // dereferenced.
  ui.Enable(container &&
            isFree(version, *version.find(container.GetStaticID()), document::toChange));
  ui.SetCheck(contentsFollow(container));
}

}  // namespace

void addObjectCommands(DocumentCommands& map) {
  // separateLinks leads to separateAndDelete and so ends with the selected objects gone, while
  // breakApart separates and keeps them. combine and convertToCurves get no updater in this table.
  map.command(cmd::combine, &produce<combineObjects>)
      .command(cmd::breakApart, &breakApart)
      .update(cmd::breakApart, &updateBreakApart)
      .command(cmd::separateLinks, &separateAndDelete)
      .update(cmd::separateLinks, &updateWithObjects<1>)
      .command(cmd::convertToCurves, &convertToCurves)
      .command(cmd::outlineToObject, &operate<LogOutlineToObject>)
      .update(cmd::outlineToObject, &updateWithObjects<1>)
      .command(cmd::closeCurve, &operate<LogCurveClose>)
      .update(cmd::closeCurve, &updateCloseCurve);
  map.command(cmd::cropBitmap, &operate<LogBitmapCrop>)
      .update(cmd::cropBitmap, &updateCrop)
      .command(cmd::convertByProfile, &convertByProfile)
      .update(cmd::convertByProfile, &updateConvertByProfile)
      .command(cmd::moveContentsWithContainer, &toggleAutoTransform)
      .update(cmd::moveContentsWithContainer, &updateAutoTransform);
}
