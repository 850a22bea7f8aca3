// What anybody may tell the user in the status bar. By itself the bar describes the selection and
// the tool in use; what is written here takes their place for a while. For the thread of the user
// interface alone.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/Event.h"

namespace fills {
class Fill;
class Outline;
}  // namespace fills

enum class StatusPane {
  /// Where the pointer is.
  position = 29576,
  /// What it snaps to.
  cursorTarget = 29577,
  /// What is selected, or what a tool measures.
  information = 43143,
  details = 43144,
  /// What the tool does next.
  prompt = 43146,
};

/// An empty text gives the pane back. So does a change of the drawing or of the selection with
/// `information` and `details`, a move of the pointer with `position` and `cursorTarget`, and the
/// choice of another tool with all of them.
void StatusSetCategoryText(std::string text, StatusPane pane);
const std::string& StatusGetCategoryText(StatusPane pane);
void StatusClearSelectionInfo();
void StatusClearPointerInfo();
void StatusClearAll();

/// What a tool holds to give it to objects. It shows in place of what the selection has, until
/// another tool is chosen.
void StatusSetHeldFill(std::shared_ptr<const fills::Fill> fill);
const std::shared_ptr<const fills::Fill>& StatusGetHeldFill();
/// The same for an outline.
void StatusSetHeldOutline(std::shared_ptr<const fills::Outline> outline);
const std::shared_ptr<const fills::Outline>& StatusGetHeldOutline();

/// News that needs no answer, such as "Saved". It goes after some seconds, or when the
/// user selects something else.
void StatusSetMessageText(std::string text);
std::string StatusGetMessageText();
void StatusClearMessageText();

// The progress meter. It is painted at once, also in the middle of a command.

/// Does nothing while a meter is shown.
void StatusBeginProgress(bool isCancellable);
/// Begins a meter that can be cancelled when there is none; 100 and -1 end it.
void StatusSetProgress(int percent, std::string text = {});
void StatusEndProgress();
bool StatusIsProgressShown();

/// For work that keeps the thread: called between its steps, it throws away what the user types
/// meanwhile, and notes whether Escape was among it. Does nothing without a meter.
void StatusPumpKeyMessages();
void StatusResetCancelRequest();
bool StatusIsCancelRequested();
/// For who has seen Escape himself. False where no meter heeds it, or when it was pressed before.
bool StatusRequestCancel();

/// A meter for as long as a piece of work lasts:
///
///   StatusProgress progress(text);
///   for (...) if (!progress.reach(page, pages)) return cancelled;
class StatusProgress {
 public:
  explicit StatusProgress(std::string text, bool isCancellable = true);
  ~StatusProgress();
  StatusProgress(const StatusProgress&) = delete;
  StatusProgress& operator=(const StatusProgress&) = delete;

  /// False when the user wants no more.
  bool reach(double done, double total = 1);

 private:
  std::string text_;
  /// Work inside other work leaves the meter to that.
  bool ownsMeter_;
};

// For whoever shows the bar.

struct StatusMeter {
  int percent = 0;
  std::string text;
  bool isCancellable = false;
};
const std::optional<StatusMeter>& StatusGetProgress();
/// A new bar begins empty.
void StatusReset();
/// Told when the meter or the message has changed.
Event<>& StatusNews();
