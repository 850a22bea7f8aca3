// The macro recorder: what the user does becomes a macro that does it again.

#include "module/app/AppCommands.h"
#include "module/app/Moments.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/WVBAApp.h"
#include "module/recording/MacroRecorder.h"
#include "names/commands.h"

namespace recording {

namespace {

MacroRecorder& recorder() {
  return MacroRecorder::instance();
}

bool canStart() {
  return !recorder().isRecording() &&
         WVBAApp::instance().GetVBAState() != WVBAApp::State::unavailable;
}

void addRecorderCommands(AppCommands& map) {
  map.command(cmd::recordMacro, [](WVGApp&) { recorder().StartRecording(); })
      .update(cmd::recordMacro, [](WVGApp&, CCmdUI& ui) { ui.Enable(canStart()); })
      .command(cmd::pauseRecording, [](WVGApp&) { recorder().TogglePauseRecording(); })
      .update(cmd::pauseRecording,
              [](WVGApp&, CCmdUI& ui) {
                ui.Enable(recorder().isRecording());
                ui.SetCheck(recorder().isPaused());
              })
      .command(cmd::stopRecording, [](WVGApp&) { recorder().StopRecording(); })
      .update(cmd::stopRecording, [](WVGApp&, CCmdUI& ui) { ui.Enable(recorder().isRecording()); });
}

void addHistoryCommand(DocumentCommands& map) {
  map.command(cmd::recordHistory, [](WVGDoc& document) { recorder().RecordHistory(document); })
      .update(cmd::recordHistory, [](WVGDoc& document, CCmdUI& ui) {
        ui.Enable(canStart() && document.GetTransactionMgr()->CanUndoTransaction().has_value());
      });
}

}  // namespace

void install() {
  addCommands<WVGApp>(addRecorderCommands);
  addCommands<WVGDoc>(addHistoryCommand);
  onMoment(Moment::copying, [] { recorder().keepForCopies(); });
  onOccasion([](const Announcement& announcement) {
    recorder().hear(announcement);
    return true;
  });
}

}  // namespace recording
