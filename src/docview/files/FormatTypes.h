// File formats as the lists of file dialogs show them.
#pragma once

#include <functional>
#include <vector>

#include "filters/Filter.h"
#include "windows/dialogs/CFileDialog.h"

/// Those that the user doesn't need can be left out of the lists. A file of theirs opens all the
/// same.
bool isOffered(const filters::Format& format);
void leaveOut(const std::vector<int>& formats);

CFileDialog::Type typeOf(const filters::Format& format);

/// All that are wanted in one line, then each by itself, then all files.
std::vector<CFileDialog::Type> readableTypes(
    const std::function<bool(const filters::Format&)>& isWanted);
