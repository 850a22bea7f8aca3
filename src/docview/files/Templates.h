// Templates are drawings with another ending. Those that the program brings and those of the user
// lie in one folder for each category.
#pragma once

#include <filesystem>
#include <vector>

constexpr const char* drawingEnding = ".plx";
constexpr const char* templateEnding = ".kvd";
/// Of drawings that hold symbols for others.
constexpr const char* libraryEnding = ".nsl";
/// Of drawings that are tiles for fills.
constexpr const char* patternEnding = ".pat";

namespace templates {

/// The last one is the user's own.
constexpr int categories = 5;

bool isTemplate(const std::filesystem::path& path);
/// Drawings serve as templates too.
bool canBeginDrawing(const std::filesystem::path& path);

/// In the order of their names.
std::vector<std::filesystem::path> ofCategory(int category);
/// Where the user's own ones go. It is made if it is not there.
std::filesystem::path ownFolder();

}  // namespace templates
