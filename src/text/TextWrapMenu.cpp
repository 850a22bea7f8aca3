/*
 * Offers the ways and distances of text wrap as a menu, with the present ones checked, and logs
 * the choice. showTextWrapMenu codes each choice as an entry number, and after the menu closes
 * turns that number back into a style, a distance or no wrap. A choice changes one part of the
 * present wrap and keeps the other.
 */
#include "module/text/TextWrapMenu.h"

#include "base/Strings.h"
#include "base/Units.h"
#include "document/TUSR.h"
#include "document/operations/text/TextLog.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/text.h"
#include "tools/base/Creation.h"
#include "windows/menus/CMenu.h"

namespace {

/// In the order of text::Wrap.
constexpr TextId ways[] = {texts::textWrapContourLeft,  texts::textWrapContourRight,
                           texts::textWrapContourBoth,  texts::textWrapBoxLeft,
                           texts::textWrapBoxRight,     texts::textWrapBoxBoth,
                           texts::textWrapAboveAndBelow};
constexpr std::int32_t distances[] = {0, 10'000, 20'000, 30'000, 50'000, 100'000};

// The entries of the menu.
constexpr UINT none = 1;
constexpr UINT firstWay = 10;
// The ranges must stay apart, as the number alone tells the kind of entry: seven ways take 10 to
// 16, six distances 20 to 25.
constexpr UINT firstDistance = 20;

}  // namespace

std::span<const TextId> waysOfTextWrap() {
  return ways;
}

void showTextWrapMenu(CWnd& owner, const PixelRect& button) {
  WVGDoc* const document = GetActiveVGDoc();
  if (!document) return;
  const auto now = TUSRGetRepelTextInfo(document->TreeMgr()->FirstSelected());
  CMenu menu;
  menu.AppendMenu(none, loadString(texts::textWrapNone)).checked = !now;
  menu.AppendSeparator();
  for (UINT i = 0; i < std::size(ways); ++i) {
    menu.AppendMenu(firstWay + i, loadString(ways[i])).checked = now && now->style == text::Wrap(i);
  }
  menu.AppendSeparator();
  CMenu apart;
  const Unit unit = document->version().preferences().GetXRulerUnits();
  for (UINT i = 0; i < std::size(distances); ++i) {
    // Only an equal offset is checked; one of 15'000 checks no entry.
    apart.AppendMenu(firstDistance + i, units::format(distances[i], unit)).checked =
        now && now->offset == distances[i];
  }
  menu.AppendPopup(loadString(texts::textWrapDistance), std::move(apart));

  const UINT chosen = menu.choose(owner, {button.left, button.bottom});
  // 0 stands for no choice, so no entry may have that number.
  if (chosen == 0) return;
  // Without a wrap, choosing a distance also starts one, in the default style.
  std::optional wrap = now.value_or(CTxtRepelInfo());
  if (chosen >= firstDistance) {
    wrap->offset = distances[chosen - firstDistance];
  } else if (chosen >= firstWay) {
    wrap->style = text::Wrap(chosen - firstWay);
  } else {
    wrap.reset();
  }
  tools::report(LogTextRepel(*document, wrap));
}
