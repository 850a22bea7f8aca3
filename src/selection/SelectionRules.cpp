#include "module/selection/SelectionRules.h"

#include <algorithm>
#include <vector>

#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/selection/SelectionQuestions.h"
#include "module/states/ToolMeasures.h"
#include "tools/base/StateMachine.h"

using document::PathType;
using namespace selection;

namespace {

using Test = bool (*)(const WVGDoc& document);

struct Rule {
  Test allows;
  std::vector<UINT> commands;
};

template <bool (WSelectionInfo::*answer)() const>
bool when(const WVGDoc& document) {
  return (document.GetSelectionInfo().*answer)();
}

template <std::size_t least>
bool withObjects(const WVGDoc& document) {
  return document.GetSelectionInfo().GetNumSelected() >= least;
}

template <Test... tests>
bool allOf(const WVGDoc& document) {
  return (tests(document) && ...);
}

template <Test test>
bool unless(const WVGDoc& document) {
  return !test(document);
}

template <UINT command>
bool shapes(const WVGDoc& document) {
  return document.GetSelectionInfo().CanShape(command);
}

constexpr Test outsideContainers = &unless<&when<&WSelectionInfo::IsEditingContainerContents>>;
constexpr Test withoutForeign = &unless<&when<&WSelectionInfo::HasForeignObject>>;
constexpr Test withoutEmbedded = &unless<&when<&WSelectionInfo::HasOleObject>>;
constexpr Test without3D = &unless<&when<&WSelectionInfo::Has3DObjectDeep>>;

bool hasRoomForPages(const WVGDoc& document) {
  return document.version().find(document::pagesRoot)->children.size() < document::mostPages;
}

bool isNotOnLabels(const WVGDoc& document) {
  constexpr int labels = 1;
  return document.version().preferences().GetPaperSizeType() != labels;
}

bool hasTwoFrames(const WVGDoc& document) {
  return withObjects<2>(document) && document.GetSelectionInfo().facts().framedTexts >= 2;
}

bool hasClone(const WVGDoc& document) {
  return document.GetSelectionInfo().facts().has(Trait::clone);
}

bool isOneBitmap(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return info.GetNumSelected() == 1 && info.GetPrimaryPathType() == PathType::bitmap;
}

bool isOneText(const WVGDoc& document) {
  return hasText(document) && document.GetSelectionInfo().facts().count <= 1;
}

bool hasEffect(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return info.HasLensObject() || info.IsBlendSelected() || info.IsExtrudeSelected() ||
         info.IsContourGroupValid() || info.IsDimensionPairSelected() ||
         info.facts().kind == Kind::dimension;
}

/// With any of the tools for curves.
bool isDrawingCurves(const WVGDoc&) {
  constexpr int freehandTool = 5;
  return SMGetBaseStateID(SMGetActiveStateMachine()) == freehandTool ||
         isToolInUse(g_pVGApp->GetAppPrefs().GetCurrentCurveTool());
}

/// A guideline is placed and turned, and nothing else.
bool canPlace(const WVGDoc& document) {
  return allOf<canTransform, withoutEmbedded>(document) ||
         (withObjects<1>(document) && document.GetSelectionInfo().facts().kind == Kind::guideline);
}

bool canTurn(const WVGDoc& document) {
  return allOf<canTransform, withoutEmbedded, without3D>(document) ||
         allOf<withObjects<1>, when<&WSelectionInfo::HasGuideline>>(document);
}

std::vector<UINT> formatsOfText() {
  std::vector<UINT> commands;
  for (const auto& [first, last] : {std::pair(33627, 33631),
                                    {33655, 33658},
                                    {33680, 33707},
                                    {33713, 33713},
                                    {33717, 33717},
                                    {33833, 33833},
                                    {33985, 33989},
                                    {34236, 34236}}) {
    for (int command = first; command <= last; ++command) commands.push_back(command);
  }
  return commands;
}

const std::vector<Rule>& rules() {
  static const std::vector<Rule> table = {
      // Containers and effects
      {allOf<withObjects<1>, unless<when<&WSelectionInfo::IsDimensionTextSelected>>>, {33601}},
      {CanPlaceInside, {33603}},
      {CanEditContents, {33604, 33605}},
      {when<&WSelectionInfo::IsEditingContainerContents>, {33606}},
      {CanCopyLens, {33614}},
      {CanCopyContents, {33615}},
      {hasEffect, {34009}},

      // Texts
      {unless<when<&WSelectionInfo::AreAllLocked>>, formatsOfText()},
      {CanEditParagraphTextNow, {33623, 33624, 33626, 33847}},
      {CanStraightenText, {33623, 33624}},
      {hasText, {33626, 34200}},
      {CanConvertText, {33632}},
      {drawingHasText, {33633, 33634, 33635}},
      {isOneText, {33636, 33847}},
      {unless<allOf<when<&WSelectionInfo::HasTextObjectSelected>,
                    when<&WSelectionInfo::IsTextObjectNotEditable>>>,
       {33636}},
      {CanFitTextToPath, {33660}},
      {hasTwoFrames, {33725, 33726}},
      {CanSetSpacing, {35634, 35638, 35640, 35642, 35644, 35646}},
      {CanSetParagraphSpacing, {35636}},
      {when<&WSelectionInfo::IsFittedTextPairSelected>, {35709, 35711, 35713, 35715, 35717, 36049}},

      // Objects
      {CanMakeSymbolOfObject, {33667, 33668}},
      {when<&WSelectionInfo::CanLockSomeSelected>, {33710}},
      {CanUnlock, {33711}},
      {drawingHasLockedObjects, {33712}},
      {withObjects<1>, {33714, 33729}},
      {allOf<withObjects<1>, withoutForeign>, {33737}},
      {hasClone, {33738}},
      {CanConvertToBitmap, {34005}},
      {CanConvertOutlineToObject, {34016}},
      {allOf<isOneBitmap, isOnPrintableLayer>, {33719}},
      {isOneBitmap, {33921, 34014}},
      {allOf<withObjects<1>, when<&WSelectionInfo::HasCroppableBitmap>>, {34019}},

      // Shaping and aligning
      {shapes<33877>, {33877}},
      {shapes<33879>, {33879, 33881, 33885, 33886, 33887}},
      {shapes<33878>, {33878}},
      {shapes<33880>, {33880, 33882}},
      {withObjects<2>,
       {33991, 33992, 33993, 33994, 33995, 33996, 34024, 34025, 34026, 34027, 34028, 34029, 34030,
        34031}},
      {withObjects<1>, {33997, 33998, 33999, 34036, 34037, 34038}},

      // The drawing and its pages
      {drawingHasObjects, {33648, 33715, 33844, 34023}},
      {allOf<drawingHasObjects, outsideContainers>, {33669, 33670, 34006, 34032}},
      {outsideContainers, {33727, 34015}},
      {allOf<hasRoomForPages, outsideContainers>, {33883, 33884, 34010, 34011}},
      {CanPagesDiffer, {34017, 34018, 35656, 35657}},
      {isNotOnLabels, {35650, 35980, 35981}},
      {isDrawingCurves, {35986}},

      // Place and size
      {canPlace, {35587}},
      {allOf<canTransform, withoutEmbedded>, {35589, 35951, 35952}},
      {canTransform, {35591, 35599, 35953, 35954, 35955}},
      {canTurn, {35593, 35595}},
      {allOf<canTransform, withoutEmbedded, without3D>, {35597}},
  };
  return table;
}

/// Fields need no handler: they change their values themselves.
bool isField(UINT id) {
  const framework::Command* command = framework::Commands::all().find(id);
  return command && command->kind == framework::Command::Kind::box;
}

}  // namespace

bool isAllowedBySelection(const WVGDoc& document, UINT command) {
  return std::ranges::all_of(rules(), [&](const Rule& rule) {
    return std::ranges::find(rule.commands, command) == rule.commands.end() ||
           rule.allows(document);
  });
}

void addSelectionRules(DocumentCommands& map) {
  for (const Rule& rule : rules()) {
    for (const UINT command : rule.commands) {
      const MessageMap::UpdateHandler* found = map.findUpdate(command);
      map.wrapUpdate(command, [own = found ? *found : nullptr, allows = rule.allows](
                                  WVGDoc& document, CCmdUI& ui) {
        if (own) own(document, ui);
        if (!allows(document)) {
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
