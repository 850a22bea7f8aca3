#include "tools/text/TextTool.h"

#include <cmath>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Status.h"
#include "application/text/OnscreenText.h"
#include "application/text/TextDrop.h"
#include "application/text/TextMarks.h"
#include "application/text/TextPreferences.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/BegunText.h"
#include "document/Clones.h"
#include "document/PageTree.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/TextShapes.h"
#include "geometry/Shapes.h"
#include "geometry/Subpaths.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "names/texts/text.h"
#include "text/Curve.h"
#include "tools/base/ByKey.h"
#include "tools/base/Creation.h"
#include "tools/base/NewText.h"
#include "tools/base/Pointing.h"
#include "tools/base/RubberBand.h"
#include "tools/base/SelectionBox.h"
#include "tools/base/ToolboxTool.h"
#include "tools/text/DraggedFrame.h"
#include "tools/text/FitDragging.h"
#include "tools/text/IVGTextCommands.h"
#include "tools/text/LetterEditing.h"
#include "tools/text/LinkFrames.h"
#include "tools/text/PathPick.h"
#include "tools/text/TextDrag.h"
#include "tools/text/TextEditing.h"
#include "tools/text/TextSpacing.h"
#include "tools/text/TextTargets.h"

namespace tools {

namespace {

constexpr ToolId id{.number = 7,
                    .distinct = 0xBE,
                    .command = cmd::textTool,
                    .cursor = Cursor::cross,
                    .bar = "Text",
                    .barName = texts::barText};

IVGTextCommands* program = nullptr;

/// Of text in a shape until it takes over the size of the shape.
constexpr double firstSize = 254'000;

/// Posted: the key that asks for a text has been handled.
constexpr int afterKey = 124;

/// Where the user has clicked, or where such text begins by itself.
void beginOnCurve(document::Draft& draft, document::NodeId text, std::optional<Point> click) {
  const document::Node& node = *draft.find(text);
  text::Frame frame = document::frameOf(node);
  if (!frame.path || !node.transformation.isInvertible()) return;
  std::optional<RealPoint> place;
  if (click) place = node.transformation.inverted().map(RealPoint(*click));
  frame.fit = fitToRead(frame.fit, *frame.path, node.transformation, place);
  if (place) {
    const text::Curve curve(*frame.path, frame.fit);
    frame.fit.offset = toUnit(curve.nearest(*place) - curve.startOf(0));
    frame.fit = text::fitFromNearestSide(frame.fit, *frame.path);
  }
  // It stays with the nearest device.
  if (isOnConnector(draft.version(), node))
    frame.fit = text::fitFromNearestEnd(frame.fit, *frame.path, 0);
  document::setFrame(draft, text, std::move(frame));
  document::settleText(draft, text);
}

/// The controls show the defaults of the kind that was written last.
void noteKind(bool isFramed) {
  DRAWGetAppInterface()->GetAppPrefs().SetCurrentTextTool(isFramed ? cmd::framedTextTool
                                                                   : cmd::textTool);
  onscreenTextChanged().tell();
}

/// Text stands in the middle of a connector, and runs round none of its corners; on other open
/// curves it begins where its lines do.
FITTEXTDATA firstFit(const document::Node& text, const document::Node& shape) {
  using Place = FITTEXTDATA::OpenPlacement;
  FITTEXTDATA fit;
  if (shape.pathType == document::PathType::connector) {
    fit.placement = int(Place::middle);
    fit.vertical = FITTEXTDATA::Vertical::above;
    fit.avoidsCorners = true;
  } else if (text.details->story->paragraph(0).format->isRightToLeft &&
             !text::Curve(*shape.path, fit).isClosed()) {
    fit.placement = int(Place::end);
  }
  return fit;
}

/// In the drawing, or in a window for bent text and for those who want it so. False when it cannot
/// be edited.
bool edit(const TextEditingRequest& request) {
  // The words of a clone are those of its master.
  const document::Node* text =
      request.text.GetDocument()->version().find(request.text.GetStaticID());
  if (text && masterOf(*text) != document::noNode) {
    StatusSetCategoryText(loadString(texts::textHintClone), StatusPane::prompt);
    return false;
  }
  noteKind(request.text.GetPathType() == document::PathType::paragraphText);
  if (textPreferences().GetEditTextOnScreen() && !isBent(request.text)) return editText(request);
  using Age = IVGTextCommands::Age;
  return program->EditTextInDialog(request.text, request.begun ? Age::fresh : Age::old);
}

/// The text that fills a shape, or runs along a line, and may be changed.
WNodeHandle textOn(const CZozivorDoc& document, const document::Node& shape, bool fillsIt) {
  const document::Version& version = document.version();
  if (!shape.details) return {};
  for (const document::NodeId id : shape.details->links.followers) {
    const document::Node& each = *version.find(id);
    const document::NodeId under = fillsIt ? document::shapeFilledBy(each) : lineUnder(each);
    if (under == shape.id && isFree(version, each, document::toSelect))
      return document.handle(each);
  }
  return {};
}

class TextTool : public ToolboxTool {
 public:
  TextTool() : ToolboxTool(id) {}

