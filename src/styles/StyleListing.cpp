/*
 * Filters the named styles of a drawing by kind, with one choice that holds for all drawings. The
 * choice is either a set of kinds or the kinds of the current selection, and listedKinds decides
 * between them. The commands change it and then tell news(), so that lists can follow.
 */
#include "module/styles/StyleListing.h"

#include <bitset>

#include "document/DocumentData.h"
#include "module/app/News.h"
#include "module/selection/StyleUse.h"
#include "names/commands.h"

using styles::Kind;

namespace {

using Kinds = std::bitset<styles::kinds>;

// One bit for each kind: three kinds would give 8 - 1 = 7, binary 111.
constexpr unsigned long long all = (1 << styles::kinds) - 1;

/// For as long as the program runs.
struct {
  Kinds kinds = all;
  bool onlyKindOfSelection = false;
  /// Those of the last selection.
  Kinds selectedKinds = all;
} listing;

// Any command but the first two counts as paragraph text, so callers sort out the one for the
// selection's kind beforehand.
std::size_t kindOf(UINT command) {
  return std::size_t(command == cmd::listGraphicStyles    ? Kind::graphic
                     : command == cmd::listFreeTextStyles ? Kind::artisticText
                                                          : Kind::paragraphText);
}

Kinds listedKinds(const WVGDoc& document) {
  if (!listing.onlyKindOfSelection) return listing.kinds;
  // Without a selection the same kinds stay listed.
  const Kinds selected = GetSelectionTextKinds(document);
  if (selected.any()) listing.selectedKinds = selected;
  return listing.selectedKinds;
}

}  // namespace

std::vector<WStylePtr> listedStyles(const WVGDoc& document) {
  const Kinds kinds = listedKinds(document);
  std::vector<WStylePtr> styles;
  for (const WStylePtr& style : document.version().data().styles->GetArrayOfNamedStyles()) {
    if (kinds.test(std::size_t(style->kind()))) styles.push_back(style);
  }
  return styles;
}

void listAlso(const WVGDoc& document, Kind kind) {
  if (listedKinds(document).test(std::size_t(kind))) return;
  // The selection may be of another kind.
  listing.onlyKindOfSelection = false;
  // While the selection decided, the set was empty, so now this kind alone is listed.
  listing.kinds.set(std::size_t(kind));
}

void chooseListedKind(UINT command) {
  if (command == cmd::listSelectedStyleKindOnly) {
    listing.onlyKindOfSelection = !listing.onlyKindOfSelection;
    // Empty, so that no single kind shows a check mark; a kind chosen next is then the only one
    // listed. Switching back lists all kinds.
    listing.kinds = listing.onlyKindOfSelection ? 0 : all;
  } else {
    listing.kinds.flip(kindOf(command));
    listing.onlyKindOfSelection = false;
  }
  news().anythingChanged.tell();
}

void updateListedKind(CCmdUI& ui) {
  ui.Enable();
  ui.SetCheck(ui.m_nID == cmd::listSelectedStyleKindOnly ? listing.onlyKindOfSelection
                                                         : listing.kinds.test(kindOf(ui.m_nID)));
}
