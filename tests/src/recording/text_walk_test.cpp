// Whatever is written in a drawing, the macro writes it again.

#include "document/TUSR.h"
#include "document/TextEdges.h"
#include "document/TextFrames.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "module/docview/ObjectCommands.h"
#include "module/selection/text/TextAttributes.h"
#include "src/recording/Walker.h"
#include "text/Commands.h"
#include "tools/text/TextTargets.h"

namespace {

// Supplies a random walk with text editing steps: the switch in act turns a number into one action
// on the drawing, from creating, typing and styling text to linking frames, fitting to paths and
// deleting. Actions on letters go through change, which picks a text and a range in it, and look
// builds on change to apply attributes. Steps that need a certain kind of text ask textsWith first
// and return a failure when the drawing has none. The values come from the walker's random
// helpers, and the test at the end starts the walk for each seed.
class WrittenTexts : public Walker {
 protected:
  // Joins two independent picks, so the same piece can come twice; picks 0 and 4 give "Pump" with
  // a trailing space. The pieces cover quotes, a paragraph break, a lone space and a letter
  // outside the 16-bit range. The bounds 0 and 6 must follow the array when a piece is added.
  std::string words() {
    constexpr const char* all[] = {"Pump", "\"M8\" ", "ü", "two\rlines", " ", "_", "𝛼 = 3"};
    return std::string(all[any(0, 6)]) + all[any(0, 6)];
  }

  /// Some letters of a text are marked, and changed.
  Result change(const std::function<bool(TEXT& text)>& what) {
    document::Nodes texts;
    for (const document::Node* const each : there())
      if (isText(*each)) texts.push_back(drawing().handle(*each));
    if (texts.empty()) return Result::failure("");
    // Both numbers are drawn before the edit, while the story length is only known inside it, so
    // the range is fitted there.
    const int part = any(0, 100), length = any(0, 5);
    return LogTextEdit(texts[random() % texts.size()], [&](TEXT& text, document::Draft&) {
      // The + 1 lets the range begin behind the last letter and avoids a division by zero for an
      // empty story. With 9 letters, part 57 and length 5, begin is 57 % 10 = 7 and the end is cut
      // from 12 to 9.
      const int begin = part % (text.story()->length() + 1);
      text.Select({begin, std::min(begin + length, text.story()->length())});
      return what(text);
    });
  }
  Result look(text::Fields fields, const std::function<void(TXT_SetAttributes& look)>& set) {
    TXT_SetAttributes look;
    set(look);
    // Assigned after the callback, so the fields passed in decide what counts as set, whatever the
    // callback left there.
    look.set = fields;
    return change(
        [&](TEXT& text) { return text.ApplyAttributes(suitedTo(text.FirstFrame(), look)); });
  }

  // Keeps the order of there(), which matters because callers take the first one or two entries.
  document::Nodes textsWith(document::PathType kind) {
    document::Nodes texts;
    for (const document::Node* const each : there())
      if (isText(*each) && each->pathType == kind) texts.push_back(drawing().handle(*each));
    return texts;
  }
  FITTEXTDATA anyFit() {
    return {.orientation = FITTEXTDATA::Orientation(any(0, 3)),
            .offset = any(0, 5) * mm,
            .vertical = FITTEXTDATA::Vertical(any(0, 4)),
            .distance = any(0, 3) * mm,
            .placement = any(1, 3)};
  }

