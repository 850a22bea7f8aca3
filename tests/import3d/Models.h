// Models for tests, in the formats of CAD programs.
#pragma once

#include <filesystem>

namespace models {

/// A plate of 12 mm for each hole in a row, 10 mm thick, 28 mm and another 12 mm for each row deep.
/// It stands at the origin.
void writeStep(const std::filesystem::path& path, int holes, int rows);
/// A plate with one hole, and a long screw whose head rests on it.
void writeScrewedPlate(const std::filesystem::path& path);
/// A block on another one. Seen in isometry, some of their edges lie exactly behind each other.
void writeBlocks(const std::filesystem::path& path);
/// A shaft, and a ring that fits onto it.
void writeRingOnShaft(const std::filesystem::path& path);
/// Two flanges with their pipes, and six screws from above with their nuts.
void writeFlanges(const std::filesystem::path& path);
/// A box, a shaft through its walls, and a cover with four screws. Also as IGES file, where
/// each is called PART.
void writeGearbox(const std::filesystem::path& path);
/// Three times the same block, twice in an assembly within the other one. Their name begins with
/// "Block".
void writeAssembly(const std::filesystem::path& path);
void writeIges(const std::filesystem::path& path, int holes, int rows);

}  // namespace models
