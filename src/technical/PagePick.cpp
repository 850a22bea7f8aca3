/*
 * Lets a panel ask for places in the drawing and hands them to the panel's function. running holds
 * the one pick under way, and PagePicking, a state called above the tool in use, reads from it
 * what to ask for. Clicks and drags both lead to answer(), which computes the result, ends the
 * pick and then calls the function. Escape, a right click or the panel itself can end it without
 * an answer.
 */
#include "module/technical/PagePick.h"

#include <algorithm>

#include "application/Status.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/KeyFrames.h"
#include "document/StandingBodies.h"
#include "module/docview/WVGView.h"
#include "module/states/ZAdadStateMachine.h"
#include "names/texts/technical.h"
#include "tools/base/Creation.h"
#include "tools/base/DragTool.h"
#include "tools/base/PickingState.h"
#include "tools/base/RubberBand.h"
#include "tools/base/SelectionBox.h"
#include "tools/base/StateMachine.h"
#include "windows/Keys.h"

namespace technical {

namespace {

using tools::Pointer;
using What = PagePick::What;

constexpr GUID state = "2ab35cf5-5909-48c1-a1c4-062192814d40"_guid;
constexpr int stateNumber = 14;

// Empty when no pick runs. PagePicking reads it without asking, so it has to be set before the
// state is called and stay so until the state has ended.
std::optional<PagePick> running;
/// Where it runs. The user may have gone to another one.
HWND viewOfPick{};

/// Lies above the tool in use. Two clicks do what a drag does.
class PagePicking : public tools::DragTool, public IDrawPickingState {
 public:
  int GetStateNumber() const override { return stateNumber; }
  GUID GetStateID() const override { return state; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::cross; }

