// What a drag would give, shown in the drawing itself while the mouse is down. It becomes a step of
// the history only when it is kept.
#pragma once

#include <optional>

#include "application/CZozivorDoc.h"
#include "document/Trial.h"

namespace tools {

class ShownDrag {
 public:
  /// What is changed from now on takes the place of what was shown before.
  void begin(CZozivorDoc& document) {
    end(false);
    shown_.emplace(document);
  }
  void end(bool keep) {
    if (keep && shown_) shown_->keep();
    shown_.reset();
  }

 private:
  std::optional<document::Trial> shown_;
};

}  // namespace tools
