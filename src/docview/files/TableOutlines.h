// The lines around the tables of texts that come from other programs.
#pragma once

#include <optional>
#include <string>

#include "filters/Drawing.h"
#include "filters/exchange/Tables.h"

/// Which ones the user wants; none when he would rather not have the file.
std::optional<filters::TableOutline> askForTableOutline(const std::string& file);
/// The same for a file that is opened, which gets its lines at once. A macro can't be asked. False
/// when the user would rather not have the file.
bool outlineTables(filters::Drawing& drawing, const std::string& path);
