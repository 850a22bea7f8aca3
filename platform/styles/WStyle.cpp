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

/// Whether both have the same values in all the given fields.
bool agree(const TXT_Attributes& a, const TXT_Attributes& b, const text::Fields& fields) {
  bool same = true;
  text::eachField([&](Field field, auto access) {
    if (fields.has(field)) same = same && text::isSame(access(a), access(b));
  });
  return same;
}

}  // namespace

WStyle::WStyle(Parts parts, std::shared_ptr<const WStyle> base)
    : parts_(std::move(parts)), base_(std::move(base)) {
  text::Fields& set = parts_.own.set;
  set = (base_ ? set : text::Fields::all()) & carriedBy(parts_.kind);
  if (base_) all_ = base_->all_;
  if (parts_.kind == styles::Kind::graphic && base_ && base_->IsDefault()) all_.set = {};
  all_.Merge(parts_.own);
}

bool operator==(const WStyle& a, const WStyle& b) {
  const auto baseName = [](const WStyle& s) { return s.base_ ? s.base_->GetName() : ""; };
  const TXT_Attributes& own = a.parts_.own;
  return a.kind() == b.kind() && a.hotKey() == b.hotKey() && a.GetName() == b.GetName() &&
         baseName(a) == baseName(b) && a.parts_.unknown == b.parts_.unknown &&
         own.set == b.parts_.own.set && agree(own, b.parts_.own, own.set);
}
