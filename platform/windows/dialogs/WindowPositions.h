// Dialogs come back where the user left them, and sheets on their last page.
#pragma once

#include <filesystem>
#include <string>

class CWnd;

/// Each dialog has a name of its own there, such as the number of its template.
namespace windowPositions {

/// Puts the window at its last place, or as much of it as the screens of today allow. False when
/// none is known.
bool restore(CWnd& window, const std::string& name);
/// `page` is that of a sheet.
void remember(const CWnd& window, const std::string& name, int page = -1);
/// -1 when none is known.
int lastPage(const std::string& name);

/// Whether the user wants it at all.
bool isEnabled();
void enable(bool on);

/// Keeps them elsewhere than among the user's settings.
void keepIn(std::filesystem::path file);

}  // namespace windowPositions
