<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The panel with all characters of a font -->
  <message id="characters.font"><translation>&amp;Font:</translation></message>
  <message id="characters.set"><translation>Character &amp;set:</translation></message>
  <message id="characters.all"><translation>All characters</translation></message>
  <message id="characters.grid"><translation>Characters</translation></message>
  <message id="characters.code"><translation>&amp;Code:</translation></message>
  <message id="characters.code-tip"><translation>The number of a character, or its code as in U+2300</translation></message>
  <message id="characters.size"><translation>Si&amp;ze:</translation></message>
  <message id="characters.size-tip"><translation>Font size of a character that is placed as a curve</translation></message>
  <message id="characters.extended"><translation>&amp;Extended characters only</translation></message>
  <message id="characters.tile"><translation>&amp;Tile over the page</translation></message>
  <message id="characters.tile-options"><translation>&amp;Options…</translation></message>
  <message id="characters.insert"><translation>&amp;Insert</translation></message>
  <message id="characters.insert-tip"><translation>Insert the character into the text being edited, or as a curve</translation></message>
</context>
<context>
  <name/><!-- A character repeated over the page -->
  <message id="symbol-tiles.title"><translation>Tile options</translation></message>
  <message id="symbol-tiles.width"><translation>&amp;Horizontal spacing:</translation></message>
  <message id="symbol-tiles.height"><translation>&amp;Vertical spacing:</translation></message>
  <message id="symbol-tiles.same"><translation>&amp;Same in both directions</translation></message>
  <message id="symbol-tiles.placement"><translation>&amp;Arrangement:</translation></message>
  <message id="symbol-tiles.grid"><translation>Grid</translation></message>
  <message id="symbol-tiles.brick"><translation>Brick</translation></message>
</context>
<context>
  <name/><!-- A character made from an object -->
  <message id="font-character.title"><translation>Create font symbol</translation></message>
  <message id="font-character.font"><translation>Add to &amp;font:</translation></message>
  <message id="font-character.remark"><translation>The font itself stays as it is. A copy of it with the new character is installed for you.</translation></message>
  <message id="font-character.copy"><translation>%1 Custom</translation></message>
  <message id="font-character.added"><translation>Added to the font "%1" as %2</translation></message>
  <message id="font-character.no-fonts"><translation>No installed font can take new characters. TrueType fonts can that allow changes.</translation></message>
  <message id="font.forbids-changes"><translation>The font "%1" does not allow changes.</translation></message>
  <message id="font.not-true-type"><translation>"%1" is not a plain TrueType font, so it cannot take new characters.</translation></message>
  <message id="font.shape-empty"><translation>The object has no area, so it cannot become a character.</translation></message>
  <message id="font.full"><translation>The font "%1" has no room for more characters.</translation></message>
</context>
</TS>
