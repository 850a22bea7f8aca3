#include "print/PrintedPages.h"

#include <algorithm>
#include <cmath>

#include "base/Country.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "display/PageBackground.h"
#include "display/Painting.h"
#include "document/DocumentData.h"
#include "document/FacingPages.h"
#include "document/preferences/WPrefsDoc.h"
#include "fills/Halftone.h"
#include "filters/exchange/InkedPicture.h"
#include "names/texts/print.h"
#include "raster/Convert.h"

namespace print {

namespace {

/// In degrees, of cyan, magenta, yellow, black and all others: the farther apart, the less of a
/// pattern is seen where they meet.
constexpr double angles[] = {15, 75, 0, 45, 45};
/// Of a page that becomes a picture.
constexpr double mostPixels = 2e8;

}  // namespace

display::Scene sceneOf(const Job& job, const filters::Seen& seen, document::NodeId page,
                       const display::Look& look) {
  display::Scene scene = seen.scene(page, look);
  const document::Version& version = seen.version();
  const bool hasBackground =
      scene.only.empty() && version.preferences().GetPrintAndExportPageBackground();
  const auto addBackground = [&](const document::Node& of, Point offset, std::int32_t bleed) {
    if (!hasBackground) return;
    if (auto background = display::paintedBackground(version, of, offset, look.colours, bleed))
      scene.decorations.push_back(*std::move(background));
  };
  const document::Node& node = *version.find(page);
  scene.decorations.clear();
  addBackground(node, {}, job.layout.bleed);
  const document::FacingPage other = facing(version, node);
  if (other.page) {
    scene.pages.push_back({other.page->id, {other.distance, 0}});
    addBackground(*other.page, {other.distance, 0}, 0);
  }
  return scene;
}

std::vector<std::size_t> pagesOn(std::span<const Sheet> sheets) {
  std::vector<std::size_t> pages;
  for (const Sheet& sheet : sheets)
    for (const Sheet::Place& place : sheet.places) pages.push_back(place.page);
  std::ranges::sort(pages);
  pages.erase(std::ranges::unique(pages).begin(), pages.end());
  return pages;
}

PrintedPages::PrintedPages(const Job& job, std::vector<std::size_t> pages)
    : job_(job), pages_(std::move(pages)) {}

std::size_t PrintedPages::placeOf(std::size_t page) const {
  return std::size_t(std::ranges::lower_bound(pages_, page) - pages_.begin());
}

bool PrintedPages::draw(foreign::Port& port, Progress& progress, bool inSmall) const {
  foreign::RuledPictures ruled(job_.content.pictures, job_.pdf.colours, port);
  foreign::Port& to = job_.content.pictures.changeNothing() ? port : ruled;
  const std::vector<document::NodeId> all = job_.drawing.pages();
  filters::LinkedPictures linked;
  const filters::FeedOptions how{
      .colours = job_.pdf.colours,
      .isForPress = true,
      .hasOnlyInks = job_.separation.isOn || job_.pdf.model == colour::Model::cmyk,
      .sharpestMitre = job_.sharpestMitre,
      .fountainSteps = job_.content.fountainSteps,
      .isInkByInk = job_.separation.isOn,
      .bleed = job_.layout.bleed,
      .hasFacingPages = true,
      .rounds = std::max<std::size_t>(job_.records.count, 1)};
  if (job_.madePage) progress.setTotal(pages_.size() * (job_.stepsOfPage + 1));
  for (auto page = pages_.begin(); page != pages_.end();) {
    const std::size_t first = *page;
    const filters::Outgoing drawing = drawingOf(job_, first, progress);
    // Pages that differ in their objects count alike.
    Progress ofPage(&progress);
    Progress& steps = job_.madePage ? ofPage : progress;
    filters::Part part{.objects = job_.objects, .kinds = job_.content.kinds};
    const auto isInDrawing = [&](std::size_t other) {
      return other == first || (!job_.madePage && other / all.size() == first / all.size());
    };
    for (; page != pages_.end() && isInDrawing(*page); ++page)
      part.pages.push_back(all[*page % all.size()]);
    const filters::Outgoing printed = drawing.with(part);
    const filters::Seen seen = inSmall ? printed.seenInSmall() : printed.seen(linked, steps);
    const bool isDone = job_.content.isPicture ? drawAsPictures(seen, part.pages, how, to, steps)
                                               : filters::feed(seen, to, how, &steps);
    if (!isDone) return false;
    if (job_.madePage) progress.advance();
  }
  return true;
}

bool PrintedPages::drawAsPictures(const filters::Seen& seen,
                                  const std::vector<document::NodeId>& pages,
                                  const filters::FeedOptions& how, foreign::Port& to,
                                  Progress& progress) const {
  // Plates want the inks themselves: light would put black text on all four.
  foreign::RecordedPages told;
  if (how.isInkByInk && !filters::feed(seen, told, how, &progress)) return false;
  for (std::size_t i = 0; i < pages.size(); ++i) {
    if (progress.isCancelled()) return false;
    const document::Node& page = *seen.version().find(pages[i]);
    const Rect paper = page.details->page->area();
    const Rect box = paper.grown(job_.layout.bleed);
    const double width = double(box.width()), height = double(box.height());
    const double scale = std::min(double(job_.content.pageResolution) / unitsPerInch,
                                  std::sqrt(mostPixels / (width * height)));
    const PixelSize size{std::max(1, int(std::ceil(width * scale))),
                         std::max(1, int(std::ceil(height * scale)))};
    const display::Look look{.widensThinLines = false,
                             .fountainSteps = job_.content.fountainSteps,
                             .sharpestMitre = job_.sharpestMitre,
                             .colours = job_.pdf.colours};
    const Matrix toPixels{scale, 0, -box.left * scale, 0, -scale, box.top * scale};
    const auto inLight = [&] {
      return raster::imageOf(
          display::pictureOf(sceneOf(job_, seen, pages[i], look), toPixels, size));
    };
    const auto inInks = [&]() -> Outcome<raster::ImagePtr> {
      auto inks = filters::paintInks(told.pages[i], look, look.colours, toPixels, size, true);
      return inks ? Outcome(inks->finish()) : inks.result();
    };
    const auto image = how.isInkByInk ? inInks() : inLight();
    if (!image) throw std::runtime_error(image.reason());
    to.beginPage({paper, page.name()});
    to.picture({*image,
                {size.width / scale, 0, double(box.left), 0, size.height / scale,
                 box.top - size.height / scale}});
    to.endPage();
  }
  return true;
}

fills::Screen screenOf(const Job& job, const foreign::Plate& plate) {
  fills::Screen screen{.frequency = std::uint16_t(job.separation.frequency),
                       .angle = Angle(std::lround(angles[plate.place] * angleUnitsPerDegree))};
  fills::setShape(screen, job.separation.dotShape);
  return screen;
}

void drawMargin(const Job& job, const Margin& margin, const PlateOf& of, foreign::Port& to) {
  const foreign::Plate* const plate = of.plate;
  const Marks& marks = job.layout.marks;
  MarginInks inks;
  std::string info;
  std::string pages;
  if (marks.hasFileInfo) {
    info =
        (marks.jobName.empty() ? job.order.title : marks.jobName) + ", " + dateAndTime(job.madeAt);
  }
  if (plate) {
    const auto shade = [&](double percent) {
      return foreign::shadeOf(*plate, percent / 100, job.separation.rules.isInColour);
    };
    inks.all = shade(100);
    inks.tint = shade;
    inks.mixed = [shade, place = plate->place](int c, int m, int y, int k) {
      return shade(std::array{c, m, y, k, 0}[place]);
    };
    for (const foreign::Plate& spot : of.all)
      if (spot.isSpot()) inks.spots.push_back(shade(spot == *plate ? 100 : 0));
    // Films look alike: wherever there is room, each says what it is for.
    if (marks.hasFileInfo || !marks.areWordsWithin) {
      inks.name = filled(loadString(texts::printPlateInfo),
                         {plate->name, std::to_string(int(angles[plate->place])),
                          std::to_string(job.separation.frequency)});
      inks.number = std::size_t(plate - of.all.data());
      inks.count = of.all.size();
    }
  }
  if (!plate) {
    for (const foreign::Plate& spot : of.all)
      if (spot.isSpot()) inks.spots.push_back(spot.ink);
  }
  if (marks.hasPageNumbers) {
    for (const std::size_t page : margin.pages)
      pages += (pages.empty() ? "" : ", ") + nameOf(job, page);
  }
  to.beginPage({margin.bled.grown(markGap + markLength)});
  draw(margin, marks, info, pages, inks, to);
  to.endPage();
}

foreign::PlateRules SeparatedPages::rulesOf(const Job& job) {
  foreign::PlateRules rules = job.separation.rules;
  if (!job.separation.isOn)
    rules.keepsInks = job.pdf.model == colour::Model::none || job.pdf.keepsInks;
  return rules;
}

bool SeparatedPages::read(Progress& progress, bool inSmall) {
  if (!pages_.draw(read_, progress, inSmall)) return false;
  for (const foreign::Recording& page : read_.pages) inks_.push_back(plates_.of(page));
  return true;
}

std::vector<foreign::Plate> SeparatedPages::platesOf(const Sheet& sheet) const {
  const auto& process = foreign::Plates::ofProcess();
  std::vector<foreign::Plate> plates;
  if (job_.separation.hasEmptyPlates) plates.assign(process.begin(), process.end());
  for (const Sheet::Place& place : sheet.places) {
    for (const foreign::Plate& plate : inks_[pages_.placeOf(place.page)])
      if (std::ranges::count(plates, plate) == 0) plates.push_back(plate);
  }
  std::ranges::stable_sort(plates, {}, &foreign::Plate::place);
  // What tells of the job is no part of the picture, and one of it is enough.
  if (plates.empty() || sheet.places.empty()) plates.assign(1, process.back());
  return plates;
}

const foreign::Recording* SeparatedPages::find(std::size_t page,
                                               const foreign::Plate& plate) const {
  const std::size_t place = pages_.placeOf(page);
  return std::ranges::count(inks_[place], plate) > 0 ? &read_.pages[place] : nullptr;
}

void SeparatedPages::draw(foreign::Port& to) const {
  for (const foreign::Recording& page : read_.pages) {
    to.beginPage(page.page());
    page.play(to);
    to.endPage();
  }
}

void SeparatedPages::draw(const foreign::Recording& page, const foreign::Plate& plate,
                          foreign::Port& to) {
  to.beginPage(page.page());
  plates_.draw(page, plate, to);
  to.endPage();
}

}  // namespace print
