/*
 * Shows a page, or the selected objects alone, on the whole screen and turns key presses into
 * changes of page or frame. open() creates the window hidden, lets showPage() build the first
 * picture and only then shows it. Keys go from PreTranslateMessage() to onKey(), which works out a
 * target counted from 0, and on to turnTo(), which sets the page or frame in the document and
 * calls showPage() again. The window deletes itself in PostNcDestroy(), so a pointer to it must
 * not outlive DestroyWindow().
 */
#include "module/display/ZAdadPreviewWindow.h"

#include "document/DocumentData.h"
#include "module/app/WVGApp.h"
#include "module/docview/PageCommands.h"
#include "module/docview/ShowingObjects.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/Exporting.h"
#include "windows/Keys.h"

ZAdadPreviewWindow* ZAdadPreviewWindow::current_ = nullptr;

ZAdadPreviewWindow::ZAdadPreviewWindow(WVGView& view, bool onlySelected)
    : view_(view), onlySelected_(onlySelected) {}

void ZAdadPreviewWindow::open(WVGView& view, bool onlySelected) {
  // DestroyWindow() runs PostNcDestroy() before it returns, so the old window is gone and current_
  // is null before the new one is stored.
  if (current_) current_->DestroyWindow();
  current_ = new ZAdadPreviewWindow(view, onlySelected);
  // It ends with its view.
  current_->Create(&view, {}, 0, WS_POPUP);
  current_->picture_.setWindow(*current_);
  current_->SetCursor(Cursor::blank);
  // The window still has an empty rectangle here. Its real size comes with WM_SIZE when it is
  // shown, and OnSize() then fits the picture to it.
  current_->showPage();
  current_->ShowWindow(SW_SHOWFULLSCREEN);
  current_->SetFocus();
}

void ZAdadPreviewWindow::PostNcDestroy() {
  if (current_ == this) current_ = nullptr;
  // Matches the new in open(). No member may be touched after this.
  delete this;
}

const MessageMap& ZAdadPreviewWindow::GetMessageMap() const {
  const auto close = [](ZAdadPreviewWindow& preview) { preview.DestroyWindow(); };
  static const auto map =
      MessageMapOf<ZAdadPreviewWindow>(CWnd::GetMessageMap())
          .message(WM_PAINT, &ZAdadPreviewWindow::OnPaint)
          .message(WM_SIZE, &ZAdadPreviewWindow::OnSize)
          .message(LivePicture::ready, [](ZAdadPreviewWindow& p) { p.picture_.paintFinished(); })
          .message(WM_LBUTTONDOWN, close)
          .message(WM_RBUTTONDOWN, close);
  return map;
}

void ZAdadPreviewWindow::showPage() {
  const WVGDoc& document = *view_.GetDocument();
  const filters::Seen seen =
      filters::Outgoing(
          document.drawing(),
          partOf(document, onlySelected_ ? ExportRange::selection : ExportRange::currentPage))
          .seenInSmall();
  const document::Version& version = seen.version();
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  constexpr int normal = 3;
  constexpr int enhanced = 4;
  const Desktop desktop =
      previewDesktopOf(version, preferences.GetShowPageBorderInFullScreenPreview());
  display::Scene scene = desktop.scene(
      version,
      lookOf(version, preferences.GetUseEnhancedViewForFullScreenPreview() ? enhanced : normal));
  scene.only = seen.extract(false).only;
  picture_->show(std::move(scene));
  zoom_.setPage(desktop.area());
  zoom_.ResetZoom();
  // Comes last, since the place on the screen is worked out from the page and zoom set just above.
  picture_->move(zoom_.toScreen(), zoom_.screenSize());
}

LRESULT ZAdadPreviewWindow::OnSize() {
  zoom_.resize(GetClientRect().size(), GetScale());
  picture_->move(zoom_.toScreen(), zoom_.screenSize());
  return Default();
}

void ZAdadPreviewWindow::OnPaint() {
  const CPaintDC dc(*this);
  picture_.paint(dc);
}

/// The keys of the main window mean something else here.
bool ZAdadPreviewWindow::PreTranslateMessage(MSG& message) {
  if (message.message == WM_KEYDOWN || message.message == WM_SYSKEYDOWN) {
    // This may destroy the window, so nothing after it uses a member.
    onKey(message.wParam.number());
    return true;
  }
  return CWnd::PreTranslateMessage(message);
}

// Takes a place from 0, which may lie outside the range: the checks here answer that with a beep.
void ZAdadPreviewWindow::turnTo(int page) {
  WVGDoc& document = *view_.GetDocument();
  // A selection has no pages to turn, so a page key ends the preview.
  if (onlySelected_) {
    DestroyWindow();
    return;
  }
  if (const int frames = framesAsPages(document.version()); frames > 1) {
    if (page < 0 || page >= frames) return MessageBeep();
    // Frames count from 1 in the document: place 0 is frame 1.
    document.SetActiveFrame(page + 1);
    return showPage();
  }
  const auto pages = document.version().pages();
  // Tested before pages[page] is read below, which keeps the index in range.
  const bool isThere = page >= 0 && page < int(pages.size());
  // Nobody would see a message below this window.
  if (!isThere || !document.SetCurrentPage(document.handle(*pages[page]))) return MessageBeep();
  showPage();
}

void ZAdadPreviewWindow::onKey(int key) {
  const WVGDoc& document = *view_.GetDocument();
  // Two pages that face each other are turned together.
  Spread shown = currentSpread(document);
  const int frames = framesAsPages(document.version());
  if (frames > 1) shown.first = shown.last = document.GetActiveFrame();
  switch (key) {
    case 0:  // keys that only switch something, such as Num Lock
    case VK_SHIFT:
    case VK_CONTROL:
    case VK_CAPITAL:
      return;
    case VK_PRIOR:
    case VK_LEFT:
    case VK_DOWN:
      // The spread counts from 1 and turnTo() from 0. With pages 4 and 5 shown, back is turnTo(2),
      // page 3, and forward is turnTo(5), page 6.
      return turnTo(shown.first - 2);
    case VK_NEXT:
    case VK_RIGHT:
    case VK_UP:
      return turnTo(shown.last);
    case VK_HOME:
      return turnTo(0);
    case VK_END:
      // One page with 12 frames gives 11, which turnTo() makes frame 12.
      return turnTo(std::max(int(document.version().pages().size()), frames) - 1);
    default:
      DestroyWindow();
  }
}
