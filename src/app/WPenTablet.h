// Tells the program's tools of the pen. The program holds one as long as it runs, and whoever asks
// for it may hold it longer.
#pragma once

#include "application/IDrawPenTablet.h"
#include "windows/WPenTab.h"

class WPenTablet : public Implements<IDrawPenTablet> {
 public:
  HRESULT GetPressure(std::uint32_t* pressure) const override;
  HRESULT GetAzimuth(std::int32_t* azimuth) const override;
  HRESULT GetAltitude(std::int32_t* altitude) const override;
  HRESULT GetInverted(bool* inverted) const override;
  HRESULT Enable(bool on) override;

 private:
  WPenTab pen_;
};
