// How a drawing is printed: one value, which the dialog edits, the preview shows, macros read and
// set, and the recorder writes down.
#pragma once

#include <optional>
#include <string>

#include "print/PrintJob.h"

struct PrintSettings {
  /// `drawings` are all that are open, with all their pages.
  enum class Range { all, current, selection, drawings, pages };
  /// Of the range, counted in the drawing; where pages share sheets, their fronts or their backs.
  using PageSet = print::PageSet;
  /// `press` turns all into its inks, as its profile says.
  enum class Colours { asDrawn, grey, press };

  // Of a job. They last as long as the drawing is open.

  /// Empty for a file; nothing as long as the user has not chosen.
  std::optional<std::string> printer = {};
  int copies = 1;
  bool isCollated = true;
  print::Order::Sides sides = print::Order::Sides::one;
  Range range = Range::all;
  std::string pages = {};
  PageSet pageSet = PageSet::all;
  /// For printing into a file without a question.
  std::string file = {};

  // The drawing keeps these.

  Colours colours = Colours::asDrawn;
  print::Files files = print::Files::one;
  print::Report report = {};
  /// Pictures bring along what their numbers mean.
  bool hasProfiles = true;
  print::SheetLayout layout = {};
  print::Content content = {};
  print::Separation separation = {};
  /// Colour and grey pictures are stored as JPEG, with a quality of up to 100.
  bool hasJpeg = false;
  int jpegQuality = 90;
  bool hasLinks = true;
  bool hasBookmarks = false;
  foreign::PdfOptions::Beside beside = foreign::PdfOptions::Beside::whateverTheyLike;

  friend bool operator==(const PrintSettings&, const PrintSettings&) = default;

  static constexpr int mostCopies = 999;
  static constexpr int mostSteps = 999;
  static constexpr int coarsest = 10;
  static constexpr int finest = 2400;
  static constexpr int leastFrequency = 10;
  static constexpr int mostFrequency = 600;
};

/// Those that a drawing keeps.
std::string textOf(const PrintSettings& settings);
/// What the text lacks, or has wrong, stays, and so do the others.
void takeKept(PrintSettings& settings, const std::string& text);
