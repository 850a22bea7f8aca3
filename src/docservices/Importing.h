// Reads files of any format for a drawing that is open, and puts them there.
#pragma once

#include <string>
#include <vector>

#include "filters/exchange/Incoming.h"

class WVGDoc;

struct ImportOptions {
  bool keepsLayers = true;
  /// Of texts and DXF drawings; 0 to find out.
  int codePage = 0;
};

struct ImportedFile {
  filters::Incoming content;
  /// Sentences about what stays behind.
  std::vector<std::string> losses;
};

/// The user can stop it, and says which pages he wants of a file that has several; the failure is
/// ECANCELED when he wants none. A file that shows nothing is a failure too.
Outcome<ImportedFile> readForImport(const std::string& path, const ImportOptions& options = {});

/// As one step. What comes onto the active page is selected.
Result placeImport(WVGDoc& document, const filters::Incoming& content, const Matrix& toPlace);

/// Such a file is imported without a word, and brings nothing.
bool isEmptyFile(const std::string& path);
