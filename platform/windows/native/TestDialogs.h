// What a test needs to answer the dialog that is open, whoever has opened it.
#pragma once

#include <optional>
#include <string>

#include "windows/CWnd.h"

namespace test_input {

/// Null also for a message box, which is no window of ours.
CWnd* openDialog();
/// The text of the message box that is open.
std::optional<std::string> openMessage();
/// Whether it has room for all of that.
bool isMessageWhole();
/// Clicks a button of it: IDYES, IDNO, IDOK or IDCANCEL.
void answerMessage(int button);

// In the file dialog that is open.
std::string offeredFile();
void chooseFileType(int place);
/// As a click in the list does.
void showFile(const std::string& path);
/// Types the name and presses Enter.
void chooseFile(const std::string& path);

}  // namespace test_input
