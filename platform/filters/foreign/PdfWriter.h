// Writes PDF files: curves, real text, gradients, inks, transparency and layers stay what they are.
#pragma once

#include <filesystem>

#include "colour/Conversion.h"
#include "filters/foreign/Port.h"
#include "filters/foreign/PrintSheet.h"

namespace foreign {

struct PdfOptions {
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
  /// Model::rgb, cmyk or grey to turn all colours into that; none to keep each as it is.
  colour::Model model = colour::Model::none;
  /// With a model, whether inks stay inks all the same.
  bool keepsInks = true;
  bool textAsCurves = false;
  /// 1 to 100 to store colour and grey pictures as JPEG; 0 to store all exactly.
  int jpegQuality = 0;
  /// Pictures keep those that say what their numbers mean.
  bool hasProfiles = true;

  /// Parts of pages lead elsewhere when they are clicked.
  bool hasLinks = true;
  /// What programs show beside the page, or instead of all else, when they open the file.
  enum class Beside { whateverTheyLike, bookmarks, thumbnails, nothingElse };
  Beside beside = Beside::whateverTheyLike;

  std::string title{};
  std::string author{};
  std::string subject{};
  std::string keywords{};

  /// The file holds these instead of the pages, and no layers. Each page is stored once, on however
  /// many sheets it is seen.
  std::vector<PrintSheet> sheets{};
};

std::unique_ptr<Writer> makePdfWriter(const PdfOptions& options = {});

/// That for which all sheets of a file are plates; empty for all files that this writer has not
/// made.
std::string inkOfPlates(const std::filesystem::path& file);

}  // namespace foreign
