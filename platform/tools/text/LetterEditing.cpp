/*
 * Lets the user choose single letters of the selected text and move them apart from the rest. One
 * state keeps the letters' nodes and the choice among them, and decides at each press whether to
 * lend it to the spacing state, to the moving state or to keep it for a frame of its own. The
 * moving state holds no nodes: it fetches them from the state below it at each use. Editing ends
 * once the text is no longer the sole selected object that may be changed. A drag of all letters
 * enters both states from outside, in the same order as a user would.
 */
#include "tools/text/LetterEditing.h"

#include <algorithm>
#include <cmath>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/text/TextPreferences.h"
#include "application/transient/CTransientObjectMgr.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/PageData.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "geometry/Shapes.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "tools/base/LetterState.h"
#include "tools/base/Pointing.h"
#include "tools/base/RubberBand.h"
#include "tools/base/StandardResponse.h"
#include "tools/base/StateMachine.h"
#include "tools/text/IVGTextCommands.h"
#include "tools/text/LetterNodes.h"
#include "tools/text/TextDrag.h"
#include "tools/text/TextHandles.h"
#include "tools/text/TextTool.h"
#include "windows/CWinApp.h"
#include "windows/Keys.h"

namespace tools {

using document::Ground;

namespace {

constexpr int movingNumber = 18;
constexpr GUID movingState = stateClass(0xEF);
constexpr GUID spacingState = stateClass(0xF1);
/// Posted: something else has been selected, or the text has become another object.
constexpr int afterChange = 122;

/// The chosen letters follow the pointer, each along its own line.
class LetterMoving : public DragTool {
 public:
  int GetStateNumber() const override { return movingNumber; }
  GUID GetStateID() const override { return movingState; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::move; }
  const SelectionPreview* GetPreview() const override { return isDragging() ? &preview_ : nullptr; }

 protected:
  void press(CZozivorView& view, const Pointer& at) override {
    // The letter under the press sets the axes and the readout for the whole drag. A press that
    // dragAllLetters() passes on may miss every node, and then the first letter serves. Without
    // letters held_ stays empty, and drag() and release() do nothing.
    held_ = nodesInUse() ? nodesInUse()->at(view.zoom().toDrawing(at.pixel)) : std::nullopt;
    if (nodesInUse() && !held_ && !nodesInUse()->letters().empty()) held_ = 0;
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    if (!held_ || !nodesInUse()) return;
    const RealPoint way = wayOf(from, to);
    const LetterNodes::Letter& letter = nodesInUse()->letters()[*held_];
    // Back from the text's measures to the page, so the readout tells how far the held letter
    // goes, which under a constraint differs from the pointer's way.
    const RealPoint onPage = letter.along * way.x + letter.up * way.y;
    preview_ = {Matrix::translation(way.x, way.y), letter.place};
    tell(view, to, moveReadout(view, from.exact, RealPoint(from.exact) + onPage, to.plane));
    band_.show(outline(way));
    view.GetTransientObjectMgr().AddObject(band_);
  }

  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    // The band goes before the letters move, so it does not linger over the result.
    cancel(view);
    if (held_ && nodesInUse()) report(nodesInUse()->move(wayOf(from, to)));
  }
  void cancel(CZozivorView& view) override { view.GetTransientObjectMgr().RemoveObject(band_); }

  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    if (!isDragging() || !nodesInUse()) return std::nullopt;
    // Its own old place holds no letter back.
    return CSnappingManager::How{
        .counts = [id = nodesInUse()->text().GetStaticID()](const document::Node& node) {
          return node.id != id;
        }};
  }

 private:
  /// Those of the state that has called this one; null when it has ended.
  LetterNodes* nodesInUse() const;

