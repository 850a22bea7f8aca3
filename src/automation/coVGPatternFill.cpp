#include "module/automation/coVGPatternFill.h"

#include "module/automation/Bound.h"
#include "module/automation/coVGPatternCanvas.h"
#include "module/frame/TileSources.h"
#include "names/texts/macros.h"

using colour::Colour;
using fills::DotPattern;

coVGPatternFill::coVGPatternFill(FillSourcePtr source) : TiledFill(type(), std::move(source)) {}
coVGPatternFill::~coVGPatternFill() = default;

kvtPatternFillType coVGPatternFill::kind() const {
  const fills::FillPtr now = source()->fill();
  if (now->as<DotPattern>()) return kvtPatternFillType::twoColours;
  if (now->as<fills::ImagePattern>()) return kvtPatternFillType::bitmap;
  return kvtPatternFillType::drawing;
}
void coVGPatternFill::setKind(kvtPatternFillType kind) {
  needWithin("Type", int(kind), 0, int(kvtPatternFillType::bitmap));
  com::fail(E_NOTIMPL, texts::automationKeepsKind);
}

template <Colour DotPattern::*which>
ComPtr<coVGColor> coVGPatternFill::ink() const {
  as<DotPattern>();
  return colour(
      [](const fills::Fill& fill) {
        const DotPattern* const pattern = fill.as<DotPattern>();
        return pattern ? pattern->*which : Colour();
      },
      [](fills::Fill& fill, const Colour& colour) {
        if (!fill.as<DotPattern>()) failAsOther();
        fill.as<DotPattern>()->*which = colour;
      });
}
template <Colour DotPattern::*which>
void coVGPatternFill::setInk(ComPtr<coVGColor> colour) {
  DotPattern changed = as<DotPattern>();
  changed.*which = needColour(colour);
  set(std::move(changed));
}

ComPtr<coVGPatternCanvas> coVGPatternFill::canvas() const {
  as<DotPattern>();
  if (canvas_) return canvas_;
  // It lives as long as this object, and so must not hold it.
  const auto now = [source = source()] {
    source->owner().checkAlive();
    const fills::FillPtr fill = source->fill();
    const DotPattern* const pattern = fill->as<DotPattern>();
    if (!pattern) failAsOther();
    return pattern->dots;
  };
  const auto change = [source = source()](const DotPattern::Dots& dots) {
    fills::Fill changed = *source->fill();
    changed.as<DotPattern>()->dots = dots;
    source->set(std::move(changed));
  };
  const auto forEachPart = [source = source()](const std::function<void()>& call) {
    source->forEachPart(call);
  };
  return canvas_ = makeCom<coVGPatternCanvas>(coVGPatternCanvas::Pattern{now, change, forEachPart});
}
void coVGPatternFill::setCanvas(ComPtr<coVGPatternCanvas> canvas) {
  DotPattern changed = as<DotPattern>();
  if (!canvas) com::fail(E_FAIL, texts::automationBadCanvas);
  changed.dots = canvas->dots();
  set(std::move(changed));
}

std::string coVGPatternFill::fileName() const {
  const fills::FillPtr now = source()->fill();
  if (const auto* const image = now->as<fills::ImagePattern>()) return image->name;
  const auto* const drawing = now->as<fills::DrawingPattern>();
  return drawing ? drawing->name : std::string();
}

Outcome<fills::Fill> patternOfFile(const std::string& file, kvtPatternFillType kind,
                                   WVGDoc& document) {
  auto read = tileOfFile(file);
  if (!read) return read.result();
  // By which macros can load it again.
  read->name = file;
  const display::Look look = fillSubjectOf(document).look;
  if (kind != kvtPatternFillType::twoColours) {
    using panels::TileKind;
    return panels::patternOf(
        *read, look, kind == kvtPatternFillType::bitmap ? TileKind::picture : TileKind::drawing);
  }
  auto picture = panels::dotsOf(*read, look);
  if (!picture) return picture.result();
  fills::Fill pattern = defaultFill(fills::FillKind::dotPattern);
  pattern.as<DotPattern>()->dots = std::move(*picture);
  return pattern;
}

bool coVGPatternFill::load(const std::string& file) {
  if (!fill().tiling()) failAsOther();
  const auto loaded = patternOfFile(file, kind(), source()->owner().document());
  if (!loaded) return false;
  forEachPart([&] {
    const fills::Fill before = fill();
    if (before.kind() != loaded->kind()) failAsOther();
    fills::Fill changed = before;
    changed.content = loaded->content;
    if (auto* const dots = changed.as<DotPattern>()) {
      dots->foreground = before.as<DotPattern>()->foreground;
      dots->background = before.as<DotPattern>()->background;
    }
    *changed.tiling() = *before.tiling();
    source()->set(std::move(changed));
  });
  return true;
}

const com::Class& coVGPatternFill::type() {
  using F = coVGPatternFill;
  using com::property;
  constexpr auto front = &DotPattern::foreground, back = &DotPattern::background;
  static const com::Class type(
      "PatternFill", joined({tileRows(),
                             {
                                 property("Type", &F::kind, &F::setKind),
                                 property("ForegroundColor", &F::ink<front>, &F::setInk<front>),
                                 property("BackgroundColor", &F::ink<back>, &F::setInk<back>),
                                 property("Canvas", &F::canvas, &F::setCanvas),
                                 property("FileName", &F::fileName),
                                 com::method("Load", &F::load, "FileName"),
                             }}));
  return type;
}
