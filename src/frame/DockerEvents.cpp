/*
 * Passes the program's news on to the panels, as messages addressed by the GUID of each panel.
 * followNewsInDockers() ties one handler to each kind of news, and the handlers choose which
 * panels hear of it and with which code. They reach the main window through listeningFrame(), so
 * whatever happens while that returns null is dropped and not sent later.
 */
#include "module/frame/DockerEvents.h"

#include "application/text/OnscreenText.h"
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
constexpr int textChanged = 1, lettersTyped = 5;
constexpr int viewOpened = 100;

/// With a macro that wants speed no panel is told anything.
CMainFrame* listeningFrame() {
  // The result can be null, so each caller has to test it before sending.
  return g_pVGApp && !CZozivorDoc::s_bVBAOptimization ? g_pVGApp->mainFrame() : nullptr;
}

void tell(const GUID& docker, int code, LPARAM more = {}) {
  if (CMainFrame* frame = listeningFrame()) {
    frame->SendMessageToDocker(docker, WM_DOCKEREVENT, code, std::move(more));
  }
}

void tellAll(UINT message) {
  CMainFrame* const frame = listeningFrame();
  if (!frame) return;
  for (const GUID& docker : frame->openDockers()) frame->SendMessageToDocker(docker, message);
}

/// 0 when something is selected, 1 when nothing is, 2 when there is nothing to select.
int selectionState() {
  const WVGDoc* document = GetActiveVGDoc();
  if (!document) return 2;
  if (!document->selection().isEmpty()) return 0;
  return selection::drawingHasObjects(*document) ? 1 : 2;
}

void tellOfAnything() {
  CMainFrame* const frame = listeningFrame();
  if (!frame) return;
  // The undo history is passed over because it gets codes of its own from tellOfStep() and
  // tellOfDocument(). The colour and pen panels get code 1 with the state of the selection, for
  // example 1 when nothing is selected though the drawing has objects. Other panels get 0 and 0.
  for (const GUID& docker : frame->openDockers()) {
    if (docker == dockerIds::undoHistory) continue;
    const bool hasState = docker == dockerIds::colour || docker == dockerIds::pen;
    frame->SendMessageToDocker(docker, WM_DOCKEREVENT, hasState ? 1 : 0,
                               hasState ? selectionState() : 0);
  }
}

void tellOfStep(WVGDoc&, const document::StepNews& step) {
  // Needs a step with at least one transaction; the first one gives the operation that the history
  // is told.
  tell(dockerIds::undoHistory, historyStep, int(step.transactions.front()->operation()));
  const auto concernsFields = [](const auto& transaction) {
    return transaction->type().about == document::About::data;
  };
  if (std::ranges::any_of(step.transactions, concernsFields)) {
    tell(dockerIds::objectData, fieldsChanged);
  }
  if (step.before.data().styles != step.after.data().styles) {
    for (const GUID& styles : {dockerIds::objectStyles, dockerIds::colourStyles}) {
      tell(styles, 0, 1);
    }
  }
}

/// Letters count as typed when the text itself is another one.
void tellOfText() {
  // Kept between calls to compare by identity. Holding the pointer also keeps the old story alive,
  // so a new one can't turn up at the same address and pass for it.
  static std::shared_ptr<const text::Story> last;
  const OnscreenText* const edited = OnscreenText::current();
  const auto story = edited ? edited->stream().story() : nullptr;
  // The first news after editing begins finds no earlier story and carries 0. A later one with
  // another story carries 5, and one with the same story 0 again.
  const bool isTyped = last && story && last != story;
  last = story;
  tell(dockerIds::properties, textChanged, isTyped ? lettersTyped : 0);
}

void tellOfDocument() {
  tell(dockerIds::undoHistory, historyReplaced);
  NotifyPropertiesDocker();
  // Its units may be others.
  tellAll(WM_DOCKERSETTINGS);
}

}  // namespace

void NotifyFontsChanged() {
  if (CMainFrame* frame = listeningFrame()) {
    frame->SendMessageToDocker(dockerIds::insertCharacter, fontsChanged);
  }
}

void NotifyPropertiesDocker() {
  if (CMainFrame* frame = listeningFrame()) {
    frame->SendMessageToDocker(dockerIds::properties, WM_DOCKERRELOAD);
  }
}

void NotifyDockersAppClosing() {
  // Goes to the frame directly, so that this message is sent even while a macro has silenced the
  // panels. The program object must still exist.
  if (CMainFrame* frame = g_pVGApp->mainFrame()) {
    frame->SendMessageToDocker(dockerIds::transformations, WM_DOCKERSIZE);
  }
}

std::vector<Subscription> followNewsInDockers() {
  News& all = news();
  return {all.anythingChanged.listen(&tellOfAnything),
          all.stepDone.listen(&tellOfStep),
          all.activeDocumentChanged.listen(&tellOfDocument),
          all.activeViewChanged.listen([] { tell(dockerIds::scriptManager, viewOpened); }),
          all.editedTextChanged.listen(&tellOfText),
          all.unitsChanged.listen([](WVGDoc&) { tellAll(WM_DOCKERSETTINGS); })};
}
