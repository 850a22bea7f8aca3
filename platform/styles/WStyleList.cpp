/*
 * Holds the named styles, with one default for each kind in front, and carries out all changes to
 * them. Styles themselves never change: a method copies the parts of one, alters them and puts a
 * newly made style in its place through replace, which also rebuilds the styles based on it. Names
 * are unique across all kinds, and a hot key belongs to one style at a time. Methods that return a
 * Result check everything before they touch the list, so a refused change leaves it as it was.
 */
#include "styles/WStyleList.h"

#include <algorithm>
#include <utility>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/styles.h"

namespace {

using styles::Kind;

Result refused(TextId text, std::string_view name) {
  return Result::failure(filled(loadString(text), {name}));
}

WStylePtr made(WStyle::Parts parts, WStylePtr base = nullptr) {
  return std::make_shared<WStyle>(std::move(parts), std::move(base));
}

std::string numbered(std::string_view name, int number) {
  return std::string(name) + " (" + std::to_string(number) + ")";
}

// Text is black on any ground, and other objects are drawn in thin black lines.
TXT_Attributes defaultsOf(Kind kind) {
  const bool isText = kind != Kind::graphic;
  // The set can stay empty here: a WStyle made without a base marks all the fields that its kind
  // carries as set.
  TXT_Attributes attributes;
  attributes.character.fill =
      std::make_shared<fills::Fill>(isText ? fills::Fill(colour::Colour::black()) : fills::Fill());
  attributes.character.outline =
      std::make_shared<fills::Outline>(isText ? fills::Outline::none() : fills::Outline());
  return attributes;
}

}  // namespace

// The names are those by which the user's language knows them.
WStyleList::WStyleList() {
  for (const auto& [kind, name] : {std::pair(Kind::artisticText, "NubixDefaultID_10910"),
                                   std::pair(Kind::paragraphText, "NubixDefaultID_10911"),
                                   std::pair(Kind::graphic, "NubixDefaultID_10912")}) {
    // Pushed in the order of Kind, so that the number of a kind is the place of its default.
    // defaultOf and AddAsDefault rely on this.
    styles_.push_back(made({kind, name, defaultsOf(kind), 0, {}}));
  }
}

std::size_t WStyleList::placeOf(std::string_view name) const {
  // For a missing name this is styles_.size(), which callers test for.
  return std::ranges::find(styles_, name, &WStyle::GetName) - styles_.begin();
}

WStylePtr WStyleList::GetStyle(std::string_view name) const {
  const std::size_t place = placeOf(name);
  return place < styles_.size() ? styles_[place] : nullptr;
}

const WStylePtr& WStyleList::defaultOf(Kind kind) const {
  return styles_[int(kind)];
}

WStylePtr WStyleList::ofHotKey(char key) const {
  // 0 stands for no key; searching for it would find the first style that has none.
  if (key == 0) return nullptr;
  const auto style = std::ranges::find(styles_, key, &WStyle::hotKey);
  return style == styles_.end() ? nullptr : *style;
}

std::string WStyleList::freeName(std::string_view text) const {
  std::string name(text);
  // The number always follows the original text: if "Title" and "Title (1)" are taken, the result
  // is "Title (2)".
  for (int i = 1; GetStyle(name); ++i) name = numbered(text, i);
  return name;
}

// Styles hold the one that they are based on, so those are made anew as well.
void WStyleList::replace(std::size_t place, WStylePtr style) {
  // The old style is held until the end, since the loop finds those based on it by its pointer.
  // Each is rebuilt in its own place by a further call, which in turn reaches the ones based on
  // that. The calls come to an end because setBase lets no circle arise.
  const WStylePtr old = std::exchange(styles_[place], std::move(style));
  for (std::size_t i = 0; i < styles_.size(); ++i) {
    if (styles_[i]->base() == old) replace(i, made(styles_[i]->parts(), styles_[place]));
  }
}

Result WStyleList::add(Kind kind, std::string name, const TXT_Attributes& attributes,
                       std::string_view base) {
  return add({kind, std::move(name), attributes, 0, {}}, base);
}

