/*
 * Fills a dialog with the settings of a print job and reads them back as the user changes them.
 * Filling happens while isShowing_ keeps the handlers quiet; afterwards a change leads to
 * follow(), which reads the controls, settles which of them can be used and has the sheets shown
 * for the resulting job. Two tables tie buttons and number boxes to their settings, so that
 * filling, listening and reading go through the same entries. Lists are read by the place of the
 * chosen line, which must match the enum or array behind it. OnOK runs follow() once more and
 * closes only if the job is possible.
 */
#include "module/printing/PrintDialog.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/PaperTypes.h"
#include "fills/Halftone.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "names/dialogs/Print.h"
#include "names/texts/print.h"
#include "windows/CWaitCursor.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/WNumbox.h"

namespace {

using print::Arrangement;
using Fit = print::SheetLayout::Fit;
using Range = PrintSettings::Range;

using enum dialogs::Print::Control;
// In the order of the ranges.
constexpr int firstRange = all;
// The buttons from firstRange to lastRange need numbers without a gap in the order of Range, since
// the range is the checked button less firstRange. The last one belongs to the typed page numbers.
constexpr int lastRange = some;

constexpr int mostLabelsInLine = 99;
// Both lengths are given in the units of the document, 100 mm and 10 mm; description.lengths makes
// the format of the boxes from them.
constexpr double largestGap = 100 * unitsPerMillimetre;
constexpr double widestSpread = 10 * unitsPerMillimetre;

/// In the order of their list, which begins with what is wanted most.
constexpr Arrangement arrangements[] = {
    Arrangement::single,      Arrangement::two,      Arrangement::four,
    Arrangement::six,         Arrangement::nine,     Arrangement::facing,
    Arrangement::booklet,     Arrangement::tentCard, Arrangement::sideFoldCard,
    Arrangement::topFoldCard, Arrangement::labels};

using Colours = PrintSettings::Colours;
using PageSet = PrintSettings::PageSet;
using PictureColours = foreign::PictureRules::Colours;
using Registration = print::Marks::Registration;
using Beside = foreign::PdfOptions::Beside;

/// A box that is ticked for yes, and what can't be set without it.
struct Switch {
  int button;
  // Returns a reference, so the same function serves to show the setting and to change it.
  bool& (*in)(PrintSettings& settings);
  // Numbers of controls that enableControls enables or disables along with the tick of this one.
  std::vector<int> needIt = {};
  /// It is ticked for no.
  bool isReversed = false;
};
const std::vector<Switch>& switches() {
  using S = PrintSettings;
  // The order counts. enableControls goes from top to bottom and a later entry overrules an
  // earlier one, so `spreads` must come after `separations`: with separations ticked and spreads
  // not, the first enables spreadBox and the second disables it again.
  static const std::vector<Switch> all = {
      {collate, [](S& s) -> bool& { return s.isCollated; }},
      {texts, [](S& s) -> bool& { return s.content.kinds.texts; }, {blackTexts}},
      {lines, [](S& s) -> bool& { return s.content.kinds.lines; }},
      {pictures, [](S& s) -> bool& { return s.content.kinds.pictures; }},
      {blackTexts, [](S& s) -> bool& { return s.content.kinds.blackTexts; }},
      {fewerColour,
       [](S& s) -> bool& { return s.content.pictures.colour.isOn; },
       {colourResolution}},
      {fewerGrey, [](S& s) -> bool& { return s.content.pictures.grey.isOn; }, {greyResolution}},
      {fewerBlackWhite,
       [](S& s) -> bool& { return s.content.pictures.blackWhite.isOn; },
       {blackWhiteResolution}},
      {asPicture, [](S& s) -> bool& { return s.content.isPicture; }, {pageResolution}},
      {jpeg, [](S& s) -> bool& { return s.hasJpeg; }, {jpegQuality}},
      {profiles, [](S& s) -> bool& { return s.hasProfiles; }},
      {links, [](S& s) -> bool& { return s.hasLinks; }},
      {bookmarks, [](S& s) -> bool& { return s.hasBookmarks; }},
      {marks, [](S& s) -> bool& { return s.layout.marks.hasCropMarks; }, {foldMarks}},
      {foldMarks, [](S& s) -> bool& { return s.layout.marks.areOnlyOutside; }, {}, true},
      {registration,
       [](S& s) -> bool& { return s.layout.marks.hasRegistration; },
       {registrationList}},
      {colourBar, [](S& s) -> bool& { return s.layout.marks.hasColourBar; }},
      {scale, [](S& s) -> bool& { return s.layout.marks.hasScale; }},
      {aroundObjects, [](S& s) -> bool& { return s.layout.marks.areAroundObjects; }},
      {fileInfo, [](S& s) -> bool& { return s.layout.marks.hasFileInfo; }, {jobName}},
      {pageNumbers, [](S& s) -> bool& { return s.layout.marks.hasPageNumbers; }},
      {wordsWithin, [](S& s) -> bool& { return s.layout.marks.areWordsWithin; }},
      {report, [](S& s) -> bool& { return s.report.isOn; }},
      {mirrored, [](S& s) -> bool& { return s.layout.isMirrored; }},
      {negative, [](S& s) -> bool& { return s.layout.isNegative; }},
      {separations,
       [](S& s) -> bool& { return s.separation.isOn; },
       {spotInks, emptyPlates, inColour, frequency, dotShapeList, overprint, overprintBlack,
        spreads, spreadBox, spreadFixed, spreadText}},
      {spotInks, [](S& s) -> bool& { return s.separation.rules.keepsInks; }},
      {emptyPlates, [](S& s) -> bool& { return s.separation.hasEmptyPlates; }},
      {inColour, [](S& s) -> bool& { return s.separation.rules.isInColour; }},
      {overprint, [](S& s) -> bool& { return s.separation.rules.keepsOverprint; }},
      {overprintBlack, [](S& s) -> bool& { return s.separation.rules.overprintsBlack; }},
      {spreads,
       [](S& s) -> bool& { return s.separation.rules.spreading.isOn; },
       {spreadBox, spreadFixed, spreadText}},
      {spreadFixed, [](S& s) -> bool& { return s.separation.rules.spreading.isFixed; }}};
  return all;
}

// A whole number in the settings and the box that shows it, with the smallest and largest value
// the box is given.
struct Number {
  int box;
  int& (*in)(PrintSettings& settings);
  int least, most;
};
// Showing, listening and reading all go through this table, so a new box needs just an entry here,
// besides its control and its setting.
constexpr Number numbersInBoxes[] = {
    {copiesBox, [](PrintSettings& s) -> int& { return s.copies; }, 1, PrintSettings::mostCopies},
    {colourResolution, [](PrintSettings& s) -> int& { return s.content.pictures.colour.perInch; },
     PrintSettings::coarsest, PrintSettings::finest},
    {greyResolution, [](PrintSettings& s) -> int& { return s.content.pictures.grey.perInch; },
     PrintSettings::coarsest, PrintSettings::finest},
    {blackWhiteResolution,
     [](PrintSettings& s) -> int& { return s.content.pictures.blackWhite.perInch; },
     PrintSettings::coarsest, PrintSettings::finest},
    {pageResolution, [](PrintSettings& s) -> int& { return s.content.pageResolution; },
     PrintSettings::coarsest, PrintSettings::finest},
    {steps, [](PrintSettings& s) -> int& { return s.content.fountainSteps; }, 0,
     PrintSettings::mostSteps},
    {jpegQuality, [](PrintSettings& s) -> int& { return s.jpegQuality; }, 1, 100},
    {frequency, [](PrintSettings& s) -> int& { return s.separation.frequency; },
     PrintSettings::leastFrequency, PrintSettings::mostFrequency},
    {spreadText, [](PrintSettings& s) -> int& { return s.separation.rules.spreading.leastText; }, 0,
     PrintSettings::finest}};

/// With the texts of a name and the numbers up to that of the last choice.
template <class Choice>
void fill(CComboBox& list, const std::string& name, Choice last, Choice chosen) {
  // For "print.fit-" the texts are print.fit-0, print.fit-1 and so on. The enum has to count from
  // 0 without gaps and `last` has to be its final value, because the line chosen is later cast
  // back to the enum.
  for (int i = 0; i <= int(last); ++i) list.AddString(loadString(name + std::to_string(i)));
  list.SetCurSel(int(chosen));
}

// Width is compared with width and height with height, so a paper that lies across doesn't match
// the same paper standing up.
bool isSameSize(const print::Paper& paper, std::int32_t width, std::int32_t height) {
  return std::abs(paper.width - width) <= print::paperTolerance &&
         std::abs(paper.height - height) <= print::paperTolerance;
}

}  // namespace

