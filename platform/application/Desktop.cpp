#include "application/Desktop.h"

#include <algorithm>

#include "application/CZozivorApp.h"
#include "application/PageFrame.h"
#include "colour/WAppColorInfo.h"
#include "display/Canvas.h"
#include "display/DottedFrame.h"
#include "display/PageBackground.h"
#include "document/DocumentData.h"
#include "document/FacingPages.h"
#include "document/HelpLayers.h"
#include "document/LayerData.h"
#include "document/snapping/SnapPreferences.h"
#include "surface/Palette.h"

namespace {

display::Pixel pixelOf(const colour::Colour& colour) {
  const colour::Rgb rgb = colour::Conversion::plain()->rgb(colour);
  return display::pixel(rgb.red, rgb.green, rgb.blue);
}

std::shared_ptr<const document::PageBackground> backgroundOf(const document::Version& version,
                                                             const document::Node& page) {
  if (page.details->page->background) return page.details->page->background;
  const auto& ofAll = version.masterPage().details->page;
  return ofAll ? ofAll->background : nullptr;
}

Desktop::Paper paperOf(const document::Version& version, const document::Node& page, int shift) {
  Rect area = page.details->page->area();
  area.left += shift;
  area.right += shift;
  return {{page.id, {shift, 0}}, area, backgroundOf(version, page)};
}

std::vector<Desktop::Paper> papersOf(const document::Version& version) {
  const document::Node* const active = version.find(version.data().activePage);
  if (!active) return {};
  std::vector<Desktop::Paper> papers{paperOf(version, *active, 0)};
  if (const document::FacingPage other = facing(version, *active); other.page)
    papers.push_back(paperOf(version, *other.page, other.distance));
  return papers;
}

/// Nothing while its layer is hidden.
std::optional<ShownGrid> gridOn(const Desktop& desktop, const document::Version& version,
                                const Matrix& plane) {
  ShownGrid shown{.grid = document::gridOf(version),
                  .plane = plane,
                  .hasLines = version.preferences().GetGridShowAsLines(),
                  .paper = desktop.hasBorder ? desktop.area() : Rect()};
  const document::Node& page = *version.find(desktop.papers.front().page.id);
  const document::Node* const layer =
      document::helpLayer(version, page, document::PathType::gridLayer);
  if (!layer || !layer->flags.isVisibleItself) return std::nullopt;
  shown.layer = layer->id;
  shown.colour = pixelOf(layer->details->layer->colour);
  return shown;
}

/// The paper that faces the active page has lines through its own zero point.
display::Decoration gridOnBoth(const ShownGrid& shown, const document::Version& version,
                               const Desktop::Paper& facing) {
  ShownGrid other = shown;
  other.grid = document::gridOf(version, *version.find(facing.page.id));
  other.grid.origin = other.grid.origin + facing.page.offset;
  const auto draw = [own = gridLines(shown).draw, there = gridLines(other).draw,
                     paper = facing.area](display::Canvas& canvas, const Matrix& toPixels) {
    const PixelRect all = canvas.area();
    const Rect box = toPixels.mapBox(paper);
    const PixelRect in{
        std::clamp(box.left, all.left, all.right), std::clamp(box.bottom, all.top, all.bottom),
        std::clamp(box.right, all.left, all.right), std::clamp(box.top, all.top, all.bottom)};
    const auto drawIn = [&](const PixelRect& part, const auto& lines) {
      if (part.width() <= 0 || part.height() <= 0) return;
      canvas.beginGroup(part);
      lines(canvas, toPixels);
      canvas.endGroup({});
    };
    drawIn(in, there);
    drawIn({all.left, all.top, all.right, in.top}, own);
    drawIn({all.left, in.top, in.left, in.bottom}, own);
    drawIn({in.right, in.top, all.right, in.bottom}, own);
    drawIn({all.left, in.bottom, all.right, all.bottom}, own);
  };
  return {.layer = shown.layer, .draw = draw};
}

}  // namespace

Rect Desktop::area() const {
  Rect all;
  for (const Paper& paper : papers) all.include(paper.area);
  return all;
}

