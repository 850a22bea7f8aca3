// The panel with all characters of a font.

#include <charconv>

#include "application/RulerFormat.h"
#include "application/text/OnscreenText.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/preferences/WPrefsApp.h"
#include "framework/WDrawDockPPage.h"
#include "module/characters/Characters.h"
#include "module/characters/InsertCharGrid.h"
#include "module/characters/SymbolCurve.h"
#include "module/characters/SymbolState.h"
#include "module/characters/SymbolTiling.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/CodePages.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/OptionPages.h"
#include "module/frame/PropertyFields.h"
#include "names/commands.h"
#include "names/dialogs/InsertCharacter.h"
#include "names/texts/characters.h"
#include "panels/BoundFields.h"
#include "panels/FontBox.h"
#include "text/Sizes.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CSliderCtrl.h"

namespace {

// 72 points make an inch, so this is one point in drawing units.
constexpr double point = unitsPerInch / 72.0;
constexpr units::Range sizes{0.001 * point, 3000 * point};
constexpr UINT fontsChanged = 0x401A;

/// As a number, or as Unicode writes it.
char32_t characterOf(std::string_view text) {
  // Both "U+41" and "65" give A: the prefix switches to base 16, and without it the digits are
  // decimal.
  const bool isHexadecimal = text.starts_with("U+") || text.starts_with("u+");
  if (isHexadecimal) text.remove_prefix(2);
  std::uint32_t code = 0;
  const auto end =
      std::from_chars(text.data(), text.data() + text.size(), code, isHexadecimal ? 16 : 10);
  // The digits must reach to the end of the text. "65x" stops short and gives 0, and so do an
  // empty text and a number too large for 32 bits.
  return end.ec == std::errc() && end.ptr == text.data() + text.size() ? char32_t(code) : 0;
}

// The panel works on the shared SYMBOLINFO, which the drag tool reads too. A change of font, code
// page or filter goes through reload, which builds the list anew and shows everything again.
// Choosing within the list leaves the list alone and touches only the choice, the code field and
// the buttons.
class WInsertCharDockWnd : public WDrawDockPPage {
 public:
  WInsertCharDockWnd() : WDrawDockPPage(dialogs::insertCharacter) {}

 protected:
  using enum dialogs::InsertCharacter::Control;

  const MessageMap& GetMessageMap() const override {
    using Panel = WInsertCharDockWnd;
    static const auto map = [this] {
      MessageMapOf<Panel> all(WDrawDockPPage::GetMessageMap());
      panels::BoundFields::listen(all, font, font, &Panel::OnFont, &Panel::OnOpenFonts);
      all.control(CBN_SELCHANGE, dialogs::InsertCharacter::set, &Panel::reload)
          .control(EN_CHANGE, code, &Panel::OnCode)
          .control(NBN_CHANGE, size, &Panel::OnSize)
          .command(extended, &Panel::reload)
          .command(dialogs::InsertCharacter::tile, &Panel::OnTile)
          .command(tileOptions, &Panel::OnTileOptions)
          .command(dialogs::InsertCharacter::insert, &Panel::insertChosen)
          .message(WM_VSCROLL, &Panel::OnScroll)
          .message(fontsChanged, [](Panel& panel) {
            // Here only the fonts have changed, so the list is read again without taking over the
            // controls as reload does.
            LoadInsertCharFont(panel.info_);
            panel.showAll();
          });
      return all;
    }();
    return map;
  }

  bool OnInitDialog() override {
    grid_.SubclassDlgItem(grid, *this);
    grid_.onChoose = [this] {
      showCode();
      enableButtons();
    };
    grid_.onInsert = [this] { insertChosen(); };
    // The place is enough: the drag tool takes the character itself from symbolInfo(), the object
    // that info_ refers to.
    grid_.onDrag = [](PixelPoint place) { dragSymbol(place); };
    grid_.onScroll = [this] { showRows(); };
    fillCodePages(*GetDlgItem<CComboBox>(dialogs::InsertCharacter::set),
                  loadString(texts::charactersAll));
    fields_.bind(
        font, panels::fontBox({.family = [this] { return info_.family; },
                               .setFamily =
                                   [this](const std::string& name) {
                                     info_.family = name;
                                     reload();
                                   },
                               .documentFonts =
                                   [] {
                                     const WVGDoc* const document = GetActiveVGDoc();
                                     return document
                                                ? panels::CollectDocumentFonts(document->version())
                                                : std::set<std::string>();
                                   },
                               .words = [] { return std::string(); },
                               .showOptions = [] { ShowOptionsSheet(optionsOf::fonts); }}));
    // The check has to show the stored filter, because the next reload reads it back into info_.
    CheckDlgButton(extended, info_.isExtendedOnly);
    CheckDlgButton(tile, info_.isTiled);
    GetDlgItem<WNumbox>(size)->Initialize({.range = sizes, .unit = Unit::point},
                                          tools::preferences().GetSymbolSize());
    LoadInsertCharFont(info_);
    showAll();
    return WDrawDockPPage::OnInitDialog();
  }

