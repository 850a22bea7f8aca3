// The fields of the property bar and of the toolbars. Each group stands in a file of its own and
// registers what bars show for its commands.
#pragma once

#include "framework/WCmnUI_FrameWrkMgr.h"

void registerArrangeFields(WCmnUI_FrameWrkMgr& frame);
void registerColourFields(WCmnUI_FrameWrkMgr& frame);
void registerDrawingFields(WCmnUI_FrameWrkMgr& frame);
void registerFormFields(WCmnUI_FrameWrkMgr& frame);
void registerLauncherButton(WCmnUI_FrameWrkMgr& frame);
void registerOutlineFields(WCmnUI_FrameWrkMgr& frame);
void registerPageFields(WCmnUI_FrameWrkMgr& frame);
void registerShapeFields(WCmnUI_FrameWrkMgr& frame);
void registerSmoothingFields(WCmnUI_FrameWrkMgr& frame);
void registerStatusFields(WCmnUI_FrameWrkMgr& frame);
void registerToolFields(WCmnUI_FrameWrkMgr& frame);
void registerZoomField(WCmnUI_FrameWrkMgr& frame);

/// Fields and panels of a feature, from its install(). They are registered when the main window is
/// made.
void addFields(void (*registerThem)(WCmnUI_FrameWrkMgr& frame));
const std::vector<void (*)(WCmnUI_FrameWrkMgr&)>& featureFields();

/// The property bar that fits the tool in use and what is selected.
framework::PropertyBar choosePropertyBar();
