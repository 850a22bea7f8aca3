<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- What is selected: %1 is the kind or the object's own name, %2 the layer -->
  <message id="28895"><translation>%1 on layer %2</translation></message>
  <message id="29029"><translation>%1 in a group on layer %2</translation></message>
  <message id="28977"><translation>%1 on several layers</translation></message>
  <message id="29107"><translation>Locked:</translation></message>
  <message id="status.named"><translation>%1: %2</translation></message>
  <message id="28917"><translation>%1 objects</translation></message>
  <message id="status.several-of-a-kind"><translation>%1 × %2</translation></message>
</context>
<context>
  <name/><!-- Kinds of objects; %1 of a group is the number of its objects -->
  <message id="28906"><translation>group of %1 objects</translation></message>
  <message id="28907"><translation>rectangle</translation></message>
  <message id="28908"><translation>ellipse</translation></message>
  <message id="28909"><translation>curve</translation></message>
  <message id="29000"><translation>polygon</translation></message>
  <message id="29055"><translation>text</translation></message>
  <message id="28911"><translation>bitmap</translation></message>
  <message id="29091"><translation>guide</translation></message>
  <message id="29072"><translation>connector</translation></message>
  <message id="29053"><translation>dimension</translation></message>
  <message id="29046"><translation>callout</translation></message>
  <message id="28994"><translation>blend</translation></message>
  <message id="29035"><translation>contour</translation></message>
  <message id="28995"><translation>extrusion</translation></message>
  <message id="31487"><translation>object</translation></message>
</context>
<context>
  <name/><!-- Details of the selection: width, height, centre -->
  <message id="28950"><translation>%1 × %2 %6, centre %3%4 %5</translation></message>
  <message id="28947"><translation>%1 nodes</translation></message>
</context>
<context>
  <name/><!-- Fills and outlines in words; of an outline the colour and the width -->
  <message id="28914"><translation>None</translation></message>
  <message id="28915"><translation>Gradient</translation></message>
  <message id="29088"><translation>Two-colour pattern</translation></message>
  <message id="29085"><translation>Bitmap pattern</translation></message>
  <message id="29086"><translation>Drawn pattern</translation></message>
  <message id="29087"><translation>Texture</translation></message>
  <message id="32080"><translation>Hatching</translation></message>
  <message id="30435"><translation>%1, %2</translation></message>
  <message id="30436"><translation>%1, hairline</translation></message>
  <message id="29038"><translation>%1 %2 %</translation></message>
  <message id="status.no-fill"><translation>No fill</translation></message>
  <message id="status.no-outline"><translation>No outline</translation></message>
  <message id="status.differs"><translation>Various</translation></message>
</context>
<context>
  <name/><!-- What the pointer snaps to -->
  <message id="29024"><translation>Grid, objects, guides</translation></message>
  <message id="28975"><translation>Grid, objects</translation></message>
  <message id="29026"><translation>Grid, guides</translation></message>
  <message id="28945"><translation>Grid</translation></message>
  <message id="29027"><translation>Objects, guides</translation></message>
  <message id="28974"><translation>Objects</translation></message>
  <message id="status.guides"><translation>Guides</translation></message>
  <message id="status.no-snapping"><translation>No snapping</translation></message>
  <message id="status.place"><translation>X %1  Y %2</translation></message>
</context>
<context>
  <name/><!-- What the property bar shows the properties of -->
  <message id="bar.nothing"><translation>Page</translation></message>
  <message id="bar.several"><translation>%1 objects</translation></message>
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
  <message id="bar.drawing-curve"><translation>New curve</translation></message>
  <message id="bar.own-size"><translation>Own size</translation></message>
</context>
<context>
  <name/><!-- Fields of the property bar -->
  <message id="field.radius"><translation>Radius</translation></message>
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
  <message id="fill.uniform"><translation>One colour</translation></message>
  <message id="outline.title"><translation>Outline</translation></message>
  <message id="outline.width"><translation>&amp;Width:</translation></message>
  <message id="outline.colour"><translation>&amp;Colour:</translation></message>
  <message id="outline.style"><translation>&amp;Style:</translation></message>
  <message id="outline.start"><translation>S&amp;tart:</translation></message>
  <message id="outline.end"><translation>&amp;End:</translation></message>
  <message id="outline.corners"><translation>C&amp;orners:</translation></message>
  <message id="outline.mitred"><translation>Pointed</translation></message>
  <message id="outline.round"><translation>Round</translation></message>
  <message id="outline.bevelled"><translation>Cut off</translation></message>
  <message id="outline.caps"><translation>Line e&amp;nds:</translation></message>
  <message id="outline.flat"><translation>Flat</translation></message>
  <message id="outline.square"><translation>Square</translation></message>
  <message id="outline.behind"><translation>&amp;Behind the fill</translation></message>
  <message id="outline.scales"><translation>&amp;Grows with the object</translation></message>
</context>
</TS>
