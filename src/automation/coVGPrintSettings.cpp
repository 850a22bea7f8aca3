/*
 * Gives macros the print settings of a drawing through a main object and four groups. The objects
 * keep no settings themselves: a read fetches a fresh copy with now(), and a write goes through
 * change(), which copies, edits and stores the whole. Most properties are bound in the type()
 * tables straight to a field by a path of member pointers. The methods written out here serve
 * fields that need more, such as another unit, an index from 1, a name looked up in a list or one
 * field with two uses. They check their input before change(), so a refused value leaves the
 * settings as they were.
 */
#include "module/automation/coVGPrintSettings.h"

#include "fills/Halftone.h"
#include "names/texts/print.h"

using Range = PrintSettings::Range;
using com::property;
using foreign::PictureRules;
using foreign::PlateRules;
using foreign::Spreading;
using print::Content;
using print::Marks;
using print::Separation;
using print::SheetLayout;

// The field says the reverse of the property: True for macros is stored as keepsInks false.
// mixesSpots() turns it back, so the two must stay a pair.
void coVGPrintSeparations::mixSpots(bool on) {
  change([on](PrintSettings& settings) { settings.separation.rules.keepsInks = !on; });
}
// Turns the stored distance into thousandths of a millimetre, the reverse of setSpread().
// Multiplying before dividing keeps a whole-number division from losing distances below one
// millimetre; anything finer than a thousandth is cut off.
int coVGPrintSeparations::spread() const {
  return now().separation.rules.spreading.distance * 1000 / unitsPerMillimetre;
}
void coVGPrintSeparations::setSpread(int distance) {
  // The limit is in the macro's unit, so the most is 10 mm. Checking before the conversion also
  // keeps the product below small.
  needWithin("AutoSpreadAmount", distance, 0, 10'000);
  change([distance](PrintSettings& settings) {
    settings.separation.rules.spreading.distance = distance * unitsPerMillimetre / 1000;
  });
}
// The settings hold a place in fills::dotShapes(), not a name, so reordering that list would
// change what a stored number means.
std::string coVGPrintSeparations::dotShape() const {
  return std::string(fills::dotShapes()[std::size_t(now().separation.dotShape)].nameInPdf);
}
void coVGPrintSeparations::setDotShape(const std::string& name) {
  const auto shapes = fills::dotShapes();
  // Names are compared by com::sameName, not by ==, and the first match wins.
  const auto shape = std::ranges::find_if(
      shapes, [&](const fills::DotShape& each) { return com::sameName(each.nameInPdf, name); });
  // Must come before change(): without a match, shape is the end of the list and its distance
  // would be stored as a place that does not exist.
  if (shape == shapes.end()) throw com::Error(E_INVALIDARG);
  change(
      [&](PrintSettings& settings) { settings.separation.dotShape = int(shape - shapes.begin()); });
}

int coVGPrintPrepress::density(int index) const {
  // Copies the list out of the temporary settings, so that the check and the read below see the
  // same state.
  const std::vector<int> tints = now().layout.marks.tints;
  needWithin("Index", index, 1, int(tints.size()));
  return tints[std::size_t(index) - 1];
}
void coVGPrintPrepress::setDensity(int index, int percent) {
  // The list keeps its length here: a macro can replace a tint but not add one. With five tints,
  // index 5 writes tints[4] and index 6 fails.
  needWithin("Index", index, 1, int(now().layout.marks.tints.size()));
  needWithin("Densities", percent, 0, 100);
  // The edit works on a copy fetched anew by change(), not on the one whose size was checked
  // above.
  change([&](PrintSettings& settings) {
    settings.layout.marks.tints[std::size_t(index) - 1] = percent;
  });
}

void coVGPrintSettings::selectPrinter(const std::string& name) {
  // Asks for the printers at each call, so the name is judged by those present now. It must match
  // exactly; otherwise the call fails with the name in the message and the earlier choice stays.
  const std::vector<print::Printer> printers = print::printers();
  if (std::ranges::find(printers, name, &print::Printer::name) == printers.end())
    com::fail(E_INVALIDARG, texts::printGone, {name});
  change([&](PrintSettings& settings) { settings.printer = name; });
}
// The same field holds the name of the chosen printer and the mark for printing to a file. Turning
// this on therefore overwrites a chosen printer, and turning it off leaves no printer named rather
// than bringing the earlier one back.
void coVGPrintSettings::printToFile(bool on) {
  // Not just a saving: without it, setting False while a printer is chosen would reset the field
  // and forget that printer.
  if (on == printsToFile()) return;
  change([on](PrintSettings& settings) {
    settings.printer = on ? std::optional<std::string>("") : std::nullopt;
  });
}

// Translates case by case, so the numbers macros see do not depend on those of Range. Range::all,
// like any value not listed, is told as the whole document.
PrnPrintRange coVGPrintSettings::range() const {
  switch (now().range) {
    case Range::current:
      return PrnPrintRange::currentPage;
    case Range::selection:
      return PrnPrintRange::selection;
    case Range::pages:
      return PrnPrintRange::pages;
    default:
      return PrnPrintRange::wholeDocument;
  }
}
void coVGPrintSettings::setRange(PrnPrintRange range) {
  // Stands in the order of PrnPrintRange, as the macro's number is the place in this table: 3, a
  // range of pages, picks Range::pages. A constant added there needs its entry here at the same
  // place.
  constexpr Range ranges[] = {Range::all, Range::current, Range::selection, Range::pages};
  // A macro can pass any number as the enumeration, so it is checked before it is used as a place
  // in the table.
  needWithin("PrintRange", int(range), 0, int(std::size(ranges)) - 1);
  put<&PrintSettings::range>(ranges[int(range)]);
}

// In the order in which the recorder writes them.

const com::Class& coVGPrintPostScript::type() {
  using P = coVGPrintPostScript;
  using S = PrintSettings;
  // Built once, at the first call, and shared by all objects of the class, whose constructor
  // passes it on. The template arguments are the way to a field: ScreenFrequency reads and writes
  // settings.separation.frequency. Where putWithin is used, the name in Limits repeats the
  // property's, since that is what needWithin is given.
  static const com::Class type(
      "PrnVBPostScript",
      {property("Application", &P::application, "", com::unchecked), property("Parent", &P::parent),
       property("JPEGCompression", &P::get<&S::hasJpeg>, &P::put<&S::hasJpeg>),
       property("JPEGQuality", &P::get<&S::jpegQuality>,
                &P::putWithin<Limits("JPEGQuality", 1, 100), &S::jpegQuality>),
       property("ScreenFrequency", &P::get<&S::separation, &Separation::frequency>,
                &P::putWithin<Limits("ScreenFrequency", S::leastFrequency, S::mostFrequency),
                              &S::separation, &Separation::frequency>),
       property("PDFBookmarks", &P::get<&S::hasBookmarks>, &P::put<&S::hasBookmarks>),
       property("PDFHyperlinks", &P::get<&S::hasLinks>, &P::put<&S::hasLinks>),
       property("PDFStartup", &P::getNamed<startupEnumeration, &S::beside>,
                &P::putNamed<startupEnumeration, &S::beside>)});
  return type;
}

const com::Class& coVGPrintSeparations::type() {
  using P = coVGPrintSeparations;
  // Steps shared by the paths below. Written one after another, s, r, t and a last member lead to
  // settings.separation.rules.spreading and its field.
  constexpr auto s = &PrintSettings::separation;
  constexpr auto r = &Separation::rules;
  constexpr auto t = &PlateRules::spreading;
  // Three properties go through methods instead of a path: SpotToCMYK is stored reversed,
  // AutoSpreadAmount has another unit, and HalftoneType is a name for macros but a place in a list
  // for the settings. AutoSpreadTextAbove is a plain number with limits, from 0 to
  // PrintSettings::finest.
  static const com::Class type(
      "PrnVBSeparations",
      {property("Application", &P::application, "", com::unchecked), property("Parent", &P::parent),
       property("Enabled", &P::get<s, &Separation::isOn>, &P::put<s, &Separation::isOn>),
       property("InColor", &P::get<s, r, &PlateRules::isInColour>,
                &P::put<s, r, &PlateRules::isInColour>),
       property("SpotToCMYK", &P::mixesSpots, &P::mixSpots),
       property("EmptyPlates", &P::get<s, &Separation::hasEmptyPlates>,
                &P::put<s, &Separation::hasEmptyPlates>),
       property("PreserveOverprints", &P::get<s, r, &PlateRules::keepsOverprint>,
                &P::put<s, r, &PlateRules::keepsOverprint>),
       property("AlwaysOverprintBlack", &P::get<s, r, &PlateRules::overprintsBlack>,
                &P::put<s, r, &PlateRules::overprintsBlack>),
       property("AutoSpreading", &P::get<s, r, t, &Spreading::isOn>,
                &P::put<s, r, t, &Spreading::isOn>),
       property("AutoSpreadFixed", &P::get<s, r, t, &Spreading::isFixed>,
                &P::put<s, r, t, &Spreading::isFixed>),
       property("AutoSpreadAmount", &P::spread, &P::setSpread),
       property("AutoSpreadTextAbove", &P::get<s, r, t, &Spreading::leastText>,
                &P::putWithin<Limits("AutoSpreadTextAbove", 0, PrintSettings::finest), s, r, t,
                              &Spreading::leastText>),
       property("HalftoneType", &P::dotShape, &P::setDotShape)});
  return type;
}

const com::Class& coVGPrintPrepress::type() {
  using P = coVGPrintPrepress;
  // With m behind it, l leads to settings.layout.marks; alone, it serves the two choices for the
  // sheet as a whole.
  constexpr auto l = &PrintSettings::layout;
  constexpr auto m = &SheetLayout::marks;
  // Densities takes an index, which goes to density() and setDensity() ahead of the value.
  // RegistrationStyle crosses as a number checked against registrationEnumeration; the others here
  // are plain fields.
  static const com::Class type(
      "PrnVBPrepress",
      {property("Application", &P::application, "", com::unchecked), property("Parent", &P::parent),
       property("Invert", &P::get<l, &SheetLayout::isNegative>,
                &P::put<l, &SheetLayout::isNegative>),
       property("Mirror", &P::get<l, &SheetLayout::isMirrored>,
                &P::put<l, &SheetLayout::isMirrored>),
       property("FileInfo", &P::get<l, m, &Marks::hasFileInfo>, &P::put<l, m, &Marks::hasFileInfo>),
       property("JobName", &P::get<l, m, &Marks::jobName>, &P::put<l, m, &Marks::jobName>),
       property("PageNumbers", &P::get<l, m, &Marks::hasPageNumbers>,
                &P::put<l, m, &Marks::hasPageNumbers>),
       property("InfoWithinPage", &P::get<l, m, &Marks::areWordsWithin>,
                &P::put<l, m, &Marks::areWordsWithin>),
       property("CropMarks", &P::get<l, m, &Marks::hasCropMarks>,
                &P::put<l, m, &Marks::hasCropMarks>),
       property("ExteriorCropMarks", &P::get<l, m, &Marks::areOnlyOutside>,
                &P::put<l, m, &Marks::areOnlyOutside>),
       property("RegistrationMarks", &P::get<l, m, &Marks::hasRegistration>,
                &P::put<l, m, &Marks::hasRegistration>),
       property("RegistrationStyle",
                &P::getNamed<registrationEnumeration, l, m, &Marks::registration>,
                &P::putNamed<registrationEnumeration, l, m, &Marks::registration>),
       property("ColorCalibrationBar", &P::get<l, m, &Marks::hasColourBar>,
                &P::put<l, m, &Marks::hasColourBar>),
       property("DensitometerScale", &P::get<l, m, &Marks::hasScale>,
                &P::put<l, m, &Marks::hasScale>),
       property("Densities", &P::density, &P::setDensity, "Index"),
       property("MarksToObjects", &P::get<l, m, &Marks::areAroundObjects>,
                &P::put<l, m, &Marks::areAroundObjects>)});
  return type;
}

const com::Class& coVGPrintOptions::type() {
  using P = coVGPrintOptions;
  using S = PrintSettings;
  using filters::Kinds;
  using Limit = PictureRules::Limit;
  using print::Report;
  // r leads to the report on the job; c leads to what is printed, and goes on with p to the rules
  // for pictures or with k to the kinds of objects.
  constexpr auto r = &S::report;
  constexpr auto c = &S::content;
  constexpr auto p = &Content::pictures;
  constexpr auto k = &Content::kinds;
  // Colour, grey and black-and-white pictures each have a switch and a resolution, stored apart:
  // setting ColorResolution does not turn on DownsampleColor. The resolutions share the limits
  // S::coarsest to S::finest, while FountainSteps may also be 0. BitmapColorMode belongs to the
  // rules for pictures and ColorMode to the settings as a whole, so neither changes the other.
  static const com::Class type(
      "PrnVBPrintOptions",
      {property("Application", &P::application, "", com::unchecked),
       property("Parent", &P::parent),
       property("JobInformation", &P::get<r, &Report::isOn>, &P::put<r, &Report::isOn>),
       property("AppInfo", &P::get<r, &Report::hasProgram>, &P::put<r, &Report::hasProgram>),
       property("DriverInfo", &P::get<r, &Report::hasPrinter>, &P::put<r, &Report::hasPrinter>),
       property("FontInfo", &P::get<r, &Report::hasFonts>, &P::put<r, &Report::hasFonts>),
       property("LinkInfo", &P::get<r, &Report::hasFiles>, &P::put<r, &Report::hasFiles>),
       property("PrintJobInfo", &P::get<r, &Report::hasJob>, &P::put<r, &Report::hasJob>),
       property("SepsInfo", &P::get<r, &Report::hasInks>, &P::put<r, &Report::hasInks>),
       property("BitmapColorMode",
                &P::getNamed<bitmapColourEnumeration, c, p, &PictureRules::colours>,
                &P::putNamed<bitmapColourEnumeration, c, p, &PictureRules::colours>),
       property("ColorMode", &P::getNamed<colourModeEnumeration, &S::colours>,
                &P::putNamed<colourModeEnumeration, &S::colours>),
       property("DownsampleColor", &P::get<c, p, &PictureRules::colour, &Limit::isOn>,
                &P::put<c, p, &PictureRules::colour, &Limit::isOn>),
       property("ColorResolution", &P::get<c, p, &PictureRules::colour, &Limit::perInch>,
                &P::putWithin<Limits("ColorResolution", S::coarsest, S::finest), c, p,
                              &PictureRules::colour, &Limit::perInch>),
       property("DownsampleGray", &P::get<c, p, &PictureRules::grey, &Limit::isOn>,
                &P::put<c, p, &PictureRules::grey, &Limit::isOn>),
       property("GrayResolution", &P::get<c, p, &PictureRules::grey, &Limit::perInch>,
                &P::putWithin<Limits("GrayResolution", S::coarsest, S::finest), c, p,
                              &PictureRules::grey, &Limit::perInch>),
       property("DownsampleMono", &P::get<c, p, &PictureRules::blackWhite, &Limit::isOn>,
                &P::put<c, p, &PictureRules::blackWhite, &Limit::isOn>),
       property("MonoResolution", &P::get<c, p, &PictureRules::blackWhite, &Limit::perInch>,
                &P::putWithin<Limits("MonoResolution", S::coarsest, S::finest), c, p,
                              &PictureRules::blackWhite, &Limit::perInch>),
       property(
           "FountainSteps", &P::get<c, &Content::fountainSteps>,
           &P::putWithin<Limits("FountainSteps", 0, S::mostSteps), c, &Content::fountainSteps>),
       property("PrintBitmaps", &P::get<c, k, &Kinds::pictures>, &P::put<c, k, &Kinds::pictures>),
       property("PrintText", &P::get<c, k, &Kinds::texts>, &P::put<c, k, &Kinds::texts>),
       property("PrintVectors", &P::get<c, k, &Kinds::lines>, &P::put<c, k, &Kinds::lines>),
       property("TextInBlack", &P::get<c, k, &Kinds::blackTexts>,
                &P::put<c, k, &Kinds::blackTexts>),
       property("RasterizePage", &P::get<c, &Content::isPicture>, &P::put<c, &Content::isPicture>),
       property("RasterizeResolution", &P::get<c, &Content::pageResolution>,
                &P::putWithin<Limits("RasterizeResolution", S::coarsest, S::finest), c,
                              &Content::pageResolution>),
       property("UseColorProfile", &P::get<&S::hasProfiles>, &P::put<&S::hasProfiles>)});
  return type;
}

const com::Class& coVGPrintSettings::type() {
  using P = coVGPrintSettings;
  using S = PrintSettings;
  // The four groups at the end have no setter; reading one makes a new object over the same
  // drawing. As the groups keep no copy of the settings, a change through one is seen at once
  // through another. PrintToFile and PrintRange need methods, since the first shares its field
  // with the printer's name and the second is translated between two enumerations.
  static const com::Class type(
      "PrintSettings",
      {property("Application", &P::application, "", com::unchecked), property("Parent", &P::parent),
       com::method("SelectPrinter", &P::selectPrinter, "Name"),
       property("Collate", &P::get<&S::isCollated>, &P::put<&S::isCollated>),
       property("Copies", &P::get<&S::copies>,
                &P::putWithin<Limits("Copies", 1, S::mostCopies), &S::copies>),
       property("PrintToFile", &P::printsToFile, &P::printToFile),
       property("FileMode", &P::getNamed<fileModeEnumeration, &S::files>,
                &P::putNamed<fileModeEnumeration, &S::files>),
       property("FileName", &P::get<&S::file>, &P::put<&S::file>),
       property("PrintRange", &P::range, &P::setRange),
       property("PageRange", &P::get<&S::pages>, &P::put<&S::pages>),
       property("PageSet", &P::getNamed<pageSetEnumeration, &S::pageSet>,
                &P::putNamed<pageSetEnumeration, &S::pageSet>),
       property("PostScript", &P::group<coVGPrintPostScript>),
       property("Separations", &P::group<coVGPrintSeparations>),
       property("Prepress", &P::group<coVGPrintPrepress>),
       property("Options", &P::group<coVGPrintOptions>)});
  return type;
}
