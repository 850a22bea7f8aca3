// Effects that know more of themselves than what the user sets.
#pragma once

#include "document/Effect.h"

namespace document {

class TakingAfter {
 public:
  virtual ~TakingAfter() = default;
  /// The same effect with all settings of another one of its kind.
  virtual EffectPtr withSettingsOf(const Effect& other) const = 0;
};

/// What an effect becomes that is to be like another one on other objects.
inline EffectPtr takenAfter(const EffectPtr& own, const EffectPtr& other) {
  const auto* const same = dynamic_cast<const TakingAfter*>(own.get());
  return same && other && own->kind() == other->kind() ? same->withSettingsOf(*other) : other;
}

}  // namespace document
