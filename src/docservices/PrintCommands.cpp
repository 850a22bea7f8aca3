// Print a drawing, with a dialog before or as the last time.

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "module/dialogs/Busy.h"
#include "module/dialogs/PrintDialog.h"
#include "module/docservices/FileDialogs.h"
#include "module/docview/DocumentCommands.h"
#include "print/PageRange.h"
#include "print/PrintJob.h"
#include "tools/base/Creation.h"

namespace {

/// Of the last job.
PrintSettings& lastSettings() {
  // Lives until the program ends and is shared by all drawings; a confirmed dialog is what changes
  // it.
  static PrintSettings settings;
  return settings;
}

// Printing a selection still needs its page, so that case gives the active page, as the current
// page does; print() then narrows the job to the selected objects.
std::vector<document::NodeId> pagesOf(const WVGDoc& document, const PrintSettings& settings) {
  const document::Version& version = document.version();
  if (settings.range == PrintSettings::Range::current ||
      settings.range == PrintSettings::Range::selection) {
    return {version.data().activePage};
  }
  const auto all = version.pages();
  std::vector<document::NodeId> pages;
  if (settings.range == PrintSettings::Range::pages) {
    const auto chosen = print::pagesIn(settings.pages, int(all.size()));
    // Page numbers count from 1, the list from 0: page 3 is all[2]. If the text yields no choice,
    // control falls through and every page is printed.
    if (chosen) {
      for (const int number : *chosen) pages.push_back(all[number - 1]->id);
      return pages;
    }
  }
  for (const document::Node* page : all) pages.push_back(page->id);
  return pages;
}

// The job works on a snapshot of the drawing and carries its own copies of the settings. Its
// object list is filled for a selection alone.
void print(WVGDoc& document, const PrintSettings& settings) {
  print::Job job{.drawing = document.snapshot(),
                 .pages = pagesOf(document, settings),
                 .layout = settings.layout,
                 .order = {.printer = settings.printer,
                           .title = document.GetTitle(),
                           .copies = settings.copies,
                           .isCollated = settings.isCollated}};
  if (settings.range == PrintSettings::Range::selection) job.objects = document.selection().ids();
  // An empty printer name means printing to a file. Calling off the file choice ends the job
  // without a message.
  if (settings.printer.empty()) {
    const auto file = file_dialogs::choosePrintFile(document);
    if (!file) return;
    job.file = *file;
  }
  const Result printed = answerStoppable<Result>(
      filled(loadString("busy.printing"), {document.GetTitle()}),
      [&job](Progress& progress) { return print::run(job, progress); });
  tools::report(printed);
}

bool hasContent(const WVGDoc& document) {
  if (print::hasPrintableContent(document.version())) return true;
  AfxMessageBox(loadString(6533), MB_OK | MB_ICONINFORMATION);
  return false;
}

// Cancelling leaves the remembered settings untouched; OK replaces them as a whole, whether or not
// printing follows.
bool ask(WVGDoc& document) {
  PrintDialog dialog(lastSettings(), int(document.version().pages().size()),
                     !document.selection().isEmpty());
  if (dialog.DoModal() != IDOK) return false;
  lastSettings() = dialog.settings;
  return true;
}

// Content is checked first, so nobody fills in the dialog for a drawing that has nothing to print.
void askAndPrint(WVGDoc& document) {
  if (hasContent(document) && ask(document)) print(document, lastSettings());
}

/// On the printer that was used last, or else on the one that the user prefers.
void printNow(WVGDoc& document) {
  if (!hasContent(document)) return;
  // A copy, so the printer found below holds for this job and isn't remembered. After printing to
  // a file the name is empty too, so this command then looks for a printer rather than asking for
  // a file.
  PrintSettings settings = lastSettings();
  if (settings.printer.empty()) {
    const auto printers = print::printers();
    if (printers.empty()) {
      AfxMessageBox(loadString("print.no-printer"), MB_OK | MB_ICONINFORMATION);
      return;
    }
    const auto preferred = std::ranges::find_if(printers, &print::Printer::isDefault);
    // If no printer is marked as default, the first in the list is taken; the check above makes
    // sure there is one.
    settings.printer = (preferred == printers.end() ? printers.begin() : preferred)->name;
  }
  print(document, settings);
}

// The answer isn't needed, since nothing is printed here: confirmed settings wait in
// lastSettings() for the next job.
void setUp(WVGDoc& document) {
  ask(document);
}

void updateWithContent(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(print::hasPrintableContent(document.version()));
}

}  // namespace

void addPrintCommands(DocumentCommands& map) {
  map.command(33542, &askAndPrint)
      .command(33545, &printNow)
      .command(33544, &setUp)
      .update(33542, &updateWithContent)
      .update(33545, &updateWithContent);
}