display::Scene Desktop::scene(const document::Version& version, const display::Look& look) const {
  display::Scene scene{.version = version, .look = look, .background = colour};
  for (const Paper& paper : papers) {
    scene.pages.push_back(paper.page);
    if (hasBorder) scene.decorations.push_back(pageFrame(paper.area));
  }
  for (const Paper& paper : papers) {
    auto background = display::paintedBackground(version, *version.find(paper.page.id),
                                                 paper.page.offset, look.colours);
    if (background) scene.decorations.push_back(std::move(*background));
  }
  if (grid) {
    scene.decorations.push_back(papers.size() > 1 ? gridOnBoth(*grid, version, papers[1])
                                                  : gridLines(*grid));
  }
  for (const std::optional<Rect>& frame : {printable, bleed}) {
    if (frame) scene.decorations.push_back(display::dottedFrame(*frame, frameColour));
  }
  return scene;
}

Desktop previewDesktopOf(const document::Version& version, bool hasBorder) {
  Desktop desktop;
  desktop.papers = papersOf(version);
  desktop.hasBorder = hasBorder;
  if (hasBorder) {
    const COLORREF colour = surface::Palette::current().desktop;
    desktop.colour = display::pixel(colour & 0xFF, colour >> 8 & 0xFF, colour >> 16 & 0xFF);
  }
  return desktop;
}

Desktop desktopOf(const document::Version& version, const Matrix& plane,
                  const std::optional<print::Margins>& margins) {
  const WPrefsDoc& preferences = version.preferences();
  Desktop desktop = previewDesktopOf(version, preferences.GetPageBorderVisible());
  if (!desktop.papers.empty()) desktop.grid = gridOn(desktop, version, plane);
  if (!areSheetsWhole(preferences) || desktop.papers.empty()) return desktop;
  const Rect page = desktop.papers.front().area;
  if (preferences.GetPrintBorderVisible() && margins) {
    desktop.printable = {page.left + margins->left, page.top - margins->top,
                         page.right - margins->right, page.bottom + margins->bottom};
  }
  if (preferences.GetBleedVisible() && preferences.GetBleed() >= 0) {
    desktop.bleed = page.grown(preferences.GetBleed());
  }
  if (desktop.printable || desktop.bleed) {
    desktop.frameColour = pixelOf(preferences.GetPrintBorderColor());
  }
  return desktop;
}

Rect boxOfObjects(const document::Version& version) {
  Rect box;
  const document::Node* const page = version.find(version.data().activePage);
  if (!page) return box;
  version.forEachChild(*page, [&](const document::Node& layer) {
    if (!layer.flags.isVisibleItself || layer.pathType == document::PathType::guidesLayer) return;
    box.include(version.paintedBox(layer));
    if (!layer.details || !layer.details->layer) return;
    if (const document::Node* shared = version.find(layer.details->layer->onMasterPage)) {
      box.include(version.paintedBox(*shared));
    }
  });
  return box;
}

display::Look lookOf(const document::Version& version, int quality) {
  display::Look look{.quality = display::Quality(quality),
                     .fillsOpenPaths = version.preferences().GetFillOpenCurve()};
  if (CZozivorApp* app = DRAWGetAppInterface()) {
    const WPrefsApp& preferences = app->GetAppPrefs();
    look.colours = app->GetAppColorInfo().conversion();
    look.showsOverprint = preferences.GetDispOverprint();
    look.smoothsImages = preferences.GetUseAABitmapsInEnhancedView();
    // The most of them can't be told from a smooth run.
    const int steps = preferences.GetFountainSteps();
    look.fountainSteps = steps < 256 ? steps : 0;
    look.sharpestMitre = sharpestMitre();
  }
  return look;
}

double sharpestMitre() {
  CZozivorApp* const app = DRAWGetAppInterface();
  return app ? app->GetAppPrefs().GetMiterLimit() / 1e6 : display::Look().sharpestMitre;
}

bool areSheetsWhole(const WPrefsDoc& preferences) {
  return preferences.GetPageLayout() == 1 && !preferences.GetFacingPages() &&
         preferences.GetPaperSizeType() != 1;
}