  /// In the measures of the text, along the line of the letter that is held and up from it.
  RealPoint wayOf(const Pointer& from, const Pointer& to) const {
    const LetterNodes::Letter& letter = nodesInUse()->letters()[*held_];
    const RealPoint onPage = to.exact - from.exact;
    // The letter's two directions are the columns, so the inverse finds x and y with along * x +
    // up * y equal to the way on the page. With along (0, 2) and up (-2, 0), a way of (-6, 20)
    // gives (10, 3).
    const Matrix toPage{letter.along.x, letter.up.x, 0, letter.along.y, letter.up.y, 0};
    // Directions that span no plane have no inverse; the letters then stay where they are.
    RealPoint way = toPage.isInvertible() ? toPage.inverted().mapVector(onPage) : RealPoint();
    // The constraint follows the letter's line, not the page: (10, 3) becomes (10, 0).
    if (to.constrains()) (std::abs(way.x) > std::abs(way.y) ? way.y : way.x) = 0;
    return way;
  }

  /// The letters as they would be or, where there are many, their nodes.
  geometry::Path outline(RealPoint way) const {
    const LetterNodes& nodes = *nodesInUse();
    const document::Node& text =
        *nodes.text().GetDocument()->version().find(nodes.text().GetStaticID());
    geometry::Path path;
    // Laying out the text at each move is worth it only for a few letters; above the user's limit
    // each chosen one gets a plain line from its old place to its new one.
    if (int(nodes.chosenCount()) <= textPreferences().GetMaxCharsToShowForKern()) {
      // A layout for display alone, made from the moved story; the document keeps its own until
      // release().
      const auto layout = text.details->layout->updated(nodes.moved(way));
      for (std::size_t i = 0; i < nodes.letters().size(); ++i) {
        if (!nodes.isChosen(i)) continue;
        for (const text::PlacedGlyph& glyph :
             layout->contents(text.details->frame, nodes.letters()[i].range).glyphs) {
          geometry::Path letter = glyph.face->outline(glyph.glyph).path;
          letter.transform(then(glyph.matrix, text.transformation));
          path.append(letter);
        }
      }
      return path;
    }
    for (std::size_t i = 0; i < nodes.letters().size(); ++i) {
      if (!nodes.isChosen(i)) continue;
      const LetterNodes::Letter& letter = nodes.letters()[i];
      path.moveTo(rounded(letter.place));
      path.lineTo(rounded(letter.place + letter.along * way.x + letter.up * way.y));
    }
    return path;
  }

  std::optional<std::size_t> held_;
  SelectionPreview preview_;
  RubberBand band_;
};

/// As it is seen.
bool isOnPageBorder(const CZozivorView& view, Point place) {
  const document::Version& version = view.GetDocument()->version();
  if (!version.preferences().GetPageBorderVisible()) return false;
  constexpr double reach = 3;  // in pixels
  const auto within = std::int32_t(view.zoom().pixelsInDrawing(reach));
  const Rect page = version.find(version.data().activePage)->details->page->area();
  // Inside the page grown by three pixels but outside the page shrunk by as much, which leaves a
  // band around the edge that looks equally wide at any zoom.
  return page.grown(within).contains(place) && !page.grown(-within).contains(place);
}

class LetterEditing : public DragTool {
 public:
  int GetStateNumber() const override { return letterStateNumber; }
  GUID GetStateID() const override { return letterState; }
  Cursor GetCursor(CZozivorView&) override { return Cursor::nodes; }
  // Null before start() has found a text and again after end(), so callers have to test it.
  LetterNodes* nodes() { return nodes_ ? &*nodes_ : nullptr; }

  /// What is for whole objects is given to the tool below.
  bool OnCommand(CZozivorView&, UINT command, CCmdUI* ui) override {
    // Claimed without doing anything, so that the command does not reach the tool below, which
    // works on whole objects.
    if (command == cmd::deleteSelection) {
      if (ui) ui->Enable(false);
      return true;
    }
    return false;
  }