  Cursor GetCursor(CZozivorView&) override { return cursor_; }

 protected:
  /// A single selected text is what the user wants to change.
  void start(CZozivorView& view, WPARAM) override {
    noteKind(false);
    view.SetCursor(cursor_ = cursorOfTextTool());
    showHandles(view);
    if (const WNodeHandle text = selectedText(view)) edit(view, {text});
  }
  void end(CZozivorView& view) override {
    hideHandles();
    hideHover(view);
  }
  void hideHover(CZozivorView& view) override { showTarget(view, {}, {}); }

  void hover(CZozivorView& view, const Pointer& at) override {
    showHandles(view);
    if (const Handle held = objectHandleAt(at); held != Handle::none) {
      view.SetCursor(cursor_ = box_->cursorFor(held));
      return showTarget(view, at, {});
    }
    const auto handle = handleAt(view, at);
    view.SetCursor(cursor_ = handle ? handle->cursor() : GetTextToolCursor(view, at));
    Point place = view.zoom().toDrawing(at.pixel);
    const bool isOther = handle || textOnPapersAt(view, place);
    showTarget(view, at, isOther ? TextTarget() : DetectTextTarget(view, at));
  }

  std::optional<GUID> lendPress(CZozivorView&, const Pointer& at) override {
    if (objectHandleAt(at) == Handle::none) return std::nullopt;
    hideHandles();
    return pickState;
  }

  void press(CZozivorView& view, const Pointer& at) override {
    StatusSetCategoryText({}, StatusPane::prompt);
    showTarget(view, at, {});
    hasEndedText_ = isEndingByPress();
    handle_ = handleAt(view, at);
    const WNodeHandle text = textUnder(view, at);
    if (handle_ || !text) return;
    // The button now belongs to the text.
    HandleMessage(view, WM_CANCELMODE, {}, {});
    edit(view, {.text = text, .pressed = view.zoom().toDrawing(at.pixel)});
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    if (handle_) {
      if (!drag_) drag_ = dragOfHandle(view, *handle_, from.place);
      if (drag_) drag_->move(to);
      return;
    }
    band_.show(geometry::rectangle(draggedBox(from, to)));
    view.GetTransientObjectMgr().AddObject(band_);
  }

  void cancel(CZozivorView& view) override {
    drag_.reset();
    view.GetTransientObjectMgr().RemoveObject(band_);
  }

  void click(CZozivorView& view, const Pointer& at) override {
    if (handle_) {
      if (handle_->links())
        return linkFrame(handle_->frame, handle_->kind == TextHandle::Kind::outlet);
      edit(view, {handle_->frame});
      return;
    }
    // Keys mean tools again, as the user was told, and not the first letters of another text.
    if (std::exchange(hasEndedText_, false)) return;
    writeOn(view, DetectTextTarget(view, at), at.place);
  }

  bool key(CZozivorView& view, int key) override {
    if (!isDrawingKey(key)) return ToolboxTool::key(view, key);
    // The text would get the key as its first letter.
    view.PostMessage(WM_TIMER, afterKey);
    return true;
  }

