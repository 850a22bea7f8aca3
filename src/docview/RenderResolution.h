// How finely things are drawn that only a picture can stand for, in files and on paper.
#pragma once

class WVGDoc;

/// The drawing takes the program's resolution, and does not count as changed by that.
void takeRenderResolution(WVGDoc& document);
