// Counts of the selected texts or, without any, of all.
#pragma once

class WVGDoc;

void showTextStatistics(WVGDoc& document);
