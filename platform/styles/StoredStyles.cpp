/*
 * Turns a style list into bytes and back. Writing puts the styles in list order, each naming its
 * base, and then the lines and letters for new dimensions and callouts, all inside one outer
 * message. Reading goes in two steps: the styles are gathered first and the list is built from
 * them afterwards, because a base is stored as a name that may belong to a style further on. A
 * style without a stored base is a default one.
 */
#include <map>

#include "base/Strings.h"
#include "fills/Stored.h"
#include "fills/StoredParts.h"
#include "names/texts/styles.h"
#include "styles/StoredText.h"
#include "styles/WStyleList.h"

namespace {

// Numbers of the fields. One that was ever written keeps its meaning for good.
enum Field : std::uint32_t { kind = 1, name, base, hotKey, attributes };
/// Of the list.
enum Part : std::uint32_t {
  namedStyle = 1,
  dimensionLine,
  calloutLine,
  dimensionLetters,
  calloutLetters,
};

constexpr std::pair<Part, NoteLine> noteLines[] = {{dimensionLine, NoteLine::dimension},
                                                   {calloutLine, NoteLine::callout}};
constexpr std::pair<Part, NoteLine> noteLetters[] = {{dimensionLetters, NoteLine::dimension},
                                                     {calloutLetters, NoteLine::callout}};

struct Stored {
  WStyle::Parts parts;
  std::string base;
};

Stored readStyle(wire::Reader& in) {
  Stored stored;
  WStyle::Parts& parts = stored.parts;
  fills::readInside(in, [&](wire::Reader& field) {
    switch (field.field()) {
      case kind:
        parts.kind =
            fills::readEnumeration(field, styles::Kind::artisticText, styles::Kind::graphic);
        break;
      case name:
        parts.name = field.text();
        break;
      case base:
        stored.base = field.text();
        break;
      case hotKey:
        // 0 need not be accepted: a style without a hot key writes no such field, and parts.hotKey
        // starts as 0.
        parts.hotKey = char(field.integerBetween('0', '9'));
        break;
      case attributes:
        styles::read(field, parts.own, &parts.unknown);
        break;
    }
  });
  return stored;
}

}  // namespace

std::string toBytes(const WStyleList& list) {
  wire::Writer out;
  out.message(1, [&] {
    for (const WStylePtr& style : list.GetArrayOfNamedStyles()) {
      const WStyle::Parts& parts = style->parts();
      out.message(namedStyle, [&] {
        out.integer(kind, int(parts.kind));
        out.text(name, parts.name);
        // A default style has no base and writes none; by the missing field styleListFrom tells it
        // apart.
        if (style->base()) out.text(base, style->base()->GetName());
        if (parts.hotKey) out.integer(hotKey, parts.hotKey);
        styles::write(out, attributes, parts.own, parts.unknown);
      });
    }
    for (const auto& [part, line] : noteLines) {
      if (list.lineOfNew(line)) fills::write(out, part, *list.lineOfNew(line));
    }
    for (const auto& [part, line] : noteLetters) {
      if (list.lettersOfNew(line)) styles::write(out, part, *list.lettersOfNew(line));
    }
  });
  return out.take();
}

Outcome<WStyleList> styleListFrom(std::string_view bytes) {
  std::vector<Stored> stored;
  WStyleList list;
  wire::Reader in(bytes);
  if (in.next() && in.field() == 1) {
    fills::readInside(in, [&](wire::Reader& part) {
      if (part.field() == namedStyle) return stored.push_back(readStyle(part));
      for (const auto& [field, line] : noteLines) {
        if (part.field() != field) continue;
        fills::Outline outline;
        fills::read(part, outline);
        list.setLineOfNew(line, std::make_shared<const fills::Outline>(std::move(outline)));
      }
      for (const auto& [field, line] : noteLetters) {
        if (part.field() != field) continue;
        text::CharacterFormat letters;
        styles::read(part, letters);
        list.setLettersOfNew(line,
                             std::make_shared<const text::CharacterFormat>(std::move(letters)));
      }
    });
  }
  const Result damaged = Result::failure(texts::styleDamaged);
  // A list holds at least its default styles, so bytes without a single style count as damaged
  // too.
  if (!in.ok() || stored.empty()) return damaged;

  for (Stored& style : stored) {
    // Defaults are merged into those that the new list already has. The others start on the
    // default of their kind, which the empty base name stands for. They are copied, not moved, as
    // their names are needed again below.
    if (style.base.empty()) {
      list.AddAsDefault(std::move(style.parts));
    } else if (!list.add(style.parts, {})) {
      return damaged;
    }
  }
  // A style may stand before the one that it is based on.
  for (const Stored& style : stored) {
    // setBase also refuses a base of another kind and one that leads back to the style itself.
    if (!style.base.empty() && !list.setBase(style.parts.name, style.base)) return damaged;
  }
  return list;
}
