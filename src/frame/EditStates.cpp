// When the commands that edit and arrange objects and pages make sense. None of the tests changes
// anything, and none looks at more than what the selection has found out already.

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/TUSR.h"
#include "module/docview/DocumentCommands.h"
#include "module/frame/CommandGates.h"
#include "names/commands.h"
#include "names/texts/commands.h"

namespace {

using document::Node;
using document::Operation;
using document::PathType;
using selection::Trait;

/// Whether there is anything beside the selected objects that they could pass.
bool hasOtherObjects(const WVGDoc& document) {
  // Compares the number of objects on the layers of the active page and the master page with the
  // number selected. With three objects in all, two selected leave one to pass (3 > 2), while
  // three selected leave none.
  const document::Version& version = document.version();
  const WSelectionInfo& info = document.GetSelectionInfo();
  // The count below covers only what lies directly on layers, so it can't answer for the contents
  // of a container.
  if (info.IsEditingContainerContents()) return true;
  std::size_t count = 0;
  const auto countOn = [&](const Node& layer) {
    // The first object speaks for its layer: if it is a guideline, the whole layer is left out of
    // the count.
    const Node* first = version.find(layer.children.front());
    if (first && first->pathType != PathType::guideline) count += layer.children.size();
  };
  version.forEachChild(*version.find(version.data().activePage), countOn);
  version.forEachChild(version.masterPage(), countOn);
  std::size_t own = info.GetNumSelected();
  // An effect stays with what it is made from.
  if (const Node* single = info.single()) {
    // An object with one effect on it gives a count of 2 but only one selected. Adding the effect
    // makes own 2 as well, so the pair has nothing to pass. For a selected effect group its
    // controls are added instead.
    own += isEffectGroup(*single) ? controlsOf(*single).size() : effectsOn(version, *single).size();
  }
  return count > own;
}

bool canBeMoved(const WSelectionInfo& info) {
  return info.GetNumSelected() > 0 && !info.AreContentsSelected();
}

/// Not a member of a group, which can be no more than changed where it is.
bool standsAlone(const WSelectionInfo& info) {
  return canBeMoved(info) && !info.IsSingleObjectInGroup();
}

bool canChangeOrder(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // A member of a group is let through without counting, since hasOtherObjects() sees only the
  // direct children of layers and not the neighbours within a group.
  return canBeMoved(info) && (info.IsSingleObjectInGroup() || hasOtherObjects(document));
}

bool canPassPicked(const WVGDoc& document) {
  // Unlike canChangeOrder(), this refuses a member of a group, because passing an object picked
  // elsewhere would take it out of its group.
  return standsAlone(document.GetSelectionInfo()) && hasOtherObjects(document);
}

bool canReverse(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  if (!canBeMoved(info)) return false;
  // Several objects can swap places among themselves. A single one has to be a group, whose
  // members are then reversed, but not a link group or a container.
  return info.GetNumSelected() > 1 ||
         (info.HasGroup() && !info.facts().has(Trait::linkGroup, Trait::container));
}

/// A free text without a letter would be nothing that anybody sees.
bool isEmptyText(const WSelectionInfo& info) {
  return info.single() && info.HasArtisticText() && countOfLetters(info.GetFirstSelected()) == 0;
}

/// The parts of a dimension or an effect are made with it, and go with it.
bool canDelete(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // The two answers must match. An ordinary object gives false for both and a member that may go
  // gives true for both; a member that has to stay gives true and false, and is refused.
  return info.IsEditingText() || (canBeMoved(info) && info.IsSingleObjectInGroup() ==
                                                          info.IsSingleGroupedObjectDeleteable());
}

bool canCopy(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // canDelete() says yes while text is edited, so that case has to be ruled out here first.
  return !info.IsEditingText() && canDelete(document) &&
         !(info.single() && info.HasConnectorLinkGroup());
}

bool canDuplicate(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // Adds to canCopy() that the object is no member of a group and no empty text.
  return canCopy(document) && standsAlone(info) && !isEmptyText(info);
}

bool canClone(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // Each of these conditions concerns the whole selection, so one unsuitable object turns cloning
  // off for all.
  return standsAlone(info) && info.AllPassObjectTest() && !info.HasForeignObject() &&
         !isEmptyText(info) && !info.IsSymbolSelection() &&
         !info.facts().has(Trait::fittedText, Trait::tiedConnector, PathType::embedded,
                           PathType::guideline);
}

bool canCopyProperties(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // A single object needs another one to take properties from: a neighbour in its group or
  // something else on the page. With two or more selected nothing has to be counted.
  return info.GetNumSelected() > 0 &&
         (info.GetNumSelected() > 1 || info.IsSingleObjectInGroup() || hasOtherObjects(document));
}

bool canGroup(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // One object alone makes no group, and a guideline, internet object or foreign object among the
  // others prevents it.
  return standsAlone(info) && info.GetNumSelected() > 1 && !info.HasGuideline() &&
         !info.HasInternetObject() && !info.HasForeignObject();
}

bool canUngroup(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // Does not ask for standsAlone(), so a group inside another group can be ungrouped where it is.
  return info.GetNumSelected() > 0 && info.HasUngroupableGroup();
}

/// Its words go on in other frames.
bool isInChain(const WVGDoc& document, document::NodeId text) {
  // Nothing is checked on the way to the layout, so the id must belong to a text. canCombine()
  // makes sure of that by asking only after areAll() has found nothing but texts.
  return document.version().find(text)->details->layout->frames().size() > 1;
}

bool canCombine(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  const selection::Facts& facts = info.facts();
  if (info.GetNumSelected() < 2 || facts.has(Trait::controlLink, Trait::fittedText)) return false;
  // Texts combine only with their own kind. Two artistic texts are judged here; an artistic and a
  // paragraph text together fail both tests, go on to the last return and are refused there.
  if (facts.areAll(PathType::artisticText) || facts.areAll(PathType::paragraphText)) {
    // A clone, or a text that runs through several frames, keeps the whole selection from being
    // combined.
    return !facts.has(Trait::clone) &&
           std::ranges::none_of(document.selection().ids(),
                                [&](document::NodeId id) { return isInChain(document, id); });
  }
  return !info.HasArtisticOrParagraphText() && !info.HasInternetObject() &&
         !info.HasForeignObject() &&
         !facts.has(Trait::group, Trait::linkGroup, PathType::embedded, PathType::bitmap,
                    PathType::guideline);
}

bool CanConvertSelectionToCurves(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // What bends a curve can be given up for its result.
  const Node* const single = info.single();
  // Comes before the list of types, as a plain curve is not in that list and would be refused
  // although it has something to convert.
  if (single && single->details && single->details->bends) return true;
  // Effects become groups of what they show.
  constexpr PathType convertible[] = {
      PathType::rectangle,      PathType::ellipse, PathType::polygon,      PathType::liveShape,
      PathType::mesh,           PathType::blend,   PathType::artisticText, PathType::paragraphText,
      PathType::extrude,        PathType::contour, PathType::bevel,        PathType::artisticMedia,
      PathType::componentEffect};
  // One convertible object is enough, also inside a group, so a curve selected together with a
  // rectangle still enables the command.
  return info.GetNumSelected() > 0 && std::ranges::any_of(convertible, [&](PathType type) {
           return info.facts().has(type) || info.facts().hasInGroup(type);
         });
}

// Pages.

bool canGoToPage(const WVGDoc& document) {
  const WPrefsDoc& preferences = document.version().preferences();
  // Two facing pages that begin on the left are in sight together, so there is no other page to go
  // to. With three pages, or with two that don't face each other, the command stays enabled.
  const bool areAllShown = document.version().pages().size() == 2 && preferences.GetFacingPages() &&
                           preferences.GetLeftPageFirst();
  return document.version().pages().size() > 1 && !areAllShown &&
         !document.GetSelectionInfo().IsEditingContainerContents();
}

// Repeating.

/// The commands by which operations are started, by these.
constexpr std::pair<Operation, UINT> commandsOfOperations[] = {
    {Operation::paste, cmd::paste},
    {Operation::deleteObjects, cmd::deleteSelection},
    {Operation::duplicate, cmd::duplicate},
    {Operation::clone, cmd::clone},
    {Operation::copyProperties, cmd::copyProperties},
    {Operation::clearTransformations, cmd::clearTransformations},
    {Operation::toFront, cmd::toFront},
    {Operation::toBack, cmd::toBack},
    {Operation::forwardOne, cmd::raise},
    {Operation::backOne, cmd::lower},
    {Operation::reverseOrder, cmd::reverseOrder},
    {Operation::group, cmd::groupObjects},
    {Operation::ungroup, cmd::ungroup},
    {Operation::combine, cmd::combine},
    {Operation::breakApart, cmd::breakApart},
    {Operation::separate, cmd::breakApart},
    {Operation::convertToCurves, cmd::convertToCurves},
    {Operation::putInFront, cmd::inFrontOfObject},
    {Operation::putBehind, cmd::behindObject},
    {Operation::ungroupAll, cmd::ungroupAll},
    {Operation::outlineToObject, cmd::outlineToObject},
    // Their own commands open a panel that asks for a second object.
    {Operation::weld, cmd::trimHiddenPartsAtOnce},
    {Operation::intersect, cmd::trimHiddenPartsAtOnce},
    {Operation::trim, cmd::trimHiddenPartsAtOnce},
    {Operation::trimHidden, cmd::trimHiddenPartsAtOnce},
    {Operation::trimFront, cmd::trimFrontObjectAtOnce},
    {Operation::trimBack, cmd::trimBackObjectAtOnce},
};

/// 0 for an operation that can be repeated on anything.
UINT commandOf(Operation operation) {
  // The value 0 can stand for "no command" only as long as no row of the table uses it as a
  // number.
  const auto row =
      std::ranges::find(commandsOfOperations, operation, &std::pair<Operation, UINT>::first);
  return row == std::end(commandsOfOperations) ? 0 : row->second;
}

void updateRepeat(WVGDoc& document, CCmdUI& ui) {
  const CTransactionMgr& history = *document.GetTransactionMgr();
  const WSelectionInfo& selected = document.GetSelectionInfo();
  // May be empty. Testing it first in isPossible guards the comparison with lens and the later
  // dereference.
  const std::optional<Operation> operation = history.CanRepeatTransaction();
  // Transparencies are lenses, too.
  const bool isPossible = operation && selected.GetNumSelected() > 0 &&
                          (operation != Operation::lens || selected.IsValidForTransparency());
  const UINT command = isPossible ? commandOf(*operation) : 0;
  // Repeating is possible when the command itself would be. After combining, with one object now
  // selected, canCombine() fails and repeating is off too. An operation without a row needs only a
  // selection.
  ui.Enable(isPossible && (command == 0 || CmdUIEnabled(document, command)));
  // The text names the operation, so it is filled in only when there is one that can be repeated.
  if (ui.isEnabled())
    ui.SetText(filled(loadString(texts::historyRepeat), {history.GetRepeatName()}));
}

struct Rule {
  // The list only refers to its numbers. They last here because the table is static; a Rule built
  // in a function and handed out would be left without them.
  std::initializer_list<UINT> commands;
  bool (*makesSense)(const WVGDoc&);
};

const Rule rules[] = {
    {{cmd::cut, cmd::copy}, &canCopy},
    {{cmd::deleteSelection}, &canDelete},
    {{cmd::duplicate}, &canDuplicate},
    {{cmd::clone}, &canClone},
    {{cmd::copyProperties}, &canCopyProperties},
    {{cmd::goToPage}, &canGoToPage},
    {{cmd::toFront, cmd::toBack, cmd::raise, cmd::lower}, &canChangeOrder},
    {{cmd::inFrontOfObject, cmd::behindObject}, &canPassPicked},
    {{cmd::reverseOrder, cmd::alsoReverseOrder}, &canReverse},
    {{cmd::groupObjects}, &canGroup},
    {{cmd::ungroup, cmd::ungroupAll}, &canUngroup},
    {{cmd::combine}, &canCombine},
    {{cmd::convertToCurves}, &CanConvertSelectionToCurves},
};

}  // namespace

void addEditStates(DocumentCommands& map) {
  for (const auto& [commands, makesSense] : rules) {
    for (const UINT command : commands) {
      // The handler takes a copy of the function pointer, so it depends on nothing from the loop.
      map.update(command,
                 [test = makesSense](WVGDoc& document, CCmdUI& ui) { ui.Enable(test(document)); });
    }
  }
  // Stands outside the table because it also sets the text of the entry and needs a document that
  // is not const.
  map.update(cmd::repeat, &updateRepeat);
}
