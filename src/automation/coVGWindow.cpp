/*
 * Gives macros the drawing windows: a single one, the collection of them and the view inside each.
 * The objects keep a window handle and look the view up again at each use, so a window that has
 * gone leads to a failure and not to a dangling pointer. viewsOf() decides which windows exist and
 * in what order; counting, indexing and stepping from one to another build on it. Windows closed
 * by a running macro are noted in closedViews() and left out from then on, although they still
 * exist until their message is handled.
 */
#include "module/automation/coVGWindow.h"

#include <unordered_set>

#include "com/Turn.h"
#include "module/app/WVGApp.h"
#include "module/automation/Collections.h"
#include "module/automation/WindowSides.h"
#include "module/display/ZAdadPreviewWindow.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "names/commands.h"
#include "names/texts/macros.h"
#include "windows/CFrameWnd.h"
#include "windows/OpenDocuments.h"

namespace {

/// What a macro closes goes when it has come to its end, but is gone for it at once.
com::Lent<std::unordered_set<HWND>>& closedViews() {
  // Handles are enough here: a view can be looked for in the set without being touched.
  static com::Lent<std::unordered_set<HWND>> closed({}, com::Leaves::nothing);
  return closed;
}

/// The user has only to press a key to see his drawing again, but needn't after a failure.
class LentScreen : public com::Loan {
 public:
  void giveBack() override {}
  void takeAgain() override {}
  // The preview may already have been left by then, in which case there is nothing to close.
  void end() override {
    if (ZAdadPreviewWindow* const preview = ZAdadPreviewWindow::current()) preview->DestroyWindow();
  }
  // Each loan is its own subject, so it never counts as the same as another.
  const void* subject() const override { return this; }
  bool staysAfterSuccess() const override { return true; }
};

// Null takes the windows of all documents. The order is document by document and, within each,
// view by view; index(), next(), previous() and item() depend on it.
std::vector<WVGView*> viewsOf(const WVGDoc* only = nullptr) {
  std::vector<WVGView*> found;
  for (CDocument* const document : g_pVGApp->documents()) {
    if (only && document != only) continue;
    for (CView* const view : document->views()) {
      auto* const drawing = dynamic_cast<WVGView*>(view);
      // Views of other kinds are skipped, and so are those the macro has closed but whose windows
      // haven't gone yet.
      if (drawing && !closedViews().get().contains(drawing->GetSafeHwnd()))
        found.push_back(drawing);
    }
  }
  return found;
}

// Climbs from the view to the nearest frame, however many windows lie between. A view without a
// frame around it is a failure, so callers get a valid reference.
CFrameWnd& frameOf(const WVGView& view) {
  CWnd* window = view.GetParent();
  while (window && !dynamic_cast<CFrameWnd*>(window)) window = window->GetParent();
  if (!window) throw com::Error(E_FAIL);
  return static_cast<CFrameWnd&>(*window);
}

// The windows on the same document, with the given one among them unless it is closed.
std::vector<WVGView*> siblingsOf(const WVGView& view) {
  return viewsOf(view.GetDocument());
}

// Counted from 0; a view that isn't in the list gives the list's size, which must not be used as
// an index.
std::size_t placeAmong(const std::vector<WVGView*>& views, const WVGView& view) {
  return std::size_t(std::ranges::find(views, &view) - views.begin());
}

Point centreOf(const WVGView& view) {
  const RealPoint middle = view.zoom().middle();
  return rounded(middle);
}

}  // namespace

// ---- By its view

WVGView* ViewBound::find() const {
  // A window the macro has closed counts as gone even while its handle still leads to a view.
  return closedViews().get().contains(view_) ? nullptr : CWnd::FromHandle<WVGView>(view_);
}
void ViewBound::checkAlive() const {
  if (!find()) failAsGone();
}
// Has to check first, as the result of FromHandle() is dereferenced without another look.
WVGView& ViewBound::view() const {
  checkAlive();
  return *CWnd::FromHandle<WVGView>(view_);
}
// Doesn't go through view(), so asking for units never fails because the window has gone; default
// units are returned then.
com::Units ViewBound::units() const {
  const WVGView* const view = CWnd::FromHandle<WVGView>(view_);
  return view ? BoundDrawing::of(*view->GetDocument())->units() : com::Units();
}
// Takes the way of a menu command, starting at this view and not at the active one.
void ViewBound::command(UINT id) const {
  view().OnCmdMsg(id, CN_COMMAND);
}