  void Refresh() override {
    WNumbox& box = *GetDlgItem<WNumbox>(size);
    const WVGDoc* const document = GetActiveVGDoc();
    // Without a drawing there are no preferences to take a unit from, so the size is shown in
    // points.
    const NumberFormat format = document
                                    ? paperLength(document->version().preferences(), sizes, true)
                                    : NumberFormat{.range = sizes, .unit = Unit::point};
    if (format != box.format()) box.SetFormat(format);
    enableButtons();
  }

 private:
  void OnFont(UINT id) { tools::report(fields_.take(int(id))); }
  void OnOpenFonts(UINT id) { fields_.fill(int(id)); }

  // The code page and the filter go into info_ before the font is read, as LoadInsertCharFont
  // narrows the list by both.
  void reload() {
    info_.codePage = codePageIn(*GetDlgItem<CComboBox>(dialogs::InsertCharacter::set));
    info_.isExtendedOnly = IsDlgButtonChecked(extended) != 0;
    LoadInsertCharFont(info_);
    showAll();
  }

  void showAll() {
    fields_.show();
    // The old row means nothing in a new list, so the grid goes back to the top before the chosen
    // character is shown.
    grid_.scrollTo(0);
    grid_.showChosen();
    showCode();
    enableButtons();
  }

  void showCode() {
    // A is shown as "065". characterOf reads that as decimal 65, so the text written here leads
    // back to the same character.
    const std::string text =
        info_.character() == 0 ? "" : "0" + std::to_string(std::uint32_t(info_.character()));
    // Setting the text of an edit field raises EN_CHANGE, which leads to OnCode. An equal text is
    // therefore not written again.
    if (GetDlgItem(code)->GetWindowText() != text) GetDlgItem(code)->SetWindowText(text);
  }

  void enableButtons() {
    enableItem(dialogs::InsertCharacter::insert, GetActiveVGDoc() && info_.character() != 0);
    enableItem(tileOptions, info_.isTiled);
  }

  // The field itself is left as typed: calling showCode here would turn "U+41" into "065" while
  // the user is still in it.
  void OnCode() {
    const char32_t wanted = characterOf(GetDlgItem(code)->GetWindowText());
    const auto place = info_.characters.find(wanted);
    // Half-typed codes and characters that the filtered list lacks leave the choice alone. The
    // echo of showCode ends here as well, since it names the character already chosen.
    if (wanted == 0 || wanted == info_.character() || place == std::u32string::npos) return;
    info_.chosen = int(place);
    grid_.showChosen();
    enableButtons();
  }

  void OnSize() {
    tools::preferences().SetSymbolSize(toUnit(GetDlgItem<WNumbox>(size)->GetValue()));
  }

  void OnTile() {
    info_.isTiled = IsDlgButtonChecked(tile) != 0;
    enableButtons();
  }

  void OnTileOptions() {
    if (runSymbolTileDialog()) info_.isTiled = true;
  }

  LRESULT OnScroll(WPARAM what) {
    const int now = grid_.firstRow();
    // The order is that of the scroll codes: SB_LINEUP is 0, SB_LINEDOWN 1, SB_PAGEUP 2 and
    // SB_PAGEDOWN 3. At row 10 with 5 rows in sight the targets are 9, 11, 5 and 15.
    const int ways[] = {now - 1, now + 1, now - grid_.rows(), now + grid_.rows()};
    const int kind = int(what.low());
    // Codes beyond SB_PAGEDOWN, such as those of the thumb, have no entry in the table and take
    // the position of the bar.
    grid_.scrollTo(kind <= SB_PAGEDOWN ? ways[kind] : GetDlgItem<CScrollBar>(rows)->GetScrollPos());
    return 0;
  }

  void showRows() {
    CScrollBar& bar = *GetDlgItem<CScrollBar>(rows);
    // The range is never shorter than the grid: 3 rows of characters in a grid of 8 still give a
    // range up to 8.
    bar.SetScrollRange(0, std::max(grid_.allRows(), grid_.rows()), grid_.rows());
    bar.SetScrollPos(grid_.firstRow());
  }

  // While text is being edited the character goes into it. Otherwise a curve is made in the middle
  // of what the view shows, but not in the page sorter.
  void insertChosen() {
    WVGView* const view = GetActiveVGView();
    if (!view || info_.character() == 0) return;
    if (OnscreenText::of(*view->GetDocument())) {
      TypeSymbolIntoText(*view->GetDocument(), info_);
    } else if (SMGetBaseStateID(SMGetActiveStateMachine()) != pageSorterNumber) {
      const PixelRect seen = view->GetClientRect();
      const PixelPoint middle{(seen.left + seen.right) / 2, (seen.top + seen.bottom) / 2};
      if (CreateSymbolCurve(*view, view->zoom().toDrawing(middle), GetSymbolOutline(info_),
                            info_.isTiled)) {
        // Sent and not posted, so the tool has changed before the view gets the focus below.
        AfxGetMainWnd()->SendMessage(WM_COMMAND, cmd::pickTool);
      }
    }
    view->SetFocus();
  }

  // Stands before grid_, which is built from it: members are made in the order of their
  // declaration.
  SYMBOLINFO& info_ = symbolInfo();
  InsertCharGrid grid_{info_};
  panels::BoundFields fields_{*this};
};

}  // namespace

void registerInsertCharacterPanel(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker({.id = dockerIds::insertCharacter,
                        .make = framework::panel<WInsertCharDockWnd>(),
                        .command = cmd::insertCharacter});
}
