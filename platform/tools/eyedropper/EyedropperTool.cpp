/*
 * Picks up the fill or colour under the pointer with one click and lays it on other objects with
 * later ones. hover() and click() both ask takes() which of the two is due; paintAt() finds what
 * to pick up, and paint() logs the change to the document. What was picked up is kept outside the
 * tool, in `taken`, so it outlasts a change of tool or drawing. A drag counts as hovering, and its
 * release as a click at the place of release.
 */
#include "tools/eyedropper/EyedropperTool.h"

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Status.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/EffectGroups.h"
#include "document/Pick.h"
#include "document/PixelAt.h"
#include "document/TextFrames.h"
#include "document/operations/Properties.h"
#include "document/operations/shapes/PagePaths.h"
#include "fills/FountainArrow.h"
#include "fills/Relaying.h"
#include "framework/Sounds.h"
#include "geometry/Hits.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "panels/Swatch.h"
#include "text/AlikeLetters.h"
#include "text/Layout.h"
#include "tools/base/Creation.h"
#include "tools/base/DragTool.h"
#include "tools/base/Pointing.h"
#include "tools/base/ShownColour.h"
#include "tools/base/StateRegistry.h"

namespace {

using tools::Pointer;

/// The two take turns within one state.
constexpr tools::ToolId taking{
    .number = 119, .distinct = 0xC8, .command = cmd::eyedropperTool, .group = cmd::eyedropperTools};
constexpr tools::ToolId giving{.number = 119,
                               .distinct = 0xC8,
                               .command = cmd::paintBucketTool,
                               .group = cmd::eyedropperTools};

/// In pixels.
constexpr double nearness = 3;

/// What was taken last, in whichever drawing.
fills::FillPtr taken;

bool isOnOutline(const CZozivorView& view, const document::Node& object, Point place) {
  if (!object.path || !object.outline || object.outline->isNone()) return false;
  // The reach is 3 pixels, turned into drawing units, plus half the line's width on the page, so
  // that thin lines can be hit at any zoom. With a width of 10 units and pixels of 2 units, it is
  // 6 + 5 = 11 units.
  const double within = view.zoom().pixelsInDrawing(nearness) +
                        fills::widthOnPage(object.outline, object.transformation) / 2;
  return geometry::nearestPlace(document::pathOnPage(view.GetDocument()->version(), object), place,
                                within)
      .has_value();
}

/// Letters may have one of their own.
fills::FillPtr fillAt(const document::Node& object, Point place) {
  if (!document::isText(object) || !object.transformation.isInvertible()) return object.fill;
  const document::Details& text = *object.details;
  // The quads of the letters are in the text's own coordinates, so the place is taken back through
  // the transformation; hence the test above that this can be inverted.
  const RealPoint at = object.transformation.inverted().map(RealPoint(place));
  for (const text::AlikeLetters& letters :
       alikeLettersOf(*text.story, text.layout->shown(text.frame))) {
    if (!letters.format->fill) continue;
    for (const text::Quad& quad : text.layout->selection(letters.letters, text.frame)) {
      geometry::Path room;
      room.moveTo(rounded(quad[0]));
      for (const RealPoint& corner : quad) room.lineTo(rounded(corner));
      room.close();
      if (geometry::isInFill(room, at)) return letters.format->fill;
    }
  }
  return object.fill;
}

/// Of an outline its colour, of a picture that of the pixel. Null beside all objects.
fills::FillPtr paintAt(const CZozivorView& view, Point place) {
  const document::Node* object = tools::objectAt(view, place, nearness);
  if (!object) return nullptr;
  object = &seenAt(view.GetDocument()->version(), *object, place);
  // The order decides: near the edge of a picture, the colour of its outline wins over the pixel,
  // and a pixel wins over the fill.
  if (isOnOutline(view, *object, place))
    return std::make_shared<const fills::Fill>(object->outline->colour);
  const auto pixel = document::colourSeenAt(*object, place, swatches::conversion());
  return pixel ? std::make_shared<const fills::Fill>(*pixel)
               : fills::fillOnPage(fillAt(*object, place), object->transformation);
}

/// On an outline a plain colour goes to that; an outline that is not filled yet is meant by what it
/// surrounds.
Result paint(CZozivorView& view, Point place, const fills::FillPtr& fill) {
  // `fill` must not be null. click() sees to that, because takes() is true as long as nothing has
  // been taken.
  CZozivorDoc& document = *view.GetDocument();
  const document::Node* hit = tools::objectAt(view, place, nearness);
  if (hit) hit = &seenAt(document.version(), *hit, place);
  const auto* plain = fill->as<fills::Uniform>();
  // Settled while `hit` is still the object seen at this place; below, `hit` becomes its model,
  // whose path need not run through here.
  const bool isForOutline = hit && plain && isOnOutline(view, *hit, place);
  // The sides of a body have the look of what it was made from.
  if (hit) hit = document.version().find(modelOf(document.version(), hit->id));
  if (isForOutline) return LogOutline({document, {document.handle(*hit)}}, plain->colour);
  const document::Node* around = tools::outlineAround(view, place);
  // The outline around the place wins if nothing was hit or if what was hit lies behind it. With
  // neither, the result is empty and the document stays as it is.
  const document::Node* object =
      around && (!hit || document.version().isBehind(*hit, *around)) ? around : hit;
  return object ? LogLook({document, {document.handle(*object)}}, fills::alike(*fill)) : Result();
}

/// A spot of a colour beside the pointer.
class Sample : public Tarmis::CBaseTransientObject {
 public:
  void show(Point at, const colour::Colour& colour) {
    at_ = at;
    colour_ = colour;
    changed();
  }
  void Draw(Tarmis::IDrawingSurface& surface) override {
    surface.PushBrushStyle({tools::pixelOf(colour_)});
    surface.DrawRectangleOnPoint(at_, {14, 14});
    surface.PopBrushStyle();
  }

