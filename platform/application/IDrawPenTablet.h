// The pen of a tablet, as tools and components ask for it.
#pragma once

#include "com/Unknown.h"

/// Without a place for its answer a question gives E_INVALIDARG.
class IDrawPenTablet : public IUnknown {
 public:
  static constexpr IID iid = "{9BEECFFC-7050-46AC-B53D-45F821124D5E}"_guid;

  /// From 0 to 10000; fails while no pen is near.
  virtual HRESULT GetPressure(std::uint32_t* pressure) const = 0;
  /// In tenths of a degree; 0 while no pen is near.
  virtual HRESULT GetAzimuth(std::int32_t* azimuth) const = 0;
  virtual HRESULT GetAltitude(std::int32_t* altitude) const = 0;
  /// Whether the eraser points down.
  virtual HRESULT GetInverted(bool* inverted) const = 0;
  virtual HRESULT Enable(bool on) = 0;
};
