/*
 * Settles a kept name in order: empty, then generic as sRGB, then a file's path.
 */
#include "colour/ProfileNames.h"

namespace colour {

ProfilePtr profileNamed(const std::string& identifier) {
  if (identifier.empty()) return nullptr;
  if (identifier == genericIdentifier) return Profile::sRgb();
  const auto profile = Profile::readFile(identifier);
  return profile ? *profile : nullptr;
}

}  // namespace colour
