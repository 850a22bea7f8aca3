#include "fills/WFillHandle.h"

using fills::Fill;
using fills::Fountain;
using fills::Uniform;

WFillHandle::WFillHandle() : WFillHandle(fills::FillPtr()) {}

WFillHandle::WFillHandle(Fill fill) : fill_(std::make_shared<const Fill>(std::move(fill))) {}

WFillHandle::WFillHandle(fills::FillPtr fill) : fill_(std::move(fill)) {
  static const auto none = std::make_shared<const Fill>();
  if (!fill_) fill_ = none;
}

// Whoever holds the old value keeps it.
template <class Change>
void WFillHandle::change(Change change) {
  auto changed = std::make_shared<Fill>(*fill_);
  change(*changed);
  fill_ = std::move(changed);
}

void WFillHandle::SetCGEFill(Fill fill) {
  fill.placement = fill_->placement;
  fill_ = std::make_shared<const Fill>(std::move(fill));
}

void WFillHandle::SetTilingMatrix(const Matrix& matrix) {
  change([&](Fill& fill) { fill.placement = matrix; });
}

void WFillHandle::SetToNoFill() {
  *this = WFillHandle();
}

void WFillHandle::CreateSolidFill(const colour::Colour& colour) {
  const bool overprints = fill_->overprints;
  *this = WFillHandle(Fill(colour));
  if (overprints) SetOverprint(true);
}

colour::Colour WFillHandle::GetUniformColorspec() const {
  const auto* uniform = fill_->as<Uniform>();
  return uniform ? uniform->colour : colour::Colour();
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

colour::Colour WFillHandle::GetFountainColorspec(int index) const {
  if (index < 0 || index >= GetNumFountainColors()) return {};
  return fill_->as<Fountain>()->stops[index].colour;
}

bool WFillHandle::SetFountainColorspec(int index, const colour::Colour& colour) {
  if (index < 0 || index >= GetNumFountainColors()) return false;
  change([&](Fill& fill) { fill.as<Fountain>()->stops[index].colour = colour; });
  return true;
}

Angle WFillHandle::GetFountainAngle() const {
  const auto* fountain = fill_->as<Fountain>();
  return fountain ? fountain->angle : 0;
}

bool WFillHandle::SetFountainAngle(Angle angle) {
  if (!fill_->as<Fountain>()) return false;
  change([&](Fill& fill) {
    auto& fountain = *fill.as<Fountain>();
    fountain.angle = angle;
    fountain.span.reset();
  });
  return true;
}

void WFillHandle::SetOverprint(bool on) {
  change([&](Fill& fill) { fill.overprints = on; });
}

bool operator==(const WFillHandle& a, const WFillHandle& b) {
  return a.fill_ == b.fill_ || *a.fill_ == *b.fill_;
}
