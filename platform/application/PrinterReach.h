// What the printer can't reach on a sheet. Printers answer when they like, so they are asked in the
// background and once only.
#pragma once

#include <optional>

#include "print/Printers.h"
#include "windows/Message.h"

/// Nothing yet means that `asking` gets the message printerAnswered later.
std::optional<print::Margins> printerMargins(std::int32_t width, std::int32_t height, HWND asking);

/// For who needs it now: waits a moment for the answer, but not again for a printer that is silent.
std::optional<print::Margins> awaitPrinterMargins(std::int32_t width, std::int32_t height);

constexpr UINT printerAnswered = WM_USER + 0x71;
