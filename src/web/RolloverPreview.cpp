// Lets the user try rollovers in the drawing: they answer the pointer as they would on a web page.
// The drawing itself stays as it is; what the other state looks like is shown above it.

#include <algorithm>
#include <cmath>

#include "application/Desktop.h"
#include "application/transient/CTransientObjectMgr.h"
#include "display/Painting.h"
#include "document/DocumentData.h"
#include "module/app/News.h"
#include "module/docview/ViewCommands.h"
#include "module/states/ZAdadStateMachine.h"
#include "module/web/Rollovers.h"
#include "names/commands.h"
#include "surface/Bitmap.h"
#include "tools/base/Creation.h"

using document::MouseState;
using document::Node;

namespace web {

namespace {

constexpr GUID state = "cda96ff1-22a9-11d4-b6eb-009027912a42"_guid;

/// Listens to a view beside its tools. A press on a rollover is none on the drawing.
class CStateRollOver : public IDrawState,
                       public IDrawMessageTaker,
                       private Tarmis::CBaseTransientObject {
 public:
  int GetStateNumber() const override { return 122; }
  GUID GetStateID() const override { return state; }

  void HandleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override {
    const bool isOwn = wParam.number() == GetStateNumber();
    if (message == SM_START && isOwn) {
      view.GetTransientObjectMgr().AddObject(*this);
      // It ends with the user's look at the drawing.
      heard_ = news().activeViewChanged.listen([window = view.GetSafeHwnd()] {
        // The listener looks the view up by its window handle on each change and passes over a
        // null result. A change that leaves this same view active keeps the preview on.
        auto* const left = CWnd::FromHandle<WVGView>(window);
        if (left && left != GetActiveVGView())
          tools::report(left->GetStateMachine()->UnregisterState(state));
      });
    }
    if (message == SM_END && isOwn) {
      // Clearing comes before removal, so that this object is still with the manager while show()
      // calls changed() and UpdateObjects().
      heard_.reset();
      show(view, {});
      view.GetTransientObjectMgr().RemoveObject(*this);
    }
    if (message == WM_MOUSELEAVE) show(view, {});
    // isPressed_ and pressed_ are set before the last show(), which reads them through seenAt(): a
    // release turns down into over at once, without waiting for the next move.
    if (message == WM_LBUTTONUP) isPressed_ = false;
    if (message == WM_LBUTTONDOWN) {
      const Node* const rollover = rolloverAt(view, lParam.point());
      isPressed_ = true;
      pressed_ = rollover ? rollover->id : document::noNode;
    }
    if (message == WM_MOUSEMOVE || message == WM_LBUTTONDOWN || message == WM_LBUTTONUP)
      show(view, seenAt(view, lParam.point()));
  }

  // The press decides holds_, which lasts until the release, wherever the pointer goes meanwhile.
  // After a press on a rollover its moves and release are taken too; moves without such a press
  // are not.
  bool TakesMessage(CZozivorView& view, UINT message, LPARAM lParam) override {
    if (message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK)
      holds_ = rolloverAt(view, lParam.point()) != nullptr;
    const bool isOfHand = message == WM_LBUTTONDOWN || message == WM_LBUTTONDBLCLK ||
                          message == WM_LBUTTONUP || message == WM_MOUSEMOVE;
    // Worked out before holds_ is reset, so that the release that ends a press is still taken.
    const bool takes = holds_ && isOfHand;
    if (message == WM_LBUTTONUP) holds_ = false;
    return takes;
  }

  void Draw(Tarmis::IDrawingSurface& surface) override {
    if (picture_) surface.DrawBitmap(corner_, {}, picture_);
  }

 private:
  /// What has to be shown above the drawing.
  struct Seen {
    document::Version version;
    document::NodeId rollover = document::noNode;
    MouseState state = MouseState::none;
    Matrix toScreen;

    // Two empty ones are the same whatever their version and matrix, so moves across the bare
    // drawing end early in show(). With a rollover shown, a new version or another zoom calls for
    // a new picture.
    bool isSame(const Seen& other) const {
      return rollover == other.rollover && state == other.state &&
             (rollover == document::noNode ||
              (version.isSameAs(other.version) && toScreen == other.toScreen));
    }
  };

  /// Null while a container is open. On a web page one is a picture with four sides, whatever lies
  /// above it or is empty in it.
  static const Node* rolloverAt(CZozivorView& view, PixelPoint pixel) {
    const document::Version& version = view.GetDocument()->version();
    if (!version.data().openContainers.empty()) return nullptr;
    const Point at = view.zoom().toDrawing(pixel);
    // The loop goes on after a hit, so the last rollover that drawn() yields wins. The point is
    // grown by one unit on its way to drawn(), which lets a near miss count.
    const Node* frontmost = nullptr;
    for (const Node* const object : version.drawn(*version.find(version.data().activePage),
                                                  Rect{at.x, at.y, at.x, at.y}.grown(1)))
      if (document::shownStateOf(*object) != MouseState::none) frontmost = object;
    return frontmost;
  }

  Seen seenAt(CZozivorView& view, PixelPoint pixel) const {
    const document::Version& version = view.GetDocument()->version();
    const Node* const rollover = rolloverAt(view, pixel);
    // A state that stateOf() doesn't find gives an empty result: a rollover without one for down
    // goes back to the plain drawing while pressed, and doesn't keep its picture for over.
    const MouseState wanted = isPressed_ ? MouseState::down : MouseState::over;
    // Who drags something across a button does not press it.
    if (!rollover || (isPressed_ && rollover->id != pressed_) ||
        !document::stateOf(version, *rollover, wanted))
      return {};
    return {version, rollover->id, wanted, view.zoom().toScreen()};
  }

  void show(CZozivorView& view, const Seen& seen) {
    if (seen.isSame(seen_)) return;
    // seen_ is set first because paint() reads version, state and matrix from it. The old picture
    // goes before painting, since paint() may return early and would leave it standing.
    seen_ = seen;
    picture_ = {};
    if (seen.rollover != document::noNode) paint(view);
    changed();
    view.GetTransientObjectMgr().UpdateObjects();
  }

  void paint(CZozivorView& view) {
    const document::Version version = document::withStates(seen_.version, seen_.state);
    // Measured in the version with the wanted state, so that a state larger than the drawn one
    // isn't cut to the old size.
    const Rect box = version.paintedBox(*version.find(seen_.rollover));
    const RealPoint first = seen_.toScreen.map(RealPoint{double(box.left), double(box.top)});
    const RealPoint last = seen_.toScreen.map(RealPoint{double(box.right), double(box.bottom)});
    const PixelSize screen = view.zoom().screenSize();
    // Rounded outwards to keep partly covered pixels: 10.3 to 20.2 becomes 10 to 21, eleven pixels
    // wide. Cutting to the screen bounds the bitmap however far the user zooms in.
    const PixelRect area = PixelRect{int(std::floor(first.x)), int(std::floor(first.y)),
                                     int(std::ceil(last.x)), int(std::ceil(last.y))}
                               .intersected({0, 0, screen.width, screen.height});
    if (area.isEmpty()) return;
    Matrix toPixels = seen_.toScreen;
    // Moves the corner of the area to pixel 0, 0 of the bitmap: with area.left at 10, what lay at
    // 10.3 on the screen lands at 0.3.
    toPixels.c -= area.left;
    toPixels.f -= area.top;
    const Desktop desktop = desktopOf(version, view.drawingPlane(), std::nullopt);
    const int quality = view.GetViewPrefs().GetViewQuality();
    const raster::Picture painted =
        display::pictureOf(desktop.scene(version, lookOf(version, quality)), toPixels, area.size());
    picture_ = {area.size(), painted.pixels};
    // Kept in drawing coordinates, hence the way back through the inverse of the matrix that led
    // to the screen.
    corner_ =
        rounded(seen_.toScreen.inverted().map(RealPoint{double(area.left), double(area.top)}));
  }

  Subscription heard_;
  bool isPressed_ = false;
  document::NodeId pressed_ = document::noNode;
  /// The button went down on a rollover, and is still down.
  bool holds_ = false;
  Seen seen_;
  Point corner_;
  CBitmap picture_;
};

// Asks the view's state machine instead of keeping a flag, so the toggle and the check mark agree
// even after a change of view has ended the preview.
bool isOn(const WVGView& view) {
  const auto& listeners = view.GetStateMachine()->listeners();
  return std::ranges::count(listeners, state, &IDrawState::GetStateID) > 0;
}

}  // namespace

void addRolloverPreview() {
  RegisterStateFactory(state, [] { return std::make_unique<CStateRollOver>(); });
  addCommands<WVGView>([](ViewCommands& map) {
    map.command(cmd::previewRollovers,
                [](WVGView& view) {
                  ZAdadStateMachine& machine = *view.GetStateMachine();
                  tools::report(isOn(view) ? machine.UnregisterState(state)
                                           : machine.RegisterState(state));
                })
        .update(cmd::previewRollovers, [](WVGView& view, CCmdUI& ui) {
          ui.Enable(!document::openRollover(view.GetDocument()->version()));
          ui.SetCheck(isOn(view));
        });
  });
}

}  // namespace web