Result WStyleList::add(WStyle::Parts parts, std::string_view base) {
  if (parts.name.empty()) return Result::failure(texts::styleWithoutName);
  if (GetStyle(parts.name)) return refused(texts::styleNameTaken, parts.name);
  const WStylePtr below = base.empty() ? defaultOf(parts.kind) : GetStyle(base);
  if (!below || below->kind() != parts.kind) return refused(texts::styleNoBase, base);
  // A key that is taken stays with its holder, and the new style goes without one.
  if (ofHotKey(parts.hotKey)) parts.hotKey = 0;
  styles_.push_back(made(std::move(parts), below));
  return {};
}

void WStyleList::AddAsDefault(WStyle::Parts parts) {
  const WStyle& old = *defaultOf(parts.kind);
  // Merged over the old values, so that a default stays complete when only some attributes are
  // given.
  TXT_Attributes own = old.parts().own;
  own.Merge(parts.own);
  parts.own = std::move(own);
  parts.name = old.GetName();
  // The holder may be this very default, as when update passes on its parts; the old key is then
  // the same one.
  if (ofHotKey(parts.hotKey)) parts.hotKey = old.hotKey();
  const int place = int(parts.kind);
  replace(place, made(std::move(parts)));
}

Result WStyleList::update(std::string_view name, const TXT_Attributes& attributes) {
  const std::size_t place = placeOf(name);
  if (place == styles_.size()) return refused(texts::styleMissing, name);
  WStyle::Parts parts = styles_[place]->parts();
  // In a named style these replace all that it set itself, and whatever they lack comes from its
  // base again. In a default, AddAsDefault merges them into the old ones.
  parts.own = attributes;
  if (styles_[place]->IsDefault()) {
    AddAsDefault(std::move(parts));
  } else {
    replace(place, made(std::move(parts), styles_[place]->base()));
  }
  return {};
}

Result WStyleList::rename(std::string_view name, std::string newName) {
  const std::size_t place = placeOf(name);
  if (place == styles_.size()) return refused(texts::styleMissing, name);
  if (newName == name) return {};
  const WStyle& style = *styles_[place];
  if (style.IsDefault()) return refused(texts::styleIsDefault, name);
  if (newName.empty()) return Result::failure(texts::styleWithoutName);
  if (GetStyle(newName)) return refused(texts::styleNameTaken, newName);
  WStyle::Parts parts = style.parts();
  parts.name = std::move(newName);
  replace(place, made(std::move(parts), style.base()));
  return {};
}

Result WStyleList::remove(std::string_view name) {
  const std::size_t place = placeOf(name);
  if (place == styles_.size()) return refused(texts::styleMissing, name);
  const WStylePtr gone = styles_[place];
  // Not an error, though nothing is removed.
  if (gone->IsDefault()) return {};
  // Styles based on the removed one take over what it set, beneath their own values, and move to
  // its base. Their look stays the same: if it set the fill and they set the outline, they now set
  // both.
  for (std::size_t i = 0; i < styles_.size(); ++i) {
    if (styles_[i]->base() != gone) continue;
    WStyle::Parts parts = styles_[i]->parts();
    parts.own = gone->parts().own;
    parts.own.Merge(styles_[i]->parts().own);
    replace(i, made(std::move(parts), gone->base()));
  }
  styles_.erase(styles_.begin() + place);
  return {};
}

Result WStyleList::setBase(std::string_view name, std::string_view base) {
  const std::size_t place = placeOf(name);
  const WStylePtr below = GetStyle(base);
  if (place == styles_.size()) return refused(texts::styleMissing, name);
  if (!below) return refused(texts::styleMissing, base);
  const WStylePtr& style = styles_[place];
  if (style->IsDefault()) return refused(texts::styleIsDefault, name);
  bool fits = below->kind() == style->kind();
  // Follows the bases down from the new one. If B is based on A, giving A the base B meets A on
  // the way and is refused, and so is a style as its own base.
  for (WStylePtr b = below; b; b = b->base()) fits = fits && b != style;
  if (!fits) return refused(texts::styleNoBase, base);
  replace(place, made(style->parts(), below));
  return {};
}

