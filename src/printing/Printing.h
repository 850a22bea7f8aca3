// What stands between a drawing and its print jobs.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "application/RulerFormat.h"
#include "base/Units.h"
#include "com/Turn.h"
#include "module/printing/PrintSettings.h"

class WVGDoc;

/// A drawing at the moment in which it is to be printed.
struct PrintDescription {
  /// For all pages, without a layout or a printer.
  print::Job whole;
  /// The active one, or those that are chosen in the page sorter.
  std::vector<std::size_t> currentPages = {0};
  /// On which the selection lies.
  std::vector<std::size_t> selectionPages;
  std::vector<document::NodeId> selection;
  /// "3: Cover", or "Page 3".
  std::vector<std::string> pageNames;
  /// Of an animation on a single page: its frames count as pages.
  int frames = 1;

  static constexpr std::int32_t largestBleed = 100 * unitsPerMillimetre;

  /// With the whole drawing in place of a selection that there is no more.
  PrintSettings possible(PrintSettings settings) const;
  /// In the unit of the rulers. Where these count metres or feet, in millimetres or inches: a sheet
  /// has no bleed of 0.003 m.
  NumberFormat lengths(units::Range range) const;
  /// That of the pages' set-up, or else what most printing shops ask for.
  std::int32_t usualBleed() const;
  /// Fails for pages that the drawing has not.
  Outcome<print::Job> jobFor(const PrintSettings& settings) const;
};

PrintDescription PreparePrnDocument(WVGDoc& document);

/// The one that was chosen last, for whichever drawing; nothing before that.
const std::optional<std::string>& LastPrinter();

/// How a drawing is printed.
class IPrnDocument {
 public:
  explicit IPrnDocument(WVGDoc& document) : document_(document) {}

  /// They begin with the set-up of the drawing's pages and with the printer that was chosen last.
  /// How its sheets look is saved with the drawing; printer, copies and range last as long as it is
  /// open. Once the user sets the pages up anew, they are laid on their sheets as that says.
  PrintSettings GetSettings() const;
  /// Macros have settings of their own until they end.
  void SetSettings(const PrintSettings& settings);

  /// For these settings and the drawing as it is now.
  Outcome<print::Job> GetJob() const;
  /// The same without a question: on the printer that is named, into the file that a macro chose,
  /// or else on the printer that was chosen last or is the desktop's default.
  Outcome<print::Job> GetDirectJob(const std::string& printer = {}) const;

 private:
  PrintSettings ownSettings() const;

  WVGDoc& document_;
  /// Of the last job.
  std::optional<PrintSettings> last_;
  com::Lent<std::optional<PrintSettings>> ofMacros_{std::nullopt, com::Leaves::nothing};
};
IPrnDocument& GetPrnDocument(WVGDoc& document);

/// What a job prints besides a drawing as it is.
enum class Printed { drawing, merged, other };

/// Sends the drawing to the printer, or writes its file, while the user draws on; he is told of the
/// end. Tables and the like stand in the job itself.
void PrintBesideWork(WVGDoc& document, const print::Job& job, Printed what = Printed::drawing);
/// The same with a file for others, which counts as an export.
void PublishBesideWork(WVGDoc& document, const print::Job& job);

/// The same of pages that have nothing to do with any drawing.
void StartPrintJob(const print::Job& job);
/// The same, and returns when it is done. The user sees how far it is and can stop it.
Result RunPrintJob(const print::Job& job);

Result PrintDocumentQuietly(WVGDoc& document, const std::string& printer = {});
