// What happens in the program: told once, and from here. Panels, the broadcaster's events, macros
// and the recorder listen; whoever causes something tells nobody.
//
//   heard_ = news().selectionChanged.listen([](WVGDoc& document) { ... });
//
// A panel needs none of this: the base of its window (framework/WDrawDockPPage.h) is told when to
// look again.
#pragma once

#include <map>

#include "base/Event.h"
#include "document/CTransactionMgr.h"

class WVGDoc;

class News {
 public:
  News();

  Event<WVGDoc&> documentOpened;
  /// It is about to go, and can still be asked.
  Event<WVGDoc&> documentClosed;
  /// After each step, undo and redo. Provisional work is no news until it is kept.
  Event<WVGDoc&, const document::StepNews&> stepDone;

  // Once for each command and each input of the user, however often it changed meanwhile.
  Event<WVGDoc&> selectionChanged;
  /// Where the user goes on: another page, another layer, or in and out of a container.
  Event<WVGDoc&> placeChanged;
  Event<WVGDoc&> unitsChanged;
  /// What a drawing keeps for itself: its units, its zero point, whether its guides are shown.
  Event<WVGDoc&> settingsChanged;

  // What the user works with; ask GetActiveVGDoc() and its like for it.
  Event<> activeDocumentChanged;
  Event<> activeViewChanged;
  Event<> toolChanged;
  Event<> nodeSelectionChanged;
  /// The caret, or the text that it stands in.
  Event<> editedTextChanged;

  /// The main window was minimised, maximised or restored.
  Event<> windowStateChanged;
  /// The user has chosen a command, and it is carried out next. No news for those who look again.
  Event<UINT> commandChosen;

  /// After each of these, for those who look at everything again.
  Event<> anythingChanged;

  /// What changes while one of these lives is told once, at its end. They nest.
  class Pause {
   public:
    Pause();
    ~Pause();
    Pause(const Pause&) = delete;
    Pause& operator=(const Pause&) = delete;
  };

  /// For the drawing itself: tells of it as long as the answer is kept.
  [[nodiscard]] Subscription follow(WVGDoc& document);

 private:
  struct Followed;
  using Changing = Event<WVGDoc&> News::*;

  void note(WVGDoc& document, Changing change);
  void tellWhatWaits();

  int pauses_ = 0;
  std::map<WVGDoc*, std::vector<Changing>> waiting_;
  Subscription textHeard_, nodesHeard_;
  std::vector<Subscription> summed_;
};

News& news();
