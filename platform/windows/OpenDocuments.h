// Work that goes through all open documents.
#pragma once

#include <functional>

#include "windows/CWinApp.h"

/// One after the other, until the answer is false. What is done with one may close others: these
/// are left out.
bool forEachDocument(const CWinApp& app, const std::function<bool(CDocument&)>& visit);