  void doubleClick(CZozivorView& view, const Pointer& at) override { click(view, at); }

  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    if (drag_) report(drag_->drop(to));
    cancel(view);
    if (handle_) return;
    CZozivorDoc& document = *view.GetDocument();
    const Rect box = draggedBox(from, to);
    write(view, [&] {
      return textFrameOf(from, to) ? program->CreateParagraphTextObject(document, box, {})
                                   : createArtisticText(document, {box.left, box.top});
    });
  }

  bool handleMessage(CZozivorView& view, UINT message, WPARAM wParam, LPARAM lParam) override {
    if (message == WM_TIMER) {
      if (wParam.number() == afterKey) writeOnSelection(view);
      return true;
    }
    const Point* const begin = message == SM_RETURN ? lParam.record<Point>() : nullptr;
    if (!begin) return ToolboxTool::handleMessage(view, message, wParam, lParam);
    write(view, [&] { return createArtisticText(*view.GetDocument(), *begin); });
    return true;
  }

  bool handleCommand(CZozivorView& view, UINT command) override {
    if (command == SM_RETURN || command == SM_RESUME) {
      showHandles(view);
      return true;
    }
    if (command != cmd::fitTextToPath) return false;
    CZozivorDoc& document = *view.GetDocument();
    const document::Node* const shape = firstSelected(document);
    if (shape && canCarryText(*shape)) writeAlong(view, document.handle(*shape), {});
    return true;
  }

  std::optional<CSnappingManager::How> snapping(CZozivorView& view, const Pointer& at) override {
    const bool isAtText =
        isDragging() ? handle_.has_value() : handleAt(view, at) || textUnder(view, at);
    if (isAtText) return std::nullopt;
    return CSnappingManager::How();
  }

 private:
  /// Null unless it is all that is selected.
  static WNodeHandle selectedText(const CZozivorView& view) {
    const CZozivorDoc& document = *view.GetDocument();
    const document::Node* const only = onlySelected(document);
    return only && isText(*only) ? document.handle(*only) : WNodeHandle();
  }
  static WNodeHandle textUnder(const CZozivorView& view, const Pointer& at) {
    return textAt(view, view.zoom().toDrawing(at.pixel));
  }
  /// Of the selected text, or the plus of another one that is too long for its frame.
  std::optional<TextHandle> handleAt(const CZozivorView& view, const Pointer& at) const {
    if (const auto own = handles_ ? handles_->at(at.pixel) : std::nullopt) return own;
    const WNodeHandle frame = overflowAt(view, at.pixel);
    if (!frame) return std::nullopt;
    const document::Node& node = *view.GetDocument()->version().find(frame.GetStaticID());
    return TextHandle{TextHandle::Kind::outlet, frame, outletOf(node)};
  }

  Handle objectHandleAt(const Pointer& at) {
    constexpr int reach = 3;
    return box_ ? box_->current().handleAt(at.pixel, reach) : Handle::none;
  }

  /// A text has its own; other objects, and bent texts, have those of the pick tool.
  void showHandles(CZozivorView& view) {
    if (!handles_) handles_.emplace(view);
    const WNodeHandle text = selectedText(view);
    if (text && !isBent(text)) {
      box_.reset();
    } else if (!box_) {
      box_.emplace(view, SelectionBox::Use::drawing);
    }
  }
  void hideHandles() {
    handles_.reset();
    box_.reset();
  }

  /// Marks the object that a click would write on, and says how.
  void showTarget(CZozivorView& view, const Pointer& at, const TextTarget& target) {
    const document::Node* const shape =
        target.shape ? view.GetDocument()->version().find(target.shape.GetStaticID()) : nullptr;
    if (!shape) {
      view.GetTransientObjectMgr().RemoveObject(target_);
      return tellNothing(view);
    }
    geometry::Path outline = *shape->path;
    outline.transform(
        then(shape->transformation, Matrix::translation(target.aside.x, target.aside.y)));
    target_.show(std::move(outline));
    view.GetTransientObjectMgr().AddObject(target_);
    tell(view, at,
         loadString(target.kind == TextTarget::Kind::along ? texts::textAlong : texts::textInside));
  }

