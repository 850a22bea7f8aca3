/*
 * Carries colours from the palettes to the drawing and gathers the colours of a drawing for new
 * palettes. A click recolours what is selected, while a drag keeps one ColourDrop alive from the
 * first move until it is dropped or ended. Gathering first lists the objects, following symbols to
 * their definitions, and then notes each colour once. After a change of colour management, views,
 * on-screen palettes and panels are all told to refresh.
 */
#include "module/frame/Palettes.h"

#include <unordered_set>

#include "base/Strings.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "framework/Sounds.h"
#include "module/app/News.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/ColourDrop.h"
#include "module/frame/WTBItemsMgr.h"
#include "names/commands.h"
#include "names/texts/panels.h"
#include "panels/WCuiOspManager.h"
#include "panels/WCuiPaletteBrowser.h"
#include "text/Story.h"

namespace {

class DrawingColourer : public panels::ColourUser {
 public:
  // A use with a place is a drop and ends after the focus has gone back to the drawing; one
  // without is a click and goes to the selection. A style other than 0 replaces the whole outline
  // or fill, whereas style 0 changes only the colour.
  void use(const panels::ColourUse& use) override {
    playSoundOf(use.isForOutline ? "ClickPaletteOutline" : "ClickPaletteFill");
    // A message about a failure takes the focus, which ends the drag.
    if (use.at) (drop_ ? std::move(drop_) : std::make_unique<ColourDrop>())->drop(use);
    g_pVGApp->mainFrame()->focusDrawing();
    if (use.at) return;
    const WTBItemsMgr items;
    if (!items.isAvailable()) return MessageBeep();
    if (use.style != 0) {
      return use.isForOutline ? items.apply(outlineOf(use))
                              : items.apply(WTBItemsMgr::inColour(use.colour, use.style));
    }
    use.isForOutline ? items.applyOutlineColour(use.colour) : items.applyFillColour(use.colour);
  }
  bool dragOver(const panels::ColourUse& use) override {
    // Made at the first move and kept for the following ones, so that the drop knows what the drag
    // has shown so far.
    if (!drop_) drop_ = std::make_unique<ColourDrop>();
    return drop_->moveTo(use);
  }
  void endDrag() override { drop_.reset(); }

 private:
  std::unique_ptr<ColourDrop> drop_;
};

}  // namespace

void registerPaletteDocker(CMainFrame& frame) {
  // The frame is captured by reference and used whenever the panel is made, so it must outlive its
  // registration.
  frame.registerDocker({.id = paletteDocker,
                        .caption = loadString(texts::palettesPanel),
                        .make =
                            [&frame](CWnd& parent) {
                              auto panel =
                                  std::make_unique<WCuiPaletteBrowser>(frame.GetOspManager());
                              panel->Create(WCuiPaletteBrowser::layout, &parent);
                              return panel;
                            },
                        .command = cmd::colourPalettes});
}

std::unique_ptr<panels::ColourUser> makeColourUser() {
  return std::make_unique<DrawingColourer>();
}

namespace {

/// Also what symbols show, and of effects what they are made from.
std::vector<const document::Node*> objectsSeenIn(const document::Version& version,
                                                 const std::vector<document::NodeId>& nodes) {
  std::vector<const document::Node*> objects =
      everythingIn(version, nodesMeant(version, nodes, {}, document::Partners::controls));
  std::unordered_set<document::NodeId> symbols;
  // Goes by index because the list grows while it is walked, which would invalidate iterators. If
  // an object shows symbol A and A contains symbol B, A's objects are appended, reached later, and
  // bring in B's.
  for (std::size_t i = 0; i < objects.size(); ++i) {
    const document::NodeId symbol = definitionOf(*objects[i]);
    // Each symbol is followed only once, which also ends the walk should symbols contain each
    // other.
    if (symbol == document::noNode || !symbols.insert(symbol).second) continue;
    const auto shown = everythingIn(version, {symbol});
    objects.insert(objects.end(), shown.begin(), shown.end());
  }
  return objects;
}

}  // namespace

std::vector<colour::PaletteEntry> coloursBelow(const document::Version& version,
                                               const std::vector<document::NodeId>& nodes) {
  std::vector<colour::PaletteEntry> entries;
  // A default colour counts as seen from the start, so it never becomes an entry.
  std::unordered_set<colour::Colour> seen{colour::Colour()};
  const auto note = [&](const colour::Colour& colour) {
    // The limit is tested first: once the palette is full, further colours are dropped and those
    // met earliest stay.
    if (entries.size() >= colour::largestPalette || !seen.insert(colour).second) return;
    entries.push_back({colour, WClrPaletteMgr::Instance().GetColorName(colour)});
  };
  const auto noteAll = [&](const fills::FillPtr& fill, const fills::OutlinePtr& outline) {
    if (fill) {
      for (const colour::Colour* colour : fill->colours()) note(*colour);
    }
    if (outline && !outline->isNone()) note(outline->colour);
  };
  for (const document::Node* const node : objectsSeenIn(version, nodes)) {
    if (node->pathType == document::PathType::guideline) continue;
    noteAll(node->fill, node->outline);
    const text::Story* story = node->details ? node->details->story.get() : nullptr;
    // Without a story the condition fails at once. Runs carry fills and outlines of their own, so
    // letters coloured apart from their text object are found too.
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
  // Panels show colours too.
  news().anythingChanged.tell();
}
