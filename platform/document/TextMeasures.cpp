/*
 * Converts the lengths in the look of a text between the text's own measures and those of the
 * page. The public functions take a look by value and pass it through changed() with a flag for
 * the direction; Measures derives three factors from the transformation of the text and scales
 * each length by the one that fits the way it is measured. The text itself is only read.
 */
#include "document/TextMeasures.h"

#include "document/TextFrames.h"
#include "text/Sizes.h"

namespace document {

namespace {

/// Letters are measured along their stems, everything else along the lines or across them. Where
/// words may be divided grows with them: nobody sees it as a length.
class Measures {
 public:
  // For a text with horizontal lines, stretched to twice its width and three times its height,
  // along_ is 2 and the other two are 3 towards the page; on the way back they are 1/2 and 1/3. In
  // vertical text along_ and across_ change places.
  Measures(const Node& text, bool toPage) : matrix_(text.transformation), toPage_(toPage) {
    const bool isVertical = text.details->story->isVertical();
    const auto scaleOf = [&](RealPoint way) {
      const double scale = length(matrix_.mapVector(way));
      // Put this way round, a scale of zero and one that is no number both give 1, so a flattened
      // text keeps its lengths and the way back does not divide by zero.
      return !(scale > 0) ? 1 : toPage ? scale : 1 / scale;
    };
    upwards_ = scaleOf({0, 1});
    along_ = isVertical ? upwards_ : scaleOf({1, 0});
    across_ = isVertical ? scaleOf({1, 0}) : upwards_;
  }

  void change(text::CharacterFormat& letters) const {
    for (text::Type& type : letters.types) type.size = sizeUnder(matrix_, type.size, toPage_);
  }

  void change(text::ParagraphFormat& format) const {
    text::Spacing& spacing = format.spacing;
    // In any other unit the three numbers are left as they are.
    if (spacing.unit == text::SpacingUnit::length) {
      for (std::int32_t* const distance : {&spacing.line, &spacing.before, &spacing.after})
        scale(*distance, across_);
    }
    text::Indents& indents = format.indents;
    for (std::int32_t* const distance :
         {&indents.bullet, &indents.right, &indents.first, &indents.left, &format.dropCap.distance})
      scale(*distance, along_);
    for (text::TabStop& stop : format.tabs.stops) scale(stop.position, along_);
    scale(format.bullet.size, upwards_);
    scale(format.bullet.shift, upwards_);
  }

  void change(text::Columns& columns) const {
    for (text::Columns::Column& column : columns.columns) {
      scale(column.width, along_);
      scale(column.gutter, along_);
    }
  }

  void change(TXT_Attributes& look) const {
    change(look.character);
    change(look.paragraph);
    change(look.columns);
  }

 private:
  static void scale(std::int32_t& length, double by) { length = toUnit(length * by); }

  // Refers into the node, so a Measures must not outlive it; changed() needs it for one statement
  // only.
  const Matrix& matrix_;
  const bool toPage_;
  double upwards_, along_, across_;
};

template <class Look>
Look changed(Look look, const Node& text, bool toPage) {
  Measures(text, toPage).change(look);
  return look;
}

TXT_Attributes changed(TXT_Attributes look, WNodeHandle text, bool toPage) {
  const Node* const node = findText(text);
  return node ? changed(std::move(look), *node, toPage) : look;
}

}  // namespace

TXT_Attributes measuredOnPage(TXT_Attributes own, const Node& text) {
  return changed(std::move(own), text, true);
}
text::ParagraphFormat measuredOnPage(text::ParagraphFormat own, const Node& text) {
  return changed(std::move(own), text, true);
}
text::Columns measuredOnPage(text::Columns own, const Node& text) {
  return changed(std::move(own), text, true);
}
TXT_Attributes measuredOnPage(TXT_Attributes own, WNodeHandle text) {
  return changed(std::move(own), text, true);
}

TXT_Attributes measuredInText(TXT_Attributes seen, const Node& text) {
  return changed(std::move(seen), text, false);
}
text::ParagraphFormat measuredInText(text::ParagraphFormat seen, const Node& text) {
  return changed(std::move(seen), text, false);
}
text::Columns measuredInText(text::Columns seen, const Node& text) {
  return changed(std::move(seen), text, false);
}
TXT_Attributes measuredInText(TXT_Attributes seen, WNodeHandle text) {
  return changed(std::move(seen), text, false);
}

}  // namespace document
