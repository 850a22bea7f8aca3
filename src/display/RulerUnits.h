// The units and the scale in which a drawing is measured.
#pragma once

#include <memory>
#include <string>

#include "base/Result.h"
#include "base/Units.h"
#include "text/Story.h"

class WPrefsDoc;
class WVGDoc;

/// The lines of the grid stay where they are.
void setRulerUnits(WVGDoc& document, Unit across, Unit down);
void setRulerUnits(WPrefsDoc& preferences, Unit across, Unit down);

/// What texts that tell the scale, like that of a title block, say at another one.
class ScaleWords {
 public:
  ScaleWords(double before, double now);
  /// Null for a text that says anything else.
  std::shared_ptr<const text::Story> in(const text::Story& story) const;

 private:
  std::string before_;
  std::string now_;
};

/// So long are things in reality as they are on paper, times this. Dimensions say at once what they
/// measure now; all of it is one step.
Result setDrawingScale(WVGDoc& document, double scale);