 private:
  Point at_;
  colour::Colour colour_;
};

/// One click takes a fill or a colour; from then on clicks give it to others. Shift does the other
/// of the two.
class EyedropperTool : public tools::DragTool {
 public:
  int GetStateNumber() const override { return taking.number; }
  GUID GetStateID() const override { return taking.state(); }
  bool IsBaseState() const override { return true; }
  UINT GetCommandID() const override { return gives_ ? cmd::paintBucketTool : cmd::eyedropperTool; }
  Cursor GetCursor(CZozivorView&) override { return cursor_; }

 protected:
  void start(CZozivorView& view, WPARAM command) override {
    // Starting with the bucket does not ensure giving: with nothing taken yet, the first click
    // still picks up.
    gives_ = command.number() == cmd::paintBucketTool;
    StatusSetHeldFill(taken);
    view.SetCursor(cursor_ = gives_ ? Cursor::bucket : Cursor::eyedropper);
  }
  void end(CZozivorView& view) override { hideHover(view); }
  void hideHover(CZozivorView& view) override {
    view.GetTransientObjectMgr().RemoveObject(sample_);
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    view.SetCursor(cursor_ = takes(at) ? Cursor::eyedropper : Cursor::bucket);
    StatusSetCategoryText(loadString(takes(at) ? texts::promptTakeFill : texts::promptGiveFill),
                          StatusPane::prompt);
    const fills::FillPtr fill = takes(at) ? paintAt(view, at.place) : taken;
    const auto* plain = fill ? fill->as<fills::Uniform>() : nullptr;
    if (!plain) return hideHover(view);
    // The offset is added in pixels before the conversion, so the spot keeps its distance at any
    // zoom: for a pointer at pixel (100, 100) it is at (118, 114).
    sample_.show(view.zoom().toDrawing(PixelPoint{at.pixel.x + 18, at.pixel.y + 14}),
                 plain->colour);
    view.GetTransientObjectMgr().AddObject(sample_);
  }

  void click(CZozivorView& view, const Pointer& at) override {
    if (!takes(at)) {
      playSoundOf("PaintBucketDrop");
      return tools::report(paint(view, at.place, taken));
    }
    // If nothing is found, the last fill and the mode stay. Otherwise the tool turns to giving,
    // and hover() runs at once so that cursor, prompt and spot fit before the pointer moves again.
    if (fills::FillPtr found = paintAt(view, at.place)) {
      playSoundOf("EyedropperPickup");
      taken = std::move(found);
      gives_ = true;
      StatusSetHeldFill(taken);
      hover(view, at);
    }
  }

  void drag(CZozivorView& view, const Pointer&, const Pointer& to) override { hover(view, to); }
  void release(CZozivorView& view, const Pointer&, const Pointer& to) override { click(view, to); }
  void cancel(CZozivorView&) override {}

 private:
  // Without Shift, gives_ false takes and gives_ true gives; with Shift it is the other way round.
  // An empty `taken` overrules both.
  bool takes(const Pointer& at) const { return gives_ == at.shift || !taken; }

  bool gives_ = false;
  Cursor cursor_ = Cursor::eyedropper;
  Sample sample_;
};

}  // namespace

void InitializeEyedropperTool() {
  for (const tools::ToolId& id : {taking, giving})
    registerTool(id, [] { return std::make_unique<EyedropperTool>(); });
}