 protected:
  void start(CZozivorView& view, WPARAM) override {
    CZozivorDoc& document = *view.GetDocument();
    const document::Node* const text = textIn(document);
    if (!text) return leave();
    nodes_.emplace(view, document.handle(*text));
    handles_.emplace(view);
    handles_->setPresence(TextHandles::Presence::letters);
    // Posted instead of acted on at once, since leaving drops the very subscriptions that are
    // calling. Moving letters changes the document too; the check then finds the same text and
    // stays.
    const auto check = [&view] { view.PostMessage(WM_TIMER, afterChange); };
    selectionChanged_ = document.selectionChanged.listen(check);
    documentChanged_ = document.changed.listen([check](const ZAdadTransDoc::Changed&) { check(); });
  }
  void end(CZozivorView& view) override {
    // Subscriptions go first, so that no notice comes in while the nodes and handles are taken
    // down.
    selectionChanged_.reset();
    documentChanged_.reset();
    handles_.reset();
    nodes_.reset();
    view.GetTransientObjectMgr().RemoveObject(frame_);
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    const auto handle = handles_ ? handles_->at(at.pixel) : std::nullopt;
    const bool isOverNode = nodes_ && nodes_->at(at.place);
    view.SetCursor(handle ? handle->cursor() : isOverNode ? Cursor::move : Cursor::nodes);
  }

  std::optional<GUID> lendPress(CZozivorView&, const Pointer& at) override {
    if (!nodes_) return std::nullopt;
    // Handles are asked before nodes and win where both lie under the pointer.
    if (handles_ && handles_->at(at.pixel)) return spacingState;
    LetterNodes& nodes = *nodes_;
    const auto letter = nodes.at(at.place);
    if (!letter) return std::nullopt;
    // With A and B chosen, a press on B keeps both, so they move together, while a press on C
    // leaves C alone. With Shift, C joins them, and B drops out without starting a move.
    const bool wasChosen = nodes.isChosen(*letter);
    if (at.shift && wasChosen) {
      nodes.choose(*letter, false);
      return std::nullopt;
    }
    if (!at.shift && !wasChosen) nodes.chooseAll(false);
    nodes.choose(*letter);
    return movingState;
  }

  void press(CZozivorView&, const Pointer& at) override {
    // A press beside the letters clears the choice before a frame is drawn; with Shift the choice
    // stays, to be added to.
    if (nodes_ && !at.shift && !nodes_->at(at.place)) nodes_->chooseAll(false);
  }

  void click(CZozivorView& view, const Pointer& at) override {
    if (!nodes_ || nodes_->at(at.place)) return;
    CZozivorDoc& document = *view.GetDocument();
    const document::Node* const object = objectAt(view, at.place);
    // The text itself and locked objects are passed over. Selecting another object is what ends
    // this state, through the notice of the changed selection.
    if (!object || object->id == nodes_->text().GetStaticID() ||
        !isFree(document.version(), *object, {document::Bar::locked}))
      return;
    const document::Version& version = document.version();
    selectOnly(document, {shapeMeantBy(version, wholeOf(version, *object)).id});
  }

  void doubleClick(CZozivorView& view, const Pointer& at) override {
    if (nodes_ && nodes_->at(at.place)) return textCommands().OpenFormatTextDialog();
    // An object lying over the border takes the click before the page does.
    if (!objectAt(view, at.place) && isOnPageBorder(view, at.place)) {
      AfxGetMainWnd()->PostMessage(WM_COMMAND, cmd::pageSetup);
      return;
    }
    click(view, at);
  }

