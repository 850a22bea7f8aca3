// How macros write drawings into files of other formats.
#pragma once

#include "filters/Filter.h"
#include "module/automation/Bound.h"
#include "module/automation/PaletteOptions.h"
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
  kvtImageType imageType = kvtImageType::palette;
  bool isTransparent = false;
  bool dithers = false;
  /// The numbers of its colours follow the user's profiles.
  bool usesProfile = true;
  kvtCompressionType compression = kvtCompressionType::none;
  /// Of pictures, and no format here knows such. Drawings keep theirs in any case.
  bool keepsLayers = false;
  /// Of a width and a height the one gives way that would distort the picture.
  bool keepsAspect = false;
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
  /// Pixels that are there already take the place of the drawing.
  void write(raster::ImagePtr image) { request_.content = std::move(image); }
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
ComPtr<coVGExportFilter> beginExport(WVGDoc& document, const std::string& file, kvtFilter filter,
                                     filters::Part part, const StructExportOptions& options,
                                     const StructPaletteOptions* palette);

/// The format that a macro means; fails when the program can't write it.
const filters::Filter& writerFor(const std::string& file, kvtFilter number);
/// Fails when there is a file that must not be written over.
void checkTarget(const std::string& file, bool overwrites, HRESULT code = E_INVALIDARG);
