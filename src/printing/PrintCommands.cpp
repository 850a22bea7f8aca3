// Print a drawing, with a dialog before or as the last time; and its sheets for a publisher.

#include "module/printing/PrintCommands.h"

#include <cerrno>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "filters/CutTexts.h"
#include "filters/WFilterManager.h"
#include "module/app/Messages.h"
#include "module/app/Occasions.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/PerDrawing.h"
#include "module/docview/files/Exporting.h"
#include "module/docview/files/FormatTypes.h"
#include "module/docview/files/Losses.h"
#include "module/filters/ExportFileDialog.h"
#include "module/printing/PrintDialog.h"
#include "module/printing/PrintPreviewDialog.h"
#include "module/printing/PublishDialog.h"
#include "names/commands.h"
#include "names/texts/print.h"
#include "windows/OpenDocuments.h"
#include "windows/Report.h"

namespace {

// Each pair is one command under two numbers. addPrintCommands gives both the same function and
// the same test.
constexpr UINT printCommands[] = {cmd::print, cmd::printByMenu};
constexpr UINT printNowCommands[] = {cmd::printNow, cmd::alsoPrintNow};
constexpr UINT publishCommands[] = {cmd::exportForPublishing, cmd::alsoExportForPublishing};

// The PDF filter has to be registered before this is called, as the result of the search is used
// directly.
const filters::Filter& pdf() {
  return *WFilterManager::instance().find(filters::pdfId);
}

/// Empty when the user wants none.
std::filesystem::path choosePrintFile(const std::string& stem) {
  WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  CFileDialog dialog(CFileDialog::For::saving);
  dialog.title = loadString(texts::printFileTitle);
  dialog.types = {typeOf(pdf().format())};
  dialog.folder = preferences.GetPrintDir();
  dialog.fileName = stem + pdf().format().endings.front();
  if (dialog.DoModal() != IDOK) return {};
  const std::filesystem::path file = dialog.GetPathName();
  // The empty part at the end adds a separator, so the folder is kept as "C:\Out\" and not
  // "C:\Out". It is remembered even if the user then decides not to replace files.
  preferences.SetPrintDir((file.parent_path() / "").string());
  return file;
}

/// The user has been asked about the file that he has named, but not about those beside it.
bool mayReplace(const print::Job& job) {
  if (print::writesOneFile(job)) return true;
  const std::vector<std::filesystem::path> found = print::filesBeside(job.file);
  if (found.empty()) return true;
  // The question names just the first file found, as an example of those that would be replaced.
  return ShowMessageWithCaption(
             MB_OKCANCEL, loadString(texts::printFileTitle),
             filled(loadString(texts::printReplaces), {found.front().filename().string()})) == IDOK;
}

bool ask(WVGDoc& document, const PrintDescription& description, PrintDialog::For purpose) {
  PrintDialog dialog(description, GetPrnDocument(document).GetSettings(), purpose);
  if (dialog.DoModal() != IDOK) return false;
  // The file belongs to one job. It is cleared before the settings go to the drawing, and
  // choosePrintFile asks for it anew.
  dialog.settings.file.clear();
  GetPrnDocument(document).SetSettings(dialog.settings);
  return true;
}

/// What a job prints of its drawing, or of that of a record.
filters::Outgoing printedOf(const print::Job& job, const filters::Outgoing& drawing) {
  filters::Part part = drawing.part();
  part.objects = job.objects;
  part.kinds = job.content.kinds;
  const std::vector<document::NodeId> pages = drawing.pages();
  // The pages of a job are places in the drawing's list of pages and not ids: 0 and 2 of the pages
  // A, B and C give A and C. So the same job also fits the drawing of a record, whose pages have
  // their own ids.
  for (const std::size_t page : job.pages) part.pages.push_back(pages[page]);
  return drawing.with(std::move(part));
}

/// Of the copies with the data of records: those on which something has no room.
Outcome<std::string> findCutCopies(const print::Job& job) {
  constexpr std::size_t mostNamed = 10;
  const filters::Outgoing printed = printedOf(job, job.drawing);
  // An empty answer means that nothing is cut; without texts there is no need to go through the
  // records.
  if (!filters::hasTexts(printed)) return std::string();
  return answerStoppable<Outcome<std::string>>(
      loadString(texts::printLooking), [&](Progress& progress) -> Outcome<std::string> {
        progress.setTotal(job.records.count);
        std::string named;
        std::size_t count = 0;
        for (std::size_t i = 0; i < job.records.count; ++i, progress.advance()) {
          if (progress.isCancelled()) return Result::cancelled();
          std::string missing;
          for (const filters::CutText& cut :
               filters::cutTextsOf(printedOf(job, job.records.drawing(job.drawing, i)), printed))
            missing += (missing.empty() ? "" : ", ") + cut.missing;
          // Copies beyond the tenth are counted but not named. With 12 cut copies of 200 the
          // message gives 12 and 200, names ten and ends with the dots.
          if (missing.empty() || ++count > mostNamed) continue;
          const std::string record =
              filled(loadString(texts::printRecord), {std::to_string(job.records.numberOf(i))});
          named += "\n• " + record + ": " + missing;
        }
        if (count == 0) return named;
        if (count > mostNamed) named += "\n• …";
        return filled(loadString(texts::printCutCopies),
                      {std::to_string(count), std::to_string(job.records.count)}) +
               named;
      });
}

/// Tells the user of words that have no room on the paper. False when he thinks better of it.
bool acceptCutTexts(const print::Job& job, Printed what) {
  const Outcome<std::string> cut =
      what == Printed::merged ? findCutCopies(job)
                              : filters::describe(filters::cutTextsOf(printedOf(job, job.drawing)));
  // A search that was cancelled or failed counts as a no, just as if the user had declined the
  // losses.
  return cut && acceptLosses(*cut);
}

/// False when the user wants no more.
bool startPrinting(WVGDoc& document, const PrintDescription& description,
                   const PrintSettings& settings, Printed what = Printed::drawing) {
  // The questions come before the choice of a file, so nobody names a file for a job that is then
  // given up. Pages that belong to no drawing, Printed::other, skip the question about cut words.
  Outcome<print::Job> job = description.jobFor(settings);
  if (!succeeds(job.result()) || !acceptMissingPictures(job->drawing)) return false;
  if (what != Printed::other && !acceptCutTexts(*job, what)) return false;
  // An empty printer name stands for printing to a file.
  if (job->order.printer.empty()) {
    job->file = choosePrintFile(stemOf(document));
    if (job->file.empty() || !mayReplace(*job)) return false;
  }
  PrintBesideWork(document, *job, what);
  return true;
}

void askAndPrint(WVGDoc& document) {
  if (!announce({Occasion::mayPrint, &document})) return;
  if (!AskAndPrint(document, PreparePrnDocument(document))) return;
  // The dialog has stored its settings with the drawing, so they are read from there after it. The
  // other drawings are printed with these and not with their own.
  const PrintSettings settings = GetPrnDocument(document).GetSettings();
  if (settings.range != PrintSettings::Range::drawings) return;
  forEachDocument(*g_pVGApp, [&](CDocument& open) {
    auto& other = static_cast<WVGDoc&>(open);
    // True goes on to the next drawing. This one is printed already, and empty drawings or those
    // whose announcement is refused are passed over; a false from startPrinting is the user giving
    // up, which ends the round.
    return &other == &document || !filters::hasOutgoingContent(other.version()) ||
           !announce({Occasion::mayPrint, &other}) ||
           startPrinting(other, PreparePrnDocument(other), settings);
  });
}

void printNow(WVGDoc& document) {
  if (!announce({Occasion::mayPrint, &document})) return;
  // The job comes complete from the drawing, so there is no dialog and no choice of a file here.
  // The user is still asked about missing pictures and cut words.
  const Outcome<print::Job> job = GetPrnDocument(document).GetDirectJob();
  if (!succeeds(job.result()) || !acceptMissingPictures(job->drawing)) return;
  if (!acceptCutTexts(*job, Printed::drawing)) return;
  PrintBesideWork(document, *job);
}

void setUp(WVGDoc& document) {
  if (ask(document, PreparePrnDocument(document), PrintDialog::For::settingUp))
    announce({Occasion::printSetUp, &document});
}

void preview(WVGDoc& document) {
  const PrintDescription description = PreparePrnDocument(document);
  // OK in the preview leads on to the print dialog, which starts from a freshly prepared
  // description.
  if (PrintPreviewDialog(description, GetPrnDocument(document).GetSettings()).DoModal() == IDOK)
    askAndPrint(document);
}

void publish(WVGDoc& document) {
  const PrintDescription description = PreparePrnDocument(document);
  // Lives as long as the program and keeps a choice for each drawing, so the dialog opens again
  // with what was chosen last.
  static PerDrawing<std::optional<PublishDialog::Choice>> all;
  std::optional<PublishDialog::Choice>& last = all.of(document);
  PublishDialog choices(description, last);
  while (choices.DoModal() == IDOK) {
    // Kept before the questions and the file dialog, so the choice is remembered even if nothing
    // gets published.
    last = choices.choice();
    if (!acceptMissingPictures(choices.job.drawing)) return;
    if (!acceptCutTexts(choices.job, Printed::drawing)) return;
    ExportFileDialog dialog(document, {&pdf()}, false);
    // Whoever thinks better of the file may still want to change the rest.
    if (dialog.DoModal() != IDOK) continue;
    choices.job.file = dialog.GetPathName();
    return PublishBesideWork(document, choices.job);
  }
}

void updatePublish(WVGDoc& document, CCmdUI& ui) {
  // Unlike printing, this stays possible while a container is being edited.
  ui.Enable(filters::hasOutgoingContent(document.version()));
}

void updatePrint(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(filters::hasOutgoingContent(document.version()) && !document.IsEditingContainer());
}

}  // namespace

