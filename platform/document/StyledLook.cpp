#include "document/StyledLook.h"

#include "document/DocumentData.h"
#include "document/TextFrames.h"
#include "document/TextMeasures.h"
#include "document/operations/Properties.h"
#include "fills/Relaying.h"
#include "styles/WStyleList.h"
#include "text/EachField.h"

namespace document {

namespace {

using text::Field;
using text::Fields;

/// What belongs to single words, as their language does, to frames and to whole stories is no
/// matter of style.
Fields ofStyles(const Node& object) {
  if (!isText(object)) return showsOutline(object) ? Fields{Field::fill, Field::outline} : Fields();
  Fields fields = (Fields::ofCharacters() | Fields::ofParagraphs()) -
                  Fields{Field::link, Field::mergeField, Field::style, Field::language};
  if (object.pathType == PathType::artisticText) {
    fields = fields - Fields{Field::bullet,      Field::dropCap,     Field::hyphenation,
                             Field::leftIndent,  Field::firstIndent, Field::rightIndent,
                             Field::bulletIndent};
  }
  return fields;
}

}  // namespace

styles::Kind styleKindOf(const Node& object) {
  switch (object.pathType) {
    case PathType::artisticText:
      return styles::Kind::artisticText;
    case PathType::paragraphText:
      return styles::Kind::paragraphText;
    default:
      return styles::Kind::graphic;
  }
}

WStylePtr styleOf(const Version& version, const Node& object) {
  if (isText(object)) return styleOf(version, object, lookOf(object));
  const WStyleList& all = *version.data().styles;
  const WStylePtr style = object.details ? all.GetStyle(object.details->style) : nullptr;
  const bool fits = style && style->kind() == styles::Kind::graphic;
  return fits ? style : all.defaultOf(styles::Kind::graphic);
}

WStylePtr styleOf(const Version& version, const Node& text, const TXT_Attributes& look) {
  const WStyleList& all = *version.data().styles;
  const WStylePtr style = look.has(Field::style) ? all.GetStyle(look.paragraph.style) : nullptr;
  return style && style->kind() == styleKindOf(text) ? style : all.defaultOf(styleKindOf(text));
}

TXT_Attributes lookFrom(TXT_Attributes look, const Node& object) {
  look.set = look.set & ofStyles(object);
  if (isText(object)) look = measuredInText(std::move(look), object);
  return look;
}

TXT_Attributes lookFrom(const WStyle& style, const Node& object) {
  TXT_Attributes look = lookFrom(style.GetProperties(), object);
  if (isText(object) && style.kind() == styleKindOf(object)) {
    look.paragraph.style = style.GetName();
    look.set.add(Field::style);
  }
  return look;
}

TXT_Attributes lookGrownFrom(const WStyle& style, const Node& text) {
  TXT_Attributes look = lookFrom(style, text);
  std::string name = std::move(look.paragraph.style);
  look.paragraph = style.GetProperties().paragraph;
  look.paragraph.style = std::move(name);
  return look;
}

TXT_Attributes lookOf(const Node& object) {
  if (isText(object)) return lookOf(object, rangeOfFrame(object));
  TXT_Attributes look;
  look.character.fill = object.fill;
  look.character.outline = object.outline;
  look.set = {Field::fill, Field::outline};
  return look;
}

TXT_Attributes lookOf(const Node& text, text::Range letters) {
  TXT_Attributes look = text.details->story->attributes(letters);
  // Letters without a colour of their own show the object's.
  if (!look.character.fill) look.character.fill = text.fill;
  if (!look.character.outline) look.character.outline = text.outline;
  return look;
}

TXT_Attributes styleFrom(const Node& object) {
  return styleFrom(object, lookOf(object));
}

TXT_Attributes styleFrom(const Node& text, TXT_Attributes look) {
  look.character.fill = WFillHandle(look.character.fill).GetRefCountFill();
  look.character.outline = WOutlineHandle(look.character.outline).GetRefCountOutline();
  look.set = look.set & ofStyles(text);
  if (isText(text)) {
    look = measuredOnPage(std::move(look), text);
  } else {
    look.character.outline = fills::penOnPage(look.character.outline, text.transformation);
  }
  return look;
}

fills::OutlinePtr penFor(const Node& object, const fills::OutlinePtr& ofStyle) {
  if (!ofStyle || !ofStyle->scalesWithObject || object.transformation.isTranslation())
    return ofStyle;
  return std::make_shared<const fills::Outline>(
      fills::penInObject(*ofStyle, object.transformation));
}

bool hasPen(const Node& object, const fills::OutlinePtr& ofStyle) {
  const WOutlineHandle own(object.outline);
  return own == WOutlineHandle(ofStyle) || own == WOutlineHandle(penFor(object, ofStyle));
}

bool departsFrom(const WStyle& style, const Node& object, const TXT_Attributes& look) {
  const TXT_Attributes meant = lookFrom(style, object);
  const Fields compared = meant.set - Fields{Field::style, Field::fill, Field::outline};
  if (!(compared - look.set).isEmpty()) return true;
  const auto has = [&](Field field, const auto& present, const auto& wanted) {
    return !meant.has(field) || (look.has(field) && present == wanted);
  };
  const bool hasOutline =
      isText(object)
          ? has(Field::outline, WOutlineHandle(look.character.outline), style.outline())
          : !meant.has(Field::outline) || hasPen(object, style.outline().GetRefCountOutline());
  bool departs = !has(Field::fill, WFillHandle(look.character.fill), style.fill()) || !hasOutline;
  const TXT_Attributes grown = isText(object) ? lookGrownFrom(style, object) : meant;
  text::eachField([&](Field field, auto access) {
    if (compared.has(field)) {
      departs = departs || !(text::looksSame(field, access(look), access(meant)) ||
                             text::looksSame(field, access(look), access(grown)));
    }
  });
  return departs;
}

}  // namespace document