// The settings handed in pass through possible() first, so the controls are filled from what the
// description makes of them and not from the raw values.
PrintDialog::PrintDialog(const PrintDescription& described, PrintSettings first, For purpose)
    : SheetPreviewDialog(dialogs::print, described),
      settings(described.possible(std::move(first))),
      purpose_(purpose) {}

const MessageMap& PrintDialog::GetMessageMap() const {
  // Built by the first dialog and used by later ones too. The handlers get their dialog as an
  // argument or are member functions, so nothing in the map is tied to the first.
  static const auto map = [this] {
    MessageMapOf<PrintDialog> map(SheetPreviewDialog::GetMessageMap());
    // These three have something to do before the usual follow(). The list of sides gets no
    // handler here; its choice is picked up by the next follow(), at the latest in OnOK.
    map.control(CBN_SELCHANGE, printerList, &PrintDialog::OnPrinter)
        .control(CBN_SELCHANGE, arrangementList, &PrintDialog::OnArrangement)
        .control(EN_CHANGE, numbers, &PrintDialog::OnNumbers);
    // A job that isn't possible is no reason for a warning while the user is still changing
    // things, so the result is dropped; OnOK reports it.
    const auto follow = [](PrintDialog& dialog) { (void)dialog.follow(); };
    for (const int list : {paperList, fitList, colourList, pageSetList, pictureColours, besideList,
                           filesList, registrationList, dotShapeList})
      map.control(CBN_SELCHANGE, list, follow);
    for (const int box :
         {overlapBox, bleedBox, columnsBox, rowsBox, gapAcrossBox, gapDownBox, spreadBox})
      map.control(NBN_CHANGE, box, follow);
    for (const Number& number : numbersInBoxes) map.control(NBN_CHANGE, number.box, follow);
    for (const Switch& each : switches()) map.command(each.button, follow);
    map.command(hasBleed, follow).control(EN_CHANGE, jobName, follow);
    for (int button = firstRange; button <= lastRange; ++button) map.command(button, follow);
    return map;
  }();
  return map;
}

