/*
 * Looks each document up in the application's list again right before its visit: one that an
 * earlier visit has closed counts as passed, and the walk goes on.
 */
#include "windows/OpenDocuments.h"

#include <algorithm>

bool forEachDocument(const CWinApp& app, const std::function<bool(CDocument&)>& visit) {
  return std::ranges::all_of(app.documents(), [&](CDocument* const document) {
    return std::ranges::count(app.documents(), document) == 0 || visit(*document);
  });
}
