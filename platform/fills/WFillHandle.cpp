/*
 * Keeps a fill behind a shared pointer to a constant value. Setters copy that value, alter the
 * copy and then swap the pointer, so handles can share one fill cheaply.
 */
#include "fills/WFillHandle.h"

using fills::Fill;
using fills::Fountain;
using fills::Uniform;

WFillHandle::WFillHandle() : WFillHandle(fills::FillPtr()) {}

WFillHandle::WFillHandle(Fill fill) : fill_(std::make_shared<const Fill>(std::move(fill))) {}

WFillHandle::WFillHandle(fills::FillPtr fill) : fill_(std::move(fill)) {
  // One empty fill serves all handles made from null; the other methods dereference fill_ without
  // a test.
  static const auto none = std::make_shared<const Fill>();
  if (!fill_) fill_ = none;
}

// Whoever holds the old value keeps it.
template <class Change>
void WFillHandle::change(Change change) {
  // The pointer is replaced last, so a change that throws leaves the old fill in place.
  auto changed = std::make_shared<Fill>(*fill_);
  change(*changed);
  fill_ = std::move(changed);
}

bool WFillHandle::SetUniformColorspec(const colour::Colour& colour) {
  if (!fill_->as<Uniform>()) return false;
  change([&](Fill& fill) { fill.as<Uniform>()->colour = colour; });
  return true;
}

int WFillHandle::GetNumFountainColors() const {
  const auto* fountain = fill_->as<Fountain>();
  return fountain ? static_cast<int>(fountain->stops.size()) : 0;
}

void WFillHandle::SetOverprint(bool on) {
  change([&](Fill& fill) { fill.overprints = on; });
}

bool operator==(const WFillHandle& a, const WFillHandle& b) {
  return a.fill_ == b.fill_ || *a.fill_ == *b.fill_;
}