int PrintDialog::choiceIn(int list) const {
  // GetCurSel gives -1 when no line is chosen. That counts as the first line, so the result is
  // never negative and can serve as an index.
  return std::max(0, GetDlgItem<CComboBox>(list)->GetCurSel());
}

double PrintDialog::numberIn(int box) const {
  return GetDlgItem<WNumbox>(box)->GetValue();
}

void PrintDialog::showPrinters() {
  printers_ = print::printers();
  auto& list = *GetDlgItem<CComboBox>(printerList);
  for (const print::Printer& printer : printers_) list.AddString(printer.description);
  printers_.push_back({});
  list.AddString(loadString(texts::printToFile));
  // An empty name in the settings finds the entry for a file. No name at all, or that of a printer
  // that is gone, finds nothing and leads to the default printer, or failing that to the first
  // line.
  auto chosen = std::ranges::find_if(printers_, [this](const print::Printer& printer) {
    return printer.name == settings.printer;
  });
  if (chosen == printers_.end())
    chosen = std::ranges::find_if(printers_, &print::Printer::isDefault);
  list.SetCurSel(chosen == printers_.end() ? 0 : int(chosen - printers_.begin()));

  for (const auto& [box, in, least, most] : numbersInBoxes)
    GetDlgItem<WNumbox>(box)->Initialize(
        {.range = {double(least), double(most)}, .unit = Unit::integer}, in(settings));
  // The comparison turns the value round for a reversed switch: foldMarks is ticked when
  // areOnlyOutside is false. readControls does the same on the way back.
  for (const Switch& each : switches())
    CheckDlgButton(each.button, each.in(settings) != each.isReversed);
  const print::Content& content = settings.content;
  fill(*GetDlgItem<CComboBox>(colourList), "print.colours-", Colours::press, settings.colours);
  fill(*GetDlgItem<CComboBox>(pageSetList), "print.page-set-", PageSet::even, settings.pageSet);
  fill(*GetDlgItem<CComboBox>(pictureColours), "print.picture-colours-", PictureColours::grey,
       content.pictures.colours);
  fill(*GetDlgItem<CComboBox>(filesList), "print.separate-files-", print::Files::ofInks,
       settings.files);
  fill(*GetDlgItem<CComboBox>(besideList), "print.beside-", Beside::nothingElse, settings.beside);
  fill(*GetDlgItem<CComboBox>(sidesList), "print.sides-", print::Order::Sides::shortEdge,
       settings.sides);
}

