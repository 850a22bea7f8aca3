// 3D models come into the drawing as line drawings, along its own axes. Another program reads them,
// so that no model can harm this one.
#pragma once

#include "module/docview/DocumentCommands.h"
#include "module/technical/ModelConverter.h"

namespace technical {

/// The drawing is placed by hand, as with other files.
void ImportModels(const ModelOrder& order);

void addModelImport(DocumentCommands& map);

}  // namespace technical