  /// The text has handles of its own while it is edited.
  bool edit(CZozivorView& view, const TextEditingRequest& request) {
    if (textPreferences().GetEditTextOnScreen() && !isBent(request.text)) hideHandles();
    if (tools::edit(request)) return true;
    showHandles(view);
    return false;
  }

  /// Puts a new text where it belongs and lets the user type.
  void write(CZozivorView& view, const std::function<WNodeHandle()>& create,
             const std::function<void(document::Draft&, document::NodeId text)>& place = {}) {
    CZozivorDoc& document = *view.GetDocument();
    const auto begun = std::make_shared<document::BegunText>(document);
    const WNodeHandle text = create();
    if (!text) return report(placeOfNewObjects(document.version()).result());
    const auto put = [&](document::Draft& draft) { place(draft, text.GetStaticID()); };
    const Result placed = place ? document::BegunText::change(document, put) : Result();
    if (placed) edit(view, {.text = text, .begun = begun});
    report(placed);
  }

  /// On a selected line, or where the middle of another selected object lies.
  void writeOnSelection(CZozivorView& view) {
    const CZozivorDoc& document = *view.GetDocument();
    const document::Node* const only = onlySelected(document);
    const TextTarget own = only ? textTargetIn(document, *only) : TextTarget();
    const bool isLine =
        only && !own.shape && canCarryText(*only) && geometry::hasOpenSubpath(*only->path);
    const Point place = only ? rounded(document.version().box(*only).centre()) : placeInSight(view);
    if (const WNodeHandle text =
            own.shape || isLine ? textOn(document, *only, !isLine) : textAt(view, place)) {
      edit(view, {text});
    } else if (isLine) {
      writeAlong(view, document.handle(*only), {});
    } else {
      writeOn(view, own.shape ? own : textTargetAt(view, place, true), place);
    }
  }

  void writeOn(CZozivorView& view, const TextTarget& target, Point place) {
    CZozivorDoc& document = *view.GetDocument();
    switch (target.kind) {
      case TextTarget::Kind::inside: {
        const Rect box{place.x, place.y, toUnit(place.x + firstSize), toUnit(place.y - firstSize)};
        write(
            view, [&] { return program->CreateParagraphTextObject(document, box, {}); },
            [&](auto& draft, auto text) {
              document::writeInShape(draft, text, target.shape.GetStaticID());
            });
        break;
      }
      case TextTarget::Kind::along:
        writeAlong(view, target.shape, place);
        break;
      case TextTarget::Kind::page:
        write(view, [&] { return createArtisticText(document, place); });
    }
  }

  /// From a place on, or where such text begins by itself.
  void writeAlong(CZozivorView& view, WNodeHandle shape, std::optional<Point> place) {
    const Point at = place ? *place : rounded(shape.GetObjectBBox().centre());
    write(
        view, [&] { return createArtisticText(*view.GetDocument(), at); },
        [&](auto& draft, auto text) {
          const document::NodeId curve = shape.GetStaticID();
          document::runAlong(draft, text, curve, firstFit(*draft.find(text), *draft.find(curve)));
          beginOnCurve(draft, text, place);
        });
  }

  std::optional<TextHandles> handles_;
  std::optional<SelectionBox> box_;
  /// The one that is pressed, and its drag.
  std::optional<TextHandle> handle_;
  std::unique_ptr<TextDrag> drag_;
  /// The press has ended the editing of a text.
  bool hasEndedText_ = false;
  RubberBand band_;
  RubberBand target_{{.width = 2}};
  Cursor cursor_ = Cursor::cross;
};

}  // namespace

IVGTextCommands& textCommands() {
  return *program;
}

}  // namespace tools

void InitializeTextTool(IVGTextCommands& commands) {
  tools::program = &commands;
  tools::registerTool<tools::TextTool>(tools::id);
  tools::registerTextEditing();
  tools::setNewTextWriter([](WNodeHandle text, std::shared_ptr<document::BegunText> begun) {
    return tools::edit({.text = text, .begun = std::move(begun)});
  });
  tools::registerLinkFrames();
  tools::registerPathPick();
  tools::registerTextSpacing();
  tools::registerLetterEditing();
  tools::registerFitDragging();
}
