// How macros write drawings into files of other formats.
#pragma once

#include "filters/Filter.h"
#include "module/automation/Bound.h"
#include "module/automation/DrawingChoices.h"
#include "module/automation/Records.h"
#include "module/automation/SavingOptions.h"
#include "module/automation/ShapeChoices.h"

struct StructExportOptions : Record<StructExportOptions> {
  static const com::Class& type();

  // In pixels; 0 for what the resolution makes of the exported area.
  std::int32_t width = 0;
  std::int32_t height = 0;
  // Dots per inch; 0 for that of the drawing.
  std::int32_t resolutionX = 0;
  std::int32_t resolutionY = 0;
  kvtAntiAliasingType antiAliasing = kvtAntiAliasingType::normal;
  bool overwrites = true;
  kvtImageType imageType = kvtImageType::rgb;
  bool isTransparent = false;
  bool dithers = false;
  /// The numbers of its colours follow the user's profiles.
  bool usesProfile = true;
  kvtCompressionType compression = kvtCompressionType::none;
  /// Formats that can hold layers do so by themselves.
  bool keepsLayers = true;
  /// Of a width and a height the one gives way that would distort the picture.
  bool keepsAspect = false;
};

/// The colours of a picture that has few of them.
struct StructPaletteOptions : Record<StructPaletteOptions> {
  static const com::Class& type();

  std::int32_t colours = 256;
  std::int32_t ditherIntensity = 100;
  /// Nothing is smoothed: a drawing has no noise.
  std::int32_t smoothing = 0;
  kvtDitherType dither = kvtDitherType::none;
  kvtImagePaletteType palette = kvtImagePaletteType::optimized;
  // One colour that an optimised palette should render well; see raster::Favourite.
  bool prefersColour = false;
  std::int32_t preferred = 0xFFFFFF;  // red in the lowest byte
  std::int32_t importance = 500;
  std::int32_t lightness = 300;
  std::int32_t toleranceA = 300;
  std::int32_t toleranceB = 100;
  /// Colours, as objects or as numbers.
  VARIANT custom;
};

/// An export that has been checked and prepared. What the format offers besides can still be
/// chosen.
class coVGExportFilter : public com::Object {
 public:
  coVGExportFilter(std::shared_ptr<BoundDrawing> drawing, const filters::Filter& filter,
                   std::string path, filters::WriteRequest request);
  static const com::Class& type();
  void checkAlive() const override;

  ComPtr<IDispatch> options() const { return request_.options; }
  /// Writes the file.
  void finish();

 private:
  std::shared_ptr<BoundDrawing> drawing_;
  const filters::Filter& filter_;
  std::string path_;
  filters::WriteRequest request_;
};

/// Throws what a macro can catch.
ComPtr<coVGExportFilter> beginExport(WVGDoc& document, const std::string& file, kvtFilter filter,
                                     kvtExportRange range, const StructExportOptions& options,
                                     const StructPaletteOptions* palette);

/// The format that a macro means; fails when the program can't write it.
const filters::Filter& writerFor(const std::string& file, kvtFilter number);
/// Fails when there is a file that must not be written over.
void checkTarget(const std::string& file, bool overwrites);
