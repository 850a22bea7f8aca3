<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- What is selected: %1 is the object or what has been said of it so far -->
  <message id="28895"><extra-name>onLayer</extra-name><translation>%1 on layer %2</translation></message>
  <message id="status.layer"><translation>Layer</translation></message>
  <message id="status.active-layer"><translation>Active layer: %1</translation></message>
  <message id="status.on"><translation>%1 on %2</translation></message>
  <message id="29705"><extra-name>onLayerOfAllPages</extra-name><translation>%1 (all pages)</translation></message>
  <message id="29029"><extra-name>inGroup</extra-name><translation>%1 in a group</translation></message>
  <message id="status.in-container"><translation>%1 in a container</translation></message>
  <message id="status.in-symbol"><translation>%1 in the symbol %2</translation></message>
  <message id="status.in-rollover"><translation>%1 in a rollover (%2)</translation></message>
  <message id="28977"><extra-name>onSeveralLayers</extra-name><translation>%1 on several layers</translation></message>
  <message id="29107"><extra-name>lockedPrefix</extra-name><translation>Locked:</translation></message>
  <message id="status.named"><translation>%1: %2</translation></message>
  <message id="status.remark"><translation>%1 (%2)</translation></message>
  <message id="28917"><extra-name>objectCount</extra-name><translation>%1 objects</translation></message>
  <message id="status.some-locked"><translation>%1, %2 of them locked,</translation></message>
  <message id="29048"><extra-name>clonedKind</extra-name><translation>cloned %1</translation></message>
  <message id="29049"><extra-name>originalKind</extra-name><translation>original %1</translation></message>
  <message id="29028"><extra-name>controlKind</extra-name><translation>%1 with %2</translation></message>
  <message id="status.carried-text"><extra-name>carriedText</extra-name><translation>text</translation></message>
  <message id="29045"><extra-name>lensPart</extra-name><translation>lens</translation></message>
  <message id="28897"><extra-name>envelopePart</extra-name><translation>envelope</translation></message>
  <message id="29064"><extra-name>perspectivePart</extra-name><translation>perspective</translation></message>
  <message id="29093"><extra-name>distortionPart</extra-name><translation>distortion</translation></message>
  <message id="31958"><extra-name>svgPart</extra-name><translation>SVG attributes</translation></message>
  <message id="29067"><extra-name>lensGroupPart</extra-name><translation>frozen lens</translation></message>
  <message id="status.with-contents"><translation>container</translation></message>
  <message id="30429"><extra-name>presetPart</extra-name><translation>preset</translation></message>
</context>
<context>
  <name/><!-- The same in short -->
  <message id="6563"><extra-name>nothingSelected</extra-name><translation>Nothing selected</translation></message>
  <message id="status.one-object"><translation>1 object</translation></message>
  <message id="31948"><extra-name>lockedObject</extra-name><translation>Locked object</translation></message>
  <message id="29025"><extra-name>objectsOfSeveralKinds</extra-name><translation>Objects of several kinds</translation></message>
  <message id="29059"><extra-name>severalLikeThis</extra-name><translation>Several like this %1</translation></message>
  <message id="status.several-layers"><translation>Several layers</translation></message>
</context>
<context>
  <name/><!-- What the status bar can tell of the machine -->
  <message id="status.caps"><extra-name>capsLocked</extra-name><translation>Caps</translation></message>
  <message id="status.num"><extra-name>numLocked</extra-name><translation>Num</translation></message>
  <message id="status.scroll"><extra-name>scrollLocked</extra-name><translation>Scroll</translation></message>
  <message id="status.memory"><extra-name>memoryInUse</extra-name><translation>Memory: %1</translation></message>
  <message id="status.swap"><extra-name>swapInUse</extra-name><translation>Swap: %1 of %2</translation></message>
  <message id="status.no-swap"><extra-name>noSwapSpace</extra-name><translation>No swap space</translation></message>
