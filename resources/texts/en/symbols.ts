<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/>
  <message id="symbols.new"><translation>New symbol</translation></message>
  <message id="symbols.name"><translation>Name:</translation></message>
  <message id="symbols.source"><translation>Symbols in</translation></message>
  <message id="symbols.this-drawing"><translation>This drawing</translation></message>
  <message id="symbols.open-library"><translation>Open library…</translation></message>
  <message id="symbols.list"><translation>Symbols</translation></message>
  <message id="symbols.insert"><translation>Insert</translation></message>
  <message id="symbols.insert-tip"><translation>Place the symbol in the drawing</translation></message>
  <message id="symbols.edit"><translation>Edit</translation></message>
  <message id="symbols.edit-tip"><translation>Change the symbol wherever it is placed</translation></message>
  <message id="symbols.rename"><translation>Rename</translation></message>
  <message id="symbols.delete"><translation>Delete</translation></message>
  <message id="symbols.delete-tip"><translation>Remove the symbol from the drawing</translation></message>
  <message id="symbols.save-library"><translation>Save library…</translation></message>
  <message id="symbols.save-library-tip"><translation>Save the symbols of this drawing for other drawings</translation></message>
  <message id="symbols.close-library"><translation>Close library</translation></message>
  <message id="symbols.still-used"><translation>“%1” is placed %2 times. Delete it, and leave these places as ordinary groups?</translation></message>
  <message id="symbols.outdated"><translation>“%1” has been changed in the library since it came into this drawing. Change it here, too, wherever it is placed?</translation></message>
  <message id="symbols.nothing-to-save"><translation>The drawing has no symbols.</translation></message>
  <message id="symbols.no-library"><translation>“%1” is no symbol library.</translation></message>
  <message id="symbols.kind"><translation>symbol “%1”</translation></message>
  <message id="symbols.finish"><translation>Finish editing symbol</translation></message>
  <message id="symbols.bar"><translation>Symbol</translation></message>
  <message id="symbols.library-format"><translation>Symbol library</translation></message>
</context>
</TS>
