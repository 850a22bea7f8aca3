// What stands between a drawing and its print jobs.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/Units.h"
#include "print/PrintJob.h"

class WVGDoc;

struct PrintSettings {
  enum class Range { all, current, selection, pages };

  /// Empty for a file; nothing as long as the user has not chosen.
  std::optional<std::string> printer = {};
  int copies = 1;
  bool isCollated = true;
  print::Order::Sides sides = print::Order::Sides::one;
  bool isGrey = false;
  Range range = Range::all;
  std::string pages = {};
  print::SheetLayout layout = {};
};

/// Each drawing keeps its own while it is open. They begin with the set-up of its pages and with
/// the printer that was chosen last.
PrintSettings printSettingsOf(const WVGDoc& document);
void keepPrintSettings(const WVGDoc& document, const PrintSettings& settings);

/// A drawing at the moment in which it is to be printed.
struct PrintDescription {
  /// For all pages, without a layout or a printer.
  print::Job whole;
  std::size_t currentPage = 0;
  /// Sorted.
  std::vector<document::NodeId> selection;
  /// "3: Cover", or "Page 3".
  std::vector<std::string> pageNames;

  static constexpr std::int32_t largestBleed = 100 * unitsPerMillimetre;

  /// That of the rulers.
  Unit unit() const;
  /// That of the pages' set-up, or else what most printing shops ask for.
  std::int32_t usualBleed() const;
  /// Fails for pages that the drawing has not.
  Outcome<print::Job> jobFor(const PrintSettings& settings) const;
};

PrintDescription PreparePrnDocument(WVGDoc& document);

/// The user sees how far it is and can stop it.
Result RunPrintJob(const print::Job& job);

/// With the drawing's settings and without a question: on the printer that is named, or else on the
/// one that was chosen last or is the desktop's default.
Result PrintDocumentQuietly(WVGDoc& document, const std::string& printer = {});
