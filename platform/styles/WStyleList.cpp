#include "styles/WStyleList.h"

#include <algorithm>
#include <map>

#include "base/Strings.h"
#include "base/Text.h"

namespace {

using styles::Kind;

Result refused(std::string_view text, std::string_view name) {
  return Result::failure(filled(loadString(text), {name}));
}

TXT_Attributes defaultsOf(Kind kind) {
  TXT_Attributes attributes;
  const bool isText = kind != Kind::graphic;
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
    styles_.push_back(std::make_shared<WStyle>(kind, name, defaultsOf(kind)));
  }
}

std::size_t WStyleList::placeOf(std::string_view name) const {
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
  if (key == 0) return nullptr;
  const auto style = std::ranges::find(styles_, key, &WStyle::hotKey);
  return style == styles_.end() ? nullptr : *style;
}

std::string WStyleList::freeName(std::string_view text) const {
  std::string name(text);
  for (int i = 1; GetStyle(name); ++i) {
    name = std::string(text) + " (" + std::to_string(i) + ")";
  }
  return name;
}

// Styles hold the one that they are based on, so those are made anew as well.
void WStyleList::replace(std::size_t place, WStylePtr style) {
  const WStylePtr old = std::exchange(styles_[place], std::move(style));
  for (std::size_t i = 0; i < styles_.size(); ++i) {
    const WStyle& s = *styles_[i];
    if (s.base() != old) continue;
    replace(i,
            std::make_shared<WStyle>(s.kind(), s.GetName(), s.own(), styles_[place], s.hotKey()));
  }
}

Result WStyleList::add(Kind kind, std::string name, const TXT_Attributes& attributes,
                       std::string_view base) {
  if (name.empty()) return Result::failure(loadString("style.withoutName"));
  if (GetStyle(name)) return refused("style.nameTaken", name);
  const WStylePtr below = base.empty() ? defaultOf(kind) : GetStyle(base);
  if (!below || below->kind() != kind) return refused("style.noBase", base);
  styles_.push_back(std::make_shared<WStyle>(kind, std::move(name), attributes, below));
  return {};
}

Result WStyleList::update(std::string_view name, const TXT_Attributes& attributes) {
  const std::size_t place = placeOf(name);
  if (place == styles_.size()) return refused("style.missing", name);
  const WStyle& s = *styles_[place];
  // A default style carries everything, so what is not given keeps its value.
  TXT_Attributes own = attributes;
  if (s.IsDefault()) {
    own = s.own();
    own.Merge(attributes);
  }
  replace(place, std::make_shared<WStyle>(s.kind(), s.GetName(), own, s.base(), s.hotKey()));
  return {};
}

Result WStyleList::rename(std::string_view name, std::string newName) {
  const std::size_t place = placeOf(name);
  if (place == styles_.size()) return refused("style.missing", name);
  if (newName == name) return {};
  const WStyle& s = *styles_[place];
  if (s.IsDefault()) return refused("style.isDefault", name);
  if (newName.empty()) return Result::failure(loadString("style.withoutName"));
  if (GetStyle(newName)) return refused("style.nameTaken", newName);
  replace(place,
          std::make_shared<WStyle>(s.kind(), std::move(newName), s.own(), s.base(), s.hotKey()));
  return {};
}

Result WStyleList::remove(std::string_view name) {
  const std::size_t place = placeOf(name);
  if (place == styles_.size()) return refused("style.missing", name);
  const WStylePtr gone = styles_[place];
  if (gone->IsDefault()) return {};
  for (std::size_t i = 0; i < styles_.size(); ++i) {
    const WStyle& s = *styles_[i];
    if (s.base() != gone) continue;
    TXT_Attributes own = gone->own();
    own.Merge(s.own());
    replace(i, std::make_shared<WStyle>(s.kind(), s.GetName(), own, gone->base(), s.hotKey()));
  }
  styles_.erase(styles_.begin() + place);
  return {};
}

Result WStyleList::setBase(std::string_view name, std::string_view base) {
  const std::size_t place = placeOf(name);
  const WStylePtr below = GetStyle(base);
  if (place == styles_.size()) return refused("style.missing", name);
  if (!below) return refused("style.missing", base);
  const WStyle& s = *styles_[place];
  if (s.IsDefault()) return refused("style.isDefault", name);
  if (below->kind() != s.kind()) return refused("style.noBase", base);
  for (const WStyle* b = below.get(); b; b = b->base().get()) {
    if (b == &s) return refused("style.noBase", base);
  }
  replace(place, std::make_shared<WStyle>(s.kind(), s.GetName(), s.own(), below, s.hotKey()));
  return {};
}

Result WStyleList::setHotKey(std::string_view name, char key) {
  const std::size_t place = placeOf(name);
  if (place == styles_.size()) return refused("style.missing", name);
  if (key != 0 && (key < '0' || key > '9')) return refused("style.noHotKey", {&key, 1});
  const auto give = [&](std::size_t i, char key) {
    const WStyle& s = *styles_[i];
    replace(i, std::make_shared<WStyle>(s.kind(), s.GetName(), s.own(), s.base(), key));
  };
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
  attributes.set = {text::Field::fill};
  changeDefaults(changes, attributes);
}

void WStyleList::changeDefaults(std::uint32_t changes, const WOutlineHandle& outline) {
  TXT_Attributes attributes;
  attributes.character.outline = outline.GetRefCountOutline();
  attributes.set = {text::Field::outline};
  changeDefaults(changes, attributes);
}

void WStyleList::merge(const WStyleList& other, Clash clash) {
  // Where each style of the other list has gone, those below first.
  std::map<const WStyle*, std::string> names;
  const auto take = [&](const auto& take, const WStyle& s) -> const std::string& {
    if (const auto known = names.find(&s); known != names.end()) return known->second;
    std::string& name = names[&s];
    if (s.IsDefault()) {
      name = defaultOf(s.kind())->GetName();
      if (clash == Clash::takesOther) (void)update(name, s.own());
      return name;
    }
    const std::string base = take(take, *s.base());
    const WStylePtr own = GetStyle(s.GetName());
    name = own && own->kind() != s.kind() ? freeName(s.GetName()) : s.GetName();
    if (!GetStyle(name)) {
      (void)add(s.kind(), name, s.own(), base);
      if (s.hotKey() && !ofHotKey(s.hotKey())) (void)setHotKey(name, s.hotKey());
    } else if (clash == Clash::takesOther) {
      (void)update(name, s.own());
      (void)setBase(name, base);
    }
    return name;
  };
  for (const WStylePtr& style : other.styles_) take(take, *style);
}

bool operator==(const WStyleList& a, const WStyleList& b) {
  return std::ranges::equal(a.styles_, b.styles_,
                            [](const auto& x, const auto& y) { return x == y || *x == *y; });
}
