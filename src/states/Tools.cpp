#include "module/states/Tools.h"

#include "tools/bezier/BezierTool.h"
#include "tools/connector/ConnectorTool.h"
#include "tools/dimension/DimensionTool.h"
#include "tools/ellipse/EllipseTool.h"
#include "tools/eraser/EraserTool.h"
#include "tools/eyedropper/EyedropperTool.h"
#include "tools/fill/FillTool.h"
#include "tools/freehand/FreehandTool.h"
#include "tools/graphpaper/GraphPaperTool.h"
#include "tools/knife/KnifeTool.h"
#include "tools/liveshape/LiveShapeTool.h"
#include "tools/meshfill/MeshFillTool.h"
#include "tools/node/NodeTool.h"
#include "tools/pick/PickTool.h"
#include "tools/polygon/PolygonTool.h"
#include "tools/rectangle/RectangleTool.h"
#include "tools/spiral/SpiralTool.h"
#include "tools/zoom/ZoomTool.h"

void initializeTools() {
  InitializePickTool();
  InitializeNodeTool();
  InitializeKnifeTool();
  InitializeEraserTool();
  InitializeRectangleTool();
  InitializeEllipseTool();
  InitializePolygonTool();
  InitializeSpiralTool();
  InitializeGraphPaperTool();
  InitializeLiveShapeTool();
  InitializeFreehandTool();
  InitializeBezierTool();
  InitializeDimensionTool();
  InitializeConnectorTool();
  InitializeEyedropperTool();
  InitializeFillTool();
  InitializeMeshFillTool();
  InitializeZoomTools();
}
