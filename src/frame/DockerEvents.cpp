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

/// Naming more nodes one by one would take longer than to look at everything again.
constexpr std::size_t mostNodesNamed = 1000;

/// With a macro that wants speed no panel is told anything.
CMainFrame* listeningFrame() {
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

// Trees of the drawing. The animation panel is open only in animation mode.

constexpr GUID trees[] = {dockerIds::objectManager, dockerIds::animation};

bool isTreeOpen() {
  const CMainFrame* const frame = listeningFrame();
  return frame && std::ranges::any_of(
                      trees, [frame](const GUID& tree) { return frame->dockerWindow(tree); });
}

TreeEvent eventOf(const document::Change& change) {
  if (!change.before) return TreeEvent::added;
  if (!change.after) return TreeEvent::removed;
  if (change.before->parent != change.after->parent) return TreeEvent::moved;
  return change.after->treeNodeType == document::TreeNodeType::layer ? TreeEvent::layerChanged
                                                                     : TreeEvent::nodeChanged;
}

void tellTreesOf(WVGDoc& document, const document::StepNews& step) {
  if (!isTreeOpen()) return;
  NotifyDockerEvent(TreeEvent::suspended, {.document = &document, .value = 1});
  const std::vector<document::Change>& changes = step.changes();
  if (changes.size() > mostNodesNamed) {
    NotifyDockerEvent(TreeEvent::allChanged, {.document = &document});
  } else {
    for (const document::Change& each : changes) {
      const document::NodeId node = (each.after ? each.after : each.before)->id;
      NotifyDockerEvent(eventOf(each), {.document = &document, .node = document.handle(node)});
    }
  }
  NotifyDockerEvent(TreeEvent::changed, {.document = &document, .step = &step});
  NotifyDockerEvent(
      step.phase == document::Phase::done ? TreeEvent::batchEnded : TreeEvent::changesEnded,
      {.document = &document});
  NotifyDockerEvent(TreeEvent::suspended, {.document = &document});
  NotifyDockerEvent(TreeEvent::refreshEnded, {.document = &document});
}

void tellTreesToLook(WVGDoc& document) {
  NotifyDockerEvent(TreeEvent::lookAgain, {.document = &document});
}

void tellTreesOfPlace(WVGDoc& document) {
  static std::map<const WVGDoc*, int> depths;
  static const Subscription forget =
      news().documentClosed.listen([](WVGDoc& closed) { depths.erase(&closed); });
  const int depth = int(document.version().data().openContainers.size());
  const int before = std::exchange(depths[&document], depth);
  if (depth != before) {
    NotifyDockerEvent(TreeEvent::editLevel, {.document = &document, .value = depth - before});
  }
  tellTreesToLook(document);
  tell(dockerIds::objectManager, int(TreeEvent::controls));
}

// The others

bool hasOwnEvents(const GUID& docker) {
  return std::ranges::count(trees, docker) > 0 || docker == dockerIds::undoHistory;
}

void tellOfAnything() {
  CMainFrame* const frame = listeningFrame();
  if (!frame) return;
  for (const GUID& docker : frame->openDockers()) {
    if (hasOwnEvents(docker)) continue;
    const bool hasState = docker == dockerIds::colour || docker == dockerIds::pen;
    frame->SendMessageToDocker(docker, WM_DOCKEREVENT, hasState ? 1 : 0,
                               hasState ? selectionState() : 0);
  }
}

void tellOfStep(WVGDoc& document, const document::StepNews& step) {
  tellTreesOf(document, step);
  tell(dockerIds::undoHistory, historyStep, step.transactions.front()->type().type);
  const auto concernsFields = [](const auto& transaction) {
    return document::refreshFor(transaction->GetTransactionID()) == document::Refresh::objectData;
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
  static std::shared_ptr<const text::Story> last;
  const OnscreenText* const edited = OnscreenText::current();
  const auto story = edited ? edited->stream().story() : nullptr;
  const bool isTyped = last && story && last != story;
  last = story;
  tell(dockerIds::properties, textChanged, isTyped ? lettersTyped : 0);
}

void tellOfDocument() {
  NotifyDockerEvent(TreeEvent::otherDocument, {.document = GetActiveVGDoc()});
  tell(dockerIds::objectManager, int(TreeEvent::controls));
  tell(dockerIds::undoHistory, historyReplaced);
  NotifyPropertiesDocker();
  // Its units may be others.
  tellAll(WM_DOCKERSETTINGS);
}

}  // namespace

void NotifyDockerEvent(TreeEvent event, TreeNews news) {
  for (const GUID& tree : trees) tell(tree, int(event), LPARAM::lent(news));
}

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
  if (CMainFrame* frame = g_pVGApp->mainFrame()) {
    frame->SendMessageToDocker(dockerIds::transformations, WM_DOCKERSIZE);
  }
}

std::vector<Subscription> followNewsInDockers() {
  News& all = news();
  return {all.anythingChanged.listen(&tellOfAnything), all.stepDone.listen(&tellOfStep),
          all.selectionChanged.listen(&tellTreesToLook), all.placeChanged.listen(&tellTreesOfPlace),
          // Layers of guides and of the grid are shown and hidden by them.
          all.settingsChanged.listen(&tellTreesToLook),
          all.activeDocumentChanged.listen(&tellOfDocument),
          all.activeViewChanged.listen([] { tell(dockerIds::scriptManager, viewOpened); }),
          all.editedTextChanged.listen(&tellOfText),
          all.unitsChanged.listen([](WVGDoc&) { tellAll(WM_DOCKERSETTINGS); }),
          all.documentClosed.listen([](WVGDoc& document) {
            NotifyDockerEvent(TreeEvent::closed, {.document = &document});
          })};
}
