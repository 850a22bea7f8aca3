// Whatever is written in a drawing, the macro writes it again.

#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "document/operations/text/TextLog.h"
#include "src/recording/Walker.h"

namespace {

class WrittenTexts : public Walker {
 protected:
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
    const int part = any(0, 100), length = any(0, 5);
    return LogTextEdit(texts[random() % texts.size()], [&](TEXT& text, document::Draft&) {
      const int begin = part % (text.story()->length() + 1);
      text.Select({begin, std::min(begin + length, text.story()->length())});
      return what(text);
    });
  }
  Result look(text::Fields fields, const std::function<void(TXT_SetAttributes& look)>& set) {
    TXT_SetAttributes look;
    set(look);
    look.set = fields;
    return change([&](TEXT& text) { return text.ApplyAttributes(look); });
  }

  Result act(int what) override {
    using text::Field;
    using text::Fields;
    WVGDoc& document = drawing();
    const auto forTypes = [](TXT_SetAttributes& look, const auto& set) {
      for (text::Type& type : look.character.types) set(type);
    };
    switch (what) {
      case 0:
        return LogObjectCreate({document, {createArtisticText(document, anyPlace(), words())}});
      case 1: {
        const Point at = anyPlace();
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
        return LogDistortMove(document, anyPlace());
      case 9:
        return LogDistortRotate(document, any(1, 300) * angleUnitsPerDegree, anyPlace());
      case 10:
        return LogObjectDuplicate(document, anyPlace()).result();
      case 11:
        return LogLook(document, fills::alike(fills::Fill(anyColour())));
      default:
        return LogObjectDelete(document);
    }
  }
};

}  // namespace

TEST_P(WrittenTexts, ComeOutTheSameInAWalk) {
  walk(13, 30);
}

INSTANTIATE_TEST_SUITE_P(Seeds, WrittenTexts, seeds(4));