</context>
<context>
  <name/><!-- Kinds of objects, as they stand inside a sentence -->
  <message id="28906"><extra-name>groupOfObjects</extra-name><translation>group of %1 objects</translation></message>
  <message id="status.group-of-one"><translation>group of 1 object</translation></message>
  <message id="28907"><extra-name>rectangle</extra-name><translation>rectangle</translation></message>
  <message id="28908"><extra-name>ellipse</extra-name><translation>ellipse</translation></message>
  <message id="status.arc"><translation>arc</translation></message>
  <message id="status.pie"><translation>pie</translation></message>
  <message id="28909"><extra-name>curve</extra-name><translation>curve</translation></message>
  <message id="29000"><extra-name>polygon</extra-name><translation>polygon</translation></message>
  <message id="29004"><extra-name>spiral</extra-name><translation>spiral</translation></message>
  <message id="28935"><extra-name>gridOfCells</extra-name><translation>grid of cells</translation></message>
  <message id="29005"><extra-name>polygonWithCorners</extra-name><translation>polygon with %1 corners</translation></message>
  <message id="status.star"><translation>star with %1 points</translation></message>
  <message id="29055"><extra-name>freeText</extra-name><translation>free text</translation></message>
  <message id="29054"><extra-name>framedText</extra-name><translation>framed text</translation></message>
  <message id="28997"><extra-name>textOnPath</extra-name><translation>text on a path</translation></message>
  <message id="28911"><extra-name>bitmap</extra-name><translation>bitmap</translation></message>
  <message id="29090"><extra-name>linkedBitmap</extra-name><translation>Linked: %1 (%2)</translation></message>
  <message id="31221"><extra-name>bitmapOfMode</extra-name><translation>%1 bitmap</translation></message>
  <message id="29091"><extra-name>guide</extra-name><translation>guide</translation></message>
  <message id="29072"><extra-name>connector</extra-name><translation>connector</translation></message>
  <message id="29053"><extra-name>dimension</extra-name><translation>dimension</translation></message>
  <message id="29046"><extra-name>callout</extra-name><translation>callout</translation></message>
  <message id="28994"><extra-name>blend</extra-name><translation>blend</translation></message>
  <message id="28996"><extra-name>compoundBlend</extra-name><translation>compound blend</translation></message>
  <message id="29035"><extra-name>contour</extra-name><translation>contour</translation></message>
  <message id="28995"><extra-name>extrusion</extra-name><translation>extrusion</translation></message>
  <message id="29065"><extra-name>bevel</extra-name><translation>bevel</translation></message>
  <message id="29094"><extra-name>dropShadow</extra-name><translation>drop shadow</translation></message>
  <message id="29084"><extra-name>brushStroke</extra-name><translation>brush stroke</translation></message>
  <message id="29118"><extra-name>mesh</extra-name><translation>mesh</translation></message>
  <message id="28988"><extra-name>embeddedObject</extra-name><translation>embedded object</translation></message>
  <message id="status.linked-file-object"><extra-name>linkedFileObject</extra-name><translation>linked file</translation></message>
  <message id="29110"><extra-name>formField</extra-name><translation>form field</translation></message>
  <message id="kind.sound"><extra-name>soundObject</extra-name><translation>sound</translation></message>
  <message id="29111"><extra-name>javaApplet</extra-name><translation>Java applet</translation></message>
  <message id="29112"><extra-name>fileOnWebPage</extra-name><translation>embedded web file</translation></message>
  <message id="status.3d"><translation>3D object</translation></message>
  <message id="31957"><extra-name>foreignObject</extra-name><translation>foreign object</translation></message>
  <message id="30156"><extra-name>liveShape</extra-name><translation>shape</translation></message>
  <message id="31487"><extra-name>anyObject</extra-name><translation>object</translation></message>
