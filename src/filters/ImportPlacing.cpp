#include "module/filters/ImportPlacing.h"

#include <cmath>
#include <filesystem>
#include <limits>

#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "geometry/Shapes.h"
#include "module/app/Moments.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/Losses.h"
#include "module/filters/Placing.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/commands.h"
#include "names/texts/exchange.h"
#include "names/texts/files.h"
#include "tools/base/Creation.h"
#include "tools/base/DragTool.h"
#include "tools/base/Readouts.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StateMachine.h"
#include "windows/CWinApp.h"
#include "windows/Keys.h"

namespace {

using tools::Pointer;

constexpr GUID state = stateClass(0xD2);
constexpr int stateNumber = 109;

/// A drag of no more pixels either way is a click by an unsteady hand.
constexpr int longestClick = 16;

/// Lies above the tool in use until the last file has its place.
class ImportPlacing : public tools::DragTool, public IDrawLastingState {
 public:
  int GetStateNumber() const override { return stateNumber; }
  GUID GetStateID() const override { return state; }
  bool showsCrossHair() const override { return true; }
  UINT GetCommandID() const override { return cmd::importFiles; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::cross; }

  bool isWaiting() const { return file_ || isReading_ || !waiting_.empty(); }

  /// After those that still wait for their place.
  void add(WVGView& view, const std::vector<std::string>& paths, const ImportOptions& options,
           const std::optional<TemporaryFile>& kept) {
    const bool isBegun = isWaiting();
    for (const std::string& path : paths) waiting_.push_back({path, options, kept});
    if (isBegun) return;
    view.GetDocument()->TreeMgr()->ClearSel();
    readNext(view);
  }

 protected:
  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    return CSnappingManager::How();
  }

  bool handleMessage(CZozivorView&, UINT message, WPARAM, LPARAM) override {
    // The last file may have come to nothing while another tool was in use.
    if (message == SM_RESUME && !isWaiting()) leave();
    return message == SM_RESUME;
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    if (!file_) return;
    const std::string what = name_ + '\n' + tools::sizeText(view, box_.width(), box_.height());
    std::string card = what;
    if (g_pVGApp->GetAppPrefs().GetShowPopUpHelp()) {
      card += '\n' + loadString(texts::clickForCornerOrDragForSize) + '\n' +
              loadString(texts::enterPutsItInTheMiddle);
    }
    // The status bar has a hint of its own.
    tell(view, at, tools::Readout{std::move(card), what, {}});
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    const RealPoint scale = scaleOf(from, to);
    geometry::Path frame = geometry::rectangle(box_);
    frame.transform(placement(from, to, scale));
    band_.show(std::move(frame));
    view.GetTransientObjectMgr().AddObject(band_);
    tell(view, to,
         name_ + '\n' + tools::sizeText(view, box_.width() * scale.x, box_.height() * scale.y));
  }

