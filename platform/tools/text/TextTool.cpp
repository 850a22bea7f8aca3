#include "tools/text/TextTool.h"

#include <cmath>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "geometry/Shapes.h"
#include "text/Curve.h"
#include "tools/base/Creation.h"
#include "tools/base/RubberBand.h"
#include "tools/base/ToolboxTool.h"
#include "tools/text/DraggedFrame.h"
#include "tools/text/LinkFrames.h"
#include "tools/text/PathPick.h"
#include "tools/text/TextEditing.h"
#include "tools/text/TextTargets.h"

namespace tools {

namespace {

constexpr ToolId id{.number = 7, .distinct = 0xBE, .command = 32922, .cursor = Cursor::cross};

/// Of text in a shape until it takes over the size of the shape.
constexpr std::int32_t firstSize = 254'000;

/// Where on its curve a text begins that was started by a click there.
void beginAt(document::Draft& draft, document::NodeId text, Point place) {
  const document::Node& node = *draft.find(text);
  text::Frame frame = document::frameOf(node);
  if (!frame.path || !node.transformation.isInvertible()) return;
  const text::Curve curve(*frame.path, frame.fit);
  double along =
      curve.nearest(node.transformation.inverted().map(RealPoint(place))) - curve.startOf(0);
  if (curve.isClosed()) along = std::remainder(along, curve.length());
  frame.fit.offset = toUnit(along);
  document::setFrame(draft, text, std::move(frame));
}

class TextTool : public ToolboxTool {
 public:
  TextTool() : ToolboxTool(id) {}

  Cursor GetCursor(CZozivorView&) override { return cursor_; }

 protected:
  /// A single selected text is what the user wants to change.
  void start(CZozivorView& view, WPARAM) override {
    CTreeMgr& tree = *view.GetDocument()->TreeMgr();
    const WNodeHandle selected = tree.FirstSelected();
    if (tree.OneNodeSelected() && TUSRGetTextStreamPtr(selected)) editText({selected});
  }
  void end(CZozivorView&) override {}

  void hover(CZozivorView& view, const Pointer& at) override {
    cursor_ = textAt(view, at.place) ? Cursor::text : Cursor::cross;
    view.SetCursor(cursor_);
  }

  void press(CZozivorView& view, const Pointer& at) override {
    const WNodeHandle text = textAt(view, at.place);
    if (!text) return;
    // The button now belongs to the text.
    HandleMessage(view, WM_CANCELMODE, {}, {});
    editText({.text = text, .pressed = at.place});
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    band_.show(geometry::rectangle(draggedBox(from, to)));
    view.GetTransientObjectMgr().AddObject(band_);
  }

  void cancel(CZozivorView& view) override { view.GetTransientObjectMgr().RemoveObject(band_); }

  void click(CZozivorView& view, const Pointer& at) override {
    // Not on what the pointer has snapped to: just inside an outline is another place than on it.
    const Point pointed = view.ZoomMgr()->ZMCgiDPtoLP(at.pixel);
    const TextTarget target = textTargetAt(view, pointed, at.alt);
    CZozivorDoc& document = *view.GetDocument();
    switch (target.kind) {
      case TextTarget::Kind::inside: {
        const Rect box{at.place.x, at.place.y, at.place.x + firstSize, at.place.y - firstSize};
        write(document, TUSRCreateBulkTextObject(document, box), [&](auto& draft, auto text) {
          document::fillShape(draft, text, target.shape.GetStaticID());
        });
        break;
      }
      case TextTarget::Kind::along:
        writeAlong(document, target.shape, at.place);
        break;
      case TextTarget::Kind::page:
        write(document, TUSRCreateArtisticTextObject(document, at.place), [](auto&, auto) {});
    }
  }

  void doubleClick(CZozivorView& view, const Pointer& at) override { click(view, at); }

  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    cancel(view);
    CZozivorDoc& document = *view.GetDocument();
    const Rect box = draggedBox(from, to);
    write(document,
          textFrameOf(from, to) ? TUSRCreateBulkTextObject(document, box)
                                : TUSRCreateArtisticTextObject(document, {box.left, box.top}),
          [](auto&, auto) {});
  }

  /// The command to write on the selected object.
  bool handleCommand(CZozivorView& view, UINT command) override {
    constexpr UINT fitToPath = 33660;
    if (command != fitToPath) return false;
    CZozivorDoc& document = *view.GetDocument();
    const WNodeHandle shape = document.TreeMgr()->FirstSelected();
    const document::Node* const node = document.version().find(shape.GetStaticID());
    if (node && canCarryText(*node)) writeAlong(document, shape, {});
    return true;
  }

  std::optional<CSnappingManager::How> snapping(CZozivorView& view, const Pointer& at) override {
    if (!isDragging() && textAt(view, at.place)) return std::nullopt;
    return CSnappingManager::How();
  }

 private:
  /// Puts a new text where it belongs and lets the user type.
  template <class Place>
  static void write(CZozivorDoc& document, WNodeHandle text, Place&& place) {
    if (!text) return report(Result::failure(loadString("operation.layer-locked")));
    const Result placed = document.edit([&](document::Draft& draft) {
      place(draft, text.GetStaticID());
      return Result();
    });
    if (placed && editText({.text = text, .isNew = true})) return;
    document.GetTransactionMgr()->TakeBackUnlogged();
    report(placed);
  }

  /// From a place on, or where such text begins by itself.
  static void writeAlong(CZozivorDoc& document, WNodeHandle shape, std::optional<Point> place) {
    const Point at = place ? *place : rounded(shape.GetObjectBBox().centre());
    write(document, TUSRCreateArtisticTextObject(document, at), [&](auto& draft, auto text) {
      document::runAlong(draft, text, shape.GetStaticID(), {});
      if (place) beginAt(draft, text, *place);
    });
  }

  RubberBand band_;
  Cursor cursor_ = Cursor::cross;
};

}  // namespace

}  // namespace tools

void InitializeTextTool() {
  tools::registerTool<tools::TextTool>(tools::id);
  tools::registerTextEditing();
  tools::registerLinkFrames();
  tools::registerPathPick();
}
