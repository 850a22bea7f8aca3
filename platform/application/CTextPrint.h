// Lists on paper: lines of text below a title that stands on every page.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "print/Paper.h"

class CTextPrint {
 public:
  struct Line {
    /// A tab parts it into columns.
    std::string text;
    bool isHeading = false;
  };

  std::string title;
  /// "Page %1", at the foot of each page.
  std::string pageNumber = {};
  std::vector<Line> lines = {};

  /// As a PDF file. Answers the number of its pages: 0 when it could not be written.
  int write(const std::filesystem::path& file, const print::Paper& paper) const;
};