</context>
<context>
  <name/><!-- Colours and resolution of bitmaps -->
  <message id="31216"><extra-name>rgbMode</extra-name><translation>RGB</translation></message>
  <message id="31215"><extra-name>cmykMode</extra-name><translation>CMYK</translation></message>
  <message id="31214"><extra-name>greyMode</extra-name><translation>grey</translation></message>
  <message id="28912"><extra-name>blackAndWhiteMode</extra-name><translation>black-and-white</translation></message>
  <message id="31218"><extra-name>duotoneMode</extra-name><translation>duotone</translation></message>
  <message id="31219"><extra-name>paletteMode</extra-name><translation>palette</translation></message>
  <message id="31217"><extra-name>labMode</extra-name><translation>Lab</translation></message>
  <message id="32108"><extra-name>multiInkMode</extra-name><translation>multi-ink</translation></message>
  <message id="31220"><extra-name>bitsPerPixel</extra-name><translation>%1-bit</translation></message>
  <message id="status.dpi"><translation>%1 dpi</translation></message>
  <message id="29642"><extra-name>dpiAcrossAndUp</extra-name><translation>%1 × %2 dpi</translation></message>
</context>
<context>
  <name/><!-- Details of the selection -->
  <message id="28950"><extra-name>sizeAndCentre</extra-name><translation>%1, centre %2</translation></message>
  <message id="28946"><extra-name>atPlace</extra-name><translation>at %1</translation></message>
  <message id="28947"><extra-name>nodeCount</extra-name><translation>%1 nodes</translation></message>
  <message id="28918"><extra-name>nodesInParts</extra-name><translation>%1 nodes in %2 parts</translation></message>
  <message id="29071"><extra-name>nodesOfPolygon</extra-name><translation>Polygon with %1 nodes</translation></message>
  <message id="29070"><extra-name>nodesOfPolygonInParts</extra-name><translation>Polygon with %1 nodes in %2 parts</translation></message>
</context>
<context>
  <name/><!-- Where a tool draws: %1 is the kind of object, or the layer -->
  <message id="status.new"><translation>New %1</translation></message>
  <message id="28893"><extra-name>lockedLayerCannotBeDrawnOn</extra-name><translation>Nothing can be drawn: %1 is locked</translation></message>
  <message id="status.hidden-layer"><translation>Nothing can be drawn: %1 is hidden</translation></message>
</context>
<context>
  <name/><!-- What a tool changes -->
  <message id="28931"><extra-name>fromToInAll</extra-name><translation>From %1 to %2, %3 in all</translation></message>
  <message id="28929"><extra-name>cornerRadius</extra-name><translation>Corner radius %1 (%2 %)</translation></message>
  <message id="28920"><extra-name>firstNodeOfClosedCurve</extra-name><translation>First node of a closed curve (%1)</translation></message>
  <message id="28921"><extra-name>firstNode</extra-name><translation>First node (%1)</translation></message>
  <message id="28922"><extra-name>nodeAfterLine</extra-name><translation>Node after a line (%1)</translation></message>
  <message id="28923"><extra-name>nodeAfterCurve</extra-name><translation>Node after a curve (%1)</translation></message>
  <message id="28924"><extra-name>symmetricalJoint</extra-name><translation>symmetrical</translation></message>
  <message id="28925"><extra-name>smoothJoint</extra-name><translation>smooth</translation></message>
  <message id="28926"><extra-name>cornerJoint</extra-name><translation>corner</translation></message>
  <message id="status.at"><translation>%1 at %2</translation></message>
  <message id="29068"><extra-name>nodesChosenInParts</extra-name><translation>%1 nodes chosen in %2 parts</translation></message>
  <message id="29069"><extra-name>nodesChosen</extra-name><translation>%1 nodes chosen</translation></message>
