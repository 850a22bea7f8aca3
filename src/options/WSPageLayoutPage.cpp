// How pages lie beside each other, on the screen and on printed sheets.

#include <numeric>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/docview/WVGDoc.h"
#include "module/options/Pages.h"
#include "module/options/PaperPreview.h"
#include "module/options/WPageInfo.h"
#include "names/dialogs/PageLayoutPage.h"
#include "names/texts/options.h"
#include "print/Faces.h"
#include "surface/DeviceContext.h"
#include "windows/controls/CComboBox.h"

namespace {

using enum dialogs::PageLayoutPage::Control;
using print::Arrangement;

/// Of the first side that is full. Outside a booklet its last page lies beside the first one.
std::vector<int> numbersOn(std::span<const print::Field> fields, Arrangement arrangement,
                           bool isLeftFirst) {
  std::vector<int> numbers(fields.size());
  // Page 1 then stands alone on the right, and the first full side has 2 and 3. In the other cases
  // counting starts with 1.
  const bool isFirstAlone = arrangement == Arrangement::facing && !isLeftFirst;
  std::iota(numbers.begin(), numbers.end(), isFirstAlone ? 2 : 1);
  const WVGDoc* const document = GetActiveVGDoc();
  // A booklet has four pages to a sheet, so the count is rounded up: 5 pages give (5 + 3) / 4 * 4
  // = 8, and the outer side has 8 beside 1, while 4 pages stay 4. Only two numbers are left here,
  // so a booklet side must not have more than two fields.
  if (arrangement == Arrangement::booklet && document)
    numbers = {int(document->version().pages().size() + 3) / 4 * 4, 1};
  return numbers;
}

/// The pages of one side with their numbers, and a bar where the top of each is.
PaperPreview::Contents drawingOf(std::span<const print::Field> fields, std::vector<int> numbers,
                                 int columns, int rows) {
  // Runs whenever the preview is painted, after this function has returned. The numbers are
  // copied, but of the fields only the span is, so the fields themselves must live as long as the
  // preview may draw them.
  return [=](CDC& dc, const PixelRect& paper) {
    constexpr int bar = 3;
    const auto selected = dc.select(CPen{PS_DOT, 1, RGB(127, 127, 127)}, NULL_BRUSH);
    dc.SetTextColor(RGB(0, 0, 0));
    dc.SetBkMode(TRANSPARENT);
    for (std::size_t i = 0; i < fields.size(); ++i) {
      const print::Field& field = fields[i];
      // Rows count upwards from the bottom while pixels count downwards, hence the subtraction.
      // Multiplying before dividing lets neighbours share an edge without a gap: 101 pixels in two
      // columns give 0 to 50 and 50 to 101.
      const PixelRect page{paper.left + paper.width() * field.column / columns,
                           paper.bottom - paper.height() * (field.row + 1) / rows,
                           paper.left + paper.width() * (field.column + 1) / columns,
                           paper.bottom - paper.height() * field.row / rows};
      dc.Rectangle(page);
      // The bar marks the head of the page, which is at the lower edge if the page is printed
      // upside down.
      const int top = field.isUpsideDown ? page.bottom - bar : page.top;
      dc.FillSolidRect({page.left, top, page.right, top + bar}, RGB(127, 127, 127));
      dc.DrawText(std::to_string(numbers[i]), page, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
    }
  };
}

// Chooses the arrangement of pages and whether they face each other. The shared page info gets the
// arrangement as soon as it is shown, because the page size and the preview are worked out from
// it, while the two check boxes are stored only when the page is left. What they may say depends
// on the arrangement, through canFace and hasSides.
class WSPageLayoutPage : public WSPageInfoPageBase {
 public:
  WSPageLayoutPage() : WSPageInfoPageBase(dialogs::pageLayoutPage) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WSPageLayoutPage>(WSPageInfoPageBase::GetMessageMap())
                                .control(CBN_SELENDOK, layout, &WSPageLayoutPage::OnChoice)
                                .command(facing, &WSPageLayoutPage::OnChoice)
                                .command(leftFirst, &WSPageLayoutPage::OnChoice);
    return map;
  }

  bool OnInitDialog() override {
    const bool focusToFirst = WSPageInfoPageBase::OnInitDialog();
    preview_.SubclassDlgItem(preview, *this);
    const IDrawPageSetupData& setup = GetPageInfo().setup;
    CComboBox& choice = *GetDlgItem<CComboBox>(layout);
    // Stops before labels, which are not offered here. The place in the list equals the value of
    // the arrangement, and chosen relies on that.
    for (int each = 0; each < int(Arrangement::labels); ++each) {
      choice.AddString(loadString("print.arrangement-" + std::to_string(each)));
    }
    CheckDlgButton(facing, setup.hasFacingPages);
    CheckDlgButton(leftFirst, setup.isLeftPageFirst);
    return focusToFirst;
  }

  bool OnSetActive() override {
    // They are counted from 1, and an envelope chosen meanwhile has none but the first.
    GetDlgItem<CComboBox>(layout)->SetCurSel(GetPageInfo().setup.layout - 1);
    enableItem(layout, GetPageInfo().canHaveLayout());
    // Done on each visit, since the paper and the labels may have been changed on other pages.
    showChoice();
    return WSPageInfoPageBase::OnSetActive();
  }

  bool OnKillActive() override {
    IDrawPageSetupData& setup = GetPageInfo().setup;
    GetPageInfo().useLayout(int(chosen()) + 1);
    // A tick in a disabled box does not count: an arrangement whose pages cannot face each other
    // stores false, whatever the box still shows.
    setup.hasFacingPages = canFace() && IsDlgButtonChecked(facing);
    setup.isLeftPageFirst = IsDlgButtonChecked(leftFirst);
    return WSPageInfoPageBase::OnKillActive();
  }

 private:
  Arrangement chosen() const { return Arrangement(GetDlgItem<CComboBox>(layout)->GetCurSel()); }
  /// Cards that open upwards have no pages that face each other.
  bool canFace() const {
    // The comparison uses the order of the enumeration: everything up to the booklet can face, and
    // of those after it only the side fold card.
    return !GetPageInfo().isForLabels() &&
           (chosen() <= Arrangement::booklet || chosen() == Arrangement::sideFoldCard);
  }
  /// Folding decides it for the others.
  bool hasSides() const {
    // Asking which side comes first makes sense for the facing arrangement itself, or for single
    // pages that are shown as facing.
    return canFace() && (chosen() == Arrangement::facing ||
                         (chosen() == Arrangement::single && IsDlgButtonChecked(facing)));
  }

  /// A booklet would be shown with other pages beside each other than it is printed with.
  void OnChoice() {
    // Clears the box before showChoice reads it for the page numbers, so a side chosen earlier
    // does not linger in a disabled box.
    if (!hasSides()) CheckDlgButton(leftFirst, false);
    showChoice();
  }

  void showChoice() {
    // Must come first, as the sides of the page and the paper read below follow from the layout.
    GetPageInfo().useLayout(int(chosen()) + 1);
    enableItem(facing, canFace());
    enableItem(leftFirst, hasSides());
    const IDrawPageSetupData& setup = GetPageInfo().setup;
    SetDlgItemText(about, loadString("page-layout.about-" + std::to_string(int(chosen()))));
    // The unit is named once, after the height. Each side is converted with the resolution of its
    // own direction, which matters for lengths in pixels.
    SetDlgItemText(page, filled(loadString(texts::sidesOfPage),
                                {units::format(setup.width, setup.horizontalUnits,
                                               {.withName = false}, GetPageInfo().resolution),
                                 units::format(setup.height, setup.horizontalUnits, {},
                                               GetPageInfo().resolutionUp)}));
    const auto fields = print::fieldsOf(chosen());
    // Columns and rows count from 0, so a highest column of 1 means two columns. The maximum is
    // not defined for an empty range, so an arrangement needs at least one field.
    const int columns = std::ranges::max(fields, {}, &print::Field::column).column + 1;
    const int rows = std::ranges::max(fields, {}, &print::Field::row).row + 1;
    const auto [width, height] = GetPageInfo().paper();
    const std::vector<int> numbers = numbersOn(fields, chosen(), IsDlgButtonChecked(leftFirst));
    preview_.show(width, height, drawingOf(fields, numbers, columns, rows));
  }

  PaperPreview preview_;
};

}  // namespace

options::Page options::makePageLayoutPage() {
  return std::make_unique<WSPageLayoutPage>();
}