  void rightClick(CZozivorView&, const Pointer& at) override {
    const auto letter = nodes_ ? nodes_->at(at.place) : std::nullopt;
    // A right click on a chosen letter leaves the whole choice as it is.
    if (!letter || nodes_->isChosen(*letter)) return;
    nodes_->chooseAll(false);
    nodes_->choose(*letter);
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    frame_.show(geometry::rectangle(Rect::between(from.place, to.place)));
    view.GetTransientObjectMgr().AddObject(frame_);
  }
  void cancel(CZozivorView& view) override { view.GetTransientObjectMgr().RemoveObject(frame_); }
  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    cancel(view);
    if (nodes_) nodes_->chooseIn(Rect::between(from.place, to.place), to.shift);
  }

  bool key(CZozivorView&, int key) override {
    // With nothing chosen, Escape is not used up here, so that it can go on to do what it does
    // elsewhere.
    if (key != VK_ESCAPE || !nodes_ || nodes_->chosenCount() == 0) return false;
    nodes_->chooseAll(false);
    return true;
  }

  bool handleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_TIMER) {
      // Other timers are used up here and do nothing.
      if (wParam.number() != afterChange) return true;
      const document::Node* const text = textIn(*view.GetDocument());
      // Judged by the state of things now, so several posted checks in a row do no harm. Ids are
      // compared because another text may have been selected meanwhile.
      if (!nodes_ || !text || text->id != nodes_->text().GetStaticID()) leave();
      return true;
    }
    return DragTool::handleMessage(view, message, wParam, lParam);
  }

  bool handleCommand(CZozivorView& view, UINT command) override {
    if (!nodes_) return false;
    if (command == cmd::chooseAllNodes) {
      nodes_->chooseAll();
      return true;
    }
    const auto way = nudgeOf(command, view.GetDocument()->version().preferences());
    // Without a chosen letter the nudge is not taken.
    if (!way || nodes_->chosenCount() == 0) return false;
    const Matrix toPage = matrixOfText(nodes_->text());
    // The nudge is given on the page but move() expects the text's own measures; a matrix without
    // an inverse gives no movement.
    report(nodes_->move(toPage.isInvertible() ? toPage.inverted().mapVector(RealPoint(*way))
                                              : RealPoint()));
    return true;
  }

 private:
  /// Null unless it is all that is selected, and may be changed.
  static const document::Node* textIn(const CZozivorDoc& document) {
    // Asked at the start and again at each check, so locking the text or selecting a second object
    // ends the editing.
    const document::Node* const one = onlySelected(document);
    const bool isMeant = one && isText(*one) && !one->details->bends &&
                         isFree(document.version(), *one, document::toChange);
    return isMeant ? one : nullptr;
  }
  void leave() { goBack(SM_RETURN, letterStateNumber); }

  std::optional<LetterNodes> nodes_;
  std::optional<TextHandles> handles_;
  RubberBand frame_{{.dotted = true}};
  Subscription selectionChanged_, documentChanged_;
};

LetterNodes* nodesOf(IDrawState* state) {
  // A null state, one of another kind and one that has no nodes yet all come out as null.
  auto* const editing = dynamic_cast<LetterEditing*>(state);
  return editing ? editing->nodes() : nullptr;
}

LetterNodes* LetterMoving::nodesInUse() const {
  // This state is at 0 while it is active, and the one that called it is just below.
  return nodesOf(machine().GetStateAt(1));
}

}  // namespace

// Order matters: start() of the letter state looks for the selected text, so selecting comes
// first, and the moving state needs the nodes below it with the letters chosen. Each step can fail
// and then gives false.
bool dragAllLetters(CZozivorView& view, WNodeHandle text, PixelPoint from) {
  constexpr unsigned forOnePress = 1;
  if (!isFittedText(text)) return false;
  selectOnly(*view.GetDocument(), {text.GetStaticID()});
  if (!SMCallState(letterState, Ground::selection)) return false;
  LetterNodes* const nodes = nodesOf(SMGetActiveStateMachine()->GetStateAt(0));
  if (!nodes) return false;
  nodes->chooseAll();
  if (!SMCallState(movingState, Ground::drawing, SM_START, forOnePress)) return false;
  // The button is already down, so the press is sent by hand to give the new state its starting
  // point.
  SMDispatchMessage(WM_LBUTTONDOWN, MK_LBUTTON, LPARAM(from));
  return true;
}

// Has to run before either state is called, as they are found by their GUIDs.
void registerLetterEditing() {
  RegisterStateFactory(letterState, [] { return std::make_unique<LetterEditing>(); });
  RegisterStateFactory(movingState, [] { return std::make_unique<LetterMoving>(); });
}

}  // namespace tools
