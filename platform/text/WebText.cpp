/*
 * Reduces text formatting to what web pages can show, for a single change and for a whole story.
 * Both share one list of fields and the same simplify steps: a change loses the fields outside the
 * list, a story has nearly all of them reset, and lines and alignments are brought to simpler
 * values.
 */
#include "text/WebText.h"

namespace {

using text::Alignment;
using text::Field;
using text::Fields;
using text::LineKind;

Fields webFields() {
  Fields fields{Field::language,   Field::fill,        Field::link,        Field::mergeField,
                Field::alignment,  Field::direction,   Field::spaceBefore, Field::spaceAfter,
                Field::leftIndent, Field::rightIndent, Field::firstIndent, Field::bulletIndent,
                Field::bullet,     Field::style};
  for (const Field field : {Field::family, Field::size, Field::weight, Field::slant,
                            Field::underline, Field::strikeout, Field::elevation}) {
    fields = fields | Fields::ofAllScripts(field);
  }
  return fields;
}

void simplify(LineKind& line) {
  if (line != LineKind::none) line = LineKind::thin;
}

void simplify(text::CharacterFormat& format) {
  for (text::Type& type : format.types) {
    simplify(type.underline);
    simplify(type.strikeout);
  }
}

void simplify(Alignment& alignment) {
  // None becomes left here too, so whatever must tell none from left has to run before.
  if (alignment != Alignment::centre && alignment != Alignment::right) alignment = Alignment::left;
}

}  // namespace

void keepWebAttributes(const TXT_SetAttributes& change, TXT_SetAttributes& webChange) {
  webChange = change;
  webChange.set = change.set & webFields();
  simplify(webChange.character);
  simplify(webChange.paragraph.alignment);
}

namespace text {

Edit forWeb(const Story& story) {
  const Range all{0, story.length()};
  // What web pages lack is put back to what it is when nobody asks for it.
  TXT_SetAttributes plain;
  // Columns and vertical alignment aren't web fields either, but the story keeps them.
  plain.set = Fields::all() - webFields() - Fields{Field::columns, Field::verticalAlignment};
  Edit edit = story.apply(all, plain);
  edit = edit.story->reformat(all, [](CharacterFormat& format) { simplify(format); });
  return edit.story->reformatParagraphs(all, [](ParagraphFormat& format) {
    // What runs to the left begins at the right.
    const bool isAtBeginning =
        format.alignment == Alignment::none || format.alignment >= Alignment::full;
    // Must come before simplify, which would make left of none and full: a right-to-left paragraph
    // set to full ends as right, a left-to-right one as left.
    if (format.isRightToLeft && isAtBeginning) format.alignment = Alignment::right;
    simplify(format.alignment);
  });
}

}  // namespace text
