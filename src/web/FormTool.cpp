// Places controls of web forms: a click puts one there. With Shift the next click places another.

#include "module/docview/CommandSteps.h"
#include "module/docview/ViewCommands.h"
#include "module/states/ZAdadStateMachine.h"
#include "module/web/FormField.h"
#include "module/web/Web.h"
#include "module/web/WebLayer.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/DragTool.h"
#include "tools/base/StateMachine.h"
#include "windows/Keys.h"

namespace web {

namespace {

// Used both to register the factory and to start the tool; the two must agree.
constexpr GUID state = stateClass(0xD0);

// Both the commands in addFormTool() and the lookup in start() come from this table, so a new
// control needs just a row here. Passwords have none: a text field is turned into one in its
// properties.
constexpr std::pair<UINT, FormKind> kinds[] = {{cmd::insertRadioButton, FormKind::radioButton},
                                               {cmd::insertCheckBox, FormKind::checkBox},
                                               {cmd::insertSubmitButton, FormKind::submitButton},
                                               {cmd::insertResetButton, FormKind::resetButton},
                                               {cmd::insertTextField, FormKind::textField},
                                               {cmd::insertTextArea, FormKind::textArea},
                                               {cmd::insertDropDownList, FormKind::optionMenu},
                                               {cmd::insertOptionList, FormKind::optionList},
                                               {cmd::insertButton, FormKind::button}};

// start() makes the field that the command stands for, and place() puts it at one point. A press
// that became a drag counts where it ends, and drag() shows nothing on the way.
class CStateHtmlFormObject : public tools::DragTool {
 public:
  int GetStateNumber() const override { return 111; }
  GUID GetStateID() const override { return state; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::cross; }

 protected:
  void start(CZozivorView&, WPARAM command) override {
    const auto row =
        std::ranges::find(kinds, UINT(command.number()), &std::pair<UINT, FormKind>::first);
    // A command that is not in the table leaves field_ as it is.
    if (row != std::end(kinds)) field_ = newFormField(row->second);
  }
  void click(CZozivorView& view, const tools::Pointer& at) override { place(view, at); }
  void drag(CZozivorView&, const tools::Pointer&, const tools::Pointer&) override {}
  void release(CZozivorView& view, const tools::Pointer&, const tools::Pointer& to) override {
    place(view, to);
  }
  // Nothing is in the drawing before place(), so there is nothing to take back.
  void cancel(CZozivorView&) override {}
  // Escape and space leave the tool; other keys are reported as not used.
  bool key(CZozivorView&, int key) override {
    if (key != VK_ESCAPE && key != VK_SPACE) return false;
    goBack();
    return true;
  }

 private:
  void place(CZozivorView& view, const tools::Pointer& at) {
    tools::report(placeFormField(*static_cast<WVGView&>(view).GetDocument(), field_, at.place));
    // The tool is left even if the placing failed. With Shift, field_ is kept and serves for the
    // next click.
    if (!at.shift) goBack();
  }

  FormField field_;
};

}  // namespace

void addFormTool() {
  RegisterStateFactory(state, [] { return std::make_unique<CStateHtmlFormObject>(); });
  addCommands<WVGDoc>([](DocumentCommands& map) {
    for (const auto& [command, kind] : kinds) {
      // The command is copied into the handler, which is called long after the loop has ended.
      map.command(command,
                  [command = command](WVGDoc& document) {
                    // Comes before the question about the web layer, so it happens even if that
                    // refuses.
                    restartBaseState();
                    if (Result refusal = refusalOfWebLayer(document); !refusal)
                      return tools::report(refusal);
                    // The command travels along as the parameter that start() looks up.
                    tools::report(SMCallState(state, document::Ground::drawing, SM_START, command));
                  })
          .update(command, [](WVGDoc& document, CCmdUI& ui) {
            // Off while the contents of a container are edited.
            ui.Enable(!document.GetSelectionInfo().IsEditingContainerContents());
          });
    }
  });
}

}  // namespace web
