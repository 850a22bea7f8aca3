#include "module/printing/Printing.h"

#include <algorithm>
#include <map>

#include "application/Status.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/preferences/WPrefsDoc.h"
#include "filters/exchange/Outgoing.h"
#include "module/app/Occasions.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/Exporting.h"
#include "names/texts/exchange.h"
#include "names/texts/print.h"
#include "print/PageRange.h"

namespace {

struct Kept {
  std::map<const document::DocumentKey*, PrintSettings> settings;
  std::optional<std::string> lastPrinter;
};

Kept& kept() {
  static Kept kept;
  return kept;
}

std::string defaultPrinter() {
  const std::vector<print::Printer> printers = print::printers();
  const auto preferred = std::ranges::find_if(printers, &print::Printer::isDefault);
  if (preferred != printers.end()) return preferred->name;
  return printers.size() == 1 ? printers.front().name : std::string();
}

}  // namespace

PrintSettings printSettingsOf(const WVGDoc& document) {
  const auto own = kept().settings.find(&document.key());
  if (own != kept().settings.end()) return own->second;
  return {.printer = kept().lastPrinter,
          .layout = {.arrangement = print::arrangementOf(document.version())}};
}

void keepPrintSettings(const WVGDoc& document, const PrintSettings& settings) {
  std::erase_if(kept().settings, [](const auto& each) { return !each.first->document(); });
  kept().settings[&document.key()] = settings;
  kept().lastPrinter = settings.printer;
}

PrintDescription PreparePrnDocument(WVGDoc& document) {
  const filters::WriteRequest request = exportRequestOf(document, ExportRange::selection);
  const auto& drawing = std::get<filters::Drawing>(request.content);
  PrintDescription description;
  print::Job& whole = description.whole;
  whole.drawing = drawing.content.version;
  whole.sharpestMitre = request.sharpestMitre;
  whole.order.title = document.GetTitle();
  whole.pdf.colours = request.colours;
  whole.pdf.title = drawing.summary.title.empty() ? document.GetTitle() : drawing.summary.title;
  whole.pdf.author = drawing.summary.author;
  whole.pdf.subject = drawing.summary.subject;
  whole.pdf.keywords = drawing.summary.keywords;
  description.selection = request.objects;
  std::ranges::sort(description.selection);
  for (const document::Node* page : whole.drawing.pages()) {
    const std::size_t place = whole.pages.size();
    whole.pages.push_back(place);
    if (page->id == whole.drawing.data().activePage) description.currentPage = place;
    description.pageNames.push_back(page->name().empty()
                                        ? document.pageName(int(place))
                                        : std::to_string(place + 1) + ": " + page->name());
  }
  return description;
}

Unit PrintDescription::unit() const {
  return whole.drawing.preferences().GetXRulerUnits();
}

std::int32_t PrintDescription::usualBleed() const {
  const std::int32_t own = whole.drawing.preferences().GetBleed();
  return own > 0 ? own : 3 * unitsPerMillimetre;
}

Outcome<print::Job> PrintDescription::jobFor(const PrintSettings& settings) const {
  using Range = PrintSettings::Range;
  print::Job job = whole;
  job.layout = settings.layout;
  job.order = {settings.printer.value_or(""), whole.order.title, settings.copies,
               settings.isCollated, settings.sides};
  if (settings.isGrey) {
    job.pdf.model = colour::Model::grey;
    job.pdf.keepsInks = false;
  }
  if (settings.range == Range::current || settings.range == Range::selection)
    job.pages = {currentPage};
  if (settings.range == Range::selection) job.objects = selection;
  if (settings.range == Range::pages) {
    const auto numbers = print::pagesIn(settings.pages, int(pageNames.size()));
    if (!numbers) return numbers.result();
    job.pages.clear();
    for (const int number : *numbers) job.pages.push_back(std::size_t(number - 1));
  }
  return job;
}

Result RunPrintJob(const print::Job& job) {
  const std::string& printer = job.order.printer;
  bool waits = false;
  const Result printed = answerStoppable<Result>(
      filled(loadString(texts::printingDrawing), {job.order.title}), [&](Progress& progress) {
        const Result result = print::run(job, progress);
        if (result && !printer.empty()) {
          const auto abilities = print::abilitiesOf(printer);
          waits = abilities && abilities->isStopped;
        }
        return result;
      });
  if (!printed) return printed;
  StatusSetMessageText(
      printer.empty()
          ? filled(loadString(texts::exportDone), {job.file.filename().string()})
          : filled(loadString(waits ? texts::printWaits : texts::printSent), {printer}));
  return printed;
}

Result PrintDocumentQuietly(WVGDoc& document, const std::string& printer) {
  if (!filters::hasOutgoingContent(document.version()))
    return Result::failure(loadString(texts::nothingToPrint));
  PrintSettings settings = printSettingsOf(document);
  if (!printer.empty()) settings.printer = printer;
  if (settings.printer.value_or("").empty()) settings.printer = defaultPrinter();
  if (settings.printer->empty()) return Result::failure(loadString(texts::printNoPrinter));
  const auto job = PreparePrnDocument(document).jobFor(settings);
  if (!job) return job.result();
  announce({Occasion::printing, &document});
  const Result printed = RunPrintJob(*job);
  announce({Occasion::printed, &document});
  return printed;
}
