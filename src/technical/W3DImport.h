// 3D models come into the drawing as line drawings, along its own axes. Another program reads them,
// so that no model can harm this one.
#pragma once

#include "module/docview/DocumentCommands.h"
#include "module/frame/FrameCommands.h"
#include "module/technical/ModelConverter.h"

namespace technical {

/// The drawing is placed by hand, as with other files. Returns at once when the user turns the
/// model himself.
void ImportModels(const ModelOrder& order);

/// Models can be dropped and imported like files of other kinds.
void takeModelFiles();

void addModelImport(DocumentCommands& map);
/// Those that were turned by hand come in when the user is through with it.
void followTurnedModels(FrameCommands& map);

}  // namespace technical