Result WStyleList::setHotKey(std::string_view name, char key) {
  const std::size_t place = placeOf(name);
  if (place == styles_.size()) return refused(texts::styleMissing, name);
  if (key != 0 && (key < '0' || key > '9')) return refused(texts::styleNoHotKey, {&key, 1});
  const auto give = [&](std::size_t i, char key) {
    WStyle::Parts parts = styles_[i]->parts();
    parts.hotKey = key;
    replace(i, made(std::move(parts), styles_[i]->base()));
  };
  // The former holder loses the key first. If that is the style itself, the other order would
  // leave it without a key.
  if (const WStylePtr former = ofHotKey(key)) give(placeOf(former->GetName()), 0);
  give(place, key);
  return {};
}

void WStyleList::changeDefaults(std::uint32_t changes, const TXT_Attributes& attributes) {
  for (const auto& [change, kind] : {std::pair(changesGraphic, Kind::graphic),
                                     std::pair(changesArtisticText, Kind::artisticText),
                                     std::pair(changesParagraphText, Kind::paragraphText)}) {
    if (changes & change) (void)update(defaultOf(kind)->GetName(), attributes);
  }
}

void WStyleList::changeDefaults(std::uint32_t changes, const WFillHandle& fill) {
  TXT_Attributes attributes;
  attributes.character.fill = fill.GetRefCountFill();
  // Only this field is set, so the defaults keep their other attributes.
  attributes.set = {text::Field::fill};
  changeDefaults(changes, attributes);
}

void WStyleList::changeDefaults(std::uint32_t changes, const WOutlineHandle& outline) {
  TXT_Attributes attributes;
  attributes.character.outline = outline.GetRefCountOutline();
  attributes.set = {text::Field::outline};
  changeDefaults(changes, attributes);
}

std::map<std::string, std::string> WStyleList::merge(const WStyleList& other, Clash clash) {
  // The names that the other list's styles have here. Those below are taken over first.
  std::map<WStylePtr, std::string> names;
  // Takes over one style after the one it is based on, and returns its name in this list. Results
  // are remembered, so a base shared by several styles is handled once. The lambda gets itself as
  // an argument because it cannot call itself by name.
  const auto take = [&](const auto& take, const WStylePtr& style) -> std::string {
    if (const auto known = names.find(style); known != names.end()) return known->second;
    WStyle::Parts parts = style->parts();
    std::string base;
    if (style->IsDefault()) {
      parts.name = defaultOf(parts.kind)->GetName();
    } else {
      base = take(take, style->base());
      const auto isOthers = [&](const std::string& name) {
        const WStylePtr own = GetStyle(name);
        return own && own->kind() != parts.kind;
      };
      const std::string wanted = parts.name;
      // Only a style of another kind forces a new name: if "Title" is graphic here and paragraph
      // text there, the other becomes "Title (1)". A style of the same kind under the name counts
      // as the same style, and `clash` decides which one stays.
      for (int i = 1; isOthers(parts.name); ++i) parts.name = numbered(wanted, i);
    }
    const std::string name = names[style] = parts.name;
    const char hotKey = parts.hotKey;
    if (!GetStyle(name)) {
      (void)add(std::move(parts), base);
    } else if (clash == Clash::takesOther) {
      (void)update(name, parts.own);
      if (!base.empty()) (void)setBase(name, base);
    }
    // add drops a key that is taken, and update does not pass one on, so the key is moved here.
    if (clash == Clash::takesOther && hotKey) (void)setHotKey(name, hotKey);
    return name;
  };
  std::map<std::string, std::string> renamed;
  for (const WStylePtr& style : other.styles_) {
    const std::string name = take(take, style);
    if (name != style->GetName()) renamed.emplace(style->GetName(), name);
  }
  for (std::size_t i = 0; i < noteLines_.size(); ++i) {
    if (clash == Clash::keepsOwn) break;
    // What is null in the other list leaves the own value in place.
    if (other.noteLines_[i]) noteLines_[i] = other.noteLines_[i];
    if (other.noteLetters_[i]) noteLetters_[i] = other.noteLetters_[i];
  }
  return renamed;
}

bool operator==(const WStyleList& a, const WStyleList& b) {
  // Two nulls are the same, a null and a value are not. The order of the styles counts as well.
  const auto areSame = [](const auto& x, const auto& y) { return x == y || (x && y && *x == *y); };
  return std::ranges::equal(a.styles_, b.styles_, areSame) &&
         std::ranges::equal(a.noteLines_, b.noteLines_, areSame) &&
         std::ranges::equal(a.noteLetters_, b.noteLetters_, areSame);
}