void PrintDialog::showLayout() {
  const print::SheetLayout& layout = settings.layout;
  auto& list = *GetDlgItem<CComboBox>(arrangementList);
  for (const Arrangement each : arrangements) {
    // The text goes by the enum value but the line by the place in `arrangements`, so a chosen
    // line has to be looked up in that array and can't be cast to the enum.
    const int line = list.AddString(loadString("print.arrangement-" + std::to_string(int(each))));
    if (each == layout.arrangement) list.SetCurSel(line);
  }
  fill(*GetDlgItem<CComboBox>(fitList), "print.fit-", Fit::cut, layout.fit);
  const NumberFormat gap = description.lengths({0, largestGap});
  const NumberFormat count{.range = {0, mostLabelsInLine}, .unit = Unit::integer};
  GetDlgItem<WNumbox>(overlapBox)->Initialize(gap, layout.overlap);
  GetDlgItem<WNumbox>(columnsBox)->Initialize(count, layout.labels.columns);
  GetDlgItem<WNumbox>(rowsBox)->Initialize(count, layout.labels.rows);
  GetDlgItem<WNumbox>(gapAcrossBox)->Initialize(gap, layout.labels.gapAcross);
  GetDlgItem<WNumbox>(gapDownBox)->Initialize(gap, layout.labels.gapDown);
  // Without a bleed the box shows the usual one, while hasBleed stays unticked. Ticking it then
  // starts from a sensible value and not from 0.
  GetDlgItem<WNumbox>(bleedBox)->Initialize(
      description.lengths({0, PrintDescription::largestBleed}),
      layout.bleed > 0 ? layout.bleed : description.usualBleed());
  CheckDlgButton(hasBleed, layout.bleed > 0);
  SetDlgItemText(jobName, layout.marks.jobName);
  fill(*GetDlgItem<CComboBox>(registrationList), "print.registration-", Registration::cross,
       layout.marks.registration);
  auto& dots = *GetDlgItem<CComboBox>(dotShapeList);
  // The setting is an index into fills::dotShapes(), so the lines are added in that order.
  for (const fills::DotShape& shape : fills::dotShapes())
    dots.AddString(loadString("screen." + std::string(shape.name)));
  dots.SetCurSel(settings.separation.dotShape);
  GetDlgItem<WNumbox>(spreadBox)->Initialize(description.lengths({0, widestSpread}),
                                             settings.separation.rules.spreading.distance);
}

void PrintDialog::showPapers() {
  auto& list = *GetDlgItem<CComboBox>(paperList);
  list.ResetContent();
  list.AddString(loadString(texts::printPageSize));
  list.SetCurSel(0);
  // papers_ goes line by line with the list. Its first entry, 0 by 0, belongs to the line for the
  // size of the page. Both are emptied together, since this runs again for each printer chosen.
  papers_.assign(1, {});
  for (const document::PaperType& type : document::paperTypes()) {
    const std::int32_t width = type.shortSide(), height = type.longSide();
    const std::optional<print::Paper> paper = abilities_.stock.holding(width, height);
    // The stock may answer with a larger sheet that has room for this type. Only a sheet of the
    // same size, within the tolerance, is offered under the name of the type.
    if (!paper || !isSameSize(*paper, width, height)) continue;
    papers_.push_back({width, height});
    const int line = list.AddString(std::string(type.name));
    // The paper chosen before stays chosen if the new printer has it; otherwise the first line
    // remains.
    if (isSameSize(*paper, settings.layout.paperWidth, settings.layout.paperHeight))
      list.SetCurSel(line);
  }
}

