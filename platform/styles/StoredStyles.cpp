#include <map>

#include "base/Strings.h"
#include "fills/StoredParts.h"
#include "names/texts/styles.h"
#include "styles/StoredText.h"
#include "styles/WStyleList.h"

namespace {

// Numbers of the fields. One that was ever written keeps its meaning for good.
enum Field : std::uint32_t { kind = 1, name, base, hotKey, attributes };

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
      out.message(1, [&] {
        out.integer(kind, int(parts.kind));
        out.text(name, parts.name);
        if (style->base()) out.text(base, style->base()->GetName());
        if (parts.hotKey) out.integer(hotKey, parts.hotKey);
        styles::write(out, attributes, parts.own, parts.unknown);
      });
    }
  });
  return out.take();
}

Outcome<WStyleList> styleListFrom(std::string_view bytes) {
  std::vector<Stored> stored;
  wire::Reader in(bytes);
  if (in.next() && in.field() == 1) {
    fills::readInside(in, [&](wire::Reader& style) {
      if (style.field() == 1) stored.push_back(readStyle(style));
    });
  }
  const Result damaged = Result::failure(loadString(texts::styleDamaged));
  if (!in.ok() || stored.empty()) return damaged;

  WStyleList list;
  for (Stored& style : stored) {
    if (style.base.empty()) {
      list.AddAsDefault(std::move(style.parts));
    } else if (!list.add(style.parts, {})) {
      return damaged;
    }
  }
  // A style may stand before the one that it is based on.
  for (const Stored& style : stored) {
    if (!style.base.empty() && !list.setBase(style.parts.name, style.base)) return damaged;
  }
  return list;
}