bool AskAndPrint(WVGDoc& document, const PrintDescription& description) {
  if (!ask(document, description, PrintDialog::For::printing)) return false;
  // A description with records means a copy for each of them, so the copies are searched for cut
  // words and not the drawing alone.
  const Printed what = description.whole.records.count > 0 ? Printed::merged : Printed::drawing;
  if (startPrinting(document, description, GetPrnDocument(document).GetSettings(), what))
    return true;
  // Nothing is printed, but ask has already stored new settings with the drawing, and those who
  // depend on them have to hear of it.
  announce({Occasion::printSetUp, &document});
  return false;
}

void AskAndPrintPages(WVGDoc& document, const PrintDescription& pages) {
  // The drawing's own range and layout say nothing about them.
  const PrintSettings usual = GetPrnDocument(document).GetSettings();
  // Only the printer is taken over. The settings of this dialog go straight to the job and are not
  // stored with the drawing.
  PrintDialog dialog(pages, {.printer = usual.printer}, PrintDialog::For::printing);
  if (dialog.DoModal() == IDOK) startPrinting(document, pages, dialog.settings, Printed::other);
}

Result AskAndPrintPages(const PrintDescription& pages, bool waits) {
  const Result cancelled = Result::cancelled();
  // Photographs need no more than JPEG.
  PrintDialog dialog(pages, {.printer = LastPrinter(), .hasJpeg = true},
                     PrintDialog::For::printing);
  if (dialog.DoModal() != IDOK) return cancelled;
  Outcome<print::Job> job = pages.jobFor(dialog.settings);
  if (!job) return job.result();
  if (job->order.printer.empty()) {
    // There is no drawing to name the file after, so the title of the job is suggested.
    job->file = choosePrintFile(job->order.title);
    if (job->file.empty() || !mayReplace(*job)) return cancelled;
  }
  // When waiting, the result is that of the printing itself; otherwise success means no more than
  // that the job was started.
  if (waits) return RunPrintJob(*job);
  StartPrintJob(*job);
  return {};
}

void addPrintCommands(DocumentCommands& map) {
  for (const UINT id : printCommands) map.command(id, &askAndPrint).update(id, &updatePrint);
  for (const UINT id : printNowCommands) map.command(id, &printNow).update(id, &updatePrint);
  for (const UINT id : publishCommands) map.command(id, &publish).update(id, &updatePublish);
  map.command(cmd::printPreview, &preview).update(cmd::printPreview, &updatePrint);
  // The set-up commands get no test here, unlike printing, which needs a drawing with content.
  map.command(cmd::printerSetup, &setUp).command(cmd::printSetup, &setUp);
}
