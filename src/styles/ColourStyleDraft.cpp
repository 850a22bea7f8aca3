#include "module/styles/ColourStyleDraft.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "colour/WClrPaletteMgr.h"
#include "document/DocumentData.h"
#include "panels/ColourNames.h"
#include "panels/Swatch.h"

using colour::Colour;
using colour::Model;

std::vector<Colour> shadesOf(const Colour& colour, const ShadeSeries& series,
                             const colour::Conversion& conversion) {
  std::vector<Colour> shades;
  const int darker = series.way == ShadeWay::lighter  ? 0
                     : series.way == ShadeWay::darker ? series.number
                                                      : series.number / 2;
  const double range = (100 - std::clamp(series.similarity, 0, 100)) / 100.0;
  const auto add = [&](bool isDarker, int i, int number) {
    const double part = range * i / (number + 1);
    if (colour.isSpot()) {
      const int end = isDarker ? 100 : 0;
      const int tint = int(std::lround(colour.tint() + (end - colour.tint()) * part));
      return shades.push_back(colour.withTint(tint));
    }
    const Colour hsb = conversion.convert(colour, Model::hsb);
    // White has no strength and all light; black has no light.
    const int strength = isDarker ? hsb[1] : 0;
    const int light = isDarker ? 0 : 255;
    shades.push_back(
        conversion.convert(hsb.with(1, int(std::lround(hsb[1] + (strength - hsb[1]) * part)))
                               .with(2, int(std::lround(hsb[2] + (light - hsb[2]) * part))),
                           colour.model()));
  };
  for (int i = darker; i > 0; --i) add(true, i, darker);
  for (int i = 1; i <= series.number - darker; ++i) add(false, i, series.number - darker);
  return shades;
}

ColourStyleDraft::ColourStyleDraft(const WVGDoc& document)
    : styles_(*document.version().data().colourStyles), conversion_(swatches::conversion()) {}

document::ColourStylesData ColourStyleDraft::take() const {
  return {std::make_shared<const styles::ColourStyles>(styles_)};
}

void ColourStyleDraft::nameAnew(ColourStyleId id) {
  const std::string name = panels::styleNameOf(*find(id), styles_.parentOf(id), styles_);
  styles_.rename(id, name, true);
}

bool ColourStyleDraft::hasTwin(ColourStyleId id) {
  const ColourStyle* const parent = styles_.parentOf(id);
  const ColourStyle* const twin = styles_.twinOf(*find(id), parent ? parent->id : 0, true, true);
  if (twin) twin_ = twin->id;
  return twin != nullptr;
}

ColourStyleId ColourStyleDraft::add(const Colour& colour, std::string name, ColourStyleId parent) {
  const bool isNamed = !name.empty();
  const ColourStyle made{
      .name = styles::styleName(name), .isNameGenerated = !isNamed, .colour = colour, .shades = {}};
  const ColourStyle* const twin = styles_.twinOf(made, parent, true, isNamed);
  if (twin) return twin_ = twin->id, 0;
  const ColourStyleId id = styles_.add(made, parent);
  if (id && !isNamed) nameAnew(id);
  return id;
}

ColourStyleId ColourStyleDraft::copy(const ColourStyle& style) {
  if (const ColourStyle* const twin = styles_.twinOf(style, 0, true, true))
    return twin_ = twin->id, 0;
  return styles_.add(style);
}

ColourStyleId ColourStyleDraft::duplicate(ColourStyle style) {
  style.id = 0;
  for (ColourStyle& shade : style.shades) shade.id = 0;
  const std::string name = style.name;
  for (int number = 2; styles_.isNameTaken(style.name); ++number)
    style.name = styles::styleName(name, " (" + std::to_string(number) + ")");
  return styles_.add(std::move(style));
}

void ColourStyleDraft::addShades(ColourStyleId parent, const std::vector<Colour>& colours) {
  for (const Colour& colour : colours) {
    if (colour != find(parent)->colour) add(colour, {}, parent);
  }
}

bool ColourStyleDraft::recolour(ColourStyleId id, const Colour& colour, const std::string& name) {
  if (!find(id)) return false;
  const styles::ColourStyles before = styles_;
  if (!styles_.recolour(id, colour, conversion_)) return false;
  if (!name.empty() && name != find(id)->name) {
    if (!rename(id, name)) return styles_ = before, false;
  } else if (find(id)->isNameGenerated) {
    nameAnew(id);
  }
  if (hasTwin(id)) return styles_ = before, false;
  for (const ColourStyle& shade : std::vector(find(id)->shades)) {
    if (shade.isNameGenerated) nameAnew(shade.id);
  }
  return true;
}

bool ColourStyleDraft::rename(ColourStyleId id, const std::string& name) {
  const ColourStyle* const style = find(id);
  if (!style) return false;
  const std::string wanted = styles::styleName(std::string(trimmed(name)));
  const std::string ofPalette = WClrPaletteMgr::Instance().GetColorName(style->colour);
  if (wanted == style->name) return true;
  const styles::ColourStyles before = styles_;
  if (wanted.empty() || wanted == ofPalette) {
    nameAnew(id);
  } else {
    styles_.rename(id, wanted, false);
  }
  if (hasTwin(id)) return styles_ = before, false;
  for (const ColourStyle& shade : std::vector(find(id)->shades)) {
    if (shade.isNameGenerated) nameAnew(shade.id);
  }
  return true;
}

bool ColourStyleDraft::move(ColourStyleId id, ColourStyleId parent, ColourStyleId before) {
  const ColourStyle* const moved = find(id);
  const ColourStyle* const target = parent ? find(parent) : nullptr;
  if (!moved || id == parent || (parent && !target)) return false;
  const styles::ColourStyles old = styles_;
  std::vector<ColourStyleId> all{id};
  if (parent) {
    for (const ColourStyle& shade : moved->shades) all.push_back(shade.id);
  }
  const Colour hue = target ? target->colour : Colour();
  // Its shades go first: a style that has some cannot become a shade.
  for (auto each = all.rbegin(); each != all.rend(); ++each) {
    if (parent && !hue.isSpot())
      styles_.recolour(*each, styles::shadeOf(hue, find(*each)->colour, conversion_), conversion_);
    if (!styles_.move(*each, parent, before)) return styles_ = old, false;
    if (find(*each)->isNameGenerated) nameAnew(*each);
    if (hasTwin(*each)) return styles_ = old, false;
    before = *each;
  }
  return true;
}

void ColourStyleDraft::sort(ColourStyleId parent, Before isBefore) {
  const ColourStyle* const style = parent ? find(parent) : nullptr;
  std::vector<ColourStyle> sorted =
      style ? style->shades : std::vector(styles_.all().begin(), styles_.all().end());
  std::ranges::stable_sort(sorted, isBefore);
  for (const ColourStyle& each : sorted) styles_.move(each.id, parent);
}
