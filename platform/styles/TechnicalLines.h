// The lines of technical drawings as named styles.
#pragma once

class WStyleList;

/// Wide lines for what can be seen, narrow ones for all that is said about it. Those whose names
/// are taken stay as they are.
void addTechnicalLines(WStyleList& styles);