</context>
<context>
  <name/><!-- Fills and outlines in words; of an outline the colour and the width -->
  <message id="28914"><extra-name>noColour</extra-name><translation>None</translation></message>
  <message id="28915"><extra-name>gradientFill</extra-name><translation>Gradient</translation></message>
  <message id="29088"><extra-name>twoColourPattern</extra-name><translation>Two-colour pattern</translation></message>
  <message id="29085"><extra-name>bitmapPattern</extra-name><translation>Bitmap pattern</translation></message>
  <message id="29086"><extra-name>drawnPattern</extra-name><translation>Drawn pattern</translation></message>
  <message id="29087"><extra-name>textureFill</extra-name><translation>Texture</translation></message>
  <message id="32080"><extra-name>hatching</extra-name><translation>Hatching</translation></message>
  <message id="29122"><extra-name>meshFill</extra-name><translation>Mesh fill</translation></message>
  <message id="30435"><extra-name>colourAndWidth</extra-name><translation>%1, %2</translation></message>
  <message id="30436"><extra-name>colourAndHairline</extra-name><translation>%1, hairline</translation></message>
  <message id="29038"><extra-name>colourAndTint</extra-name><translation>%1 %2 %</translation></message>
  <message id="status.no-fill"><translation>No fill</translation></message>
  <message id="status.no-outline"><translation>No outline</translation></message>
  <message id="status.fills-differ"><translation>Various fills</translation></message>
  <message id="status.outlines-differ"><translation>Various outlines</translation></message>
  <message id="status.differs"><translation>Various</translation></message>
</context>
<context>
  <name/><!-- What the pointer snaps to -->
  <message id="29024"><extra-name>snapsToGridObjectsGuides</extra-name><translation>Grid, objects, guides</translation></message>
  <message id="28975"><extra-name>snapsToGridObjects</extra-name><translation>Grid, objects</translation></message>
  <message id="29026"><extra-name>snapsToGridGuides</extra-name><translation>Grid, guides</translation></message>
  <message id="28945"><extra-name>snapsToGrid</extra-name><translation>Grid</translation></message>
  <message id="29027"><extra-name>snapsToObjectsGuides</extra-name><translation>Objects, guides</translation></message>
  <message id="28974"><extra-name>snapsToObjects</extra-name><translation>Objects</translation></message>
  <message id="status.guides"><translation>Guides</translation></message>
  <message id="status.no-snapping"><translation>No snapping</translation></message>
  <message id="status.place"><translation>X %1  Y %2</translation></message>
</context>
<context>
  <name/><!-- What the property bar shows the properties of -->
  <message id="bar.nothing"><translation>Page</translation></message>
  <message id="bar.group"><translation>Group</translation></message>
  <message id="bar.curve"><translation>Curve</translation></message>
  <message id="bar.nodes"><translation>Nodes</translation></message>
  <message id="bar.rectangle"><translation>Rectangle</translation></message>
  <message id="bar.ellipse"><translation>Ellipse</translation></message>
  <message id="bar.polygon"><translation>Polygon</translation></message>
  <message id="bar.text"><translation>Text</translation></message>
  <message id="bar.bitmap"><translation>Bitmap</translation></message>
  <message id="bar.guideline"><translation>Guide</translation></message>
  <message id="bar.dimension"><translation>Dimension</translation></message>
  <message id="bar.callout"><translation>Callout</translation></message>
  <message id="bar.connector"><translation>Connector</translation></message>
  <message id="bar.blend"><translation>Blend</translation></message>
  <message id="bar.contour"><translation>Contour</translation></message>
  <message id="bar.extrusion"><translation>Extrusion</translation></message>
  <message id="bar.object"><translation>Object</translation></message>
  <message id="31949"><extra-name>unknownObject</extra-name><translation>Unknown object</translation></message>
  <message id="35661"><extra-name>unknownObjectIsKept</extra-name><translation>Another program or a newer version made it. It is kept and saved as it is.</translation></message>
  <message id="bar.drawing-curve"><translation>New curve</translation></message>
  <message id="bar.own-size"><translation>Custom size</translation></message>
</context>
<context>
  <name/><!-- Fields of the property bar -->
  <message id="field.radius"><translation>Radius</translation></message>
  <message id="field.start-angle"><translation>Start</translation></message>
  <message id="field.end-angle"><translation>End</translation></message>
  <message id="field.corners"><translation>Points</translation></message>
  <message id="field.sharpness"><translation>Sharpness</translation></message>
  <message id="ellipse.whole"><translation>Ellipse</translation></message>
  <message id="ellipse.pie"><translation>Pie</translation></message>
  <message id="ellipse.arc"><translation>Arc</translation></message>
  <message id="polygon.plain"><translation>Polygon</translation></message>
  <message id="polygon.star"><translation>Star</translation></message>
  <message id="outline.hairline"><translation>Hairline</translation></message>
