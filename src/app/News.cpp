#include "module/app/News.h"

#include "application/text/OnscreenText.h"
#include "document/DocumentData.h"
#include "module/docview/WVGDoc.h"
#include "tools/node/NodeTool.h"

namespace {

bool isSamePlace(const document::DocumentData& a, const document::DocumentData& b) {
  return a.activePage == b.activePage && a.activeLayer == b.activeLayer &&
         a.openContainers == b.openContainers;
}

bool hasSameUnits(const WPrefsDoc& a, const WPrefsDoc& b) {
  return a.GetXRulerUnits() == b.GetXRulerUnits() && a.GetYRulerUnits() == b.GetYRulerUnits();
}

}  // namespace

News& news() {
  static News all;
  return all;
}

News::News()
    : textHeard_(onscreenTextChanged().listen([this] { editedTextChanged.tell(); })),
      nodesHeard_(::nodeSelectionChanged().listen([this] { nodeSelectionChanged.tell(); })) {
  const auto sum = [this](auto&... events) {
    (summed_.push_back(events.listen([this](auto&&...) { anythingChanged.tell(); })), ...);
  };
  sum(documentClosed, stepDone, selectionChanged, placeChanged, settingsChanged,
      activeDocumentChanged, activeViewChanged, toolChanged, nodeSelectionChanged,
      editedTextChanged);
}

struct News::Followed {
  explicit Followed(WVGDoc& document) : document(document) {
    News& all = news();
    step = document.stepDone.listen(
        [&all, &document](const document::StepNews& step) { all.stepDone.tell(document, step); });
    selection = document.selectionChanged.listen(
        [&all, &document] { all.note(document, &News::selectionChanged); });
    change = document.changed.listen([&all, &document](const ZAdadTransDoc::Changed& change) {
      if (!isSamePlace(change.before.data(), change.after.data())) {
        all.note(document, &News::placeChanged);
      }
      if (&change.before.preferences() == &change.after.preferences()) return;
      if (!hasSameUnits(change.before.preferences(), change.after.preferences())) {
        all.note(document, &News::unitsChanged);
      }
      all.note(document, &News::settingsChanged);
    });
    replacement = document.replaced.listen([&all, &document] {
      if (GetActiveVGDoc() == &document) all.activeDocumentChanged.tell();
    });
    all.documentOpened.tell(document);
  }
  ~Followed() {
    news().documentClosed.tell(document);
    news().waiting_.erase(&document);
  }

  WVGDoc& document;
  Subscription step, selection, change, replacement;
};

Subscription News::follow(WVGDoc& document) {
  return std::make_shared<Followed>(document);
}

void News::note(WVGDoc& document, Changing change) {
  if (pauses_ == 0) return (this->*change).tell(document);
  auto& changes = waiting_[&document];
  if (std::ranges::find(changes, change) == changes.end()) changes.push_back(change);
}

void News::tellWhatWaits() {
  // A listener may close a drawing, or change another.
  while (!waiting_.empty()) {
    auto& [document, changes] = *waiting_.begin();
    WVGDoc& concerned = *document;
    const Changing change = changes.back();
    changes.pop_back();
    if (changes.empty()) waiting_.erase(waiting_.begin());
    (this->*change).tell(concerned);
  }
}

News::Pause::Pause() {
  ++news().pauses_;
}

News::Pause::~Pause() {
  if (--news().pauses_ == 0) news().tellWhatWaits();
}
