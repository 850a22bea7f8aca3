#include "module/frame/DockerEvents.h"

#include "document/DocumentData.h"
#include "document/TransactionTable.h"
#include "module/app/News.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/CMainFrame.h"
#include "module/selection/SelectionQuestions.h"

namespace {

constexpr UINT fontsChanged = 0x401A;

// Codes of single panels.
constexpr int historyStep = 1, historyReplaced = 6;
constexpr int fieldsChanged = 1;

/// With a macro that wants speed no panel is told anything.
CMainFrame* listeningFrame() {
  return g_pVGApp && !CZozivorDoc::s_bVBAOptimization ? g_pVGApp->mainFrame() : nullptr;
}

void tell(const GUID& docker, int code, LPARAM more = {}) {
  if (CMainFrame* frame = listeningFrame()) {
    frame->SendMessageToDocker(docker, WM_DOCKEREVENT, code, std::move(more));
  }
}

/// 0 when something is selected, 1 when nothing is, 2 when there is nothing to select.
int selectionState() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return 2;
  if (!document->selection().isEmpty()) return 0;
  return selection::drawingHasObjects(*document) ? 1 : 2;
}

bool hasOwnEvents(const GUID& docker) {
  return docker == dockerIds::objectManager || docker == dockerIds::animation ||
         docker == dockerIds::undoHistory;
}

void tellOfAnything() {
  CMainFrame* const frame = listeningFrame();
  if (!frame) return;
  for (const GUID& docker : frame->openDockers()) {
    if (hasOwnEvents(docker)) continue;
    if (docker == dockerIds::colour || docker == dockerIds::pen) {
      frame->SendMessageToDocker(docker, WM_DOCKEREVENT, 1, selectionState());
    } else {
      frame->SendMessageToDocker(docker, WM_DOCKEREVENT);
    }
  }
}

void tellOfStep(WVGDoc& document, const document::StepNews& step) {
  NotifyDockerEvent(TreeEvent::changed, {.document = &document, .step = &step});
  const int type = step.transactions.empty() ? -1 : step.transactions.front()->type().type;
  tell(dockerIds::undoHistory, historyStep, type);
  const auto concernsFields = [](const auto& transaction) {
    return document::refreshFor(transaction->GetTransactionID()) == document::Refresh::objectData;
  };
  if (std::ranges::any_of(step.transactions, concernsFields)) {
    tell(dockerIds::objectData, fieldsChanged);
  }
}

void tellOfDocument() {
  NotifyDockerEvent(TreeEvent::otherDocument, {.document = GetActiveVGDoc()});
  tell(dockerIds::undoHistory, historyReplaced);
}

void tellOfSettings() {
  CMainFrame* const frame = listeningFrame();
  if (!frame) return;
  for (const GUID& docker : frame->openDockers()) {
    frame->SendMessageToDocker(docker, WM_DOCKERSETTINGS);
  }
}

}  // namespace

void NotifyDockerEvent(TreeEvent event, TreeNews news) {
  for (const GUID& tree : {dockerIds::objectManager, dockerIds::animation}) {
    tell(tree, int(event), LPARAM::lent(news));
  }
}

void NotifyFontsChanged() {
  if (CMainFrame* frame = listeningFrame()) {
    frame->SendMessageToDocker(dockerIds::insertCharacter, fontsChanged);
  }
}

std::vector<Subscription> followNewsInDockers() {
  News& all = news();
  const auto lookAgain = [](WVGDoc& document) {
    NotifyDockerEvent(TreeEvent::lookAgain, {.document = &document});
  };
  return {all.anythingChanged.listen(&tellOfAnything),
          all.stepDone.listen(&tellOfStep),
          all.selectionChanged.listen(lookAgain),
          all.placeChanged.listen(lookAgain),
          all.activeDocumentChanged.listen(&tellOfDocument),
          all.unitsChanged.listen([](WVGDoc&) { tellOfSettings(); }),
          all.documentClosed.listen([](WVGDoc& document) {
            NotifyDockerEvent(TreeEvent::closed, {.document = &document});
          })};
}
