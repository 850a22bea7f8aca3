// The pen of a tablet, as tools ask for it.
#include <gmock/gmock.h>

#include "module/app/WPenTablet.h"

TEST(PenTablet, TellsOfThePenThatIsNearAndOutlivesItsOwner) {
  auto owner = makeCom<WPenTablet>();
  const ComPtr<IDrawPenTablet> held = owner.as<IDrawPenTablet>();
  owner.reset();
  std::uint32_t pressure = 7;
  std::int32_t azimuth = 7, altitude = 7;
  native::reportPen({});
  EXPECT_EQ(held->GetPressure(&pressure), E_FAIL);
  EXPECT_EQ(pressure, 7u);
  EXPECT_EQ(held->GetAzimuth(&azimuth), S_OK);
  EXPECT_EQ(azimuth, 0);
  EXPECT_EQ(held->GetPressure(nullptr), E_INVALIDARG);

  bool isInverted = false;
  native::reportPen({.isNear = true, .pressure = 1.5, .tiltX = 30, .isInverted = true});
  EXPECT_EQ(held->GetPressure(&pressure), S_OK);
  EXPECT_EQ(pressure, 10'000u);
  EXPECT_EQ(held->GetAzimuth(&azimuth), S_OK);
  EXPECT_EQ(held->GetAltitude(&altitude), S_OK);
  EXPECT_EQ(held->GetInverted(&isInverted), S_OK);
  EXPECT_EQ(azimuth, 900);
  EXPECT_EQ(altitude, 600);
  EXPECT_TRUE(isInverted);

  held->Enable(false);
  EXPECT_EQ(held->GetPressure(&pressure), E_FAIL);
  held->Enable(true);
  native::reportPen({});
}
