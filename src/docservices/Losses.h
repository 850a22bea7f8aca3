// Tells the user what gets lost on the way between drawings and files of other formats.
#pragma once

#include <string>
#include <vector>

#include "filters/Filter.h"

/// Before a file is written. False when the user thinks better of it.
bool acceptLosses(const filters::Filter& filter, const filters::WriteRequest& request);

/// After files were read. Says each thing once, and nothing when there is nothing to say.
void tellLosses(std::vector<std::string> losses);