// ---- One window

ComPtr<coVGWindow> windowObject(WVGView& view) {
  // Makes a new object each time. Two objects for one window share the handle, not their identity.
  return makeCom<coVGWindow>(view.GetSafeHwnd());
}

ComPtr<coVGPeer> coVGWindow::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGWindows> coVGWindow::parent() const {
  return makeCom<coVGWindows>();
}
ComPtr<coVGDocument> coVGWindow::document() const {
  return documentObject(*view().GetDocument());
}
// The page is the document's, so all windows on one drawing give the same.
ComPtr<coVGPage> coVGWindow::activePage() const {
  return document()->activePage();
}
ComPtr<coVGActiveView> coVGWindow::activeView() const {
  return makeCom<coVGActiveView>(handle());
}

void coVGWindow::activate() {
  frameOf(view()).ActivateFrame();
}
void coVGWindow::close() {
  // The last window takes its document along. With two windows, closing one leaves one sibling in
  // the list, so closing the other in the same macro arrives here.
  if (siblingsOf(view()).size() == 1) return document()->close();
  // Posted and not sent: the frame is still there when this returns, and goes when the message is
  // handled.
  frameOf(view()).PostMessage(WM_CLOSE);
  // Outside a macro nobody goes on working with the window in the meantime, so nothing is noted.
  if (!com::MacrosTurn::now()) return;
  // The set is copied, extended and put back with set(), rather than altered behind the back of
  // its holder.
  std::unordered_set<HWND> closed = closedViews().get();
  closed.insert(handle());
  closedViews().set(std::move(closed));
}

// A preview of the selected shapes alone doesn't count as full screen.
bool coVGWindow::isFullScreen() const {
  const ZAdadPreviewWindow* const preview = ZAdadPreviewWindow::current();
  return preview && !preview->showsOnlySelected();
}
void coVGWindow::setFullScreen(bool on) {
  // The same command serves for on and off, so a wish already fulfilled must stop here or it would
  // be sent again.
  if (on == isFullScreen()) return;
  com::MacrosTurn* const macros = com::MacrosTurn::now();
  // Only a macro that turns the preview on owes its end; LentScreen then sees to closing it.
  if (on && macros) macros->borrow(std::make_unique<LentScreen>());
  command(cmd::fullScreenPreview);
}
// Compares handles without calling view(), so a window that has gone answers False and doesn't
// fail. Its entry in type() is marked unchecked to match.
bool coVGWindow::isActive() const {
  return GetActiveVGView() && GetActiveVGView()->GetSafeHwnd() == handle();
}
std::string coVGWindow::caption() const {
  return frameOf(view()).GetWindowText();
}

template <auto which>
int coVGWindow::side() const {
  // Measures the frame around the view, not the drawing area inside it.
  return sideOf<which>(frameOf(view()));
}
template <auto which>
void coVGWindow::setSide(int value) {
  setSideOf<which>(frameOf(view()), value);
}

kvtWindowState coVGWindow::state() const {
  return stateOf(frameOf(view()));
}
void coVGWindow::setState(kvtWindowState state) {
  // Only the program's own window knows what it was before.
  if (state != kvtWindowState::restores) setStateOf(frameOf(view()), state);
}