  Result act(int what) override {
    using text::Field;
    using text::Fields;
    WVGDoc& document = drawing();
    // Calls the setter once per type, so a setter that draws a random value may give every type a
    // different one.
    const auto forTypes = [](TXT_SetAttributes& look, const auto& set) {
      for (text::Type& type : look.character.types) set(type);
    };
    switch (what) {
      case 0:
        return LogObjectCreate({document, {createArtisticText(document, anyPlace(), words())}});
      case 1: {
        const Point at = anyPlace();
        // The second corner lies 60 mm along x and 30 mm lower in y than the first.
        const WNodeHandle frame =
            createFramedText(document, {at.x, at.y, at.x + 60 * mm, at.y - 30 * mm});
        return LogObjectCreate({document, {frame}});
      }
      case 2:
      case 3:
        return change([&](TEXT& text) { return text.ReplaceSelection(words()); });
      case 4:
        return look(Fields::ofAllScripts(Field::size), [&](TXT_SetAttributes& look) {
          forTypes(look, [&](text::Type& type) { type.size = text::fromPoints(any(6, 40)); });
        });
      case 5:
        return look(Fields::ofAllScripts(Field::weight) | Fields::ofAllScripts(Field::slant),
                    [&](TXT_SetAttributes& look) {
                      forTypes(look, [&](text::Type& type) {
                        type.style.weight = any(0, 1) ? 700 : 400;
                        // Slant follows the weight just drawn: 700 is italic, 400 is upright.
                        type.style.italic = type.style.weight == 700;
                      });
                    });
      case 6:
        return look({Field::fill}, [&](TXT_SetAttributes& look) {
          look.character.fill = std::make_shared<const fills::Fill>(anyColour());
        });
      case 7:
        return look({Field::alignment}, [&](TXT_SetAttributes& look) {
          look.paragraph.alignment = text::Alignment(any(0, 5));
        });
      case 8:
        // Both factors are drawn separately between 0.5 and 2.0, so the scaling is usually uneven.
        return any(0, 1) ? LogDistortMove(document, anyPlace())
                         : LogDistortMatrix(
                               document, Matrix::scaling(any(5, 20) / 10.0, any(5, 20) / 10.0, {}));
      case 9:
        return LogDistortRotate(document, any(1, 300) * angleUnitsPerDegree, anyPlace());
      case 10:
        return LogObjectDuplicate(document, anyPlace()).result();
      case 11:
        return LogLook(document, fills::alike(fills::Fill(anyColour())));
      case 12:
        return look({Field::bullet, Field::bulletIndent, Field::firstIndent, Field::leftIndent},
                    [&](TXT_SetAttributes& look) {
                      look.paragraph.bullet.isOn = any(0, 2) > 0;
                      look.paragraph.bullet.size = any(0, 1) * text::fromPoints(9);
                      look.paragraph.indents.bullet = any(0, 3) * mm;
                      // Comes last because it works on the bullet and indents set above; the first
                      // and left indents are among the fields but are not assigned here directly.
                      fitIndentsToBullet(look, any(0, 1));
                    });
      case 13:
        return look({Field::dropCap}, [&](TXT_SetAttributes& look) {
          look.paragraph.dropCap = {any(0, 2) > 0, any(0, 1) == 1, any(2, 5), any(0, 3) * mm};
        });
      case 14:
        return look({Field::tabs}, [&](TXT_SetAttributes& look) {
          // Counting down makes the positions ascend: from 3 the stops are at 10, 20 and 30 mm
          // with alignments 3, 2 and 1. From 0 the list stays empty, yet the field still counts as
          // set.
          for (int i = any(0, 3); i > 0; --i)
            look.paragraph.tabs.stops.push_back({(4 - i) * 10 * mm, text::TabAlignment(i)});
        });
      case 15:
        return LogTextEditColumns(
            document, Each<TXT_Columns>::alike({.columns = {{20 * mm, 5 * mm}, {20 * mm, 0}}}));
      case 16:
      case 17: {
        const auto texts = textsWith(any(0, 1) ? document::PathType::paragraphText
                                               : document::PathType::artisticText);
        const WNodeHandle shape = anyObject();
        if (texts.empty() || !tools::canCarryText(version().find(shape.GetStaticID())[0]))
          return Result::failure("");
        // Number 17 always fits to the path; 16 does so only when the shape cannot hold text.
        return what == 16 && canHoldText(shape) ? LogTextPlaceInsidePath(texts.front(), shape)
                                                : LogTextFitToPath(texts.front(), shape, anyFit());
      }
      case 18: {
        const auto frames = textsWith(document::PathType::paragraphText);
        // The size is tested first, since frames[0] may only be read when there is one.
        if (frames.size() < 2 || node(frames[0]).details->story->isEmpty())
          return Result::failure("");
        return LogTextLinkFrames(frames[0], frames[1]);
      }
      case 19:
        return LogTextSeparateFrames(document);
      case 20:
        return LogTextChangeCase(document, text::Case(any(0, 4)));
      case 21:
        return LogTextConvertToParagraph(document);
      case 22:
        return breakObjectsApart(document).result();
      case 23:
        return LogTextCombine(document).result();
      case 24:
        return LogTextRepel(document, Each<CTxtRepelInfo>::alike({text::Wrap(any(0, 6)), mm}));
      case 25: {
        const auto frames = textsWith(document::PathType::paragraphText);
        const Matrix scaling = Matrix::scaling(any(5, 20) / 10.0, any(5, 20) / 10.0, {});
        if (frames.empty()) return Result::failure("");
        // The frame is stretched through the draft by its ID, so the text argument goes unused.
        return LogTextEdit(frames.front(), [&](TEXT&, document::Draft& draft) {
          return stretchFrame(draft, frames.front().GetStaticID(), scaling);
        });
      }
      case 26:
        return look({Field::verticalAlignment}, [&](TXT_SetAttributes& look) {
          look.verticalAlignment = text::VerticalAlignment(any(0, 3));
        });
      case 27:
        return LogTextConvertToArtistic(document);
      case 28:
      case 29: {
        const auto texts = textsWith(any(0, 1) ? document::PathType::paragraphText
                                               : document::PathType::artisticText);
        if (texts.empty()) return Result::failure("");
        return LogTyping(texts.front(), [&](TEXT& text, document::Draft&) {
          // Replaces the whole text, where numbers 2 and 3 replace only the range that change
          // selected.
          text.SelectAll();
          return text.ReplaceSelection(words());
        });
      }
      case 30:
        return LogTextFitToFrame(document);
      // Takes every number without a case of its own, so a new case must be numbered from 31.
      default:
        return LogObjectDelete(document);
    }
  }
};

}  // namespace

TEST_P(WrittenTexts, ComeOutTheSameInAWalk) {
  walk(32, 30, true);
}

// The parameterised test above has no runs without this; it runs once for each value that seeds(4)
// yields.
INSTANTIATE_TEST_SUITE_P(Seeds, WrittenTexts, seeds(4));
