// File formats as the lists of file dialogs show them.
#pragma once

#include <functional>
#include <vector>

#include "filters/Filter.h"
#include "windows/dialogs/CFileDialog.h"

CFileDialog::Type typeOf(const filters::Format& format);

/// All that are wanted in one line, then each by itself, then all files.
std::vector<CFileDialog::Type> readableTypes(
    const std::function<bool(const filters::Format&)>& isWanted);
