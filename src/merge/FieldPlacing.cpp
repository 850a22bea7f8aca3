// Puts merge fields into the drawing: the bar offers their names, and each click makes a text.

#include "application/Status.h"
#include "application/text/OnscreenText.h"
#include "base/Strings.h"
#include "document/BegunText.h"
#include "document/PageTree.h"
#include "document/TextFields.h"
#include "document/operations/Objects.h"
#include "module/docview/WVGView.h"
#include "module/frame/PropertyFields.h"
#include "module/merge/PrintMerge.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/commands.h"
#include "names/texts/merge.h"
#include "names/texts/operations.h"
#include "tools/base/Creation.h"
#include "tools/base/DragTool.h"
#include "tools/base/StateMachine.h"
#include "windows/Keys.h"

namespace merge {

namespace {

constexpr GUID state = "6b0a7f0e-6a1d-4a53-9d0c-0c4b0e7f3a52"_guid;
constexpr int stateNumber = 124;

/// Null when there is none.
const CMergeField* chosenField(WVGDoc* document) {
  if (!document) return nullptr;
  const PrintMergeContext& context = contextOf(*document);
  if (!context.data || context.data->fields().empty()) return nullptr;
  const auto& fields = context.data->fields();
  return &fields[std::min(context.chosenField, fields.size() - 1)];
}

Result createField(WVGDoc& document, Point place, const std::string& name) {
  if (const auto layer = document::placeOfNewObjects(document.version()); !layer)
    return layer.result();
  const document::BegunText begun(document);
  const WNodeHandle text = createFieldText(document, place, name);
  if (!text) return document::refused(texts::operationOutOfRange);
  document.TreeMgr()->ClearSel();
  document.TreeMgr()->SelectNode(text);
  return LogObjectCreate({document, {text}});
}

/// Lies above the tool in use until the user ends it.
class FieldPlacing : public tools::DragTool {
 public:
  int GetStateNumber() const override { return stateNumber; }
  GUID GetStateID() const override { return state; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::cross; }

  static bool isRunning() {
    const IDrawStateMachine* const machine = SMGetActiveStateMachine();
    return machine && machine->GetStateAt(0) && machine->GetStateAt(0)->GetStateID() == state;
  }

 protected:
  void start(CZozivorView& view, WPARAM) override {
    // A click that ends the typing in a bar would do no more.
    view.SetFocus();
    StatusSetCategoryText(loadString(texts::mergePlacing), StatusPane::prompt);
  }
  void end(CZozivorView&) override { StatusSetCategoryText({}, StatusPane::prompt); }

  std::optional<CSnappingManager::How> snapping(CZozivorView&, const tools::Pointer&) override {
    return CSnappingManager::How();
  }
  void click(CZozivorView& view, const tools::Pointer& at) override { place(view, at.place); }
  /// Its first press has placed a field: another one would lie exactly on that.
  void doubleClick(CZozivorView&, const tools::Pointer&) override {}
  void drag(CZozivorView&, const tools::Pointer&, const tools::Pointer&) override {}
  void release(CZozivorView& view, const tools::Pointer&, const tools::Pointer& to) override {
    place(view, to.place);
  }
  void cancel(CZozivorView&) override {}
  bool key(CZozivorView&, int key) override {
    if (key != VK_ESCAPE) return false;
    goBack();
    return true;
  }

 private:
  static void place(CZozivorView& view, Point at) {
    WVGDoc& document = *static_cast<WVGView&>(view).GetDocument();
    if (const CMergeField* const field = chosenField(&document))
      tools::report(createField(document, at, field->name));
  }
};

std::vector<framework::Choice> fieldChoices() {
  std::vector<framework::Choice> choices;
  WVGDoc* const document = GetActiveVGDoc();
  if (!chosenField(document)) return choices;
  for (const CMergeField& field : contextOf(*document).data->fields())
    choices.push_back({field.name, ""});
  return choices;
}

}  // namespace

void placeField(WVGDoc& document) {
  const CMergeField* const field = chosenField(&document);
  if (!field) return;
  if (OnscreenText* const edited = OnscreenText::of(document)) {
    edited->change([&](TEXT& text) { return insertField(text, field->name); });
    if (WVGView* const view = GetActiveVGView()) view->SetFocus();
    return;
  }
  if (FieldPlacing::isRunning()) return SMDispatchMessage(SM_END);
  tools::report(SMCallState(state, document::Ground::drawing));
}

void registerFieldPlacing(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(
      cmd::mergeField,
      {framework::ChoiceField{.label = {},
                              .width = 120,
                              .choices = &fieldChoices,
                              .shown =
                                  [] {
                                    const CMergeField* const field = chosenField(GetActiveVGDoc());
                                    return framework::Choice{field ? field->name : "", ""};
                                  },
                              .choose =
                                  [](std::size_t place) {
                                    if (WVGDoc* const document = GetActiveVGDoc())
                                      contextOf(*document).chosenField = place;
                                  }}});
}

void initializeFieldPlacing() {
  RegisterStateFactory(state, [] { return std::make_unique<FieldPlacing>(); });
  addCommands<WVGDoc>([](DocumentCommands& map) {
    for (const UINT id : {cmd::mergeField, cmd::placeMergeField}) {
      map.update(id, [](WVGDoc& document, CCmdUI& ui) {
        ui.Enable(chosenField(&document) != nullptr);
        ui.SetCheck(FieldPlacing::isRunning());
      });
    }
  });
}

}  // namespace merge
