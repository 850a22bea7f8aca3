// Records what the user does as a macro. Steps wait as they are, as long as they can be undone:
// what is taken back leaves no trace in the macro.
#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "base/Event.h"
#include "document/CTransactionMgr.h"
#include "module/app/Occasions.h"
#include "module/filters/Importing.h"
#include "module/recording/CalledMacro.h"
#include "module/recording/RecordingTarget.h"
#include "module/recording/VBARecord.h"
#include "module/selection/text/OtherWords.h"

class WVGDoc;

class MacroRecorder {
 public:
  static MacroRecorder& instance();

  bool isRecording() const { return macro_ != nullptr; }
  bool isPaused() const { return isPaused_; }

  /// Asks the user for a name first.
  void StartRecording();
  /// Tells the user what the macro leaves out.
  void StopRecording();
  void TogglePauseRecording();
  /// What the drawing's history holds, in one macro.
  void RecordHistory(WVGDoc& document);

  /// The same without a question, into a target that is ready.
  void begin(RecordingTarget target, const std::string& description, WVGDoc* document);
  /// Answers the names of the steps that the macro leaves out, or does in part.
  std::vector<std::string> end();
  /// The lines so far.
  std::vector<std::string> linesSoFar();

  void hear(const Announcement& announcement);
  /// What is recorded so far goes into the safety copies.
  void keepForCopies();

 private:
  using Operations = CTransactionMgr::Operations;
  struct Event {
    const document::DocumentKey* drawing = nullptr;
    Measure measure = {};
    /// For what is no step. Of one that types, how the drawing is at the end: all letters that
    /// follow belong to it.
    document::Version version = {};
    /// A step, or else what it writes by itself.
    Operations step = {};
    /// As the history calls it.
    std::string name = {};
    std::function<void(VBARecord&)> write = {};
    /// Done while the recording was paused.
    bool isUnrecorded = false;
    /// More of what the step before it has typed: both are undone at once.
    bool continues = false;
    /// The steps of a macro that the event calls.
    std::vector<Operations> called = {};
    /// How many of them are undone again, or else of the steps that were there before the macro.
    std::size_t takenBack = 0;
    std::string_view history = ".Undo";
    /// By which the user has made a step.
    UINT command = 0;
    EveryObject everything = {};
    /// The file that a step has brought.
    std::optional<PlacedFile> imported = {};
    std::optional<ReplacedWords> replaced = {};
    /// The step puts what it deletes on the clipboard.
    bool isCut = false;
    /// The call that brings what was on the clipboard.
    std::string pasting = {};
    /// Nothing but a window that came to the front.
    bool isActivation = false;
    bool isOfClosingAll = false;
  };

  void writeHead(const std::string& description, WVGDoc* document, const document::Version& version,
                 bool isOfHistory);
  /// With what may still be undone. A visit is a drawing that came to the front for a question.
  std::unique_ptr<VBARecord> soFar(bool withLastVisits = true) const;
  void listen();
  void showState() const;
  void hearStep(WVGDoc& document, const document::StepNews& step);
  void hearCall(const macros::HostedProject& project, const std::string& module,
                const std::string& procedure);
  static Event eventOf(const CalledMacro& called);
  /// What a macro did that went wrong stands there step by step.
  void hearEndOfCall(bool isWhole);
  void hearCommand(UINT command);
  void note(WVGDoc* document, std::function<void(VBARecord&)> write);
  void takeBack(WVGDoc& document, const document::StepNews& step);
  void bringBack(WVGDoc& document, const document::StepNews& step);
  /// Steps from before the macro, or from a pause, are undone or redone.
  void noteHistory(WVGDoc& document, const document::StepNews& step, const char* member);
  /// How the drawing is after a step.
  static const document::Version& endOf(const Event& event);
  /// The next step only goes on in the text in which this one has typed.
  static bool writesOn(const Event& event, const Event& next);
  static void translate(VBARecord& macro, const Event& event);
  static void write(VBARecord& macro, const Event& event);
  /// One line tells it when no drawing is left.
  void endClosingAll();
  /// Steps that nobody can undo any more need not wait.
  void settle();

  RecordingTarget target_;
  std::unique_ptr<VBARecord> macro_;
  std::deque<Event> waiting_;
  /// Undone since, the last ones behind the others: each with all that it came in.
  std::vector<std::vector<Event>> undone_;
  /// A macro that runs just now, and how many events were waiting when it began.
  std::optional<CalledMacro> called_;
  std::size_t beforeCall_ = 0;
  bool isPaused_ = false;
  /// The last command, until it has made a step.
  UINT chosen_ = 0;
  EveryObject everything_;
  bool isClosingAll_ = false;
  std::vector<Subscription> heard_;
};
