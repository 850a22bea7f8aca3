// What the printer can't reach on a sheet. Printers answer when they like, so they are asked in the
// background, and each once only for a size of paper.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "print/Printers.h"
#include "windows/Message.h"

class CZozivorDoc;

/// On which a drawing is printed; empty for the one that is used by default.
std::string printerOf(CZozivorDoc& document);
/// For who prints drawings, and so knows.
void answerPrinterOf(std::function<std::string(CZozivorDoc&)> answer);

/// Nothing yet means that `asking` gets the message printerAnswered later.
std::optional<print::Margins> printerMargins(const std::string& printer, std::int32_t width,
                                             std::int32_t height, HWND asking);

/// For who needs it now: waits a moment for the answer, but not again for a printer that is silent.
std::optional<print::Margins> awaitPrinterMargins(const std::string& printer, std::int32_t width,
                                                  std::int32_t height);

constexpr UINT printerAnswered = WM_USER + 0x71;
