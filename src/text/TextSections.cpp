// What the properties show and change of texts, and how text flows around an object.

#include "base/Strings.h"
#include "document/operations/text/TextLog.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyPages.h"
#include "module/text/TextCommands.h"
#include "module/text/TextValues.h"
#include "module/text/TextWrap.h"
#include "names/commands.h"
#include "names/texts/dockers.h"
#include "names/texts/status.h"
#include "names/texts/text.h"
#include "tools/base/Creation.h"

namespace {

using document::PathType;
using framework::Choice;

// Registers the property pages for letters, frames, text on a path and the flow of text around an
// object. Each page has a test that decides from the selection whether it suits, and rows that
// mostly name commands. The page for text wrap makes its own fields instead: they read through
// shownWrap whenever they are asked and write through changeWrap, so they hold no value
// themselves. The page for letters wants a selection that is text as a whole, not just one with
// some text in it.
bool areTexts(const WSelectionInfo& info) {
  const selection::Facts& facts = info.facts();
  return info.HasSelection() && info.HasArtisticOrParagraphText() &&
         (facts.kind == selection::Kind::text || facts.kindOfAll == selection::Kind::text);
}

// Empty both without a document and without a wrap, which the fields treat alike.
std::optional<CTxtRepelInfo> shownWrap() {
  const WVGDoc* const document = GetActiveVGDoc();
  return document ? wrapOfSelection(*document) : std::nullopt;
}

// Does nothing while there is no idle document to change.
void changeWrap(const Each<CTxtRepelInfo>& each) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (document) tools::report(LogTextRepel(*document, each));
}

// Place 0 stands for no wrap, and place n for the way numbered n - 1. The names from
// waysOfTextWrap must therefore come in the order of text::Wrap.
std::vector<framework::Field> kindOfWrap() {
  const auto choices = [] {
    std::vector<Choice> all{{loadString(texts::textWrapNone), ""}};
    for (const TextId way : waysOfTextWrap()) all.push_back({loadString(way), ""});
    return all;
  };
  return {framework::ChoiceField{{},
                                 120,
                                 choices,
                                 [choices] {
                                   const auto now = shownWrap();
                                   // A style of 2 is shown as place 3; no wrap gives 0.
                                   return choices()[now ? std::size_t(now->style) + 1 : 0];
                                 },
                                 [](std::size_t place) {
                                   using Wrap = Each<CTxtRepelInfo>;
                                   if (place == 0) return changeWrap(Wrap::gone());
                                   const auto edit = [](CTxtRepelInfo& own, text::Wrap way) {
                                     own.style = way;
                                   };
                                   // Only the style is edited, so each object keeps its own
                                   // distance, and orNew supplies the default values for one that
                                   // has no wrap yet. Place 3 becomes style 2.
                                   changeWrap(Wrap(edit, text::Wrap(place - 1)).orNew({}));
                                 }}};
}

std::vector<framework::Field> distanceOfWrap() {
  constexpr double greatest = document::greatestWrapOffset;
  return {framework::NumberField{
      {},
      84,
      [] {
        return text_values::lengthFormat({-greatest, greatest});
      },
      []() -> std::optional<double> {
        const auto now = shownWrap();
        // The way may still wait to be applied, and comes first then.
        const bool mayCome = !g_pVGApp->GetAppPrefs().GetAutoApplyObjProp();
        // With changes applied at once, an object without wrap has no distance to show. Otherwise
        // the box shows the default one, so that a distance can be entered together with a way
        // that is still waiting.
        if (!now && !mayCome) return std::nullopt;
        return now.value_or(CTxtRepelInfo()).offset;
      },
      [](double value) {
        const auto edit = [](CTxtRepelInfo& own, std::int32_t offset) { own.offset = offset; };
        // Writes the offset alone, so that objects with different ways keep them.
        changeWrap(Each<CTxtRepelInfo>(edit, toUnit(value)));
      }}};
}

}  // namespace

void registerTextSections() {
  // Numbers the three text pages in a row, so a page put in between moves those after it. The page
  // for wrap has a number of its own.
  int place = propertiesOf::text;
  registerPropertyPage(
      {.number = place++,
       .caption = texts::barText,
       .suits = &areTexts,
       .rows = {
           {cmd::font},
           {cmd::fontSize},
           {cmd::fontStyle},
           {cmd::bold, texts::lookOfLetters, {cmd::italic, cmd::underline, cmd::strikethrough}},
           {cmd::superscript, texts::heightOfLetters, {cmd::subscript}},
           {cmd::alignTextLeft,
            texts::alignmentOfText,
            {cmd::centreText, cmd::alignTextRight, cmd::justifyText, cmd::justifyAllLines}},
           {cmd::lineSpacing},
           {cmd::paragraphSpacing},
           {cmd::characterSpacing},
           {cmd::wordSpacing},
           {cmd::textFormat, texts::moreSettings}}});
  registerPropertyPage(
      {.number = place++,
       .caption = texts::frameOfText,
       .suits =
           [](const WSelectionInfo& info) {
             // HasSelection comes first, so that an empty selection never gets this page.
             return info.HasSelection() && info.facts().areAll(PathType::paragraphText);
           },
       .rows = {{cmd::textAtTopOfFrame,
                 texts::placeInFrame,
                 {cmd::textInMiddleOfFrame, cmd::textAtBottomOfFrame, cmd::fillHeightOfFrame}},
                {cmd::bulletedList,
                 texts::paragraphsOfText,
                 {cmd::dropCap, cmd::decreaseIndent, cmd::increaseIndent}}}});
  registerPropertyPage({.number = place++,
                        .caption = texts::textOnCurve,
                        .suits = [](const WSelectionInfo& info) { return info.HasFittedText(); },
                        .rows = {{cmd::sideOfPath},
                                 {cmd::positionAlongPath},
                                 {cmd::letterDirectionOnPath},
                                 {cmd::distanceFromPath},
                                 {cmd::offsetAlongPath},
                                 {cmd::textOnOtherSideOfPath, texts::moreSettings}}});
  registerPropertyPage({.number = propertiesOf::textWrap,
                        .caption = texts::textWrapTitle,
                        .suits =
                            [](const WSelectionInfo& info) {
                              const document::Node* const only = info.single();
                              // The pointer has to be tested before the type is read, as it is
                              // null where there is no single object.
                              return only && info.HasSelection() &&
                                     only->pathType != PathType::guideline;
                            },
                        .rows = {{.label = texts::kindOfValue, .fields = &kindOfWrap},
                                 {.label = texts::distanceOfWrap, .fields = &distanceOfWrap}}});
}
