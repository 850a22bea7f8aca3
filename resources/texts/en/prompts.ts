<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- What to do next with the selecting tool; kinds are those of GetSelectionHintKind -->
  <message id="prompt.contents"><translation>Editing the contents of a container</translation></message>
  <message id="prompt.rollover"><translation>Editing a rollover</translation></message>
  <message id="prompt.symbol"><translation>Editing a symbol: it changes wherever it is placed</translation></message>
  <message id="prompt.locked"><translation>Unlock it to change it</translation></message>
  <message id="prompt.key-frames"><translation>Drag to move it in all frames; to move it only here, insert a key frame first</translation></message>
  <message id="prompt.guide"><translation>Drag to move; click again to turn it</translation></message>
  <message id="prompt.kind1"><translation>Drag to move; Shift+click adds or removes</translation></message>
  <message id="prompt.kind2"><translation>Ctrl+click selects inside the group</translation></message>
  <message id="prompt.kind3"><translation>Double-click to edit nodes</translation></message>
  <message id="prompt.kind7"><translation>Double-click to edit the text</translation></message>
  <message id="prompt.kind8"><translation>Double-click to edit the text</translation></message>
  <message id="prompt.kind15"><translation>Double-click to edit the text</translation></message>
</context>
<context>
  <name/><!-- With other tools, by their commands -->
  <message id="prompt.39901"><translation>Drag nodes; double-click adds or removes one</translation></message>
  <message id="prompt.40002"><translation>Click two places of an outline, or drag across objects</translation></message>
  <message id="prompt.40101"><translation>Drag over what is to go; Ctrl keeps straight</translation></message>
  <message id="prompt.39194"><translation>Click or drag to enlarge; right-click to reduce</translation></message>
  <message id="prompt.39195"><translation>Drag to move the view</translation></message>
  <message id="prompt.38992"><translation>Drag to draw by hand; click both ends of a straight line</translation></message>
  <message id="prompt.38588"><translation>Drag from one object to the other</translation></message>
  <message id="prompt.38589"><translation>Drag from one object to the other</translation></message>
  <message id="prompt.37781"><translation>Drag to draw. %1: square, %2: from the centre</translation></message>
  <message id="prompt.37377"><translation>Drag to draw. %1: circle, %2: from the centre</translation></message>
  <message id="prompt.37478"><translation>Drag to draw. %1: regular, %2: from the centre</translation></message>
  <message id="prompt.37579"><translation>Drag to draw. %1: round, %2: from the centre</translation></message>
  <message id="prompt.40212"><translation>Drag to draw. %1: as high as wide, %2: from the centre</translation></message>
  <message id="prompt.40213"><translation>Drag to draw. %1: as high as wide, %2: from the centre</translation></message>
  <message id="prompt.40214"><translation>Drag to draw. %1: as high as wide, %2: from the centre</translation></message>
  <message id="prompt.40215"><translation>Drag to draw. %1: as high as wide, %2: from the centre</translation></message>
  <message id="prompt.40216"><translation>Drag to draw. %1: as high as wide, %2: from the centre</translation></message>
  <message id="prompt.40217"><translation>Drag to draw. %1: as high as wide, %2: from the centre</translation></message>
  <message id="prompt.37680"><translation>Drag to draw. %1: square, %2: from the centre</translation></message>
  <message id="prompt.control"><translation>Ctrl</translation></message>
  <message id="prompt.shift"><translation>Shift</translation></message>
  <message id="prompt.32922"><translation>Click for free text, drag for a frame</translation></message>
  <message id="prompt.39598"><translation>Drag across an object for a gradient</translation></message>
</context>
<context>
  <name/><!-- During short tasks, by the numbers of their states -->
  <message id="prompt.writing"><translation>Type; click outside to end</translation></message>
  <message id="prompt.state19"><translation>Click an object; Esc cancels</translation></message>
  <message id="prompt.blend-path"><translation>Click the path for the blend; Esc cancels</translation></message>
  <message id="prompt.state38"><translation>Click the container; Esc cancels</translation></message>
  <message id="prompt.state109"><translation>Click to place, or drag for the size; Esc cancels</translation></message>
  <message id="prompt.state111"><translation>Click where the form field goes; Esc cancels</translation></message>
  <message id="prompt.state112"><translation>Click to place, or drag for the size; Esc cancels</translation></message>
  <message id="prompt.state121"><translation>Drag pages into order; double-click one to open it</translation></message>
  <message id="prompt.cancel"><translation>Esc cancels</translation></message>
</context>
<context>
  <name/><!-- What the tools draw, by their commands -->
  <message id="draws.38992"><translation>curve</translation></message>
  <message id="draws.39295"><translation>curve</translation></message>
  <message id="draws.38588"><translation>connector</translation></message>
  <message id="draws.38589"><translation>connector</translation></message>
  <message id="draws.37781"><translation>rectangle</translation></message>
  <message id="draws.37377"><translation>ellipse</translation></message>
  <message id="draws.37478"><translation>polygon</translation></message>
  <message id="draws.37579"><translation>spiral</translation></message>
  <message id="draws.37680"><translation>grid of cells</translation></message>
  <message id="draws.40212"><translation>arrow</translation></message>
  <message id="draws.40213"><translation>banner</translation></message>
  <message id="draws.40214"><translation>callout box</translation></message>
  <message id="draws.40215"><translation>double arrow</translation></message>
  <message id="draws.40216"><translation>chevron</translation></message>
  <message id="draws.40217"><translation>round callout</translation></message>
  <message id="draws.32922"><translation>text</translation></message>
  <message id="draws.38690"><translation>dimension</translation></message>
  <message id="draws.38691"><translation>dimension</translation></message>
  <message id="draws.38692"><translation>dimension</translation></message>
  <message id="draws.38694"><translation>dimension</translation></message>
  <message id="draws.38693"><translation>callout</translation></message>
</context>
</TS>
