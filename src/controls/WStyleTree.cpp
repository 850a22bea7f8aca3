/*
 * Builds a tree of tick boxes from two tables, `categories` and `entries`, and reads the ticks
 * back into flags. `Fill` inserts an item for each attribute that suits the kind and has
 * `FindOrCreateCategory` make the categories above it as needed. The data of an item is its
 * attribute number, or -1 for a category, and `GetStyleFlags` relies on that. `flags_` keeps what
 * `Fill` was given, by root, so `Fill` has to come first.
 */
#include "module/controls/WStyleTree.h"

#include "base/Strings.h"
#include "names/texts/styles.h"

namespace {

using styles::Kind;

constexpr int atRoot = -1;

// `parent` is an index into `categories`, or `atRoot`. Each parent stands before its children, so
// climbing up always ends.
struct Category {
  TextId caption;
  int parent;
};

// Indices into `categories`, whose order they must follow. 8 to 10 are the entries below `lines`,
// which have no name here, so `indents` is set to 11 by hand.
enum : int { text, font, latin, eastAsian, rightToLeft, paragraph, spacing, lines, indents = 11 };

constexpr Category categories[] = {
    {texts::styleAttrText, atRoot},       {texts::styleAttrFontGroup, text},
    {texts::styleAttrLatin, font},        {texts::styleAttrEastAsian, font},
    {texts::styleAttrRightToLeft, font},  {texts::styleAttrParagraph, text},
    {texts::styleAttrSpacing, text},      {texts::styleAttrLines, text},
    {texts::styleAttrLatin, lines},       {texts::styleAttrEastAsian, lines},
    {texts::styleAttrRightToLeft, lines}, {texts::styleAttrIndents, text},
    {texts::styleAttrEffects, text},      {texts::styleAttrLatin, 12},
    {texts::styleAttrEastAsian, 12},      {texts::styleAttrRightToLeft, 12},
};

// The place in `entries` is the attribute's number, so a new attribute must go in where its number
// says.
struct Entry {
  int category;
  TextId caption;
};

/// In the order of their numbers.
constexpr Entry entries[] = {
    {2, texts::styleAttrFont},
    {3, texts::styleAttrFont},
    {4, texts::styleAttrFont},
    {2, texts::styleAttrSize},
    {3, texts::styleAttrSize},
    {4, texts::styleAttrSize},
    {2, texts::styleAttrWeight},
    {3, texts::styleAttrWeight},
    {4, texts::styleAttrWeight},
    {paragraph, texts::styleAttrAlignment},
    {paragraph, texts::styleAttrHyphenation},
    {paragraph, texts::styleAttrColumns},
    {spacing, texts::styleAttrCharacterSpacing},
    {spacing, texts::styleAttrWordSpacing},
    {spacing, texts::styleAttrLineSpacing},
    {spacing, texts::styleAttrCharacterShift},
    {spacing, texts::styleAttrSpaceBefore},
    {spacing, texts::styleAttrSpaceAfter},
    {8, texts::styleAttrUnderline},
    {9, texts::styleAttrUnderline},
    {10, texts::styleAttrUnderline},
    {8, texts::styleAttrStrikeout},
    {9, texts::styleAttrStrikeout},
    {10, texts::styleAttrStrikeout},
    {8, texts::styleAttrOverline},
    {9, texts::styleAttrOverline},
    {10, texts::styleAttrOverline},
    {indents, texts::styleAttrLeftIndent},
    {indents, texts::styleAttrFirstIndent},
    {indents, texts::styleAttrRightIndent},
    {indents, texts::styleAttrTabs},
    {13, texts::styleAttrCapitals},
    {14, texts::styleAttrCapitals},
    {15, texts::styleAttrCapitals},
    {13, texts::styleAttrElevation},
    {14, texts::styleAttrElevation},
    {15, texts::styleAttrElevation},
    {12, texts::styleAttrBullet},
    {atRoot, texts::styleAttrFill},
    {atRoot, texts::styleAttrOutline},
};
// Checks the count only, not the order.
static_assert(std::size(entries) == STYLEFLAGS::attributes);

/// Free text has no frame and is one paragraph.
bool belongsTo(Kind kind, int attribute) {
  // Leaves a graphic just the fill and the outline.
  if (kind == Kind::graphic) return entries[attribute].category == atRoot;
  using styles::Attribute;
  constexpr Attribute ofFrames[] = {
      Attribute::hyphenation, Attribute::columns,    Attribute::spaceBefore,
      Attribute::spaceAfter,  Attribute::leftIndent, Attribute::firstIndent,
      Attribute::rightIndent, Attribute::tabs,       Attribute::bullet};
  return kind == Kind::paragraphText || std::ranges::count(ofFrames, Attribute(attribute)) == 0;
}

}  // namespace

HTREEITEM WStyleTree::FindOrCreateCategory(int category, HTREEITEM root) {
  if (category == atRoot) return root;
  // A new key gives an empty handle, the sign that the item is still to be made. The reference
  // stays good while the recursive call adds to the map, since `std::map` does not move its
  // elements.
  HTREEITEM& found = categories_[{root.number(), category}];
  if (found == HTREEITEM()) {
    const HTREEITEM parent = FindOrCreateCategory(categories[category].parent, root);
    found = tree_.InsertItem(loadString(categories[category].caption), WCheckTree::off, parent);
    tree_.SetItemData(found, -1);
  }
  return found;
}

void WStyleTree::Fill(Kind kind, STYLEFLAGS flags, HTREEITEM root) {
  // A whole refill drops the remembered handles along with the items they name; below another
  // entry, items are only added.
  if (root == TVI_ROOT) {
    tree_.DeleteAllItems();
    categories_.clear();
    flags_.clear();
  }
  flags_[root.number()] = flags;
  for (int attribute = 0; attribute < STYLEFLAGS::attributes; ++attribute) {
    if (!belongsTo(kind, attribute)) continue;
    const HTREEITEM item =
        tree_.InsertItem(loadString(entries[attribute].caption),
                         flags.has(attribute) ? WCheckTree::on : WCheckTree::off,
                         FindOrCreateCategory(entries[attribute].category, root));
    tree_.SetItemData(item, attribute);
  }
}

STYLEFLAGS WStyleTree::GetStyleFlags(HTREEITEM root) const {
  const auto known = flags_.find(root.number());
  // Starts from the flags given to `Fill` and then clears the attributes, so one that is not shown
  // or not ticked comes out unset.
  STYLEFLAGS flags = known == flags_.end() ? STYLEFLAGS() : known->second;
  for (int attribute = 0; attribute < STYLEFLAGS::attributes; ++attribute)
    flags.set(attribute, false);
  const auto read = [&](const auto& self, HTREEITEM parent) -> void {
    for (const HTREEITEM item : tree_.children(parent)) {
      const int attribute = int(tree_.GetItemData(item).number());
      if (attribute >= 0) flags.set(attribute, tree_.GetCheckState(item) == WCheckTree::on);
      self(self, item);
    }
  };
  read(read, root);
  return flags;
}

bool WStyleTree::isAnyChecked(HTREEITEM root) const {
  return std::ranges::any_of(tree_.children(root), [&](HTREEITEM item) {
    // Looks at direct children only, and counts a state that is neither `on` nor `off` too.
    return tree_.GetCheckState(item) != WCheckTree::off;
  });
}
