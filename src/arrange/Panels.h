// The panels of this feature.
#pragma once

#include "com/Guid.h"

namespace arrange {

constexpr GUID alignPanel = "b2f6a1de-5c0f-4a53-9b5e-6a1f0a2c7d48"_guid;
constexpr GUID cornersPanel = "36188055-48a8-45e9-881e-25827ee7c775"_guid;

constexpr GUID positionPanel = "5e3a7932-5eb9-46b8-8894-6dd898cd9edb"_guid;
constexpr GUID sizePanel = "e038be6a-635a-45a7-844f-c13df9ce8deb"_guid;

}  // namespace arrange
