// A picture in a drawing: its pixels, their colours, and the outline that cuts it out. It keeps its
// place and size on the page.
#pragma once

#include "document/PictureLinks.h"
#include "module/automation/SavingOptions.h"
#include "module/automation/ShapeChoices.h"
#include "module/automation/ShapePart.h"
#include "raster/ColourMode.h"

class coVGCurve;
class coVGDuotone;
class coVGExportFilter;
struct StructPaletteOptions;

class coVGBitmap : public ShapePart {
 public:
  coVGBitmap(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node);
  static const com::Class& type();

  int width() const { return document::pixelsOf(data()).width; }
  int height() const { return document::pixelsOf(data()).height; }
  /// Dots per inch, as large as it is on the page.
  int resolutionX() const;
  int resolutionY() const;
  kvtImageType mode() const;
  bool isMasked() const { return image().alpha() != nullptr; }

  // The file that it follows.

  bool isLinked() const;
  bool isEmbedded() const { return !isLinked(); }
  bool isEps() const;
  /// Nothing that is read here is marked as a copy for the layout or by a watermark.
  bool isNever() const { return false; }
  /// Empty for none.
  std::string linkedFile() const;
  void linkTo(const std::string& file) const;
  com::Date linkedFileDate() const;
  void updateLink() const;
  /// The same, but the user is asked where a lost file is now.
  void resolveLink() const;

  void convertTo(kvtImageType mode) const;
  void convertToPaletted(int palette, int dither, int ditherIntensity, int smoothing, int colours,
                         bool isColourSensitive, int targetColour, int importance, int lightness,
                         int toleranceA, int toleranceB, const VARIANT& customPalette) const;
  void convertWith(ComPtr<StructPaletteOptions> options) const;
  void convertToBlackAndWhite(int way, int intensity, int threshold, int halftone, int angle,
                              int dotDistance) const;
  /// Fails for a picture that is none.
  raster::Duotone inks() const;
  void print(const raster::Duotone& inks) const;
  ComPtr<coVGDuotone> duotone();
  void convertToDuotone(ComPtr<coVGDuotone> duotone) const;
  /// 0 keeps the proportions.
  void resample(int width, int height, bool isSmooth) const;
  /// Clear room around it; a smaller size takes the edges away.
  void inflate(int width, int height) const;
  void applyEffect(const std::string& name, const std::string& parameters) const;
  /// Its Finish writes the file.
  ComPtr<coVGExportFilter> saveAs(const std::string& file, kvtFilter filter, int compression) const;

  bool canCrop() const;
  void crop() const;
  bool isCropped() const;
  void resetCrop() const;
  /// What cuts it out, and all of the picture.
  ComPtr<coVGCurve> cropEnvelope() const;
  ComPtr<coVGCurve> frame() const;

 private:
  const raster::Image& image() const;
  /// Throws for a picture that the drawing holds itself.
  document::PictureLink link() const;
  void convert(raster::ColourMode mode) const;
};