ComPtr<coVGWindow> coVGWindow::previous() const {
  const auto all = viewsOf();
  const std::size_t place = placeAmong(all, view());
  // Stops at the first window, which gives itself, while next() goes round. The list runs through
  // all drawings, so the step may lead to another document.
  return windowObject(*all[place == 0 ? 0 : place - 1]);
}
/// Behind the last one comes the first.
ComPtr<coVGWindow> coVGWindow::next() const {
  const auto all = viewsOf();
  // view() fails for a closed window, so the list holds at least this one and the remainder is
  // never taken by 0. From the third of three, (2 + 1) % 3 leads to the first.
  return windowObject(*all[(placeAmong(all, view()) + 1) % all.size()]);
}
// Counted from 1 among the windows of the same drawing, unlike next() and previous(), which cross
// from one drawing to another.
int coVGWindow::index() const {
  return int(placeAmong(siblingsOf(view()), view())) + 1;
}

ComPtr<coVGWindow> coVGWindow::newWindow() {
  // The command below goes to the main window and names no drawing, so this window has to be the
  // active one first.
  activate();
  const auto before = siblingsOf(view());
  // Sent and not posted, so that the new window can already be found in the list afterwards.
  AfxGetMainWnd()->SendMessage(WM_COMMAND, WPARAM(cmd::newWindow));
  for (WVGView* const each : siblingsOf(view())) {
    // The new window is recognised by its absence from the list taken before; if there is none,
    // the call fails.
    if (std::ranges::find(before, each) == before.end()) return windowObject(*each);
  }
  throw com::Error(E_FAIL);
}
void coVGWindow::refresh() {
  view().RefreshView();
}

// Goes from screen pixels to those of the view and from there to the drawing. documentToScreen()
// takes the same two steps backwards.
void coVGWindow::screenToDocument(int x, int y, com::X& inDrawingX, com::Y& inDrawingY) const {
  const Point place = view().zoom().toDrawing(view().ScreenToClient({x, y}));
  inDrawingX = place.x;
  inDrawingY = place.y;
}
void coVGWindow::documentToScreen(com::X x, com::Y y, int& onScreenX, int& onScreenY) const {
  const PixelPoint place = view().ClientToScreen(view().zoom().toPixels({x, y}));
  onScreenX = place.x;
  onScreenY = place.y;
}

const com::Class& coVGWindow::type() {
  using W = coVGWindow;
  using com::method;
  using com::property;
  // The argument names follow the order of the parameters. In the two conversions the last two are
  // filled in by the method.
  static const com::Class type(
      "Window",
      {
          property("Application", &W::application),
          property("Parent", &W::parent),
          method("Activate", &W::activate, "", com::ungrouped),
          method("Close", &W::close, "", com::ungrouped),
          property("FullScreen", &W::isFullScreen, &W::setFullScreen),
          property("ActivePage", &W::activePage),
          property("Active", &W::isActive, "", com::unchecked),
          property("Handle", &W::number),
          property("Caption", &W::caption, "", com::isDefault),
          property("Height", &W::side<Side::height>, &W::setSide<Side::height>, "", com::lasts),
          property("Width", &W::side<Side::width>, &W::setSide<Side::width>, "", com::lasts),
          property("Left", &W::side<Side::left>, &W::setSide<Side::left>, "", com::lasts),
          property("Top", &W::side<Side::top>, &W::setSide<Side::top>, "", com::lasts),
          property("WindowState", &W::state, &W::setState, "", com::lasts),
          property("Previous", &W::previous),
          property("Next", &W::next),
          property("Index", &W::index),
          method("NewWindow", &W::newWindow, "", com::ungrouped),
          method("Refresh", &W::refresh),
          property("Document", &W::document),
          property("ActiveView", &W::activeView),
          method("ScreenToDocument", &W::screenToDocument, "X, Y, DocX, DocY"),
          method("DocumentToScreen", &W::documentToScreen, "DocX, DocY, X, Y"),
      });
  return type;
}

// ---- Several windows