bool PrintDialog::OnInitDialog() {
  const CWaitCursor wait;
  if (purpose_ == For::printing) {
    SetDlgItemText(IDOK, loadString(texts::printPrint));
  } else {
    SetWindowText(loadString(texts::printSetUp));
  }
  // The printers have to be listed before OnPrinter runs below, because it looks up the chosen
  // line in printers_.
  showPrinters();
  showLayout();
  enableItem(selectedOnly, !description.selection.empty());
  // The records belong to this drawing alone.
  const bool isForSeveral = purpose_ == For::printing && description.whole.records.count == 0 &&
                            !description.whole.madePage;
  const bool hasOthers = isForSeveral && g_pVGApp->documents().size() > 1;
  // Without other drawings the button for them can't be used, so a range kept from an earlier time
  // falls back to the whole drawing.
  if (settings.range == Range::drawings && !hasOthers) settings.range = Range::all;
  showItem(drawings, isForSeveral);
  enableItem(drawings, hasOthers);
  SetDlgItemText(numbers, settings.pages);
  CheckRadioButton(firstRange, lastRange, firstRange + int(settings.range));
  // Cleared only now, because setting the text of an edit field sends EN_CHANGE and OnNumbers
  // would then change the range. It has to be cleared before OnPrinter, whose follow() shows the
  // first sheets.
  isShowing_ = false;
  OnPrinter();
  return CDialog::OnInitDialog();
}

void PrintDialog::OnPrinter() {
  const CWaitCursor wait;
  const std::string& name = printers_[std::size_t(choiceIn(printerList))].name;
  // One that is gone says so when it is to print.
  const auto told = name.empty() ? print::Abilities() : print::abilitiesOf(name);
  // If the printer can't be asked, default abilities stand in and it stays chosen. They must be in
  // place before showPapers, which reads the stock, and the papers before follow(), which reads
  // the chosen one.
  abilities_ = told ? *told : print::Abilities();
  showPapers();
  (void)follow();
}

void PrintDialog::OnArrangement() {
  const Arrangement arrangement = arrangements[choiceIn(arrangementList)];
  // Labels without a width of their own need a real sheet to be laid out on. If the paper is still
  // the size of the page, a common one is chosen: Letter where inches are usual, otherwise A4.
  if (arrangement == Arrangement::labels && choiceIn(paperList) == 0 &&
      settings.layout.labels.width == 0) {
    GetDlgItem<CComboBox>(paperList)->SelectString(units::ofCountry() == Unit::inch ? "Letter"
                                                                                    : "A4");
  }
  (void)follow();
  // The sheets of a booklet turn about its fold, which is the long edge where its pages are narrow.
  if (arrangement == Arrangement::booklet && abilities_.printsBothSides && !sheets().empty()) {
    // Works on the sheets that follow() has just laid out for the booklet; before it they would be
    // those of the old arrangement. A sheet of 297 by 210 turns about its short edge, one of 210
    // by 297 about its long edge.
    const bool liesAcross = sheets().front().width > sheets().front().height;
    GetDlgItem<CComboBox>(sidesList)->SetCurSel(
        int(liesAcross ? print::Order::Sides::shortEdge : print::Order::Sides::longEdge));
  }
}

void PrintDialog::OnNumbers() {
  if (isShowing_) return;
  // Typing "3-5" chooses the range of typed pages, and emptying the field, or leaving just spaces
  // in it, goes back to the first range.
  const bool hasNumbers = !trimmed(GetDlgItemText(numbers)).empty();
  CheckRadioButton(firstRange, lastRange, hasNumbers ? lastRange : firstRange);
  (void)follow();
}

