// Reads files of any format for a drawing that is open, and puts them there.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "filters/exchange/Incoming.h"

class WVGDoc;

struct ImportOptions {
  bool keepsLayers = true;
  /// Of texts and DXF drawings; 0 to find out.
  int codePage = 0;
  /// The user says of each picture which part of it he wants, and in how many pixels.
  bool cropsAndResamples = false;
};

/// With the choice about layers that the user made last.
ImportOptions usualImportOptions();
void rememberImportOptions(const ImportOptions& options);

struct ImportedFile {
  filters::Incoming content;
  /// Sentences about what stays behind.
  std::vector<std::string> losses;
  /// One text that fills as many pages as it needs: it has its place already.
  bool isText = false;
};

/// The user can stop it, and says which pages he wants of a file that has several; the failure is
/// ECANCELED when he wants none. A file that shows nothing is a failure too.
Outcome<ImportedFile> readForImport(const std::string& path, const ImportOptions& options = {});

/// As one step. What comes onto the active page is selected.
Result placeImport(WVGDoc& document, const filters::Incoming& content, const Matrix& toPlace);

/// Without placing by hand: the middle of the objects comes to `drop`, or to the usual place. Of a
/// template only the styles come. Sentences about what stays behind are added to `losses`.
Result ImportFileIntoDocument(WVGDoc& document, const std::string& path, std::optional<Point> drop,
                              std::vector<std::string>& losses);

/// Such a file is imported without a word, and brings nothing.
bool isEmptyFile(const std::string& path);
