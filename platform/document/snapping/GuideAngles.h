// The angles at which dynamic guides lead away from a place, as the preferences keep them.
#pragma once

#include <string>
#include <vector>

namespace document {

struct GuideAngle {
  double degrees = 0;
  /// Others wait until the user wants them again.
  bool isShown = true;

  friend bool operator==(const GuideAngle&, const GuideAngle&) = default;
};

std::vector<GuideAngle> guideAnglesIn(const std::string& text);
std::string textOf(const std::vector<GuideAngle>& angles);

}  // namespace document
