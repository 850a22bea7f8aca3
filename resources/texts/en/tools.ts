<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Why a tool cannot be used -->
  <message id="tools.noDrawing"><translation>No drawing is open.</translation></message>
  <message id="tools.notThere"><translation>This tool is not there.</translation></message>
  <message id="tools.too-many-cells"><translation>A grid can have %1 cells at most.</translation></message>
  <message id="tools.busy"><translation>The drawing is being worked on. Please wait until that has ended.</translation></message>
</context>
<context>
  <name/><!-- What the pointer has snapped to, beside it -->
  <message id="31814"><extra-name>snapNode</extra-name><translation>Node</translation></message>
  <message id="31815"><extra-name>snapIntersection</extra-name><translation>Intersection</translation></message>
  <message id="31816"><extra-name>snapMidpoint</extra-name><translation>Midpoint</translation></message>
  <message id="31817"><extra-name>snapQuadrant</extra-name><translation>Quadrant</translation></message>
  <message id="31818"><extra-name>snapTangent</extra-name><translation>Tangent</translation></message>
  <message id="31819"><extra-name>snapEdge</extra-name><translation>Edge</translation></message>
  <message id="31820"><extra-name>snapCentre</extra-name><translation>Centre</translation></message>
  <message id="31821"><extra-name>snapGrid</extra-name><translation>Grid</translation></message>
  <message id="31823"><extra-name>snapPerpendicular</extra-name><translation>Perpendicular</translation></message>
  <message id="31824"><extra-name>snapLineEnd</extra-name><translation>End of line</translation></message>
</context>
<context>
  <name/><!-- The same in the status bar -->
  <message id="31780"><extra-name>atPointer</extra-name><translation>At the pointer</translation></message>
  <message id="31781"><extra-name>onCentre</extra-name><translation>On a centre</translation></message>
  <message id="31782"><extra-name>onEdgeOrGuide</extra-name><translation>On an edge or a guide</translation></message>
  <message id="31783"><extra-name>onGrid</extra-name><translation>On the grid</translation></message>
  <message id="31784"><extra-name>onIntersection</extra-name><translation>On an intersection</translation></message>
  <message id="31785"><extra-name>onMidpoint</extra-name><translation>On a midpoint</translation></message>
  <message id="31786"><extra-name>onNode</extra-name><translation>On a node</translation></message>
  <message id="31787"><extra-name>onQuadrant</extra-name><translation>On a quadrant</translation></message>
  <message id="31788"><extra-name>onTangentPoint</extra-name><translation>On a tangent point</translation></message>
  <message id="31789"><extra-name>atRightAngles</extra-name><translation>At right angles</translation></message>
  <message id="31790"><extra-name>onLineOfText</extra-name><translation>On a line of text</translation></message>
