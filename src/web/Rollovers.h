// What users do with rollovers: make them, draw their states, and try them with the pointer.
#pragma once

#include <string>

#include "module/docview/RolloverStates.h"

class WCmnUI_FrameWrkMgr;

namespace web {

/// Of what is selected.
void CreateRollover(WVGDoc& document);
void BreakApartRollover(WVGDoc& document);
/// New objects go into the state that is shown, until it is finished.
void EditRollover(WVGDoc& document);
void FinishRolloverEdit(WVGDoc& document);
void ClearRolloverState(WVGDoc& document);
/// Into the next state that is empty.
void DuplicateRolloverState(WVGDoc& document);
void SetRolloverStateSound(WVGDoc& document, const std::string& file);

/// "Pointer over it"
std::string nameOf(document::MouseState state);

/// Says why a file can't be the sound of a rollover; an empty name takes the sound away.
Result MakeSoundFileName(const std::string& file);

void addRolloverCommands();
void addRolloverPreview();
void registerRolloverFields(WCmnUI_FrameWrkMgr& frame);
void registerRolloverSection();

}  // namespace web
