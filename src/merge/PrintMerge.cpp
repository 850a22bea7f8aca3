#include "module/merge/PrintMerge.h"

#include <algorithm>
#include <set>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/TextFields.h"
#include "document/TextFrames.h"
#include "document/operations/text/TextLog.h"
#include "module/app/Messages.h"
#include "module/app/Occasions.h"
#include "module/app/WVGApp.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/PerDrawing.h"
#include "module/frame/CMainFrame.h"
#include "module/merge/MergeWizard.h"
#include "module/merge/MergedDrawing.h"
#include "module/printing/PrintCommands.h"
#include "module/printing/Printing.h"
#include "names/commands.h"
#include "names/texts/merge.h"
#include "tools/base/Creation.h"
#include "windows/OpenDocuments.h"
#include "windows/Report.h"

namespace merge {

namespace {

constexpr GUID mergeBar = "0bb6bbf9-ae93-4b0c-b11d-45184f69ad39"_guid;

bool acceptFieldsWithoutData(const WVGDoc& document, const CMergeData& data) {
  std::set<std::string> names;
  for (const document::Node* const text : everyText(document.version())) {
    const text::Story& story = *text->details->story;
    for (const std::string& name : fieldsIn(story, {0, story.length()})) names.insert(name);
  }
  for (const CMergeField& field : data.fields()) names.erase(field.name);
  if (names.empty()) return true;
  std::string list;
  for (const std::string& name : names) list += (list.empty() ? "" : ", ") + name;
  return AfxMessageBox(filled(loadString(texts::mergeWithoutData), {list}),
                       MB_OKCANCEL | MB_ICONEXCLAMATION) == IDOK;
}

/// The fields that stand in the drawing go by the names that the user has given them now.
Result renameFields(WVGDoc& document, const std::map<std::string, std::string>& names) {
  std::vector<std::pair<WNodeHandle, std::shared_ptr<const text::Story>>> changed;
  const document::Version& version = document.version();
  for (const document::Node* const text : everyText(version)) {
    if (!isFree(version, *text, document::toChange)) continue;
    if (auto story = withRenamedFields(*text->details->story, names))
      changed.emplace_back(document.handle(*text), std::move(story));
  }
  if (changed.empty()) return {};
  return document::allOrNothing(document, [&] {
    Result done;
    for (const auto& each : changed) {
      if (!done) break;
      done = LogTextEdit(each.first, each.second);
    }
    return done;
  });
}

bool runWizard(WVGDoc& document, CMergeData data, FirstPage first) {
  restartBaseState();
  data.forgetRenaming();
  if (!RunPrintMergeWizard(data, first)) return false;
  tools::report(renameFields(document, data.renamed()));
  contextOf(document).data = std::move(data);
  // From there the fields are placed.
  if (auto* const frame = dynamic_cast<CMainFrame*>(AfxGetMainWnd()))
    frame->showBar(mergeBar, true);
  return true;
}

}  // namespace

PrintMergeContext& contextOf(WVGDoc& document) {
  static PerDrawing<PrintMergeContext> all;
  return all.of(document);
}

bool mayLoseRecords(WVGDoc& document, TextId question) {
  const auto& data = contextOf(document).data;
  return !data || !data->hasUnsaved() ||
         AppMessageBox({.text = loadString(question), .type = MB_OKCANCEL | MB_ICONEXCLAMATION}) ==
             IDOK;
}

void putBarAway(WVGDoc& closing) {
  auto* const frame = dynamic_cast<CMainFrame*>(AfxGetMainWnd());
  if (!frame || !contextOf(closing).data) return;
  const bool isLast = forEachDocument(*g_pVGApp, [&](CDocument& open) {
    return &open == &closing || !contextOf(static_cast<WVGDoc&>(open)).data;
  });
  if (isLast) frame->showBar(mergeBar, false);
}

bool StartNewPrintMerge(WVGDoc& document) {
  return mayLoseRecords(document, texts::mergeRecordsReplaced) &&
         runWizard(document, {}, FirstPage::start);
}

bool EditPrintMerge(WVGDoc& document) {
  const auto& data = contextOf(document).data;
  return data && runWizard(document, *data, FirstPage::fields);
}

void PerformPrintMerge(WVGDoc& document) {
  const auto& data = contextOf(document).data;
  if (!data) return;
  if (data->printedCount() == 0) return ShowWarningById(texts::mergeNoneMarked);
  if (!acceptFieldsWithoutData(document, *data)) return;
  if (!announce({Occasion::mayPrint, &document})) return;
  restartBaseState();
  PrintDescription description = PreparePrnDocument(document);
  description.whole.records = recordsFor(*data);
  AskAndPrint(document, description);
}

void addMergeCommands(DocumentCommands& map) {
  map.command(cmd::setUpPrintMerge, [](WVGDoc& document) { StartNewPrintMerge(document); })
      .command(cmd::editPrintMerge, [](WVGDoc& document) { EditPrintMerge(document); })
      .update(cmd::editPrintMerge,
              [](WVGDoc& document, CCmdUI& ui) { ui.Enable(contextOf(document).data.has_value()); })
      .command(cmd::printMergedCopies, &PerformPrintMerge)
      .update(cmd::printMergedCopies,
              [](WVGDoc& document, CCmdUI& ui) {
                const auto& data = contextOf(document).data;
                ui.Enable(data && !data->records().empty());
              })
      .command(cmd::placeMergeField, &placeField);
}

}  // namespace merge
