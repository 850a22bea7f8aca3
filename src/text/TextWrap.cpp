/*
 * Lets the user choose in a small dialog how text flows around the one selected object, and at
 * what distance. showTextWrap reads the present wrap, hands it to the dialog and, after OK, logs
 * what the dialog has left in `wrap`. An empty optional means no wrap, both on the way in and on
 * the way out, so removing a wrap takes the same path as setting one.
 */
#include "module/text/TextWrap.h"

#include "application/RulerFormat.h"
#include "base/Strings.h"
#include "document/Reach.h"
#include "document/TextShapes.h"
#include "document/operations/text/TextLog.h"
#include "names/dialogs/TextWrap.h"
#include "names/texts/text.h"
#include "tools/base/Creation.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CDialog.h"

namespace {

/// In the order of text::Wrap.
constexpr TextId ways[] = {texts::textWrapContourLeft,  texts::textWrapContourRight,
                           texts::textWrapContourBoth,  texts::textWrapBoxLeft,
                           texts::textWrapBoxRight,     texts::textWrapBoxBoth,
                           texts::textWrapAboveAndBelow};

/// Opens below its button.
class WTBIWrapTextDropDown : public CDialog {
 public:
  WTBIWrapTextDropDown(std::optional<CTxtRepelInfo> now, PixelPoint place)
      : CDialog(dialogs::textWrap), wrap(std::move(now)), place_(place) {}

  std::optional<CTxtRepelInfo> wrap;

 protected:
  using enum dialogs::TextWrap::Control;

  const MessageMap& GetMessageMap() const override {
    using Self = WTBIWrapTextDropDown;
    // Built once and shared by all windows of the class, so the handler must get its window as
    // `self` and capture nothing.
    static const auto map =
        MessageMapOf<Self>(CDialog::GetMessageMap()).commands(none, above, [](Self& self) {
          self.enableItem(distance, !self.IsDlgButtonChecked(none));
        });
    return map;
  }

  bool OnInitDialog() override {
    // The buttons of the ways follow `none` in the order of `ways`: a style of 2 checks firstWay +
    // 2.
    CheckDlgButton(wrap ? firstWay + int(wrap->style) : int(none), true);
    constexpr double greatest = document::greatestWrapOffset;
    GetDlgItem<WNumbox>(distance)->Initialize(
        drawnLength(GetActiveVGDoc()->version().preferences(), {-greatest, greatest}),
        wrap.value_or(CTxtRepelInfo()).offset);
    enableItem(distance, wrap.has_value());
    const bool isFocusLeft = CDialog::OnInitDialog();
    const PixelRect now = GetWindowRect();
    MoveWindow(onScreen({place_.x, place_.y, place_.x + now.width(), place_.y + now.height()}));
    return isFocusLeft;
  }

  void OnOK() override {
    // Starting from empty, the loop leaves no wrap when `none` is the checked button. After Cancel
    // `wrap` still holds the old value, which is why showTextWrap logs after IDOK alone.
    wrap.reset();
    for (int i = 0; i < int(std::size(ways)); ++i) {
      if (!IsDlgButtonChecked(firstWay + i)) continue;
      wrap.emplace();
      wrap->style = text::Wrap(i);
      wrap->offset = toUnit(GetDlgItem<WNumbox>(distance)->GetValue());
    }
    CDialog::OnOK();
  }

 private:
  static constexpr int firstWay = none + 1;

  PixelPoint place_;
};

}  // namespace

std::span<const TextId> waysOfTextWrap() {
  return ways;
}

std::optional<CTxtRepelInfo> wrapOfSelection(const WVGDoc& document) {
  // The node that carries the wrap can be another than the selected one, so it is looked up first.
  const auto meant = nodesMeant(document.version(), {document.selection().first()}, {},
                                document::Partners::controls);
  return meant.empty() ? std::nullopt : wrapAround(document.handle(meant.front()));
}

void showTextWrap(CWnd&, const PixelRect& button) {
  WVGDoc* const document = GetActiveVGDoc();
  if (!document || !document->TreeMgr()->OneNodeSelected()) return;
  WTBIWrapTextDropDown dialog(wrapOfSelection(*document), {button.left, button.bottom});
  if (dialog.DoModal() != IDOK) return;
  using Wrap = Each<CTxtRepelInfo>;
  tools::report(LogTextRepel(*document, dialog.wrap ? Wrap::alike(*dialog.wrap) : Wrap::gone()));
}
