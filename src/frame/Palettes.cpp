#include "module/frame/Palettes.h"

#include <unordered_set>

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/Pick.h"
#include "document/operations/Properties.h"
#include "framework/Sounds.h"
#include "geometry/Hits.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/WTBItemsMgr.h"
#include "panels/WCuiOspManager.h"
#include "panels/WCuiPaletteBrowser.h"
#include "text/Story.h"
#include "tools/base/Creation.h"

namespace {

/// In pixels.
constexpr int reach = 4;

/// What is painted at a place, or else the frontmost shape around it.
const document::Node* objectMeant(const document::Version& version, Point place, double within) {
  const document::Node& page = *version.find(version.data().activePage);
  if (const document::Node* hit = objectAt(version, page, place, within)) return hit;
  const auto drawn = version.drawn(page, Rect{place.x, place.y, place.x, place.y}.grown(within));
  const auto around = std::find_if(drawn.rbegin(), drawn.rend(), [&](const document::Node* node) {
    return node->path && node->transformation.isInvertible() &&
           !version.layerOf(*node)->flags.locked &&
           geometry::isInFill(*node->path, node->transformation.inverted().map(RealPoint(place)));
  });
  return around == drawn.rend() ? nullptr : *around;
}

void dropColour(const panels::ColourUse& use) {
  auto* view = dynamic_cast<WVGView*>(CWnd::WindowFromPoint(*use.at));
  if (!view || view->GetDocument()->IsExclusiveOperationRunning()) return;
  WVGDoc& document = *view->GetDocument();
  const document::Version& version = document.version();
  const PixelPoint pixel = view->ScreenToClient(*use.at);
  const Point place = view->ZoomMgr()->ZMCgiDPtoLP(pixel);
  const Point beside = view->ZoomMgr()->ZMCgiDPtoLP(PixelPoint{pixel.x + reach, pixel.y});
  const document::Node* object = objectMeant(version, place, beside.x - place.x);
  if (!object || object->flags.locked || outermost(version, *object).flags.locked) {
    return MessageBeep();
  }
  const document::Subject hit(document, {document.handle(*object)});
  const WFillHandle fill = use.colour.isNone() ? fills::Fill() : fills::Fill(use.colour);
  tools::report(use.isForOutline ? LogOutline(hit, use.colour) : LogFill(hit, fill));
}

}  // namespace

void registerPaletteDocker(CMainFrame& frame) {
  frame.registerDocker({paletteDocker, loadString("palettes.panel"), [&frame](CWnd& parent) {
                          auto panel = std::make_unique<WCuiPaletteBrowser>(frame.GetOspManager());
                          panel->Create(WCuiPaletteBrowser::layout, &parent);
                          return panel;
                        }});
}

void useColour(const panels::ColourUse& use) {
  g_pVGApp->mainFrame()->focusDrawing();
  CMNUIPlaySound(use.isForOutline ? "ClickPaletteOutline" : "ClickPaletteFill");
  if (use.at) return dropColour(use);
  const WTBItemsMgr items;
  if (!items.isAvailable()) return MessageBeep();
  use.isForOutline ? items.applyOutlineColour(use.colour) : items.applyFillColour(use.colour);
}

std::vector<colour::PaletteEntry> coloursBelow(const document::Version& version,
                                               const std::vector<document::NodeId>& nodes) {
  std::vector<colour::PaletteEntry> entries;
  std::unordered_set<colour::Colour> seen{colour::Colour()};
  const auto note = [&](const colour::Colour& colour) {
    if (entries.size() >= colour::largestPalette || !seen.insert(colour).second) return;
    entries.push_back({colour, WClrPaletteMgr::Instance().GetColorName(colour)});
  };
  const auto noteAll = [&](const fills::FillPtr& fill, const fills::OutlinePtr& outline) {
    if (fill) {
      for (const colour::Colour* colour : fill->colours()) note(*colour);
    }
    if (outline && !outline->isNone()) note(outline->colour);
  };
  for (const document::NodeId id : document::objectsBelow(version, nodes)) {
    const document::Node& node = *version.find(id);
    if (node.pathType == document::PathType::guideline) continue;
    noteAll(node.fill, node.outline);
    const text::Story* story = node.details ? node.details->story.get() : nullptr;
    for (int i = 0; story && i < story->paragraphCount(); ++i) {
      for (const auto& run : story->paragraph(i).runs)
        noteAll(run.format->fill, run.format->outline);
    }
  }
  return entries;
}

void OnColorManagementChanged() {
  for (CDocument* document : g_pVGApp->documents()) {
    document->UpdateAllViews(nullptr);
    for (CView* view : document->views()) view->Invalidate();
  }
  g_pVGApp->mainFrame()->GetOspManager().RefreshOnScreenPalettes();
}
