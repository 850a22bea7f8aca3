// Pages on their way to a sheet, for the file and the preview alike: what of them is printed, what
// stands around them, and which part of all that each ink prints.
#pragma once

#include <map>
#include <span>

#include "filters/LinkedPictures.h"
#include "filters/exchange/Feed.h"
#include "print/PrintJob.h"

namespace print {

/// Pages of a job, each once, in the order in which they were counted.
class PrintedPages {
 public:
  PrintedPages(const Job& job, std::vector<std::size_t> pages);

  /// Where a page of the job stands among these.
  std::size_t placeOf(std::size_t page) const;
  /// False when it was cancelled. With `inSmall` linked pictures are what the drawing holds in
  /// their place.
  bool draw(foreign::Port& to, Progress& progress, bool inSmall = false) const;

 private:
  bool drawAsPictures(const filters::Seen& seen, const std::vector<document::NodeId>& pages,
                      const filters::FeedOptions& how, foreign::Port& to, Progress& progress) const;

  const Job& job_;
  std::vector<std::size_t> pages_;
};

/// A page as it is painted for its sheet: its background has the bleed of the job. One that becomes
/// a picture has what reaches over from the page that faces it.
display::Scene sceneOf(const Job& job, const filters::Seen& seen, document::NodeId page,
                       const display::Look& look);

/// Those on a sheet, or on several.
std::vector<std::size_t> pagesOn(std::span<const Sheet> sheets);

/// One plate among all of its sheet; none for all inks together, of which the bar of colours shows
/// those that have names.
struct PlateOf {
  std::span<const foreign::Plate> all = {};
  const foreign::Plate* plate = nullptr;
};
/// As a page of its own.
void drawMargin(const Job& job, const Margin& margin, const PlateOf& plate, foreign::Port& to);

/// The same pages, ink by ink.
class SeparatedPages {
 public:
  SeparatedPages(const Job& job, std::vector<std::size_t> pages)
      : job_(job), pages_(job, std::move(pages)), plates_(rulesOf(job), job.pdf.colours) {}

  /// False when it was cancelled.
  bool read(Progress& progress, bool inSmall = false);
  /// At least one.
  std::vector<foreign::Plate> platesOf(const Sheet& sheet) const;
  /// Null for one on which the ink leaves nothing.
  const foreign::Recording* find(std::size_t page, const foreign::Plate& plate) const;
  /// With its beginning and its end.
  void draw(const foreign::Recording& page, const foreign::Plate& plate, foreign::Port& to);
  /// All pages, with all inks.
  void draw(foreign::Port& to) const;

 private:
  static foreign::PlateRules rulesOf(const Job& job);

  const Job& job_;
  PrintedPages pages_;
  foreign::Plates plates_;
  foreign::RecordedPages read_;
  /// Of each page.
  std::vector<std::vector<foreign::Plate>> inks_;
};

/// How the tints of an ink are broken up.
fills::Screen screenOf(const Job& job, const foreign::Plate& plate);

}  // namespace print
