// The style of what is selected, on bars and among the properties.

#include "application/text/OnscreenText.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/Reach.h"
#include "document/StyledLook.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/WTBItemsMgr.h"
#include "module/frame/fields/Various.h"
#include "module/selection/StyleUse.h"
#include "module/styles/StyleListing.h"
#include "module/styles/StylePreview.h"
#include "module/styles/Styles.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

using framework::Choice;

namespace {

/// Found out once for each change.
bool haveDifferentStyles(const WVGDoc& document) {
  const WSelectionInfo::Facts& facts = document.GetSelectionInfo().facts();
  // Fewer than two objects cannot differ, and while text is edited on screen the objects are not
  // compared.
  if (facts.count < 2 || OnscreenText::of(document)) return false;
  static std::pair<std::uint64_t, bool> known;
  // Stores the new number and compares the old one in a single step. If 7 is known and 8 comes,
  // the styles are compared and 8 is kept; the next call with 8 returns the stored answer. One
  // memory serves all drawings, so their numbers must not coincide.
  if (std::exchange(known.first, facts.number) == facts.number) return known.second;
  const document::Version& version = document.version();
  const auto styleOf = [&](document::NodeId id) {
    return document::styleOf(version, *version.find(id));
  };
  const auto objects = objectsMeant(version, document.selection().ids(), {});
  // Comparing with the first object is enough to find a difference. Without objects nothing is
  // compared, so front() is not reached.
  known.second = std::ranges::any_of(
      objects, [&](document::NodeId id) { return styleOf(id) != styleOf(objects.front()); });
  return known.second;
}

// The order of the cases matters: differing styles come before the style of a single source, and
// the default style appears only when nothing is selected. Otherwise the field stays empty.
Choice shown() {
  const WVGDoc* const document = GetActiveVGDoc();
  if (document && haveDifferentStyles(*document)) return variousChoice();
  const StyledObject source = document ? GetStyleSourceObject(*document) : StyledObject();
  if (!source) {
    // That of what is drawn next.
    const bool isNext = document && document->selection().isEmpty();
    return isNext ? Choice{nameForUser(WTBItemsMgr().defaultStyle()), ""} : Choice();
  }
  // A style named Title shows as "Title *" when the object has settings of its own over it.
  return {nameForUser(*source.style) + (source.isOverridden ? " *" : ""), ""};
}

/// Those of objects first, and each kind by name.
std::vector<WStylePtr> offered(const WVGDoc& document) {
  std::vector<WStylePtr> styles = listedStyles(document);
  std::ranges::stable_sort(styles, [](const WStylePtr& a, const WStylePtr& b) {
    // The greater value of the kind goes first. Styles whose names compare equal stay in the
    // drawing's order, because the sort is stable.
    if (a->kind() != b->kind()) return a->kind() > b->kind();
    return compareForUser(nameForUser(*a), nameForUser(*b)) < 0;
  });
  return styles;
}

std::vector<Choice> choices() {
  std::vector<Choice> choices;
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document) return choices;
  // The place of a choice in this list is what choose gets back, so both must go through offered.
  for (const WStylePtr& style : offered(*document))
    choices.push_back({nameForUser(*style), "", pictureOf(style, sampleSize)});
  return choices;
}

// Builds the list again instead of keeping it from choices. The test of the place covers a list
// that has become shorter in between.
void choose(std::size_t place) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return;
  const std::vector<WStylePtr> styles = offered(*document);
  if (place < styles.size())
    tools::report(ApplyStyleToSelection(*document, styles[place]->GetName()));
}

}  // namespace

void registerStyleField(WCmnUI_FrameWrkMgr& frame) {
  // The functions keep no drawing of their own but ask for the active one at each call, so one
  // field serves all drawings.
  frame.registerFields(cmd::styleOfSelection,
                       {framework::ChoiceField{{}, 150, &choices, &shown, &choose}});
}
