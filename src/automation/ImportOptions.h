// How macros bring files onto a layer, and take only a part of a picture.
#pragma once

#include "module/automation/Bound.h"
#include "module/automation/DrawingChoices.h"
#include "module/automation/Records.h"
#include "module/automation/SavingOptions.h"
#include "module/filters/Importing.h"

class coVGLayer;

struct StructImportOptions : Record<StructImportOptions> {
  static const com::Class& type();

  /// The drawing follows pictures that come whole, in place of holding them.
  bool linksBitmaps = false;
  // What stands in a file comes into the drawing: these have nothing to do.
  bool combinesLayers = false;
  bool usesOpiLinks = false;
  bool detectsWatermark = false;
  /// Into which file the colour profile of a picture goes.
  bool extractsProfile = false;
  std::string profileFile;
  bool keepsLayers = false;
  kvtImportMode mode = kvtImportMode::whole;
  /// Of several pictures in a file; 0 for all.
  std::int32_t image = 0;
  /// 0 to find out.
  std::int32_t codePage = 0;
  std::int32_t textFormatting = 0;
  /// Which lines tables get: none, or around the table, each row or each cell.
  std::int32_t tableOutline = 0;

  // Of a picture that is cut: in pixels.
  std::int32_t cropLeft = 0;
  std::int32_t cropTop = 0;
  std::int32_t cropWidth = 0;
  std::int32_t cropHeight = 0;
  // Of one that gets other pixels: their number, or dots per inch.
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::int32_t dpiX = 0;
  std::int32_t dpiY = 0;

  // Objects whose first method is asked instead. It gets a request, which it changes, and a Boolean
  // with which it can give the import up.
  ComPtr<IDispatch> cropHandler;
  ComPtr<IDispatch> resampleHandler;
  /// For their own use.
  std::int32_t handlerData = 0;
};

/// An import that has been checked.
class coVGImportFilter : public com::Object {
 public:
  coVGImportFilter(ComPtr<coVGLayer> layer, std::string path, ImportOptions options);
  ~coVGImportFilter() override;
  static const com::Class& type();
  void checkAlive() const override;
  std::shared_ptr<com::Steps> steps() const override;

  /// Puts what is in the file onto the layer.
  void finish();

 private:
  ComPtr<coVGLayer> layer_;
  std::string path_;
  ImportOptions options_;
};

/// Throws what a macro can catch.
ImportOptions importOptionsOf(const std::string& path, kvtFilter filter,
                              const StructImportOptions& wanted);
