#include "module/automation/coVGPrintSettings.h"
#include "names/texts/print.h"

using Range = PrintSettings::Range;

void coVGPrintPrepress::setCropMarks(bool on) {
  change([on](PrintSettings& settings) { settings.layout.hasCropMarks = on; });
}

void coVGPrintOptions::setColourMode(PrnColorMode mode) {
  needWithin("ColorMode", int(mode), 0, 1);
  change([mode](PrintSettings& settings) { settings.isGrey = mode == PrnColorMode::grey; });
}

void coVGPrintSettings::selectPrinter(const std::string& name) {
  const std::vector<print::Printer> printers = print::printers();
  if (std::ranges::find(printers, name, &print::Printer::name) == printers.end())
    com::fail(E_INVALIDARG, texts::printGone, {name});
  change([&](PrintSettings& settings) { settings.printer = name; });
}
void coVGPrintSettings::setCopies(int copies) {
  constexpr int most = 999;
  needWithin("Copies", copies, 1, most);
  put<&PrintSettings::copies>(copies);
}
void coVGPrintSettings::printToFile(bool on) {
  if (on == printsToFile()) return;
  change([on](PrintSettings& settings) {
    settings.printer = on ? std::optional<std::string>("") : std::nullopt;
  });
}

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
  constexpr Range ranges[] = {Range::all, Range::current, Range::selection, Range::pages};
  needWithin("PrintRange", int(range), 0, int(std::size(ranges)) - 1);
  put<&PrintSettings::range>(ranges[int(range)]);
}
ComPtr<coVGPrintPrepress> coVGPrintSettings::prepress() const {
  return makeCom<coVGPrintPrepress>(drawing());
}
ComPtr<coVGPrintOptions> coVGPrintSettings::options() const {
  return makeCom<coVGPrintOptions>(drawing());
}

const com::Class& coVGPrintPrepress::type() {
  using P = coVGPrintPrepress;
  using com::property;
  static const com::Class type(
      "PrnVBPrepress",
      {property("Application", &P::application, "", com::unchecked), property("Parent", &P::parent),
       property("CropMarks", &P::hasCropMarks, &P::setCropMarks)});
  return type;
}
const com::Class& coVGPrintOptions::type() {
  using O = coVGPrintOptions;
  using com::property;
  static const com::Class type(
      "PrnVBPrintOptions",
      {property("Application", &O::application, "", com::unchecked), property("Parent", &O::parent),
       property("ColorMode", &O::colourMode, &O::setColourMode)});
  return type;
}
const com::Class& coVGPrintSettings::type() {
  using P = coVGPrintSettings;
  using S = PrintSettings;
  using com::property;
  static const com::Class type(
      "PrintSettings", {
                           property("Application", &P::application, "", com::unchecked),
                           property("Parent", &P::parent),
                           com::method("SelectPrinter", &P::selectPrinter, "Name"),
                           property("Copies", &P::get<&S::copies>, &P::setCopies),
                           property("Collate", &P::get<&S::isCollated>, &P::put<&S::isCollated>),
                           property("PrintToFile", &P::printsToFile, &P::printToFile),
                           property("FileName", &P::get<&S::file>, &P::put<&S::file>),
                           property("PrintRange", &P::range, &P::setRange),
                           property("PageRange", &P::get<&S::pages>, &P::put<&S::pages>),
                           property("Prepress", &P::prepress),
                           property("Options", &P::options),
                       });
  return type;
}
