// A table set on pages, ready to be printed. What is too long goes on on further pages, what is too
// wide beside them.
#pragma once

#include <string>
#include <vector>

#include "base/Threads.h"
#include "document/Version.h"

namespace objectmanager {

struct PrintedCell {
  std::string text;
  bool isBold = false;
  bool isItalic = false;
};

struct PrintedTable {
  struct Column {
    std::string title;
    /// At least; a longer text makes it wider.
    std::int32_t width;
  };
  struct Row {
    std::string title;
    std::vector<PrintedCell> cells;
  };

  std::vector<Column> columns;
  std::vector<Row> rows;
  bool hasGrid = true;
  bool hasColumnTitles = true;
  bool hasRowTitles = true;
  std::int32_t paperWidth = 2'100'000;
  std::int32_t paperHeight = 2'970'000;
  /// The right and the lower one are the same.
  std::int32_t leftMargin = 254'000;
  std::int32_t topMargin = 254'000;
};

document::Version pagesOf(const PrintedTable& table, Progress& progress);

}  // namespace objectmanager