void coVGWindows::checkAlive() const {
  // Without a drawing the collection stands for all windows of the program and can't go. With one,
  // it ends when the document is no longer there.
  if (drawing_ && !drawing_->document) failAsGone();
}
ComPtr<coVGPeer> coVGWindows::application() const {
  return coVGPeer::instance();
}
ComPtr<IDispatch> coVGWindows::parent() const {
  if (drawing_) return documentObject(*drawing_->document);
  return coVGPeer::instance();
}
ComPtr<coVGWindow> coVGWindows::item(int index) const {
  const auto views = viewsOf(drawing_ ? drawing_->document : nullptr);
  // No window at all gets a message of its own, as a range from 1 to 0 would tell the macro
  // little.
  if (views.empty()) com::fail(E_INVALIDARG, texts::automationNoDrawing);
  // Must come before the subtraction: an index of 0 would turn into a huge unsigned place.
  needWithin("Index", index, 1, int(views.size()));
  return windowObject(*views[std::size_t(index - 1)]);
}
ComPtr<com::Items> coVGWindows::each() const {
  return com::itemsOf(viewsOf(drawing_ ? drawing_->document : nullptr),
                      [&](WVGView* const view) { return windowObject(*view); });
}
// Worked out afresh each time, so the number falls as soon as a macro closes a window.
int coVGWindows::count() const {
  return int(viewsOf(drawing_ ? drawing_->document : nullptr).size());
}
void coVGWindows::closeAll() {
  // The collection of one drawing closes that document alone, and a failure goes straight to the
  // caller.
  if (drawing_) return documentObject(*drawing_->document)->close();
  // Keeps the first failure only. If the second of three documents refuses, the third is still
  // closed, and then the macro gets the second one's error.
  std::exception_ptr refusal;
  forEachDocument(*g_pVGApp, [&](CDocument& document) {
    try {
      documentObject(static_cast<WVGDoc&>(document))->close();
    } catch (const com::Error&) {
      // The others are closed all the same, before the macro hears of it.
      if (!refusal) refusal = std::current_exception();
    }
    return true;
  });
  if (refusal) std::rethrow_exception(refusal);
}
void coVGWindows::arrange(kvtArrangeStyle style) {
  // Stands in the order of kvtArrangeStyle, whose value is the index.
  constexpr UINT commands[] = {cmd::tileAbove, cmd::tileBeside, cmd::cascade};
  // A negative style becomes a very large number, so the one comparison below catches it too.
  // Unknown styles do nothing and raise no failure.
  const auto wanted = std::size_t(style);
  if (wanted < std::size(commands))
    AfxGetMainWnd()->SendMessage(WM_COMMAND, WPARAM(commands[wanted]));
}
void coVGWindows::refresh() {
  for (WVGView* const view : viewsOf()) view->RefreshView();
}
// The caption has to match the frame's title exactly. Of several equal ones the first in the order
// of viewsOf() is returned, and null when there is none.
ComPtr<coVGWindow> coVGWindows::find(const std::string& caption) const {
  for (WVGView* const view : viewsOf(drawing_ ? drawing_->document : nullptr)) {
    if (frameOf(*view).GetWindowText() == caption) return windowObject(*view);
  }
  return nullptr;
}

const com::Class& coVGWindows::type() {
  using W = coVGWindows;
  using com::method;
  using com::property;
  static const com::Class type("Windows", {
                                              property("Application", &W::application),
                                              property("Parent", &W::parent),
                                              property("Item", &W::item, "Index", com::isDefault),
                                              property("_NewEnum", &W::each),
                                              property("Count", &W::count),
                                              method("CloseAll", &W::closeAll, "", com::ungrouped),
                                              method("Arrange", &W::arrange, "Style"),
                                              method("Refresh", &W::refresh),
                                              method("FindWindow", &W::find, "Caption"),
                                          });
  return type;
}

// ---- What a window shows

