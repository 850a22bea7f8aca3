#include "module/states/Tools.h"

#include "tools/ellipse/EllipseTool.h"
#include "tools/pick/PickTool.h"
#include "tools/polygon/PolygonTool.h"
#include "tools/rectangle/RectangleTool.h"
#include "tools/zoom/ZoomTool.h"

void initializeTools() {
  InitializePickTool();
  InitializeRectangleTool();
  InitializeEllipseTool();
  InitializePolygonTool();
  InitializeZoomTools();
}
