// A fill that repeats a picture of dots in two colours, a bitmap or a small drawing.
#pragma once

#include "module/automation/TiledFill.h"

class coVGPatternCanvas;

class coVGPatternFill : public TiledFill {
 public:
  explicit coVGPatternFill(FillSourcePtr source);
  ~coVGPatternFill() override;
  static const com::Class& type();

  kvtPatternFillType kind() const;
  /// Only Load and the fill itself make other patterns.
  void setKind(kvtPatternFillType kind);
  template <colour::Colour fills::DotPattern::*which>
  ComPtr<coVGColor> ink() const;
  template <colour::Colour fills::DotPattern::*which>
  void setInk(ComPtr<coVGColor> colour);
  /// The same object each time. What is drawn in it shows at once.
  ComPtr<coVGPatternCanvas> canvas() const;
  void setCanvas(ComPtr<coVGPatternCanvas> canvas);
  std::string fileName() const;
  /// Takes a picture or a drawing of any format; the tiles keep their place.
  bool load(const std::string& file);

 private:
  mutable ComPtr<coVGPatternCanvas> canvas_;
};

/// Its tiles have the size of the picture or drawing.
Outcome<fills::Fill> patternOfFile(const std::string& file, kvtPatternFillType kind,
                                   WVGDoc& document);
