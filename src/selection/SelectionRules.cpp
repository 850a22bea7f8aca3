/*
 * A table pairs tests on the document with the commands that each of them governs, and two
 * functions apply it. isAllowedBySelection answers for one command by asking the rules that name
 * it, while addSelectionRules puts the same tests around the update handlers of a command map, so
 * that menus and bars show what the table says. The tests are plain function pointers without
 * state of their own, which read the selection, the document, the tool in use and the preferences
 * at the time of the call. Small templates make such pointers from questions and join them, so
 * that a rule is written as one expression.
 */
#include "module/selection/SelectionRules.h"

#include <algorithm>
#include <vector>

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/PageTree.h"
#include "document/operations/Bending.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/docview/SelectionTests.h"
#include "module/selection/SelectionQuestions.h"
#include "module/states/ToolMeasures.h"
#include "names/commands.h"
#include "tools/base/StateMachine.h"

using document::EffectKind;
using document::PathType;
using namespace selection;

namespace {

using Test = bool (*)(const WVGDoc& document);

// One test for a group of commands. A command may stand in several rules, and then all of their
// tests must hold.
struct Rule {
  Test allows;
  std::vector<UINT> commands;
};

// Makes a Test of a question that WSelectionInfo answers. The member pointer is a template
// argument, not a captured value, so the result is an ordinary function that fits the table and
// the other templates.
template <bool (WSelectionInfo::*answer)() const>
bool when(const WVGDoc& document) {
  return (document.GetSelectionInfo().*answer)();
}

// The count is a lower bound: withObjects<1> holds for one object or more, withObjects<2> is what
// aligning and distributing need.
template <std::size_t least>
bool withObjects(const WVGDoc& document) {
  return document.GetSelectionInfo().GetNumSelected() >= least;
}

// Asks from left to right and stops at the first test that fails, so a later test can count on the
// earlier ones.
template <Test... tests>
bool allOf(const WVGDoc& document) {
  return (tests(document) && ...);
}

// Negates a whole test, joined ones too: unless<allOf<a, b>> fails only where a and b both hold.
template <Test test>
bool unless(const WVGDoc& document) {
  return !test(document);
}

// One test for copying an effect and for cloning it; isClone goes on to CanCopyEffect, so the two
// can get different answers for the same kind.
template <PathType kind, bool isClone>
bool copies(const WVGDoc& document) {
  return CanCopyEffect(document, kind, isClone);
}

template <EffectKind kind>
bool copiesBend(const WVGDoc& document) {
  return CanCopyBend(document, kind);
}

// The command asked about stands for its whole group and need not be in it: the rule for the
// trimming commands asks about cmd::intersect.
template <UINT command>
bool shapes(const WVGDoc& document) {
  return document.GetSelectionInfo().CanShape(command);
}

// These are constants known to the compiler, which is why they can be arguments of allOf like the
// functions themselves.
constexpr Test outsideContainers = &unless<&when<&WSelectionInfo::IsEditingContainerContents>>;
constexpr Test withoutForeign = &unless<&when<&WSelectionInfo::HasForeignObject>>;
constexpr Test without3D = &unless<&when<&WSelectionInfo::Has3DObjectDeep>>;

// Holds while at least one more page fits, since the comparison is strict. How many pages are to
// be inserted isn't known here. The root of the pages must exist, as the result of find is used
// unchecked.
bool hasRoomForPages(const WVGDoc& document) {
  return document.version().find(document::pagesRoot)->children.size() < document::mostPages;
}

// While the paper is of the type for labels, size and orientation of the page can't be chosen.
bool isNotOnLabels(const WVGDoc& document) {
  constexpr int labels = 1;
  return document.version().preferences().GetPaperSizeType() != labels;
}

// Two objects aren't enough, as both must count as framed texts: a frame selected together with a
// rectangle gives 2 selected but 1 framed, and the test fails.
bool hasTwoFrames(const WVGDoc& document) {
  return withObjects<2>(document) && document.GetSelectionInfo().facts().framedTexts >= 2;
}

bool hasClone(const WVGDoc& document) {
  return document.GetSelectionInfo().facts().has(Trait::clone);
}

// Exactly one object. Exporting, editing and enlarging a bitmap build on this, each with a further
// condition.
bool isOneBitmap(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return info.GetNumSelected() == 1 && info.GetPrimaryPathType() == PathType::bitmap;
}

/// Its pixels can be changed.
bool isOneOwnBitmap(const WVGDoc& document) {
  return isOneBitmap(document) && document.GetSelectionInfo().HasInternalBitmap();
}

// The limit is "at most one", not "exactly one": with a count of zero the answer rests on hasText
// alone.
bool isOneText(const WVGDoc& document) {
  return hasText(document) && document.GetSelectionInfo().facts().count <= 1;
}

/// What has settings beside those on its bar.
bool hasLook(const WVGDoc& document) {
  return any(document, [](const document::Version& version, const document::Node& node) {
    // A node may have no details, so the pointer is tested before transparency is read from it.
    // One node with one of the three is enough.
    return (node.details && node.details->transparency) ||
           document::effectFor(version, node, PathType::dropShadow) != document::noNode ||
           isBentBy(version, node, EffectKind::distortion);
  });
}

// The one command for effect settings serves many kinds of effect, so any of these answers lets it
// through. A dimension passes either by its pair or by the kind of the selection. A new effect
// with settings has to be added here, or its command stays disabled.
bool hasEffect(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return info.HasLensObject() || info.IsBlendSelected() || info.IsExtrudeSelected() ||
         info.IsContourGroupValid() || info.IsDimensionPairSelected() || hasLook(document) ||
         info.facts().kind == Kind::dimension;
}

/// With any of the tools for curves.
bool isDrawingCurves(const WVGDoc&) {
  // Depends on the tool and not on the selection, hence the unnamed parameter. The freehand tool
  // is asked for by itself because the current curve tool in the preferences may be another one.
  return isToolInUse(cmd::freehandTool) ||
         isToolInUse(g_pVGApp->GetAppPrefs().GetCurrentCurveTool());
}

/// A guideline is placed and turned, and nothing else.
bool canPlace(const WVGDoc& document) {
  return canTransform(document) ||
         (withObjects<1>(document) && document.GetSelectionInfo().facts().kind == Kind::guideline);
}

// Two ways lead to yes. Objects must be transformable and free of 3D objects; a selection with a
// guideline passes by the second way even where canTransform says no. Skewing has only the first
// way, so it isn't open to guidelines as such.
bool canTurn(const WVGDoc& document) {
  return allOf<canTransform, without3D>(document) ||
         allOf<withObjects<1>, when<&WSelectionInfo::HasGuideline>>(document);
}

// Builds the list from ranges of ids instead of naming each command. It runs once, when the table
// is made.
std::vector<UINT> formatsOfText() {
  std::vector<UINT> commands;
  // Both ends belong to the range, so a single command is written as a pair with itself. The first
  // entry names std::pair because the type of the braced ones after it follows from that.
  for (const auto& [first, last] : {std::pair(cmd::firstTextCase, cmd::lastTextCase),
                                    {cmd::increaseFontSize, cmd::nextSmallerFontSize},
                                    {cmd::font, cmd::horizontalText},
                                    {cmd::verticalText, cmd::verticalText},
                                    {cmd::webFontSize, cmd::webFontSize},
                                    {cmd::wrapText, cmd::wrapText},
                                    {cmd::textAtTopOfFrame, cmd::textHeightInFrame},
                                    {cmd::textWrap, cmd::textWrap}}) {
    // Relies on the ids between first and last being consecutive and all about text. A command
    // whose id is put inside such a range falls under this rule without being named anywhere.
    for (UINT command = first; command <= last; ++command) commands.push_back(command);
  }
  return commands;
}

// Made at the first call and kept until the program ends. Rules for the same command add up and
// never replace each other: cmd::editText needs isOneText and also that no uneditable text object
// is selected. So a further rule can only narrow what a command may do; to widen it, the existing
// test must be changed.
const std::vector<Rule>& rules() {
  static const std::vector<Rule> table = {
      // Containers and effects
      {allOf<withObjects<1>, unless<when<&WSelectionInfo::IsDimensionTextSelected>>>,
       {cmd::clearTransformations}},
      {CanPlaceInside, {cmd::placeInContainer}},
      {CanEditContents, {cmd::takeOutContents, cmd::editContents}},
      {allOf<when<&WSelectionInfo::IsEditingContainerContents>,
             unless<when<&WSelectionInfo::IsEditingSymbol>>,
             unless<when<&WSelectionInfo::IsEditingRollover>>>,
       {cmd::finishEditingContents}},
      {CanCopyLens, {cmd::copyLens}},
      {copies<PathType::blend, false>, {cmd::copyBlend, cmd::copyBlendFromAnimation}},
      {copies<PathType::extrude, false>, {cmd::copyExtrusion, cmd::shareVanishingPoint}},
      {copies<PathType::contour, false>, {cmd::copyContour}},
      {copies<PathType::dropShadow, false>, {cmd::copyShadow}},
      {copies<PathType::blend, true>, {cmd::cloneBlend}},
      {copies<PathType::extrude, true>, {cmd::cloneExtrusion}},
      {copies<PathType::contour, true>, {cmd::cloneContour}},
      {copies<PathType::dropShadow, true>, {cmd::cloneShadow}},
      {copiesBend<EffectKind::perspective>, {cmd::copyPerspective}},
      {copiesBend<EffectKind::envelope>, {cmd::copyEnvelope}},
      {copiesBend<EffectKind::distortion>, {cmd::copyDistortion}},
      {CanCopyContents, {cmd::copyContents}},
      {hasEffect, {cmd::effectSettings}},

      // Texts
      {unless<when<&WSelectionInfo::AreAllLocked>>, formatsOfText()},
      {CanEditParagraphTextNow,
       {cmd::putLettersBackOnLine, cmd::straightenLetters, cmd::changeCase, cmd::textEncoding}},
      {CanStraightenText, {cmd::putLettersBackOnLine, cmd::straightenLetters}},
      {hasText, {cmd::changeCase, cmd::textLanguage}},
      {CanConvertText, {cmd::switchFreeAndFramedText}},
      {drawingHasText, {cmd::checkSpelling, cmd::findText, cmd::replaceText}},
      {isOneText, {cmd::editText, cmd::textEncoding}},
      {unless<allOf<when<&WSelectionInfo::HasTextObjectSelected>,
                    when<&WSelectionInfo::IsTextObjectNotEditable>>>,
       {cmd::editText}},
      {CanFitTextToPath, {cmd::fitTextToPath}},
      {hasTwoFrames, {cmd::linkTextFrames, cmd::separateTextFrames}},
      {CanSetSpacing,
       {cmd::lineSpacing, cmd::characterSpacing, cmd::wordSpacing, cmd::horizontalCharacterShift,
        cmd::verticalCharacterShift, cmd::characterRotation}},
      {CanSetParagraphSpacing, {cmd::paragraphSpacing}},
      {when<&WSelectionInfo::IsFittedTextPairSelected>,
       {cmd::sideOfPath, cmd::positionAlongPath, cmd::distanceFromPath, cmd::offsetAlongPath,
        cmd::letterDirectionOnPath, cmd::textOnOtherSideOfPath}},

      // Objects
      {CanMakeSymbolOfObject, {cmd::createArrowhead, cmd::createFontSymbol}},
      {when<&WSelectionInfo::CanLockSomeSelected>, {cmd::lock}},
      {CanUnlock, {cmd::unlock}},
      {drawingHasLockedObjects, {cmd::unlockAll}},
      {withObjects<1>, {cmd::paletteFromSelection, cmd::styleOfSelection}},
      {allOf<withObjects<1>, withoutForeign>, {cmd::revertToStyle}},
      {hasClone, {cmd::revertToOriginal}},
      {CanConvertToBitmap, {cmd::convertToBitmap}},
      {CanConvertOutlineToObject, {cmd::outlineToObject}},
      {allOf<isOneBitmap, isOnPrintableLayer>, {cmd::exportBitmap}},
      {isOneOwnBitmap, {cmd::editBitmap, cmd::enlargeBitmap}},
      {allOf<withObjects<1>, when<&WSelectionInfo::HasCroppableBitmap>>, {cmd::cropBitmap}},

      // Shaping and aligning
      {shapes<cmd::intersect>,
       {cmd::trimHiddenParts, cmd::trimFrontObject, cmd::trimBackObject, cmd::trimHiddenPartsAtOnce,
        cmd::trimFrontObjectAtOnce, cmd::trimBackObjectAtOnce}},
      // Their panel asks for another object.
      {shapes<cmd::weldToClickedObject>, {cmd::weld, cmd::weldToClickedObject}},
      {shapes<cmd::intersectWithClickedObject>,
       {cmd::intersect, cmd::trim, cmd::intersectWithClickedObject, cmd::trimClickedObject}},
      {withObjects<2>,
       {cmd::alignLeft, cmd::alignMiddle, cmd::alignRight, cmd::alignTop, cmd::alignCentre,
        cmd::alignBottom, cmd::distributeLeftEdges, cmd::distributeCentres,
        cmd::distributeRightEdges, cmd::equalGapsAcross, cmd::distributeTopEdges,
        cmd::distributeMiddles, cmd::distributeBottomEdges, cmd::equalGapsUpAndDown}},
      {withObjects<1>,
       {cmd::centreOnPageHorizontally, cmd::centreOnPageVertically, cmd::centreOnPage,
        cmd::alsoCentreOnPageHorizontally, cmd::alsoCentreOnPageVertically, cmd::alsoCentreOnPage}},

      // The drawing and its pages
      {drawingHasObjects,
       {cmd::exportForOffice, cmd::paletteFromDrawing, cmd::exportForPublishing, cmd::selectAll}},
      {allOf<drawingHasObjects, outsideContainers>,
       {cmd::saveTextForEditing, cmd::readEditedText, cmd::publishAsWebPage,
        cmd::previewAsWebImage}},
      {outsideContainers, {cmd::pageBackground, cmd::renamePage}},
      {allOf<hasRoomForPages, outsideContainers>,
       {cmd::insertPagesBeforeThis, cmd::insertPagesAfterThis, cmd::insertPageAfter,
        cmd::insertPageBefore}},
      {CanPagesDiffer,
       {cmd::switchPageOrientation, cmd::resizePage, cmd::sameSizeForAllPages,
        cmd::sizeForThisPageOnly}},
      {isNotOnLabels, {cmd::pageSize, cmd::portrait, cmd::landscape}},
      {isDrawingCurves, {cmd::freehandSmoothing}},

      // Place and size
      {canPlace, {cmd::objectPosition}},
      {canTransform,
       {cmd::objectSize, cmd::mirrorLeftToRight, cmd::mirrorTopToBottom, cmd::objectScale,
        cmd::referencePoint, cmd::keepAspectRatio, cmd::transformCopy,
        cmd::measureFromObjectCentre}},
      {canTurn, {cmd::centreOfRotation, cmd::rotationAngle}},
      {allOf<canTransform, without3D>, {cmd::objectSkew}},
  };
  return table;
}

/// Fields need no handler: they change their values themselves.
bool isField(UINT id) {
  // An id that no command is registered for counts as no field.
  const framework::Command* command = framework::Commands::all().find(id);
  return command && command->kind == framework::Command::Kind::box;
}

}  // namespace

