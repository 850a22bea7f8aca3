/*
 * Keeps a tree of two levels, named colours and their shades, and hands changes of colour down to
 * the shades and to the fills and outlines that name a style by its identifier. Changing a style
 * touches no fill: follow() brings the new colour there afterwards, while letGo() cuts the links
 * whose colour has moved away from that of the style. Hue and darkness are measured through a
 * conversion that the caller provides. The tree can also be turned into bytes and back, and on the
 * way back each style passes through add().
 */
#include "styles/ColourStyles.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <set>
#include <utility>

#include "base/Strings.h"
#include "base/Text.h"
#include "fills/Stored.h"
#include "fills/StoredParts.h"
#include "names/texts/styles.h"
#include "styles/ColourUses.h"

namespace styles {
namespace {

using colour::Colour;
using colour::Model;

ColourStyleId newId() {
  // Seeded once per run. With 64 random bits, styles made in different documents hardly ever meet;
  // 0 is drawn again, since it stands for no style.
  static std::mt19937_64 random(std::random_device{}());
  ColourStyleId id = 0;
  while (id == 0) id = random();
  return id;
}

void write(wire::Writer& out, const ColourStyle& style) {
  out.fixed(1, style.id);
  out.text(2, style.name);
  out.integer(3, style.isNameGenerated);
  fills::write(out, 4, style.colour);
  for (const ColourStyle& shade : style.shades) out.message(5, [&] { write(out, shade); });
}

ColourStyle read(wire::Reader& in, bool isShade) {
  ColourStyle style;
  fills::readInside(in, [&](wire::Reader& field) {
    switch (field.field()) {
      case 1:
        style.id = field.fixed();
        break;
      case 2:
        style.name = field.text();
        break;
      case 3:
        style.isNameGenerated = field.integer() != 0;
        break;
      case 4:
        fills::read(field, style.colour);
        break;
      case 5:
        // Fails on a shade inside a shade, which also keeps the recursion at two levels whatever
        // the bytes say.
        if (isShade) return field.fail();
        style.shades.push_back(read(field, true));
        break;
    }
  });
  // Links name a style by its identifier and 0 means none, so a stored style without one counts as
  // damaged.
  if (style.id == 0) in.fail();
  return style;
}

/// Of white nothing, of black 255.
int darkness(const Colour& colour, const colour::Conversion& conversion) {
  return 255 - conversion.convert(colour, Model::grey)[0];
}

/// A tint keeps how strong it is; of mixed colours the darkest gets all of the ink.
Colour tintLike(const Colour& shade, const Colour& ink, int darkest,
                const colour::Conversion& conversion) {
  if (shade.isSpot()) return ink.withTint(shade.tint());
  // Darkest must be at least 1. With 200, a shade of darkness 60 gets a tint of 100 * 60 / 200 =
  // 30.
  return ink.withTint(int(std::lround(100.0 * darkness(shade, conversion) / darkest)));
}

}  // namespace

const ColourStyle* ColourStyles::find(ColourStyleId id) const {
  for (const ColourStyle& style : styles_) {
    if (style.id == id) return &style;
    for (const ColourStyle& shade : style.shades) {
      if (shade.id == id) return &shade;
    }
  }
  return nullptr;
}

const ColourStyle* ColourStyles::parentOf(ColourStyleId id) const {
  const auto parent = std::ranges::find_if(styles_, [&](const ColourStyle& style) {
    return std::ranges::find(style.shades, id, &ColourStyle::id) != style.shades.end();
  });
  return parent == styles_.end() ? nullptr : &*parent;
}

bool ColourStyles::isNameTaken(const std::string& name, ColourStyleId but) const {
  const auto has = [&](const ColourStyle& style) { return style.id != but && style.name == name; };
  return std::ranges::any_of(styles_, [&](const ColourStyle& style) {
    return has(style) || std::ranges::any_of(style.shades, has);
  });
}

// The styles among which one stands.
std::vector<ColourStyle>* ColourStyles::familyOf(ColourStyleId id) {
  // The cast only takes off the const that parentOf() put on; the styles belong to this object,
  // which is not const here.
  if (const ColourStyle* parent = parentOf(id)) return &const_cast<ColourStyle*>(parent)->shades;
  return find(id) ? &styles_ : nullptr;
}

const ColourStyle* ColourStyles::twinOf(const ColourStyle& style, ColourStyleId parent,
                                        bool sameColour, bool sameName) const {
  // A parent that is not found counts as none, and the search then goes through the styles at the
  // top.
  const ColourStyle* above = parent ? find(parent) : nullptr;
  const std::vector<ColourStyle>& family = above ? above->shades : styles_;
  const auto twin = std::ranges::find_if(family, [&](const ColourStyle& other) {
    return other.id != style.id && (!sameColour || other.colour == style.colour) &&
           (!sameName || other.name == style.name);
  });
  return twin == family.end() ? nullptr : &*twin;
}

ColourStyleId ColourStyles::add(ColourStyle style, ColourStyleId parent, ColourStyleId before) {
  std::vector<ColourStyle>* family = &styles_;
  if (parent) {
    // Looks only among the styles at the top, so a shade cannot become a parent; a style that
    // brings shades along cannot become a shade.
    const auto above = std::ranges::find(styles_, parent, &ColourStyle::id);
    if (above == styles_.end() || !style.shades.empty()) return 0;
    family = &above->shades;
  }
  const auto place = before ? std::ranges::find(*family, before, &ColourStyle::id) : family->end();
  if (before && place == family->end()) return 0;
  // A copy of a style that is there is another style.
  std::set<ColourStyleId> taken{0};
  // Taken starts with 0, so that a style without an identifier gets one, and it collects those of
  // this call, which find() cannot see before the insertion. If a style and its shade both come
  // with 7, the shade gets a new one.
  const auto name = [&](ColourStyle& each) {
    if (taken.contains(each.id) || find(each.id)) each.id = newId();
    taken.insert(each.id);
  };
  name(style);
  for (ColourStyle& shade : style.shades) name(shade);
  const ColourStyleId id = style.id;
  family->insert(place, std::move(style));
  return id;
}

bool ColourStyles::remove(ColourStyleId id) {
  std::vector<ColourStyle>* family = familyOf(id);
  return family && std::erase_if(*family, [&](const ColourStyle& s) { return s.id == id; }) > 0;
}

bool ColourStyles::move(ColourStyleId id, ColourStyleId parent, ColourStyleId before) {
  const ColourStyle* style = find(id);
  if (!style || id == before || id == parent) return false;
  // Works on a copy, as add() may refuse the parent or the neighbour and this tree must then stay
  // whole. The style is removed first so that its identifiers are free and add() keeps them;
  // otherwise links to it would break. The pointer to it stays good, as it points into the tree
  // that is not yet replaced.
  ColourStyles moved = *this;
  moved.remove(id);
  if (!moved.add(*style, parent, before)) return false;
  *this = std::move(moved);
  return true;
}

bool ColourStyles::rename(ColourStyleId id, std::string name, bool isGenerated) {
  auto* style = const_cast<ColourStyle*>(find(id));
  if (!style) return false;
  style->name = std::move(name);
  style->isNameGenerated = isGenerated;
  return true;
}

bool ColourStyles::recolour(ColourStyleId id, const Colour& colour,
                            const colour::Conversion& conversion) {
  auto* style = const_cast<ColourStyle*>(find(id));
  if (!style || colour.isNone()) return false;
  // The old colour is needed below as a measure. The new one is set already, so the early return
  // for greys changes the style and leaves its shades alone.
  const Colour before = std::exchange(style->colour, colour);
  // From grey to grey there is no hue that shades could follow.
  if (!before.isSpot() && !colour.isSpot() && isGrey(before, conversion) &&
      isGrey(colour, conversion)) {
    return true;
  }
  // The darkest of the old colour and all shades, which gets the full ink. At least 1, because a
  // family that is all white would otherwise divide by zero.
  int darkest = std::max(1, darkness(before, conversion));
  for (const ColourStyle& shade : style->shades)
    darkest = std::max(darkest, darkness(shade.colour, conversion));
  for (ColourStyle& shade : style->shades) {
    shade.colour = colour.isSpot() ? tintLike(shade.colour, colour, darkest, conversion)
                                   : shadeOf(colour, shade.colour, conversion);
  }
  return true;
}

std::string styleName(const std::string& name, const std::string& suffix) {
  const std::u32string letters = toUtf32(name);
  // The name is counted in letters, the suffix in bytes: with a suffix of 4 bytes, 27 letters of
  // the name remain. The suffix has to stay within 31 bytes, since the subtraction is unsigned.
  const std::size_t room = ColourStyle::longestName - suffix.size();
  return (letters.size() <= room ? name : toUtf8(letters.substr(0, room))) + suffix;
}

Colour shadeOf(const Colour& parent, const Colour& shade, const colour::Conversion& conversion) {
  // No family to measure by here, so black counts as full ink: a shade of darkness 51 gets a tint
  // of 100 * 51 / 255 = 20.
  if (parent.isSpot()) return tintLike(shade, parent, 255, conversion);
  const Colour from = conversion.convert(parent, Model::hsb);
  const Colour own = conversion.convert(shade, Model::hsb);
  // A grey has no hue to give.
  const Colour turned =
      isGrey(parent, conversion) ? conversion.convert(shade, Model::grey) : own.with(0, from[0]);
  // Spot colours have no shades but their tints; what was one becomes a mixed colour.
  return conversion.convert(turned, shade.isSpot() ? parent.model() : shade.model());
}

bool follow(fills::Fill& fill, const ColourStyles& styles) {
  bool isChanged = false;
  // Walks a copy of the links, because setStyleOf() works on those of the fill meanwhile.
  for (const fills::StyledColour link : std::vector(fill.styledColours)) {
    const ColourStyle* style = styles.find(link.style);
    colour::Colour* colour = fill.colour(link.slot);
    // A link is also dropped when the fill has no colour in that slot, not just when the style is
    // gone.
    if (!style || !colour) {
      fill.setStyleOf(link.slot, 0);
      isChanged = true;
    } else if (*colour != style->colour) {
      *colour = style->colour;
      isChanged = true;
    }
  }
  return isChanged;
}

bool follow(fills::Outline& outline, const ColourStyles& styles) {
  if (outline.colourStyle == 0) return false;
  const ColourStyle* style = styles.find(outline.colourStyle);
  if (style && outline.colour == style->colour) return false;
  if (style) {
    outline.colour = style->colour;
  } else {
    outline.colourStyle = 0;
  }
  return true;
}

void letGo(fills::Fill& fill, const ColourStyles& styles) {
  const auto colours = std::as_const(fill).colours();
  std::erase_if(fill.styledColours, [&](const fills::StyledColour& link) {
    const ColourStyle* const style = styles.find(link.style);
    // The slot is compared with the number of colours before it serves as an index; a link beyond
    // them is dropped.
    return !style || link.slot >= colours.size() || *colours[link.slot] != style->colour;
  });
}

void letGo(fills::Outline& outline, const ColourStyles& styles) {
  // An outline without a style looks for 0, which add() gives to no style, and so keeps 0.
  const ColourStyle* const style = styles.find(outline.colourStyle);
  if (!style || style->colour != outline.colour) outline.colourStyle = 0;
}

std::string toBytes(const ColourStyles& styles) {
  wire::Writer out;
  out.message(1, [&] {
    for (const ColourStyle& style : styles.all()) out.message(1, [&] { write(out, style); });
  });
  return out.take();
}

Outcome<ColourStyles> colourStylesFrom(std::string_view bytes) {
  ColourStyles styles;
  wire::Reader in(bytes);
  if (in.next() && in.field() == 1) {
    fills::readInside(in, [&](wire::Reader& field) {
      // Through add(), so that an identifier that occurs twice in the bytes is replaced the second
      // time.
      if (field.field() == 1) styles.add(read(field, false));
    });
  }
  if (in.field() != 1 || !in.ok()) return Result::failure(texts::styleDamaged);
  return styles;
}

}  // namespace styles
