#include "module/macros/UserInput.h"

#include "application/UserInputCursor.h"
#include "application/snapping/CSnappingManager.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "geometry/Shapes.h"
#include "module/app/WVGApp.h"
#include "module/docview/FacingPress.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/macros/WVBAApp.h"
#include "module/selection/StatusBar.h"
#include "names/texts/macros.h"
#include "tools/base/RubberBand.h"
#include "windows/Keys.h"

namespace {

constexpr Cursor cursors[] = {
    Cursor::busy,       Cursor::arrow, Cursor::cross,      Cursor::arrow,    Cursor::text,
    Cursor::forbidden,  Cursor::move,  Cursor::diagonalUp, Cursor::vertical, Cursor::diagonalDown,
    Cursor::horizontal, Cursor::arrow, Cursor::wait};

/// Ends the wait when the time is over.
class Alarm : public CWnd {
 public:
  Alarm(std::chrono::milliseconds time, std::function<void()> ring) : ring_(std::move(ring)) {
    Create(AfxGetMainWnd(), {}, 0, WS_CHILD);
    // A macro may give him more time than any timer runs, or less than none: all that he needs.
    if (time.count() >= 0 && std::in_range<int>(time.count())) SetTimer(1, int(time.count()));
  }
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_TIMER) ring_();
    return CWnd::WindowProc(message, wParam, lParam);
  }

 private:
  std::function<void()> ring_;
};

/// The window of the editor may cover what the user is to click on.
class EditorAside {
 public:
  EditorAside() {
    CWnd* const editor = CWnd::FromHandle(WVBAApp::instance().editorWindow());
    if (!editor || !editor->IsWindowVisible() || editor->IsIconic()) return;
    hidden_ = editor->GetSafeHwnd();
    place_ = editor->GetWindowRect();
    editor->ShowWindow(SW_HIDE);
  }
  ~EditorAside() {
    CWnd* const editor = CWnd::FromHandle(hidden_);
    if (!editor) return;
    editor->MoveWindow(place_);
    editor->ShowWindow(SW_SHOW);
  }
  EditorAside(const EditorAside&) = delete;

 private:
  HWND hidden_;
  PixelRect place_;
};

/// A macro may have hidden the whole program.
class ProgramInSight {
 public:
  ProgramInSight() : wasHidden_(AfxGetMainWnd() && !AfxGetMainWnd()->IsWindowVisible()) {
    if (wasHidden_) AfxGetMainWnd()->ShowWindow(SW_SHOW);
    if (AfxGetMainWnd()) AfxGetMainWnd()->SetActiveWindow();
  }
  ~ProgramInSight() {
    if (wasHidden_ && AfxGetMainWnd()) AfxGetMainWnd()->ShowWindow(SW_HIDE);
  }
  ProgramInSight(const ProgramInSight&) = delete;

 private:
  const bool wasHidden_;
};

}  // namespace

CVBAUserScriptCommandRunner::CVBAUserScriptCommandRunner(WVGDoc& document,
                                                         std::chrono::milliseconds timeLimit,
                                                         std::optional<int> cursor, bool snaps)
    : document_(&document),
      page_(document.version().data().activePage),
      timeLimit_(timeLimit),
      cursor_(cursor),
      snaps_(snaps),
      closing_(WVBAApp::instance().documentCloses.listen([this](WVGDoc& closed) {
        if (document_ != &closed) return;
        document_ = nullptr;
        end(UserAnswer::cancelled);
      })) {}

CVBAUserScriptCommandRunner::~CVBAUserScriptCommandRunner() = default;

void CVBAUserScriptCommandRunner::end(UserAnswer answer) {
  if (answer_) return;
  answer_ = answer;
  letGo();
  // The loop below looks at that; whatever runs inside it comes to its own end first.
  PostMessage({}, WM_USER);
}

UserAnswer CVBAUserScriptCommandRunner::Run() {
  WVBAApp& host = WVBAApp::instance();
  const WVBAApp::Asking asking;
  const EditorAside aside;
  const ProgramInSight inSight;
  const status::Request request(loadString(prompt()));
  const Alarm alarm(timeLimit_, [this] { end(UserAnswer::timedOut); });
  const auto watchBefore =
      std::exchange(host.watch, [this](MSG& message) { return TreatMessage(message); });
  std::optional<UserInputCursor> pointer;
  if (cursor_ && *cursor_ >= 0 && *cursor_ < int(std::size(cursors)))
    pointer.emplace(*document_, cursors[*cursor_]);
  host.letUserWork([this] { return !answer_.has_value(); });
  host.watch = watchBefore;
  return answer_.value_or(UserAnswer::cancelled);
}

