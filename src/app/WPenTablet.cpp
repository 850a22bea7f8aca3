/*
 * Passes the readings of the pen on as COM results, where a null pointer gives E_INVALIDARG before
 * the pen is asked.
 */
#include "module/app/WPenTablet.h"

HRESULT WPenTablet::GetPressure(std::uint32_t* pressure) const {
  if (!pressure) return E_INVALIDARG;
  // Only the pressure fails when no pen is in use, leaving the caller's value untouched; both
  // angles give 0 with S_OK instead.
  if (!pen_.IsInUse()) return E_FAIL;
  *pressure = pen_.GetNormPressure();
  return S_OK;
}

HRESULT WPenTablet::GetAzimuth(std::int32_t* azimuth) const {
  if (!azimuth) return E_INVALIDARG;
  *azimuth = pen_.IsInUse() ? pen_.GetNormOrientation().azimuth : 0;
  return S_OK;
}

HRESULT WPenTablet::GetAltitude(std::int32_t* altitude) const {
  if (!altitude) return E_INVALIDARG;
  *altitude = pen_.IsInUse() ? pen_.GetNormOrientation().altitude : 0;
  return S_OK;
}

HRESULT WPenTablet::GetInverted(bool* inverted) const {
  if (!inverted) return E_INVALIDARG;
  *inverted = pen_.IsInverted();
  return S_OK;
}

HRESULT WPenTablet::Enable(bool on) {
  pen_.Enable(on);
  return S_OK;
}