ComPtr<coVGPeer> coVGActiveView::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGWindow> coVGActiveView::parent() const {
  return windowObject(view());
}
int coVGActiveView::quality() const {
  return view().GetViewPrefs().GetViewQuality();
}
void coVGActiveView::setQuality(int quality) {
  needWithin("ViewQuality", quality, 0, 4);
  // Relies on five command numbers in a row, in the order of the qualities: 2 sends firstQuality +
  // 2.
  command(cmd::firstQuality + UINT(quality));
}
// The origin is the middle of what the view shows, rounded to whole units, and not a corner.
com::X coVGActiveView::originX() const {
  return centreOf(view()).x;
}
com::Y coVGActiveView::originY() const {
  return centreOf(view()).y;
}
// Passes the other coordinate back as it is; the zoom of 0 leaves the scale alone.
void coVGActiveView::setOriginX(com::X x) {
  setViewPoint(x, originY(), 0);
}
void coVGActiveView::setOriginY(com::Y y) {
  setViewPoint(originX(), y, 0);
}
double coVGActiveView::zoom() const {
  return view().zoom().GetCurrentZoomPercent();
}
// Scales around the present middle, which is read before the zoom changes.
void coVGActiveView::setZoom(double percent) {
  setViewPoint(originX(), originY(), percent);
}
void coVGActiveView::fitArea(com::X left, com::Y top, com::X right, com::Y bottom) {
  view().ZoomMgr()->ZoomToRect(Rect::between({left, top}, {right, bottom}));
}
template <class Shapes>
void coVGActiveView::fitShapes(ComPtr<Shapes> shapes) {
  // Serves single shapes and ranges alike, as both have an extent. Null is refused, while an empty
  // extent leaves the view as it was, there being nothing to fit.
  if (!shapes) throw com::Error(E_INVALIDARG);
  if (const Rect box = shapes->extent(); !box.isEmpty()) view().ZoomMgr()->ZoomToRect(box);
}
void coVGActiveView::setViewPoint(com::X x, com::Y y, double zoom) {
  // Zoom is cut to whole percents, 150.7 to 150; 0 or less keeps the present one.
  if (zoom > 0) view().ZoomMgr()->zoomTo(std::trunc(zoom));
  // Centring comes last, so that the point ends up in the middle whatever the zoom did to the view
  // before.
  view().ZoomMgr()->centreOn({double(x), double(y)});
}
void coVGActiveView::zoomTwice() {
  // Goes to the zoom directly and keeps fractions: 33.5 becomes 67, and 33.3 becomes 66.6.
  // zoomTwiceAt() goes through setViewPoint(), which would cut the latter to 66.
  view().ZoomMgr()->zoomTo(zoom() * 2);
}
void coVGActiveView::zoomTwiceAt(com::X x, com::Y y) {
  setViewPoint(x, y, zoom() * 2);
}

const com::Class& coVGActiveView::type() {
  using V = coVGActiveView;
  using com::method;
  using com::property;
  // The default Zoom=0 of SetViewPoint rests on setViewPoint() taking 0 as no change. Entries with
  // run send the command given as their template argument.
  static const com::Class type(
      "ActiveView", {
                        property("Application", &V::application),
                        property("Parent", &V::parent),
                        property("ViewQuality", &V::quality, &V::setQuality, "", com::lasts),
                        property("OriginX", &V::originX, &V::setOriginX, "", com::lasts),
                        property("OriginY", &V::originY, &V::setOriginY, "", com::lasts),
                        property("Zoom", &V::zoom, &V::setZoom, "", com::lasts),
                        method("ToFitPage", &V::run<cmd::zoomToPage>),
                        method("ToFitPageWidth", &V::run<cmd::zoomToPageWidth>),
                        method("ToFitPageHeight", &V::run<cmd::zoomToPageHeight>),
                        method("ToFitSelection", &V::run<cmd::zoomToSelection>),
                        method("ToFitArea", &V::fitArea, "Left, Top, Right, Bottom"),
                        method("ToFitShape", &V::fitShapes<coVGShape>, "Shape"),
                        method("ToFitShapeRange", &V::fitShapes<coVGShapeRange>, "ShapeRange"),
                        method("ToFitAllObjects", &V::run<cmd::zoomToAllObjects>),
                        method("SetViewPoint", &V::setViewPoint, "X, Y, Zoom=0"),
                        method("SetActualSize", &V::run<cmd::actualSize>),
                        method("Zoom2X", &V::zoomTwice),
                        method("Zoom2XAtPoint", &V::zoomTwiceAt, "X, Y"),
                        method("ZoomOut", &V::run<cmd::zoomOut>),
                    });
  return type;
}
