// Writes and edits text in the drawing. A click makes a line of text, a drag a frame for
// paragraphs; a click on an outline writes along it, one just inside a closed shape fills the
// shape.
#pragma once

class IVGTextCommands;

/// Makes the tool known, with the states that edit text and link its frames. Once, before any view
/// is made.
void InitializeTextTool(IVGTextCommands& commands);

namespace tools {

/// Those that it was made known with.
IVGTextCommands& textCommands();

}  // namespace tools