</context>
<context>
  <name/><!-- What is measured while drawing and transforming -->
  <message id="28896"><extra-name>widthByHeight</extra-name><translation>%1 × %2</translation></message>
  <message id="28902"><extra-name>scaledTo</extra-name><translation>Scaled to %1 %%2</translation></message>
  <message id="28903"><extra-name>heightScaledTo</extra-name><translation>Height %1 %%2</translation></message>
  <message id="28904"><extra-name>widthScaledTo</extra-name><translation>Width %1 %%2</translation></message>
  <message id="29050"><extra-name>mirroredSuffix</extra-name><translation>, mirrored</translation></message>
  <message id="28905"><extra-name>angle</extra-name><translation>Angle %1</translation></message>
  <message id="28948"><extra-name>fromTo</extra-name><translation>From %1 to %2</translation></message>
  <message id="28949"><extra-name>cornersAndCentre</extra-name><translation>Corners %1 and %2, centre %3</translation></message>
  <message id="28952"><extra-name>outOfRange</extra-name><translation>out of range</translation></message>
  <message id="28978"><extra-name>movedBy</extra-name><translation>Moved by %1 at %2 (%3)</translation></message>
  <message id="29039"><extra-name>xAndY</extra-name><translation>%1, %2</translation></message>
  <message id="32083"><extra-name>segmentCurveAndAngle</extra-name><translation>Segment %1, whole curve %2, angle %3</translation></message>
  <message id="readout.place"><translation>(%1; %2)</translation></message>
  <message id="readout.text"><translation>Text at %1, %2</translation></message>
  <message id="readout.line"><translation>%1, %2</translation></message>
  <message id="readout.sharpness"><translation>Sharpness %1</translation></message>
  <message id="readout.radius"><translation>R %1</translation></message>
  <message id="readout.turned"><translation>Turned by %1</translation></message>
  <message id="readout.skewed"><translation>Skewed by %1</translation></message>
  <message id="28942"><extra-name>readoutOffset</extra-name><translation>%1 (%2)</translation></message>
  <message id="29063"><extra-name>readoutSpacing</extra-name><translation>%1: %2 (%3)</translation></message>
  <message id="29637"><extra-name>readoutDepth</extra-name><translation>Depth %1</translation></message>
  <message id="28990"><extra-name>readoutDepthAndAngle</extra-name><translation>Depth %1, angle %2</translation></message>
  <message id="28900"><extra-name>readoutLineSpacing</extra-name><translation>Line spacing</translation></message>
  <message id="28894"><extra-name>readoutParagraphSpacing</extra-name><translation>Paragraph spacing</translation></message>
  <message id="28898"><extra-name>readoutCharacterSpacing</extra-name><translation>Character spacing</translation></message>
  <message id="28899"><extra-name>readoutWordSpacing</extra-name><translation>Word spacing</translation></message>
  <message id="28932"><extra-name>readoutLetters</extra-name><translation>%1 letters chosen</translation></message>
  <message id="readout.copy"><translation>Copy: %1</translation></message>
</context>
<context>
  <name/><!-- What the tool in use does next -->
  <message id="31801"><extra-name>pickHint</extra-name><translation>Click an object or drag a frame; Shift adds, Ctrl picks from a group, Alt picks what lies below</translation></message>
  <message id="30826"><extra-name>selectionHint</extra-name><translation>Drag to move, pull a handle to stretch; click again to turn and skew; the right button leaves a copy</translation></message>
  <message id="31800"><extra-name>turningHint</extra-name><translation>Pull a corner to turn, a side to skew; Ctrl keeps to steps; the centre can be moved</translation></message>
  <message id="prompt.all-nodes"><translation>All nodes are selected; for all objects choose Edit ▸ Select ▸ Select all objects</translation></message>
  <message id="prompt.first-node"><translation>Click for a corner, drag for a smooth node</translation></message>
  <message id="prompt.next-node"><translation>Click or drag the next node; Enter or a double click ends the curve, Backspace takes a node back</translation></message>
  <message id="prompt.measure-from"><translation>Click the first point to measure</translation></message>
  <message id="prompt.measure-to"><translation>Click the second point</translation></message>
  <message id="prompt.place-text"><translation>Click where the text is to stand</translation></message>
  <message id="prompt.angle-corner"><translation>Click the corner of the angle</translation></message>
  <message id="prompt.angle-from"><translation>Click a point of the first leg</translation></message>
  <message id="prompt.angle-to"><translation>Click a point of the second leg</translation></message>
  <message id="prompt.leader-tip"><translation>Click what the callout points at</translation></message>
  <message id="prompt.leader-elbow"><translation>Click where the line bends, or double-click where it ends</translation></message>
  <message id="bar.distortion"><translation>Distortion</translation></message>
  <message id="bar.envelope"><translation>Envelope</translation></message>
  <message id="bar.brush"><translation>Brush stroke</translation></message>
  <message id="bar.lens"><translation>Lens</translation></message>
  <message id="bar.shadow"><translation>Drop shadow</translation></message>
  <message id="bar.transparency"><translation>Transparency</translation></message>
  <message id="prompt.contour"><translation>Drag away from an object, or into it, for a contour; pull its handles to change it</translation></message>
  <message id="prompt.blend"><translation>Drag from one shape to another</translation></message>
  <message id="prompt.extrude"><translation>Drag from an object as far as its body shall reach, or to its vanishing point; pull at its handles to change it</translation></message>
  <message id="extrude.hidden"><translation>Hidden behind the object: drag beyond its edge</translation></message>
  <message id="prompt.shadow"><translation>Drag from an object to where its shadow falls; the slider sets how dark it is</translation></message>
  <message id="prompt.distort"><translation>Drag from the centre of the distortion</translation></message>
  <message id="prompt.envelope"><translation>Click an object, then pull at the sides of its frame</translation></message>
  <message id="prompt.perspective"><translation>Pull at the corners, or at the points where the sides meet</translation></message>
  <message id="prompt.transparency"><translation>Drag from where the object covers to where all shows through</translation></message>
  <message id="prompt.brush"><translation>Drag to draw a stroke</translation></message>
  <message id="prompt.gradient"><translation>Drag across an object for a gradient; click an end, then a colour</translation></message>
  <message id="prompt.mesh"><translation>Click an object for a mesh, a node for its colour; double-click between the lines for another node</translation></message>
  <message id="prompt.take-fill"><translation>Click a fill, an outline or a picture to take its colour</translation></message>
  <message id="prompt.give-fill"><translation>Click inside an object or on its outline; with Shift take another colour</translation></message>