bool CVBAUserScriptCommandRunner::TreatMessage(const MSG& message) {
  WVGView* const view = GetActiveVGView();
  if (answer_ || !document_ || !view || message.hwnd != view->GetSafeHwnd()) return false;
  if (message.message == WM_KEYDOWN && message.wParam.number() == VK_ESCAPE) {
    // It is the macro's question that he gives up, not what his tool has in hand.
    end(UserAnswer::cancelled);
    return true;
  }
  if (message.message == WM_LBUTTONDOWN && view->GetDocument() == document_ &&
      document_->version().data().activePage == page_) {
    goToFacingPage(*view, message.lParam.point());
    page_ = document_->version().data().activePage;
  }
  const bool isHere =
      view->GetDocument() == document_ && document_->version().data().activePage == page_;
  if (!isHere) return false;
  return TreatMouse(*view, message);
}

Point CVBAUserScriptCommandRunner::placeOf(WVGView& view, const MSG& message) const {
  const Point place = view.ZoomMgr()->toDrawing(message.lParam.point());
  return snaps_ ? rounded(view.GetSnappingMgr().Snap(RealPoint(place), {.wantsGrid = true}))
                : place;
}

void CVBAUserScriptCommandRunner::noteKeys(const MSG& message) {
  const auto held = UINT(message.wParam.number());
  keys = (held & MK_SHIFT ? 1 : 0) + (held & MK_CONTROL ? 2 : 0) + (isKeyDown(VK_MENU) ? 4 : 0);
}

TextId CGetUserClick::prompt() const {
  return texts::macrosWantsClick;
}
TextId CGetUserArea::prompt() const {
  return texts::macrosWantsArea;
}

bool CGetUserClick::TreatMouse(WVGView& view, const MSG& message) {
  if (message.message != WM_LBUTTONDOWN) return false;
  first = placeOf(view, message);
  noteKeys(message);
  end(UserAnswer::given);
  return true;
}

/// The frame of the area while it is dragged out.
struct CGetUserArea::Band {
  explicit Band(WVGView& view) : view(view.GetSafeHwnd()) {
    view.GetTransientObjectMgr().AddObject(lines);
    // The user may let go beside the drawing.
    view.SetCapture();
  }
  ~Band() {
    if (CWnd::GetCapture() && CWnd::GetCapture()->GetSafeHwnd() == view) CWnd::ReleaseCapture();
    if (!feedback()) return;
    feedback()->RemoveObject(lines);
    feedback()->UpdateObjects();
  }
  /// Null once the user has closed the window.
  Tarmis::CTransientObjectMgr* feedback() const {
    auto* shown = dynamic_cast<WVGView*>(CWnd::FromHandle(view));
    return shown ? &shown->GetTransientObjectMgr() : nullptr;
  }
  const HWND view;
  tools::RubberBand lines;
};

CGetUserArea::CGetUserArea(WVGDoc& document, std::chrono::milliseconds timeLimit,
                           std::optional<int> cursor, bool snaps)
    : CVBAUserScriptCommandRunner(document, timeLimit, cursor, snaps) {}
CGetUserArea::~CGetUserArea() = default;
void CGetUserArea::letGo() {
  band_.reset();
}

bool CGetUserArea::TreatMouse(WVGView& view, const MSG& message) {
  switch (message.message) {
    case WM_LBUTTONDOWN:
      first = placeOf(view, message);
      band_ = std::make_unique<Band>(view);
      return true;
    case WM_MOUSEMOVE:
      if (!band_) return false;
      second = placeOf(view, message);
      band_->lines.show(geometry::rectangle(Rect::between(first, second)));
      if (band_->feedback()) band_->feedback()->UpdateObjects();
      return true;
    case WM_LBUTTONUP:
      if (!band_) return false;
      second = placeOf(view, message);
      noteKeys(message);
      end(UserAnswer::given);
      return true;
    default:
      return false;
  }
}