 protected:
  void start(CZozivorView& view, WPARAM) override {
    // The kind of pick is the index here, so the texts have to keep the order of its values.
    constexpr TextId prompts[] = {texts::pickWay, texts::pickAxis, texts::pickPlace,
                                  texts::pickScale};
    StatusSetCategoryText(loadString(prompts[int(running->what)]), StatusPane::prompt);
    if (running->what == What::scale) box_.emplace(view, tools::SelectionBox::Use::drawing);
  }
  void end(CZozivorView& view) override {
    // Before box_ goes, since cancel() still ends its preview. Clearing running here as well
    // leaves no pick behind when the state ends by another way than endPagePick().
    cancel(view);
    box_.reset();
    running.reset();
    StatusSetCategoryText({}, StatusPane::prompt);
  }

  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    return CSnappingManager::How();
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    // After a first click, moving the pointer shows the same as a drag would.
    if (from_) drag(view, *from_, at);
  }
  // A place needs one click. For the others the first click is kept in from_, and the second one
  // answers.
  void click(CZozivorView& view, const Pointer& at) override {
    if (running->what == What::place) return answer(view, at, at);
    if (from_) return answer(view, *from_, at);
    from_ = at;
  }
  // A quick second click comes as a double click and has to count like a slow one.
  void doubleClick(CZozivorView& view, const Pointer& at) override { click(view, at); }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    if (running->what == What::place) return;
    if (running->what == What::scale) {
      const RealPoint factors = factorsOf(view, from, to);
      const Rect box = boxOf(view);
      box_->preview(running->ground.onPage(Matrix::scaling(factors.x, factors.y, box.centre())));
      const RealPoint size{double(box.width()), double(box.height())};
      return tell(view, to, tools::scaleReadout(view, tools::Stretched::both, factors, size));
    }
    geometry::Path line;
    line.moveTo(from.place);
    line.lineTo(endOf(from, to));
    band_.show(std::move(line));
    view.GetTransientObjectMgr().AddObject(band_);
    tell(view, to, tools::lineText(view, from.place, endOf(from, to)));
  }
  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    // A first click made earlier counts as the start, not the place where this drag began.
    answer(view, from_ ? *from_ : from, to);
  }
  // Drops the first place and what is shown, but running stays: the user can begin again.
  void cancel(CZozivorView& view) override {
    from_.reset();
    view.GetTransientObjectMgr().RemoveObject(band_);
    if (box_) box_->endPreview();
  }

  bool isGoingOn() const override { return from_.has_value(); }
  bool key(CZozivorView&, int key) override {
    if (key == VK_ESCAPE) endPagePick();
    return key == VK_ESCAPE;
  }
  void rightClick(CZozivorView&, const Pointer&) override { endPagePick(); }

 private:
  static Point endOf(const Pointer& from, const Pointer& to) {
    return tools::atSteps(from.place, to);
  }

  static Rect boxOf(const CZozivorView& view) {
    const CZozivorDoc& document = *view.GetDocument();
    return running->ground.wholeBoxOf(document.version(), document::selectedNow(document));
  }

  /// As much nearer to the middle of the selection, or farther away, as the pointer has gone: as
  /// high as the place that it has taken hold of.
  RealPoint factorsOf(const CZozivorView& view, const Pointer& from, const Pointer& to) {
    constexpr double least = 0.001, most = 300;
    const CZozivorDoc& document = *view.GetDocument();
    const CDrawingPlane& plane = running->ground.plane();
    const RealPoint middle =
        plane.GetMatrix().map(RealPoint(boxOf(view).centre())) +
        heightAt(document.version(), document::selectedNow(document), running->ground, from.place);
    const auto fromMiddle = [&](const Pointer& at) {
      // Measured in the plane's own coordinates, so that the two factors go along its axes.
      return plane.GetInverseMatrix().mapVector(at.exact - middle);
    };
    const RealPoint before = fromMiddle(from), now = fromMiddle(to);
    const auto factor = [&](double a, double b) {
      // A place level with the middle leaves that direction unscaled instead of dividing by zero.
      // The absolute value keeps a pointer that crosses the middle from mirroring the selection.
      return a == 0 ? 1 : std::clamp(std::abs(b / a), least, most);
    };
    // With the middle at (0, 0), going from (10, 20) to (20, 10) gives the factors 2 and 0.5. In
    // proportion both are 1, as the two distances are equal.
    if (running->isProportional) {
      const double both = factor(length(before), length(now));
      return {both, both};
    }
    return {factor(before.x, now.x), factor(before.y, now.y)};
  }

  /// The tool below is back before the panel does anything.
  void answer(CZozivorView& view, Pointer from, const Pointer& to) {
    // What the answer needs is read before endPagePick() clears running. from is a copy for a like
    // reason: it may come from from_, which cancel() empties.
    const What what = running->what;
    // For a scale the second value is the pair of factors, not a place. A line ends where endOf()
    // has drawn it, so the panel gets what the user saw.
    const RealPoint second = what == What::scale   ? factorsOf(view, from, to)
                             : what == What::place ? to.exact
                                                   : RealPoint(endOf(from, to));
    const auto done = running->done;
    tellNothing(view);
    endPagePick();
    done(from.exact, second);
  }

  std::optional<Pointer> from_;
  tools::RubberBand band_;
  std::optional<tools::SelectionBox> box_;
};

}  // namespace

void startPagePick(PagePick pick) {
  WVGView* const view = GetActiveVGView();
  if (!view || !SMGetActiveStateMachine()) return;
  // First, since a field of the panel that loses it ends what is running.
  view->SetFocus();
  endPagePick();
  // After the old pick has ended, which would clear it, and before the state is called, as start()
  // reads it.
  running = std::move(pick);
  viewOfPick = view->GetSafeHwnd();
  if (const Result called = SMCallState(state, document::Ground::selection); !called) {
    // Otherwise the button would stay pressed for a pick that never began.
    running.reset();
    return tools::report(called);
  }
}

// Returns the control whose pick has ended, or 0 if none ran; FieldPanel::OnChange() tells by it
// whether a click was meant to end the pick. The number is read first, as it goes with running.
int endPagePick() {
  const int control = runningPagePick();
  if (!running) return 0;
  const auto* const view = CWnd::FromHandle<WVGView>(viewOfPick);
  if (view && view->GetStateMachine())
    view->GetStateMachine()->GotoPreviousState(state, SM_RESUME, {}, {});
  // Needed where the view or its state machine is gone and no state could be left.
  running.reset();
  return control;
}

// As 0 stands for no pick, a pick's control needs another number.
int runningPagePick() {
  return running ? running->control : 0;
}

// The address is just compared, so a panel can call this from its destructor. A pick of another
// panel goes on.
void endPagePickOf(const void* panel) {
  if (running && running->panel == panel) endPagePick();
}

void initializePagePick() {
  RegisterStateFactory(state, [] { return std::make_unique<PagePicking>(); });
}

}  // namespace technical
