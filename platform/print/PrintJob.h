// Prints a drawing: on a printer, or into a PDF file.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "base/Threads.h"
#include "document/Draft.h"
#include "print/Printers.h"
#include "print/Sheets.h"

namespace print {

struct Job {
  document::Drawing drawing;
  /// In this order.
  std::vector<document::NodeId> pages;
  /// Empty for all.
  std::vector<document::NodeId> objects = {};
  SheetLayout layout = {};
  /// Without a printer the sheets go into `file`.
  Order order = {};
  std::filesystem::path file = {};
};

/// A job that fails or is cancelled leaves nothing behind.
Result run(const Job& job, Progress& progress);

/// Whether a page shows anything that is printed.
bool hasPrintableContent(const document::Version& version);

}  // namespace print
