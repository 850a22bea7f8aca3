#include "print/Report.h"

#include <set>

#include "base/Country.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/PictureLinks.h"
#include "fonts/Library.h"
#include "names/texts/print.h"
#include "print/PrintJob.h"
#include "text/Survey.h"

namespace print {

std::vector<std::string> reportOf(const Job& job, std::size_t sheets) {
  const Report& wanted = job.report;
  std::vector<std::string> lines{job.order.title, dateAndTime(job.madeAt)};
  const auto tell = [&lines](bool isWanted, TextId text, const std::string& value) {
    if (isWanted) lines.push_back(filled(loadString(text), {value}));
  };
  tell(wanted.hasProgram, texts::printReportProgram, "Pelitrex");
  tell(wanted.hasPrinter, texts::printReportPrinter,
       job.order.printer.empty() ? job.file.filename().string() : job.order.printer);
  const std::size_t pages = job.records.arePages ? 1 : job.pages.size();
  tell(wanted.hasJob, texts::printReportPages,
       std::to_string(pages * std::max<std::size_t>(job.records.count, 1)));
  tell(wanted.hasJob, texts::printReportSheets, std::to_string(sheets));
  tell(wanted.hasJob, texts::printReportCopies, std::to_string(job.order.copies));
  if (job.separation.isOn)
    tell(wanted.hasInks, texts::printReportScreen, std::to_string(job.separation.frequency));

  std::set<std::string> families;
  std::set<std::string> files;
  const std::vector<document::NodeId> all = job.drawing.pages();
  const filters::Seen seen = job.drawing.with({.objects = job.objects}).seenInSmall();
  for (const std::size_t page : job.pages) {
    seen.forEachOn(all[page % all.size()], [&](const document::Node& node) {
      if (const auto link = document::fileLinkOf(node)) files.insert(link->file);
      if (!node.details || !node.details->story) return;
      for (const auto& [family, styles] : text::fontsOf(*node.details->story))
        families.insert(family.empty() ? fonts::Library::installed().defaultFamily() : family);
    });
  }
  if (wanted.hasFonts)
    for (const std::string& font : families) tell(true, texts::printReportFont, font);
  if (wanted.hasFiles)
    for (const std::string& file : files) tell(true, texts::printReportFile, file);
  return lines;
}

}  // namespace print
