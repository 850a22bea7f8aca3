#include "tools/symbol/SymbolPlacing.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/snapping/CSnappingManager.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/PageData.h"
#include "fonts/Library.h"
#include "names/texts/operations.h"
#include "tools/base/Creation.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StateMachine.h"
#include "tools/base/StateRegistry.h"
#include "windows/Keys.h"

geometry::Path GetSymbolOutline(const SYMBOLINFO& symbol) {
  const auto face =
      fonts::Library::installed().findFor(symbol.character, symbol.family, symbol.style);
  if (!face || !face->has(symbol.character)) return {};
  const fonts::Outline& outline = face->outline(face->glyph(symbol.character));
  geometry::Path path = outline.path;
  const RealPoint middle = outline.box.centre();
  const double scale = double(symbol.size) / fonts::em;
  path.transform(then(Matrix::translation(-middle.x, -middle.y), Matrix::scaling(scale, scale)));
  return path;
}

Result CreateSymbolCurve(CZozivorView& view, Point place, const SYMBOLINFO& symbol,
                         const SymbolTileOptions& tiles) {
  geometry::Path outline = GetSymbolOutline(symbol);
  if (outline.isEmpty()) return document::refused(texts::operationNoSuchCharacter);
  CZozivorDoc& document = *view.GetDocument();
  const document::Version& version = document.version();
  const document::Node* const page = version.find(version.data().activePage);
  const Rect area = page && page->details->page ? page->details->page->area() : Rect();
  const std::int32_t height = tiles.isProportional ? tiles.width : tiles.height;
  const bool isTiled = tiles.isOn && area.contains(place);
  if (isTiled) place = {area.left + (tiles.width + 1) / 2, area.top - (height + 1) / 2};
  outline.transform(then(view.drawingPlane(), Matrix::translation(place.x, place.y)));
  if (!isTiled) return tools::createCurve(view, std::move(outline));
  return document::allOrNothing(document, [&] {
    const Result made = tools::createCurve(view, std::move(outline));
    if (!made) return made;
    return LogSymbolClone(document, {.isProportional = tiles.isProportional,
                                     .width = tiles.width,
                                     .height = tiles.height,
                                     .area = area,
                                     .placement = tiles.placement});
  });
}

namespace {

/// The press was made elsewhere, so the view takes the mouse until the button is let go.
class SymbolState : public IDrawState {
 public:
  int GetStateNumber() const override { return 10; }
  GUID GetStateID() const override { return tools::symbolState; }
  Cursor GetCursor(CZozivorView&) override { return cursor_; }

  void HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override {
    switch (message) {
      case SM_START:
        if (!lParam.record<tools::SymbolPlacing>()) return leave(view);
        placing_ = *lParam.record<tools::SymbolPlacing>();
        outline_ = GetSymbolOutline(placing_.symbol);
        view.SetCapture();
        break;
      case WM_MOUSEMOVE:
        follow(view, lParam.point());
        break;
      case WM_LBUTTONUP:
        follow(view, lParam.point());
        drop(view, lParam.point());
        break;
      case WM_KEYDOWN:
        if (wParam.number() == VK_ESCAPE) leave(view);
        break;
      case WM_CAPTURECHANGED:
      case SM_END:
        hide(view);
        break;
      default:
        break;
    }
  }

 private:
  static bool isInside(const CZozivorView& view, PixelPoint at) {
    const PixelRect client = view.GetClientRect();
    return at.x >= client.left && at.x < client.right && at.y >= client.top && at.y < client.bottom;
  }

  void follow(CZozivorView& view, PixelPoint at) {
    const bool isOver = isInside(view, at);
    view.SetCursor(cursor_ = isOver ? Cursor::cross : Cursor::forbidden);
    if (!isOver) return view.GetTransientObjectMgr().RemoveObject(band_);
    place_ = rounded(view.GetSnappingMgr().Snap(view.zoom().ZMCgiDPtoLP(at)));
    geometry::Path shown = outline_;
    shown.transform(then(view.drawingPlane(), Matrix::translation(place_.x, place_.y)));
    band_.show(std::move(shown));
    view.GetTransientObjectMgr().AddObject(band_);
  }

  void drop(CZozivorView& view, PixelPoint at) {
    const tools::SymbolPlacing placing = placing_;
    const Point place = place_;
    leave(view);
    if (!isInside(view, at) || (placing.type && placing.type(place))) return;
    tools::report(CreateSymbolCurve(view, place, placing.symbol, placing.tiles));
  }

  void hide(CZozivorView& view) {
    view.GetTransientObjectMgr().RemoveObject(band_);
    view.GetSnappingMgr().hideMark();
  }

  void leave(CZozivorView& view) {
    hide(view);
    if (CWnd::GetCapture() == &view) CWnd::ReleaseCapture();
    SMGetActiveStateMachine()->GotoPreviousState(SM_RESUME, {}, {});
  }

  tools::SymbolPlacing placing_;
  geometry::Path outline_;
  Point place_;
  Cursor cursor_ = Cursor::cross;
  tools::RubberBand band_;
};

}  // namespace

void InitializeSymbolPlacing() {
  RegisterStateFactory(tools::symbolState, [] { return std::make_unique<SymbolState>(); });
}