// A rule that doesn't name the command counts as passed, and its test isn't run. For
// cmd::changeCase the tests CanEditParagraphTextNow and hasText are asked, among others that name
// it, and the first that fails ends the search with false.
bool isAllowedBySelection(const WVGDoc& document, UINT command) {
  return std::ranges::all_of(rules(), [&](const Rule& rule) {
    return std::ranges::find(rule.commands, command) == rule.commands.end() ||
           rule.allows(document);
  });
}

void addSelectionRules(DocumentCommands& map) {
  for (const Rule& rule : rules()) {
    for (const UINT command : rule.commands) {
      // Looked up anew for each pair of rule and command, so that a command in several rules gets
      // one wrapper around the other.
      const MessageMap::UpdateHandler* found = map.findUpdate(command);
      // The former handler is copied into the wrapper, as a pointer into the map would lead to the
      // entry that is being replaced. Without a former handler `own` is empty.
      map.wrapUpdate(command, [own = found ? *found : nullptr, allows = rule.allows](
                                  WVGDoc& document, CCmdUI& ui) {
        // The former handler goes first and the rule has the last word: a ban overrides an
        // enabling, while a passed test leaves an answer already given as it is.
        if (own) own(document, ui);
        if (!allows(document)) {
          // The former handler, or the wrapper of another rule, may have asked for routing to
          // continue. That wish is withdrawn so that the ban below is the final answer.
          ui.takeContinue();
          ui.Enable(false);
        } else if (!ui.isAnswered()) {
          // The main window may handle it, and have its own word to say.
          isField(ui.m_nID) ? ui.Enable() : ui.ContinueRouting();
        }
      });
    }
  }
}
