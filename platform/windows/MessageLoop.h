// The queue of the user-interface thread, in the pieces from which loops are made.
#pragma once

#include <chrono>
#include <functional>

#include "windows/Message.h"

class CWnd;

/// Brings Qt up and down again. `arguments` are the program's own, without its name.
bool AfxWinInit(const std::string& programName, const std::vector<std::string>& arguments);
void AfxWinTerm();

namespace messageLoop {

enum class Pumped { nothing, messages, quit };

/// Handles all messages that wait. A quit ends the innermost loop only: each is answered once.
Pumped pump();

/// Sleeps until a message comes, and handles it.
void wait();
void waitAtMost(std::chrono::milliseconds time);

/// For work that keeps the thread: throws away the input that waits, and answers whether Escape was
/// among it. Messages and timers go on waiting. One window may stay in use, to stop the work.
bool dropInput(const CWnd* stillInUse = nullptr);

/// The same for work that the user has not asked for: what he types and clicks meanwhile comes when
/// the program looks for messages again. Escape is for the work.
bool keepInput(const CWnd* stillInUse = nullptr);

/// Whether a message came since the last call that starts idle work again.
bool takeIdleRequest();

/// A loop inside a message: for modal dialogs and their like. Ends when `goOn` answers false.
void run(const std::function<bool()>& goOn);

}  // namespace messageLoop

void PostQuitMessage(int exitCode = 0);

bool isUserInterfaceThread();
