#include "fills/Fill.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "fills/DeliveredPens.h"
#include "fills/PrinterTextures.h"
#include "fills/TextureCatalogue.h"

namespace fills {
namespace {

template <class AnyFill, class Visit>
void visitColours(AnyFill& fill, Visit visit) {
  if (auto* uniform = fill.template as<Uniform>()) {
    visit(uniform->colour);
  } else if (auto* fountain = fill.template as<Fountain>()) {
    for (auto& stop : fountain->stops) visit(stop.colour);
  } else if (auto* pattern = fill.template as<DotPattern>()) {
    visit(pattern->foreground);
    visit(pattern->background);
  } else if (auto* hatch = fill.template as<Hatch>()) {
    for (auto& lines : hatch->lines) visit(lines.pen.colour);
    visit(hatch->background);
  } else if (auto* mesh = fill.template as<Mesh>()) {
    for (auto& node : mesh->nodes) visit(node.colour);
  }
}

}  // namespace

bool operator==(const ImagePattern& a, const ImagePattern& b) {
  return a.name == b.name && a.image == b.image && a.tiling == b.tiling;
}

bool operator==(const DrawingPattern::Shape& a, const DrawingPattern::Shape& b) {
  const auto isSame = [](const auto& x, const auto& y) { return x == y || (x && y && *x == *y); };
  return a.path == b.path && isSame(a.fill, b.fill) && isSame(a.outline, b.outline);
}

bool operator==(const DrawingPattern& a, const DrawingPattern& b) {
  return a.name == b.name && a.tiling == b.tiling &&
         (a.drawing == b.drawing || (a.drawing && b.drawing && *a.drawing == *b.drawing));
}

FillKind Fill::kind() const {
  constexpr FillKind kinds[] = {FillKind::none,           FillKind::uniform,
                                FillKind::fountain,       FillKind::printerTexture,
                                FillKind::dotPattern,     FillKind::imagePattern,
                                FillKind::drawingPattern, FillKind::texture,
                                FillKind::hatch,          FillKind::mesh};
  static_assert(std::size(kinds) == std::variant_size_v<decltype(content)>);
  return kinds[content.index()];
}

const Tiling* Fill::tiling() const {
  return std::visit(
      [](const auto& c) -> const Tiling* {
        if constexpr (requires { c.tiling; }) return &c.tiling;
        return nullptr;
      },
      content);
}

const Screen* Fill::screen() const {
  return std::visit(
      [](const auto& c) -> const Screen* {
        if constexpr (requires { c.screen; }) return &c.screen;
        return nullptr;
      },
      content);
}

Tiling* Fill::tiling() {
  return const_cast<Tiling*>(std::as_const(*this).tiling());
}
Screen* Fill::screen() {
  return const_cast<Screen*>(std::as_const(*this).screen());
}

std::vector<const colour::Colour*> Fill::colours() const {
  std::vector<const colour::Colour*> all;
  visitColours(*this, [&](const colour::Colour& c) { all.push_back(&c); });
  return all;
}

colour::Colour* Fill::colour(std::size_t slot) {
  colour::Colour* found = nullptr;
  visitColours(*this, [&](colour::Colour& c) {
    if (slot-- == 0) found = &c;
  });
  return found;
}

std::uint64_t Fill::styleOf(std::size_t slot) const {
  const auto place = std::ranges::find(styledColours, slot, &StyledColour::slot);
  return place == styledColours.end() ? 0 : place->style;
}

void Fill::setStyleOf(std::size_t slot, std::uint64_t style) {
  std::erase_if(styledColours, [&](const StyledColour& c) { return c.slot == slot; });
  if (style == 0) return;
  const auto place = std::ranges::lower_bound(styledColours, slot, {}, &StyledColour::slot);
  styledColours.insert(place, {static_cast<std::uint16_t>(slot), style});
}

Fill defaultFill(FillKind kind) {
  Fill fill;
  switch (kind) {
    case FillKind::none:
      break;
    case FillKind::uniform:
      return Fill(colour::Colour::black());
    case FillKind::fountain:
      fill.content = Fountain();
      break;
    case FillKind::printerTexture:
      fill.content = printerTextures().front();
      break;
    case FillKind::dotPattern: {
      DotPattern& pattern = fill.content.emplace<DotPattern>();
      pattern.dots = deliveredDotPatterns().front();
      pattern.tiling.width = pattern.tiling.height = 5 * unitsPerMillimetre;
      break;
    }
    case FillKind::imagePattern:
      fill.content = ImagePattern();
      break;
    case FillKind::drawingPattern:
      fill.content = DrawingPattern();
      break;
    case FillKind::texture:
      fill.content = textureCatalogue().front();
      break;
    case FillKind::hatch:
      fill.content = Hatch();
      break;
    case FillKind::mesh:
      fill.content = Mesh();
      break;
  }
  return fill;
}

}  // namespace fills
