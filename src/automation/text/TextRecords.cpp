/*
 * Lets scripts gather text attributes in one object and read or change them through COM
 * properties. A record bound by belongTo() finds its range anew through home_ and works directly
 * on that text; an unbound one keeps its values in own_, whose set bits tell which of them count.
 * attributes() serves both cases, and giveTo() passes its result on to a range. Each constructor
 * names the attributes that its record may carry, while type() ties them to numbered properties.
 */
#include "module/automation/text/TextRecords.h"

#include "module/automation/coVGPeer.h"

using text::Fields;

namespace {

/// All that the listed attributes set.
template <class... Attribute>
Fields all(const Attribute&... attributes) {
  // The fold has no value for an empty list, so at least one attribute must be given.
  return (attributes.fields | ...);
}

}  // namespace

com::Units TextRecord::units() const {
  if (home_) return home_()->units();
  // Lengths count as in the drawing that the user works in.
  const auto document = coVGPeer::instance()->activeDocument();
  // With no document open, a length of 1 is one inch in both directions.
  return document ? document->units() : com::Units{{unitsPerInch, unitsPerInch}, {}};
}
std::shared_ptr<com::Steps> TextRecord::steps() const {
  return home_ ? home_()->steps() : nullptr;
}

TXT_SetAttributes TextRecord::attributes() const {
  TXT_SetAttributes look = home_ ? home_()->attributes() : own_;
  // The text behind home_ may report more than this kind of record covers. The mask keeps such
  // extras from reaching another text through giveTo().
  look.set = look.set & fields_;
  return look;
}

void TextRecord::giveTo(const coVGTextRange& range) const {
  using enum text::Field;
  TXT_SetAttributes look = attributes();
  const Fields distances{lineSpacing, spaceBefore, spaceAfter};
  // Spacing numbers mean nothing without their unit. If the record has numbers but no unit set, it
  // takes the unit of the range, unless one of the two is length; then its own unit stays. Either
  // way the unit is marked as set, so that apply() receives it along with the numbers.
  if (!look.has(spacingUnit) && !(look.set & distances).isEmpty()) {
    // Per cent of whatever the text counts in.
    text::SpacingUnit& unit = look.paragraph.spacing.unit;
    const text::SpacingUnit usual = range.attributes().paragraph.spacing.unit;
    if (unit != text::SpacingUnit::length && usual != text::SpacingUnit::length) unit = usual;
    look.set.add(spacingUnit);
  }
  range.apply(look);
}

StructFontProperties::StructFontProperties()
    : TextRecord(type(), all(look::font, look::style, look::size, look::underline, look::overline,
                             look::strikeout, look::effect, look::script, look::kerning)) {}
const com::Class& StructFontProperties::type() {
  using F = StructFontProperties;
  // Built on the first call and shared from then on. The last two properties only hold objects for
  // the macro: keep() ignores null, so a filled place can be replaced but not emptied.
  static const com::Class type(
      "StructFontProperties",
      {field<look::font>("Property1"), field<look::style>("Property2"),
       field<look::size>("Property3"), field<look::underline>("Property4"),
       field<look::overline>("Property5"), field<look::strikeout>("Property6"),
       field<look::effect>("Property7"), field<look::script>("Property8"),
       field<look::kerning>("Property9"), com::property("Property10", &F::kept<0>, &F::keep<0>),
       com::property("Property11", &F::kept<1>, &F::keep<1>)});
  return type;
}

StructAlignProperties::StructAlignProperties()
    : TextRecord(type(), all(look::alignment, look::firstLineIndent, look::leftIndent,
                             look::rightIndent, look::largestWordSpacing, look::smallestWordSpacing,
                             look::largestCharacterSpacing, look::shiftAcross, look::shiftUp,
                             look::angle)) {}
const com::Class& StructAlignProperties::type() {
  static const com::Class type(
      "StructAlignProperties",
      {field<look::alignment>("Property1"), field<look::firstLineIndent>("Property2"),
       field<look::leftIndent>("Property3"), field<look::rightIndent>("Property4"),
       field<look::largestWordSpacing>("Property5"), field<look::smallestWordSpacing>("Property6"),
       field<look::largestCharacterSpacing>("Property7"), field<look::shiftAcross>("Property8"),
       field<look::shiftUp>("Property9"), field<look::angle>("Property10")});
  return type;
}

StructSpaceProperties::StructSpaceProperties()
    : TextRecord(type(), all(look::characterSpacing, look::wordSpacing, look::lineSpacing,
                             look::lineSpacingType, look::spaceBefore, look::spaceAfter)) {}
/// The numbers stay, whichever is set first: a record that no text has knows no letters.
void StructSpaceProperties::setLineSpacingType(int type) {
  if (isOfText()) return put<look::lineSpacingType>(type);
  // Read before the type changes, because the same three numbers are put back under the new type.
  const float line = get<look::lineSpacing>(), before = get<look::spaceBefore>(),
              after = get<look::spaceAfter>();
  const int mixed = look::lineSpacingType.mixed;
  // put() does not store the mixed value, it only takes the type out of the set. So for a mixture
  // type 0 goes in first, the numbers follow, and the last step unsets the type again.
  put<look::lineSpacingType>(type == mixed ? 0 : type);
  put<look::lineSpacing>(line);
  put<look::spaceBefore>(before);
  put<look::spaceAfter>(after);
  if (type == mixed) put<look::lineSpacingType>(mixed);
}
const com::Class& StructSpaceProperties::type() {
  using S = StructSpaceProperties;
  static const com::Class type(
      "StructSpaceProperties",
      {field<look::characterSpacing>("Property1"), field<look::wordSpacing>("Property2"),
       field<look::lineSpacing>("Property3"),
       com::property("Property4", &S::get<look::lineSpacingType>, &S::setLineSpacingType),
       field<look::spaceBefore>("Property5"), field<look::spaceAfter>("Property6")});
  return type;
}

StructHyphenationSettings::StructHyphenationSettings() : TextRecord(type(), all(look::hyphenates)) {
  // Marks the record's fields as set from the start. From then on put() no longer skips a value
  // merely because it equals the one that stands for a mixture.
  setAll();
}
const com::Class& StructHyphenationSettings::type() {
  static const com::Class type(
      "StructHyphenationSettings",
      {field<look::hyphenates>("Setting1"), field<look::breaksCapitalised>("Setting2"),
       field<look::hyphenationZone>("Setting3"), field<look::shortestWord>("Setting4"),
       field<look::lettersBefore>("Setting5"), field<look::lettersAfter>("Setting6")});
  return type;
}
