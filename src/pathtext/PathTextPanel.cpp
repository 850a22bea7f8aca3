// The panel for text on a path. What is changed there shows at once.

#include "framework/WDrawDockPPage.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/pathtext/PathText.h"
#include "module/text/TextValues.h"
#include "names/commands.h"
#include "names/dialogs/TextOnPath.h"
#include "tools/base/Creation.h"

namespace {

constexpr GUID pathTextPanel = "7c59cf75-5a30-4b2b-82e8-e80d8f9f0b28"_guid;

class WDRAWFitTextDockWnd : public WDrawDockPPage {
 public:
  WDRAWFitTextDockWnd() : WDrawDockPPage(dialogs::textOnPath) {}

 protected:
  using enum dialogs::TextOnPath::Control;

  const MessageMap& GetMessageMap() const override {
    using Panel = WDRAWFitTextDockWnd;
    // Built once, by the first panel, and shared after that. It keeps member functions and not
    // this panel, so it fits any later one.
    static const auto map = [this] {
      MessageMapOf<Panel> all(WDrawDockPPage::GetMessageMap());
      panels::BoundFields::listen(all, side, otherSide, &Panel::OnChange, &Panel::OnOpen);
      return all;
    }();
    return map;
  }

  bool OnInitDialog() override {
    using namespace text_values;
    // The values stand in the order of the control numbers that begin at `side`; a value out of
    // order would be bound to the wrong control.
    fields_.bindFrom(side, sideOfPath(), distanceFromPath(), text_values::placement(),
                     offsetAlongPath(), text_values::orientation(), text_values::otherSide());
    return WDrawDockPPage::OnInitDialog();
  }

  /// Also for a text beside a curve: the first choice lays it along that one.
  void Refresh() override {
    const bool isAny = text_values::otherSide().value().has_value();
    // Counts on the controls from `side` to `otherSide` having numbers without a gap.
    for (int id = side; id <= dialogs::TextOnPath::otherSide; ++id) enableItem(id, isAny);
    fields_.show();
  }

 private:
  void OnChange(UINT id) {
    // Refresh follows even when the change failed, so the controls go back to what the text really
    // has.
    tools::report(fields_.take(int(id)));
    Refresh();
  }
  // The choices of a list are made when it is opened.
  void OnOpen(UINT id) { fields_.fill(int(id)); }

  panels::BoundFields fields_{*this};
};

}  // namespace

void registerPathTextPanel(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker({.id = pathTextPanel,
                        .make = framework::panel<WDRAWFitTextDockWnd>(),
                        .command = cmd::textOnPath});
}
