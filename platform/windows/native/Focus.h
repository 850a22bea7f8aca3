// Questions about where the keys go.
#pragma once

namespace native {

/// Whether the focus is in a field that takes characters.
bool isTextBeingTyped();
/// Whether it takes letters at all, if only to find what begins with them.
bool areLettersTaken();
/// Whether that field holds characters that nobody has taken yet.
bool isFieldHalfTyped();
/// The line there shows again what was in it before.
void forgetHalfTyped();
/// Whether a field has a use of its own for a key with Control: select all, clipboard, undo.
bool isKeyOfField(int key);

}  // namespace native
