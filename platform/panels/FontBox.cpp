/*
 * Describes a box for choosing fonts and collects the font names that a document uses. The list
 * has the document's fonts first, then the installed families, then an entry for options if the
 * owner has any. Each callback keeps its own copy of the owner and builds the list when it is
 * called, so nothing is cached between showing and choosing. Picked and typed names both end in
 * setFamily.
 */
#include "panels/FontBox.h"

#include "application/text/TextPreferences.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "fonts/Library.h"
#include "names/texts/text.h"
#include "panels/FontSample.h"
#include "text/Survey.h"

namespace panels {

namespace {

using framework::Choice;

constexpr int boxWidth = 150;

std::vector<Choice> fontsFor(const FontBoxOwner& owner) {
  const fonts::Library& library = fonts::Library::installed();
  std::vector<Choice> choices;
  for (const std::string& name : owner.documentFonts()) {
    // A font that the document uses but that is not installed stays in the list, with a warning as
    // its icon.
    choices.push_back({name, library.family(name) ? "draw-text" : "dialog-warning"});
  }
  for (fonts::Family& family : library.families()) choices.push_back({std::move(family.name), ""});
  // This has to stay the last entry, as choose recognises it by its place.
  if (owner.showOptions) choices.push_back({loadString(texts::fontListOptions), "configure"});
  return choices;
}

/// The family of that name, else the first that begins with it, else the first that has it inside.
std::optional<std::string> familyMeantBy(const std::string& typed) {
  const fonts::Library& library = fonts::Library::installed();
  // Every name begins with the empty text, so without this the first family would be taken.
  if (typed.empty()) return std::nullopt;
  if (const auto family = library.family(typed)) return family->name;
  const std::string wanted = toLower(typed);
  std::optional<std::string> found;
  for (const fonts::Family& family : library.families()) {
    // A match at the start ends the search at once, while one inside a name is only remembered.
    // With Open Sans before Sans Serif, typing "sans" still gives Sans Serif.
    const std::size_t place = toLower(family.name).find(wanted);
    if (place == 0) return family.name;
    if (place != std::string::npos && !found) found = family.name;
  }
  return found;
}

}  // namespace

framework::ChoiceField fontBox(FontBoxOwner owner) {
  framework::ChoiceField box{.label = {},
                             .width = boxWidth,
                             .choices = [owner] { return fontsFor(owner); },
                             .shown =
                                 [owner] {
                                   return Choice{owner.family(), ""};
                                 },
                             .choose =
                                 [owner](std::size_t place) {
                                   const std::vector<Choice> all = fontsFor(owner);
                                   if (place + 1 == all.size() && owner.showOptions)
                                     return owner.showOptions();
                                   // The list is built anew here and may be shorter than the one
                                   // that was shown, hence the check.
                                   if (place < all.size()) owner.setFamily(all[place].text);
                                 },
                             .type =
                                 [owner](const std::string& typed) {
                                   const auto family = familyMeantBy(typed);
                                   // When no family matches, the owner keeps its font and the
                                   // user's text is answered with a failure.
                                   if (family) owner.setFamily(*family);
                                   return family ? Result()
                                                 : Result::failure(texts::fontNotInstalled);
                                 },
                             .completes = true};
  box.sample = [owner](const std::string& family, PixelSize size, double scale) {
    // The entry for options is no family, so it gets an empty bitmap, as do all entries while
    // samples are switched off.
    return textPreferences().GetShowRollupFontSample() &&
                   family != loadString(texts::fontListOptions)
               ? fontSample(family, owner.words(), size, scale)
               : CBitmap();
  };
  return box;
}

std::set<std::string> CollectDocumentFonts(const document::Version& version) {
  std::set<std::string> names;
  for (const document::Node* const node : everything(version)) {
    if (!isText(*node) || node->details->frame != 0) continue;
    for (const auto& [name, styles] : text::fontsOf(*node->details->story)) names.insert(name);
  }
  // Text without a font name counts as using the library's default family. The set keeps that name
  // single if the document also uses it by name.
  if (names.erase("") > 0) names.insert(fonts::Library::installed().defaultFamily());
  return names;
}

}  // namespace panels
