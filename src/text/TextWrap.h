// The ways in which framed text can flow around the selected objects.
#pragma once

#include <span>

#include "base/TextId.h"
#include "windows/CWnd.h"

/// Their names, in the order of text::Wrap.
std::span<const TextId> waysOfTextWrap();

/// Opens below a button on the screen, and does what the user chooses.
void showTextWrap(CWnd& owner, const PixelRect& button);
