// Files with styles as the user asks for them: he chooses the file, and is told what fails.
#pragma once

class WVGDoc;

void askAndSaveStyleSheet(WVGDoc& document);
void askAndLoadStyleSheet(WVGDoc& document);
/// New drawings begin with the styles of this one.
void saveAsDefaultStyles(WVGDoc& document);
