// Prints a drawing: on a printer, or into a PDF file.
#pragma once

#include <filesystem>
#include <vector>

#include "base/Threads.h"
#include "filters/Drawing.h"
#include "filters/foreign/PdfWriter.h"
#include "print/Printers.h"
#include "print/Sheets.h"

namespace print {

struct Job {
  /// As filters::outgoing() makes it.
  document::Version drawing;
  /// Counted from 0, in this order.
  std::vector<std::size_t> pages;
  /// Sorted; empty for all.
  std::vector<document::NodeId> objects = {};
  SheetLayout layout = {};
  /// Colours, and what the file tells about itself.
  foreign::PdfOptions pdf = {};
  /// Corners of fewer degrees are bevelled.
  double sharpestMitre = 5;
  /// Without a printer the sheets go into `file`, once.
  Order order = {};
  std::filesystem::path file = {};
};

/// A job that fails or is cancelled leaves nothing behind.
Result run(const Job& job, Progress& progress);

}  // namespace print