// Takes over the state of the controls into `settings`. The lists and boxes must have been filled
// before, since chosen lines are used as indexes into printers_, papers_ and arrangements.
void PrintDialog::readControls() {
  settings.printer = printers_[std::size_t(choiceIn(printerList))].name;
  // The boxes hold floating-point values, so they are rounded and not cut off: 299.9999 becomes
  // 300.
  for (const Number& number : numbersInBoxes)
    number.in(settings) = int(std::lround(numberIn(number.box)));
  for (const Switch& each : switches())
    each.in(settings) = bool(IsDlgButtonChecked(each.button)) != each.isReversed;
  settings.colours = Colours(choiceIn(colourList));
  settings.pageSet = PageSet(choiceIn(pageSetList));
  settings.content.pictures.colours = PictureColours(choiceIn(pictureColours));
  settings.beside = Beside(choiceIn(besideList));
  settings.files = print::Files(choiceIn(filesList));
  settings.separation.dotShape = choiceIn(dotShapeList);
  settings.separation.rules.spreading.distance = toUnit(numberIn(spreadBox));
  // The list may still show a choice made for another printer. If this one can't print both sides,
  // the first choice counts.
  settings.sides = print::Order::Sides(abilities_.printsBothSides ? choiceIn(sidesList) : 0);
  settings.range = Range(GetCheckedRadioButton(firstRange, lastRange) - firstRange);
  settings.pages = GetDlgItemText(numbers);
  // The first line gives 0 by 0, which stands for paper of the size of the page.
  const print::Paper& paper = papers_[std::size_t(choiceIn(paperList))];
  print::SheetLayout& layout = settings.layout;
  layout.arrangement = arrangements[choiceIn(arrangementList)];
  layout.paperWidth = paper.width;
  layout.paperHeight = paper.height;
  layout.fit = Fit(choiceIn(fitList));
  layout.overlap = toUnit(numberIn(overlapBox));
  // No bleed is stored as 0, the same value from which showLayout works out the tick.
  layout.bleed = IsDlgButtonChecked(hasBleed) ? toUnit(numberIn(bleedBox)) : 0;
  layout.marks.registration = Registration(choiceIn(registrationList));
  layout.marks.jobName = trimmed(GetDlgItemText(jobName));
  layout.labels = labelsInBoxes();
}

LabelSheet PrintDialog::labelsInBoxes() const {
  // Starts from the label sheet kept with the drawing, so that what the boxes don't show survives.
  LabelSheet labels = labelSheetOf(description.whole.drawing.preferences());
  const std::int32_t across = toUnit(numberIn(gapAcrossBox)), down = toUnit(numberIn(gapDownBox));
  // Other gaps mean another sheet, so its remaining measures are dropped and just the new gaps are
  // kept. Columns and rows are taken from the boxes in either case.
  if (across != labels.gapAcross || down != labels.gapDown)
    labels = {.gapAcross = across, .gapDown = down};
  labels.columns = int(std::lround(numberIn(columnsBox)));
  labels.rows = int(std::lround(numberIn(rowsBox)));
  return labels;
}

// Goes by `settings` as well as by the ticks, so readControls has to run first. It also makes sure
// that settings.printer holds a name, empty or not, before it is looked into here.
void PrintDialog::enableControls() {
  const bool hasPrinter = !settings.printer->empty();
  const bool isLabels = settings.layout.arrangement == Arrangement::labels;
  for (const Switch& each : switches())
    for (const int other : each.needIt) enableItem(other, IsDlgButtonChecked(each.button));
  // The tick of `spreads` may have enabled these in the loop above even though separations are
  // off, so they are disabled again afterwards.
  if (!settings.separation.isOn)
    for (const int other : {spreadBox, spreadFixed, spreadText}) enableItem(other, false);
  enableItem(colourList, !settings.separation.isOn);
  // Separate files, bookmarks and what goes beside them matter only when printing to a file, just
  // as copies matter only to a printer.
  for (const int ofFile : {filesList, bookmarks, besideList}) enableItem(ofFile, !hasPrinter);
  enableItem(copiesBox, hasPrinter);
  enableItem(collate, hasPrinter && settings.copies > 1);
  enableItem(sidesList, abilities_.printsBothSides);
  // Shows what readControls has already assumed for a printer that can't print both sides.
  if (!abilities_.printsBothSides) GetDlgItem<CComboBox>(sidesList)->SetCurSel(0);
  showItem(stoppedLabel, abilities_.isStopped);
  showItem(sizeGroup, !isLabels);
  showItem(labelGroup, isLabels);
  enableItem(overlapBox, settings.layout.fit == Fit::tiled);
  enableItem(bleedBox, IsDlgButtonChecked(hasBleed));
}

// The common end of the handlers. Reading comes first, because enabling and the job both depend on
// the new settings. A failure says why no job can be made of them; while the dialog is being
// filled nothing happens and it counts as success.
Result PrintDialog::follow() {
  if (isShowing_) return {};
  readControls();
  enableControls();
  return showSheets(description.jobFor(settings), abilities_.stock);
}

void PrintDialog::OnOK() {
  // Reads the controls again, which also catches a choice of sides that no handler has followed.
  // If the job isn't possible, the user learns why and the dialog stays open with the settings as
  // they are.
  if (const Result possible = follow(); !possible) {
    ShowWarningText(possible.reason());
    return;
  }
  CDialog::OnOK();
}
