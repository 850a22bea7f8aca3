#include "styles/WStyle.h"

#include <utility>

#include "text/EachField.h"

namespace {

using text::Field;

// What a style of each kind can carry: links, merge fields and style names belong to the text.
text::Fields carriedBy(styles::Kind kind) {
  if (kind == styles::Kind::graphic) return {Field::fill, Field::outline};
  return text::Fields::all() - text::Fields{Field::link, Field::mergeField, Field::style};
}

template <class Value>
bool isSame(const Value& a, const Value& b) {
  return a == b;
}
template <class Value>
bool isSame(const std::shared_ptr<const Value>& a, const std::shared_ptr<const Value>& b) {
  return a == b || (a && b && *a == *b);
}

/// Whether both have the same values in all the given fields.
bool agree(const TXT_Attributes& a, const TXT_Attributes& b, const text::Fields& fields) {
  bool same = true;
  text::eachField([&](Field field, auto access) {
    if (fields.has(field)) same = same && isSame(access(a), access(b));
  });
  return same;
}

}  // namespace

WStyle::WStyle(styles::Kind kind, std::string name, TXT_Attributes own,
               std::shared_ptr<const WStyle> base, char hotKey)
    : kind_(kind),
      hotKey_(hotKey),
      name_(std::move(name)),
      base_(std::move(base)),
      own_(std::move(own)) {
  own_.set = (base_ ? own_.set : text::Fields::all()) & carriedBy(kind_);
  if (base_) all_ = base_->all_;
  all_.Merge(own_);
}

bool WStyle::isOverriddenBy(const TXT_Attributes& attributes) const {
  return !(all_.set - attributes.set).isEmpty() || !agree(all_, attributes, all_.set);
}

bool operator==(const WStyle& a, const WStyle& b) {
  const auto baseName = [](const WStyle& s) { return s.base_ ? s.base_->name_ : std::string(); };
  return a.kind_ == b.kind_ && a.hotKey_ == b.hotKey_ && a.name_ == b.name_ &&
         baseName(a) == baseName(b) && a.own_.set == b.own_.set &&
         agree(a.own_, b.own_, a.own_.set);
}
