// What a component that brings effects for bitmaps and the program do for each other. There is one
// such component, which calls itself "NubixEffectComponent" and answers for IBitmapEffects. Its
// commands change the selected bitmap through IAppServices, and macros reach its effects by
//
//   bitmap.ApplyBitmapEffect "Relief", "Depth=3"
//
// How components are installed is told in com/plugins/INubixCmn_Component.h. See
// samples/component/Relief.cpp.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "base/Geometry.h"
#include "com/Guid.h"
#include "com/Unknown.h"

/// A bitmap for an effect, and then what the effect has made of it.
struct WBitmapFXObject {
  int width = 0;
  int height = 0;
  /// Each is one byte of a pixel: grey; red, green and blue; or cyan, magenta, yellow and black,
  /// where 0 is full ink.
  int planes = 0;
  /// One more byte then says how opaque the pixel is.
  bool hasTransparency = false;
  /// Row after row from the top, without gaps.
  std::vector<std::uint8_t> samples;
  /// Where the upper left pixel lies in the picture as it was: an effect that reaches beyond the
  /// edges makes a larger one.
  PixelPoint origin;
  /// In dots per inch.
  double horizontalResolution = 0;
  double verticalResolution = 0;
};

class IAppServices {
 public:
  /// Finds the selected bitmap, the first of several, which all the rest is about. S_FALSE when
  /// there is none, or something is selected that effects can't change.
  virtual HRESULT Initialize() = 0;
  virtual HRESULT GetImages(WBitmapFXObject& bitmap) = 0;

  /// The drawing shows it until the next one, or the end of the preview.
  virtual HRESULT PreviewEffect(const WBitmapFXObject& result) = 0;
  virtual HRESULT EndPreview() = 0;
  /// One step, which the user can undo. Where more bitmaps are selected, and when he repeats it,
  /// the component's RunEffect() is called.
  virtual HRESULT ApplyEffect(const WBitmapFXObject& result) = 0;

  /// From a pixel of the bitmap to one of the view, and back.
  virtual HRESULT ImageToDevice(PixelPoint& place) = 0;
  virtual HRESULT DeviceToImage(PixelPoint& place) = 0;
  /// Red, green and blue of whichever bitmap lies at a place of the view; S_FALSE beside them.
  virtual HRESULT GetColorAtPoint(PixelPoint place, std::array<std::uint8_t, 3>& colour) = 0;

  /// Of a file that holds a picture. S_FALSE when the user stops it.
  virtual HRESULT ImportImageFile(const char* path, WBitmapFXObject& image) = 0;
  /// The user chooses the file: S_FALSE when he thinks better of it.
  virtual HRESULT ImportImageWithDialog(const char* title, WBitmapFXObject& image) = 0;

  /// Whether the user wants bitmaps to grow where an effect reaches beyond their edges.
  virtual bool GetAutoInflateBitmaps() = 0;

 protected:
  ~IAppServices() = default;
};

class IBitmapEffects {
 public:
  static constexpr GUID iid = "{A2525074-50C1-11D3-8EA3-0090271BECDD}"_guid;

  /// Before all else. The services are there until the program ends.
  virtual void UseServices(IAppServices& services) = 0;
  /// What ApplyEffect() and PreviewEffect() are about to show: its name for the user, and the text
  /// by which RunEffect() does the same.
  virtual void GetCurrentEffect(std::string& title, std::string& effect) = 0;
  /// The text begins with the effect's name. S_FALSE when there is no such effect.
  virtual HRESULT RunEffect(const std::string& effect, WBitmapFXObject& bitmap) = 0;

 protected:
  ~IBitmapEffects() = default;
};