  void cancel(CZozivorView& view) override { view.GetTransientObjectMgr().RemoveObject(band_); }

  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    cancel(view);
    const bool isClick = std::abs(to.pixel.x - from.pixel.x) <= longestClick &&
                         std::abs(to.pixel.y - from.pixel.y) <= longestClick;
    if (isClick) return click(view, from);
    const RealPoint scale = scaleOf(from, to);
    if (scale.x != 1 || scale.y != 1) keepLook();
    place(view, placement(from, to, scale));
  }

  /// The upper left corner comes to lie there.
  void click(CZozivorView& view, const Pointer& at) override {
    const Matrix toCorner = Matrix::translation(-double(box_.left), -double(box_.top));
    place(view, then(then(toCorner, onto(at.plane)), Matrix::translation(at.exact.x, at.exact.y)));
  }

  /// Its first press has placed a file: the next one would lie exactly on that.
  void doubleClick(CZozivorView&, const Pointer&) override {}

  bool key(CZozivorView& view, int key) override {
    if (key == VK_ESCAPE) {
      leave();
    } else if (key == VK_RETURN || key == VK_SPACE) {
      if (pressedPlace()) return true;
      const RealPoint centre = box_.centre();
      place(view, then(Matrix::translation(-centre.x, -centre.y), onto(view.drawingPlane())));
    } else {
      return false;
    }
    return true;
  }

  void end(CZozivorView& view) override {
    tellNothing(view);
    ++reading_;
    isReading_ = false;
    file_.reset();
    waiting_.clear();
    losses_.clear();
  }

 private:
  /// In another size lines as wide as before would cover what lies between them.
  void keepLook() {
    if (!file_) return;
    file_->content.scalesOutlines = true;
    if (file_->choices) file_->choices->scalesOutlines = true;
  }

  Matrix onto(const Matrix& plane) const { return isProjected_ ? Matrix() : plane; }

  /// As large as fits into the frame that is dragged out; with Alt exactly as that.
  RealPoint scaleOf(const Pointer& from, const Pointer& to) const {
    const RealPoint way = onto(to.plane).inverted().mapVector(to.exact - from.exact);
    constexpr double any = std::numeric_limits<double>::infinity();
    // A straight line has only one side that can be scaled.
    RealPoint scale{box_.width() > 0 ? std::abs(way.x) / double(box_.width()) : any,
                    box_.height() > 0 ? std::abs(way.y) / double(box_.height()) : any};
    const double both = std::min(scale.x, scale.y);
    if (both == any) return {1, 1};
    // A frame without width or height tells the size by the side that it has.
    if (both == 0) {
      const double other = std::max(scale.x, scale.y);
      return other == 0 || other == any ? RealPoint{1, 1} : RealPoint{other, other};
    }
    if (!to.alt || scale.x == any) scale.x = both;
    if (!to.alt || scale.y == any) scale.y = both;
    return scale;
  }

  Matrix placement(const Pointer& from, const Pointer& to, RealPoint scale) const {
    const RealPoint way = onto(to.plane).inverted().mapVector(to.exact - from.exact);
    // The corner that stays where the drag began.
    const Matrix toCorner = Matrix::translation(-double(way.x < 0 ? box_.right : box_.left),
                                                -double(way.y < 0 ? box_.top : box_.bottom));
    const Matrix sized = then(toCorner, Matrix::scaling(scale.x, scale.y));
    return then(then(sized, onto(to.plane)), Matrix::translation(from.exact.x, from.exact.y));
  }

  void place(CZozivorView& view, const Matrix& toPlace) {
    if (!file_) return;
    ImportedFile file = *std::exchange(file_, std::nullopt);
    tellNothing(view);
    // On another layer, or another page, there may be room for it.
    if (!put(view, file, toPlace)) return void(file_ = std::move(file));
    readNext(view);
  }

  bool put(CZozivorView& view, const ImportedFile& file, const Matrix& toPlace) {
    const Result placed = placeFile(documentOf(view), next_.path, file, toPlace).result();
    tools::report(placed);
    return placed.ok();
  }

  static WVGDoc& documentOf(CZozivorView& view) {
    return *static_cast<WVGView&>(view).GetDocument();
  }

  /// Ends when there is none, or when the user has enough.
  void readNext(CZozivorView& view) {
    std::erase_if(waiting_, [](const Waiting& each) { return isEmptyFile(each.path); });
    if (waiting_.empty()) return leave();
    next_ = std::move(waiting_.front());
    waiting_.erase(waiting_.begin());
    const ImportOptions& options = next_.options;
    name_ = options.title.empty() ? std::filesystem::path(next_.path).filename().string()
                                  : options.title;
    isReading_ = true;
    ReadBesideWork(documentOf(view), next_.path, options,
                   [this, window = view.GetSafeHwnd(),
                    reading = ++reading_](const Outcome<ImportedFile>& read) {
                     // With its view the state has gone too.
                     auto* const own = CWnd::FromHandle<CZozivorView>(window);
                     if (own && reading == reading_) take(*own, read);
                   });
  }

  /// Texts come at once.
  void take(CZozivorView& view, const Outcome<ImportedFile>& read) {
    isReading_ = false;
    if (!read) {
      const bool isEnough = read.result().isCancelled() || !goesOnAfter(read.reason());
      return isEnough ? leave() : readNext(view);
    }
    losses_.insert(losses_.end(), read->losses.begin(), read->losses.end());
    if (read->isText && put(view, *read, {})) return readNext(view);
    file_ = *read;
    isProjected_ = next_.options.isProjected || read->isProjected;
    box_ = file_->content.box();
  }

  bool goesOnAfter(const std::string& failure) const {
    const std::string told = filled(loadString(texts::importOfFile), {name_, failure});
    if (waiting_.empty()) return AfxMessageBox(told, MB_OK | MB_ICONEXCLAMATION) == IDOK;
    return AfxMessageBox(told + "\n" + loadString(texts::goOnWithOtherFiles),
                         MB_OKCANCEL | MB_ICONQUESTION) == IDOK;
  }

  void leave() {
    const std::vector<std::string> losses = std::exchange(losses_, {});
    goBack();
    tellLosses(losses);
  }

  /// Counts them: the user may have left while one was read.
  int reading_ = 0;
  bool isReading_ = false;
  struct Waiting {
    std::string path;
    ImportOptions options;
    /// Goes when it has been placed.
    std::optional<TemporaryFile> kept;
  };
  /// The file that is read or waits for its place.
  Waiting next_;
  /// Files that have not been read yet.
  std::vector<Waiting> waiting_;
  std::vector<std::string> losses_;

  std::string name_;
  /// What waits for its place, and the room that it takes where it comes from.
  std::optional<ImportedFile> file_;
  Rect box_;
  bool isProjected_ = false;
  tools::RubberBand band_{{.dotted = true}};
};

/// Files that came while the drawing was busy with something else.
std::vector<std::function<void()>>& early() {
  static std::vector<std::function<void()>> all;
  return all;
}

}  // namespace

void initializeImportPlacing() {
  RegisterStateFactory(state, [] { return std::make_unique<ImportPlacing>(); });
  onIdle([] {
    if (!early().empty() && GetActiveVGDocIfIdle())
      for (auto& place : std::exchange(early(), {})) whenAtRest(std::move(place));
    return false;
  });
}

namespace {

/// That of the active view; null without one.
ImportPlacing* placing() {
  IDrawStateMachine* const machine = SMGetActiveStateMachine();
  return machine ? dynamic_cast<ImportPlacing*>(machine->pool().GetState(state)) : nullptr;
}

}  // namespace

bool isPlacingByHand() {
  const ImportPlacing* const own = placing();
  return own && own->isWaiting();
}

void placeByHand(const std::vector<std::string>& paths, const ImportOptions& options,
                 const std::optional<TemporaryFile>& kept) {
  WVGView* const view = GetActiveVGView();
  ImportPlacing* const own = placing();
  if (paths.empty() || !view || !own) return;
  // Some are all that there is of long work.
  if (!own->isWaiting() && !GetActiveVGDocIfIdle())
    return early().push_back([=] { placeByHand(paths, options, kept); });
  if (!own->isWaiting()) {
    if (const Result called = SMCallState(state, document::Ground::drawing); !called)
      return tools::report(called);
  }
  own->add(*view, paths, options, kept);
}
