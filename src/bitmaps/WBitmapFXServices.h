// Lets a component change the selected bitmap.
#pragma once

#include <optional>

#include "document/operations/BitmapEffects.h"
#include "com/plugins/IAppServices.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/TryOut.h"

class WBitmapFXServices final : public IAppServices {
 public:
  /// Hands the services to the component, and its effects to drawings.
  static void install();

  HRESULT Initialize() override;
  HRESULT GetImages(WBitmapFXObject& bitmap) override;
  HRESULT PreviewEffect(const WBitmapFXObject& result) override;
  HRESULT EndPreview() override;
  HRESULT ApplyEffect(const WBitmapFXObject& result) override;
  HRESULT ImageToDevice(PixelPoint& place) override;
  HRESULT DeviceToImage(PixelPoint& place) override;
  HRESULT GetColorAtPoint(PixelPoint place, std::array<std::uint8_t, 3>& colour) override;
  HRESULT ImportImageFile(const char* path, WBitmapFXObject& image) override;
  HRESULT ImportImageWithDialog(const char* title, WBitmapFXObject& image) override;
  bool GetAutoInflateBitmaps() override;

 private:
  /// Null when the bitmap is gone.
  WVGDoc* drawing() const;
  const document::Node* bitmap() const;
  /// Nothing for a result that is no picture.
  std::optional<IDrawBitmapEffectData> changeTo(const WBitmapFXObject& result) const;

  WNodeHandle bitmap_;
  std::optional<TryOut> preview_;
};
