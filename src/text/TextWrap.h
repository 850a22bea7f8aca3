// The ways in which framed text can flow around the selected objects.
#pragma once

#include <span>

#include "base/TextId.h"
#include "document/TUSR.h"
#include "module/docview/WVGDoc.h"
#include "windows/CWnd.h"

/// Their names, in the order of text::Wrap.
std::span<const TextId> waysOfTextWrap();

/// Around the object that is selected, also by its effect.
std::optional<CTxtRepelInfo> wrapOfSelection(const WVGDoc& document);

/// Opens below a button on the screen, and does what the user chooses.
void showTextWrap(CWnd& owner, const PixelRect& button);
