// The paper: one that everybody has, one of the user's own, or any size.

#include "application/Desktop.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/WPaperTypeMgr.h"
#include "module/controls/NameDialog.h"
#include "module/docview/PaperBoxes.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/OptionPages.h"
#include "module/options/Pages.h"
#include "module/options/PaperPreview.h"
#include "module/options/WPageInfo.h"
#include "module/selection/SelectionQuestions.h"
#include "names/dialogs/PaperPage.h"
#include "names/texts/options.h"
#include "print/Printers.h"
#include "tools/base/Creation.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/UnitChoice.h"
#include "windows/controls/WNumbox.h"

namespace {

using enum dialogs::PaperPage::Control;

// Half of the longest side that the boxes for the paper allow.
constexpr double largestBleed = PaperBoxes::largestSide / 2;
constexpr const char* usualResolutions[] = {"72", "96", "100", "150", "200", "300"};
// The limits for typed resolutions. They are wider than the suggestions above.
constexpr units::Range resolutions{1, 10'000};

// Gives "300" for equal resolutions and "300 x 150" for unequal ones. OnResolution reads the same
// form and compares with this text to see whether anything was typed.
std::string textOf(Resolution across, Resolution up) {
  const std::string text = units::format(across.perInch(), Unit::integer);
  return across == up ? text : text + " x " + units::format(up.perInch(), Unit::integer);
}

// Sets the paper of the drawing by name, by size, from the printer or from what is drawn. A
// handler takes the input into the page info shared with the other pages and then refreshes the
// controls from it, with showAll for everything or showButtons if only the boxes have changed.
// Bleed, frame and the scope of the change wait until the page is left. Named papers live in
// WPaperTypeMgr, which outlasts this page.
class WSPageSizePage : public WSPageInfoPageBase {
 public:
  WSPageSizePage()
      : WSPageInfoPageBase(dialogs::paperPage),
        boxes_(*this, {papers, width, height, portrait, landscape}) {}

 protected:
  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<WSPageSizePage>(WSPageInfoPageBase::GetMessageMap())
                                .command(normal, &WSPageSizePage::OnNormalPaper)
                                .command(labels, &WSPageSizePage::OnLabels)
                                .control(NBN_CHANGE, width, &WSPageSizePage::OnSize)
                                .control(NBN_CHANGE, height, &WSPageSizePage::OnSize)
                                .control(NBN_UNIT, width, &WSPageSizePage::OnUnitOfBox)
                                .control(CBN_SELENDOK, unit, &WSPageSizePage::OnUnit)
                                .control(CBN_SELENDOK, papers, &WSPageSizePage::OnPaper)
                                .control(CBN_SELENDOK, resolution, &WSPageSizePage::OnResolution)
                                .control(CBN_KILLFOCUS, resolution, &WSPageSizePage::OnResolution)
                                .command(portrait, &WSPageSizePage::OnTurn)
                                .command(landscape, &WSPageSizePage::OnTurn)
                                .command(fromPrinter, &WSPageSizePage::OnFromPrinter)
                                .command(fit, &WSPageSizePage::OnFit)
                                .command(savePaper, &WSPageSizePage::OnSave)
                                .command(renamePaper, &WSPageSizePage::OnRename)
                                .command(removePaper, &WSPageSizePage::OnRemove);
    return map;
  }

  bool OnInitDialog() override {
    const bool focusToFirst = WSPageInfoPageBase::OnInitDialog();
    const IDrawPageSetupData& setup = GetPageInfo().setup;
    preview_.SubclassDlgItem(preview, *this);
    GetDlgItem<CComboBox>(resolution)
        ->SetStrings({std::begin(usualResolutions), std::end(usualResolutions)});
    // A negative bleed is shown as 0. OnKillActive compares with the same 0, so it is not
    // overwritten unread.
    GetDlgItem<WNumbox>(bleed)->Initialize(GetPageInfo().lengths(0, largestBleed),
                                           std::max(setup.bleed, 0));
    CheckDlgButton(onlyThis, setup.forCurrentPage);
    tellOfDamaged(WPaperTypeMgr::instance().damaged());
    return focusToFirst;
  }

  bool OnSetActive() override {
    // The unit may have changed since the last visit, so this goes before the controls are filled.
    followRulers();
    showAll();
    return WSPageInfoPageBase::OnSetActive();
  }

  bool OnKillActive() override {
    if (!WSPageInfoPageBase::OnKillActive()) return false;
    WPageInfo& info = GetPageInfo();
    // For labels the size and the resolution are disabled and not taken from the controls.
    if (!info.isForLabels()) {
      // Takes what stands in the boxes now, so that leaving the page does not depend on an earlier
      // message.
      OnSize();
      OnResolution();
    }
    const std::int32_t wanted = toUnit(GetDlgItem<WNumbox>(bleed)->GetValue());
    // Drawings that never had any may say so by less than nothing.
    if (wanted != std::max(info.setup.bleed, 0)) info.setup.bleed = wanted;
    info.setup.forCurrentPage = IsDlgButtonChecked(onlyThis);
    info.addsFrame = IsDlgButtonChecked(frame);
    return true;
  }

  void OnOK() override {
    WSPageInfoPageBase::OnOK();
    // Applied once more, it would draw a second one.
    CheckDlgButton(frame, false);
  }

 private:
  /// Null for a size that has no name.
  const document::PaperType* paper() const {
    // Goes by the size in the boxes, not by the entry in the list, so a typed size that matches a
    // known paper counts as that paper.
    return document::paperOfSize(boxes_.width(), boxes_.height());
  }

  // Fills all controls from the page info and loses what was typed but not yet taken in. Handlers
  // must therefore store their input first.
  void showAll() {
    const WPageInfo& info = GetPageInfo();
    const Unit shown = info.setup.horizontalUnits;
    CheckRadioButton(normal, labels, info.isForLabels() ? labels : normal);
    const auto [width, height] = info.paper();
    // Given the unit and both resolutions together with the size, since a length in pixels cannot
    // be shown without them.
    boxes_.show(width, height, shown, info.resolution, info.resolutionUp);
    fillWithUnits(*GetDlgItem<CComboBox>(unit), units::lengths(), shown);
    GetDlgItem<WNumbox>(bleed)->SetFormat(info.lengths(0, largestBleed));
    SetDlgItemText(resolution, textOf(info.resolution, info.resolutionUp));
    showButtons();
  }

  void showButtons() {
    const WPageInfo& info = GetPageInfo();
    const bool isNormal = !info.isForLabels();
    const WVGDoc& document = *GetActiveVGDoc();
    for (const int control : {papers, width, height, unit, portrait, landscape, fromPrinter, fit}) {
      enableItem(control, isNormal);
    }
    enableItem(labels, canBeLabels());
    // The resolution can be edited only while the page is measured in pixels.
    enableItem(resolution, isNormal && info.setup.horizontalUnits == Unit::pixel);
    enableItem(onlyThis, isNormal && selection::CanPagesDiffer(document));
    // The test for null has to come first, as a size without a name has no paper to ask about.
    const bool isOwn = paper() && WPaperTypeMgr::instance().isOwn(*paper());
    // Saving is for sizes that have no name yet, renaming and removing for papers of the user's
    // own. The handlers of those two rely on this.
    enableItem(savePaper, isNormal && !paper());
    enableItem(renamePaper, isNormal && isOwn);
    enableItem(removePaper, isNormal && isOwn);
    isNormal ? preview_.show(boxes_.width(), boxes_.height())
             : preview_.show(info.labels.width, info.labels.height, drawingOf(info.label()));
  }

  void OnNormalPaper() {
    GetPageInfo().useNormalPaper();
    showAll();
  }
  /// The last ones, or else the first that are listed. On their page others can be chosen.
  void OnLabels() {
    WPageInfo& info = GetPageInfo();
    // A second click on the chosen button must not move the user to another page.
    if (info.isForLabels()) return;
    // A width of zero means that no labels have been used yet. Then the first of the first maker
    // is taken, which relies on a listed maker having at least one. If there are no makers either,
    // the paper stays normal.
    const LabelTemplate last = info.label();
    const WLabelTemplates all;
    if (last.width > 0) {
      info.useLabel(last);
    } else if (!all.makers().empty()) {
      info.useLabel(all.makers().front().labels.front());
    }
    showAll();
    ShowOptionPage(*this, options::labelsPage);
  }

  void OnSize() {
    boxes_.takeSize();
    takeBoxes();
  }
  void takeBoxes() {
    const auto [width, height] = GetPageInfo().paper();
    // The page info is left alone if the size is the same, so merely passing through the boxes
    // does not choose a paper anew.
    if (width != boxes_.width() || height != boxes_.height())
      GetPageInfo().usePaper({boxes_.width(), boxes_.height()});
    showButtons();
  }
  void OnPaper() {
    boxes_.takePaper();
    takeBoxes();
    const document::PaperType* const chosen = paper();
    // The size taken from the list may belong to no known paper. Then there is no unit or
    // resolution to adopt.
    if (!chosen) return;
    if (chosen->unit == Unit::pixel)
      GetPageInfo().resolution = GetPageInfo().resolutionUp = chosen->resolution;
    // measureIn returns at once for a unit already in use, so in that case the controls must be
    // refreshed directly.
    chosen->unit == GetPageInfo().setup.horizontalUnits ? showAll() : measureIn(chosen->unit);
  }
  void OnTurn(UINT way) {
    // Either button passes its own number, so one handler serves both directions.
    boxes_.turn(way == landscape);
    takeBoxes();
  }

  void OnUnit() { measureIn(chosenUnit(*GetDlgItem<CComboBox>(unit), Unit::millimetre)); }
  void OnUnitOfBox() { measureIn(GetDlgItem<WNumbox>(width)->format().unit); }
  void measureIn(Unit wanted) {
    // Nothing is converted or refreshed for the unit that is already in use.
    if (wanted == GetPageInfo().setup.horizontalUnits) return;
    chooseUnit(wanted);
    showAll();
  }

  void OnResolution() {
    WPageInfo& info = GetPageInfo();
    const std::string typed = GetDlgItemText(resolution);
    // Losing the focus without an edit ends here, so the resolution is not set again from its own
    // text.
    if (typed == textOf(info.resolution, info.resolutionUp)) return;
    // "300", or "300 x 150" for pixels that are higher than wide.
    const std::size_t sign = typed.find('x');
    // For "300 x 150" the sign is at 4, which leaves "300 " and " 150". Without a sign the whole
    // text is taken for both directions.
    const auto across = units::parse(typed.substr(0, sign), Unit::integer, {}, resolutions);
    const auto up = sign == std::string::npos
                        ? across
                        : units::parse(typed.substr(sign + 1), Unit::integer, {}, resolutions);
    // Both parts must be readable, or neither is used. showAll then puts the former text back in
    // place of the wrong one.
    if (across && up) {
      info.resolution = Resolution::perInch(*across);
      info.resolutionUp = Resolution::perInch(*up);
    }
    showAll();
  }

  void OnFromPrinter() {
    const auto printer = print::abilitiesOf("");
    // A printer that cannot be asked and one that tells no usual paper have different reasons to
    // report. In both cases the paper stays as it is.
    if (!printer || printer->stock.usual.width == 0) {
      return tools::report(printer ? Result::failure(texts::printerHasNoUsualPaper)
                                   : printer.result());
    }
    GetPageInfo().usePaper({printer->stock.usual.width, printer->stock.usual.height});
    showAll();
  }

  /// The middle of the page stays, and all that is drawn comes to lie on it.
  void OnFit() {
    const Rect drawn = boxOfObjects(GetActiveVGDoc()->version());
    // An empty drawing has nothing to fit to.
    if (drawn.isEmpty()) return;
    // As the middle stays at zero, the farther edge decides and counts twice: from -30 mm to 50 mm
    // gives 2 * 50 = 100 mm. The sum is done in 64 bits and limited to between 1 mm and the
    // longest side before it is narrowed, so doubling cannot overflow.
    const auto side = [](std::int64_t low, std::int64_t high) {
      constexpr auto shortest = std::int64_t(unitsPerMillimetre);
      constexpr auto longest = std::int64_t(PaperBoxes::largestSide);
      return std::int32_t(
          std::clamp(2 * std::max(std::abs(low), std::abs(high)), shortest, longest));
    };
    GetPageInfo().resizePages(side(drawn.left, drawn.right), side(drawn.bottom, drawn.top));
    showAll();
  }

  /// Papers have changed, or a reason why not.
  void show(const Result& changed) {
    tools::report(changed);
    // The list is filled again even after a failure. takeBoxes then updates the buttons, since the
    // same size may now have a name or have lost it.
    boxes_.showPapers();
    takeBoxes();
  }

  void OnSave() {
    // Takes the size in the boxes first, so that the paper saved is the one the user sees.
    OnSize();
    const std::string name = askForName(texts::savePaper, "", &WPaperTypeMgr::checkName);
    // An empty name means that the user gave up.
    if (name.empty()) return;
    WPaperTypeMgr& all = WPaperTypeMgr::instance();
    // An existing name is replaced only after a clear yes.
    if (all.find(name) && AfxMessageBox(filled(loadString(texts::replacePaper), {name}),
                                        MB_YESNO | MB_ICONQUESTION) != IDYES) {
      return;
    }
    const WPageInfo& info = GetPageInfo();
    show(all.AddUserType(
        {0, name, boxes_.width(), boxes_.height(), info.setup.horizontalUnits, info.resolution}));
  }
  void OnRename() {
    // Can be read without a test because the button is enabled only for a paper of the user's own.
    // The name is copied, as the entry it comes from is about to change.
    const std::string before = paper()->name;
    const std::string name = askForName(texts::savePaper, before, &WPaperTypeMgr::checkName);
    if (!name.empty()) show(WPaperTypeMgr::instance().RenameUserType(before, name));
  }
  void OnRemove() {
    // Copied for the same reason: the entry is gone after the removal. The question has No as its
    // default button, so pressing Enter deletes nothing.
    const std::string name = paper()->name;
    if (AfxMessageBox(filled(loadString(texts::deletePaper), {name}),
                      MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) == IDYES) {
      show(WPaperTypeMgr::instance().RemoveUserType(name));
    }
  }

  PaperBoxes boxes_;
  PaperPreview preview_;
};

}  // namespace

options::Page options::makePaperPage() {
  return std::make_unique<WSPageSizePage>();
}
