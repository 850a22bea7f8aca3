// Shows angles as lines through one place, the chosen one thicker than the others.
#pragma once

#include "document/snapping/GuideAngles.h"
#include "windows/CWnd.h"

class DynamicGuideAnglePreview : public CWnd {
 public:
  /// The angles outlive it.
  explicit DynamicGuideAnglePreview(const std::vector<document::GuideAngle>& angles)
      : angles_(angles) {}

  /// Its place in the list; none is chosen beyond its end.
  void choose(std::size_t angle);

 protected:
  const MessageMap& GetMessageMap() const override;
  void OnPaint();

 private:
  const std::vector<document::GuideAngle>& angles_;
  std::size_t chosen_ = std::size_t(-1);
};