</context>
<context>
  <name/><!-- Places of the box around the selection -->
  <message id="anchor.none"><translation>Own centre</translation></message>
  <message id="anchor.top-left"><translation>Upper left</translation></message>
  <message id="anchor.top"><translation>Above</translation></message>
  <message id="anchor.top-right"><translation>Upper right</translation></message>
  <message id="anchor.left"><translation>Left</translation></message>
  <message id="anchor.centre"><translation>Centre</translation></message>
  <message id="anchor.right"><translation>Right</translation></message>
  <message id="anchor.bottom-left"><translation>Lower left</translation></message>
  <message id="anchor.bottom"><translation>Below</translation></message>
  <message id="anchor.bottom-right"><translation>Lower right</translation></message>
</context>
<context>
  <name/><!-- Choosing colours and outlines -->
  <message id="colour.other"><translation>Other colour…</translation></message>
  <message id="colour.title"><translation>Colour</translation></message>
  <message id="colour.model"><translation>&amp;Model:</translation></message>
  <message id="colour.model-cmyk"><translation>CMYK, for print</translation></message>
  <message id="colour.model-rgb"><translation>RGB, for screens</translation></message>
  <message id="colour.model-hsb"><translation>Hue, saturation, brightness</translation></message>
  <message id="colour.model-grey"><translation>Grey</translation></message>
  <message id="colour.cyan"><translation>Cyan</translation></message>
  <message id="colour.magenta"><translation>Magenta</translation></message>
  <message id="colour.yellow"><translation>Yellow</translation></message>
  <message id="colour.black"><translation>Black</translation></message>
  <message id="colour.red"><translation>Red</translation></message>
  <message id="colour.green"><translation>Green</translation></message>
  <message id="colour.blue"><translation>Blue</translation></message>
  <message id="colour.hue"><translation>Hue</translation></message>
  <message id="colour.saturation"><translation>Saturation</translation></message>
  <message id="colour.brightness"><translation>Brightness</translation></message>
  <message id="fill.uniform"><translation>Solid colour</translation></message>
  <message id="outline.width"><translation>&amp;Width:</translation></message>
  <message id="outline.colour"><translation>&amp;Colour:</translation></message>
  <message id="outline.style"><translation>St&amp;yle:</translation></message>
  <message id="outline.start"><translation>S&amp;tart:</translation></message>
  <message id="outline.end"><translation>&amp;End:</translation></message>
  <message id="outline.corners"><translation>C&amp;orners:</translation></message>
  <message id="outline.mitred"><translation>Mitred</translation></message>
  <message id="outline.round"><translation>Round</translation></message>
  <message id="outline.bevelled"><translation>Bevelled</translation></message>
  <message id="outline.caps"><translation>Line e&amp;nds:</translation></message>
  <message id="outline.flat"><translation>Flat</translation></message>
  <message id="outline.square"><translation>Square</translation></message>
  <message id="outline.behind"><translation>&amp;Behind the fill</translation></message>
  <message id="outline.scales"><translation>Scale with the ob&amp;ject</translation></message>
</context>
<context>
  <name/><!-- Captions that follow the selection -->
  <message id="29573"><extra-name>convertToFramedText</extra-name><translation>Convert to framed text</translation></message>
  <message id="29574"><extra-name>convertToFreeText</extra-name><translation>Convert to free text</translation></message>
</context>
<context>
  <name/><!-- The list of other programs -->
  <message id="programs.none"><translation>No other programs for graphics</translation></message>
  <message id="programs.not-started"><translation>%1 could not be started.</translation></message>
</context>
<context>
  <name/><!-- How long something will still take: "02 min, 05 sec left". %1 is a number -->
  <message id="left.days"><translation>%1 days, </translation></message>
  <message id="left.hours"><translation>%1 h, </translation></message>
  <message id="left.minutes"><translation>%1 min, </translation></message>
  <message id="left.seconds"><translation>%1 sec left</translation></message>
</context>
</TS>