</context>
<context>
  <name/><!-- What tools draw with, on the property bar and in dialogs -->
  <message id="bar.spiral"><translation>Spiral</translation></message>
  <message id="bar.live-shape"><translation>Shape</translation></message>
  <message id="bar.cells"><translation>Grid of cells</translation></message>
  <message id="bar.eraser"><translation>Eraser</translation></message>
  <message id="bar.zoom"><translation>Zoom</translation></message>
  <message id="bar.pan"><translation>Pan</translation></message>
  <message id="connector.straight"><translation>Straight</translation></message>
  <message id="connector.angled"><translation>With corners</translation></message>
  <message id="live.arrow"><translation>Arrow</translation></message>
  <message id="live.banner"><translation>Banner</translation></message>
  <message id="live.callout"><translation>Callout box</translation></message>
  <message id="live.double-arrow"><translation>Double arrow</translation></message>
  <message id="live.chevron"><translation>Chevron</translation></message>
  <message id="live.round-callout"><translation>Round callout</translation></message>
  <message id="bar.mesh"><translation>Mesh fill</translation></message>
  <message id="bar.fill-tool"><translation>Fill</translation></message>
  <message id="field.turns"><translation>Turns</translation></message>
  <message id="field.growth"><translation>Growth %</translation></message>
  <message id="field.columns"><translation>Columns</translation></message>
  <message id="field.rows"><translation>Rows</translation></message>
  <message id="field.eraser"><translation>Width</translation></message>
  <message id="field.precision"><translation>Precision</translation></message>
  <message id="field.prefix"><translation>Prefix</translation></message>
  <message id="field.suffix"><translation>Suffix</translation></message>
  <message id="eraser.round"><translation>Round</translation></message>
  <message id="eraser.square"><translation>Square</translation></message>
  <message id="dimension.decimal"><translation>Decimal</translation></message>
  <message id="dimension.decimal-unit"><translation>Decimal with unit</translation></message>
  <message id="dimension.fraction"><translation>Fraction</translation></message>
  <message id="dimension.fraction-unit"><translation>Fraction with unit</translation></message>
  <message id="dimension.title"><translation>Dimension</translation></message>
  <message id="dimension.text"><translation>&amp;Text:</translation></message>
  <message id="dimension.follows"><translation>Up&amp;date automatically</translation></message>
  <message id="dimension.unit"><translation>&amp;Unit:</translation></message>
  <message id="dimension.shows-unit"><translation>&amp;Show the unit</translation></message>
  <message id="dimension.leading-zero"><translation>Leading &amp;zero</translation></message>
  <message id="dimension.place"><translation>&amp;Position:</translation></message>
  <message id="dimension.above"><translation>&amp;Above the line</translation></message>
  <message id="dimension.within"><translation>&amp;Within the line</translation></message>
  <message id="dimension.below"><translation>&amp;Below the line</translation></message>
  <message id="dimension.centred"><translation>&amp;Centred between the arrows</translation></message>
  <message id="dimension.horizontal"><translation>Always &amp;horizontal</translation></message>
  <message id="callout.title"><translation>Callout</translation></message>
  <message id="callout.balloon"><translation>In a &amp;circle</translation></message>
</context>
</TS>
