<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Choosing a colour -->
  <message id="colour.field"><translation>Hue, saturation and brightness</translation></message>
  <message id="colour.tint"><translation>&amp;Tint, %:</translation></message>
  <message id="colour.hex"><translation>He&amp;x:</translation></message>
  <message id="colour.before"><translation>Before</translation></message>
  <message id="colour.now"><translation>Now</translation></message>
  <message id="colour.add"><translation>&amp;Add to palette</translation></message>
  <message id="colour.palette"><translation>&amp;Palette:</translation></message>
  <message id="colour.swatches"><translation>Colours of the palette</translation></message>
  <message id="colour.model-lab"><translation>Lab</translation></message>
  <message id="colour.lightness"><translation>Lightness</translation></message>
  <message id="colour.a"><translation>Green to red</translation></message>
  <message id="colour.b"><translation>Blue to yellow</translation></message>
</context>
<context>
  <name/><!-- Choosing a fill -->
  <message id="fountain.hint"><translation>Drag a mark to move its colour; double-click to add one</translation></message>
  <message id="fountain.add"><translation>&amp;Add</translation></message>
  <message id="fountain.remove"><translation>&amp;Remove</translation></message>
  <message id="fountain.reverse"><translation>Re&amp;verse</translation></message>
  <message id="fountain.colour"><translation>&amp;Colour:</translation></message>
  <message id="fountain.position"><translation>&amp;Position, %:</translation></message>
  <message id="fountain.type"><translation>&amp;Shape:</translation></message>
  <message id="fountain.blend"><translation>&amp;Blend:</translation></message>
  <message id="fountain.mid"><translation>&amp;Midpoint, %:</translation></message>
  <message id="fountain.angle"><translation>An&amp;gle:</translation></message>
  <message id="fountain.centre"><translation>Ce&amp;ntre, %:</translation></message>
  <message id="fountain.pad"><translation>&amp;Edge, %:</translation></message>
  <message id="fountain.steps"><translation>S&amp;teps (0 is smooth):</translation></message>
  <message id="hatch.name"><translation>Name for this hatching</translation></message>
  <message id="hatch.keep"><translation>&amp;Keep</translation></message>
  <message id="hatch.forget"><translation>&amp;Forget</translation></message>
  <message id="hatch.family"><translation>&amp;Lines:</translation></message>
  <message id="hatch.spacing"><translation>S&amp;pacing:</translation></message>
  <message id="hatch.offset"><translation>&amp;Offset:</translation></message>
  <message id="hatch.background"><translation>Backgrou&amp;nd:</translation></message>
  <message id="hatch.scale"><translation>Scal&amp;e, %:</translation></message>
  <message id="dots.foreground"><translation>&amp;Foreground:</translation></message>
  <message id="tiles.heading"><translation>Tiles</translation></message>
  <message id="tiles.width"><translation>&amp;Width:</translation></message>
  <message id="tiles.height"><translation>&amp;Height:</translation></message>
  <message id="tiles.x"><translation>Begin at &amp;X:</translation></message>
  <message id="tiles.y"><translation>Begin at &amp;Y:</translation></message>
  <message id="tiles.rotation"><translation>&amp;Rotation:</translation></message>
  <message id="tiles.skew"><translation>S&amp;kew:</translation></message>
  <message id="tiles.shift"><translation>Sh&amp;ift of rows, %:</translation></message>
  <message id="tiles.columns"><translation>Shift co&amp;lumns instead</translation></message>
  <message id="tiles.mirrored"><translation>&amp;Mirror every other tile</translation></message>
  <message id="fill.follows"><translation>Transform with the o&amp;bject</translation></message>
  <message id="picture.choose"><translation>&amp;Choose picture…</translation></message>
  <message id="fill.title"><translation>Fill</translation></message>
  <message id="fill.fountain"><translation>Gradient</translation></message>
  <message id="fill.hatch"><translation>Hatching</translation></message>
  <message id="fill.dots"><translation>Pattern</translation></message>
  <message id="fill.picture"><translation>Picture</translation></message>
  <message id="fill.texture"><translation>Texture</translation></message>
  <message id="fountain.linear"><translation>Linear</translation></message>
  <message id="fountain.radial"><translation>Radial</translation></message>
  <message id="fountain.conical"><translation>Conical</translation></message>
  <message id="fountain.square"><translation>Square</translation></message>
  <message id="fountain.straight"><translation>Straight</translation></message>
  <message id="fountain.clockwise"><translation>Through the hues, clockwise</translation></message>
  <message id="fountain.anticlockwise"><translation>Through the hues, anticlockwise</translation></message>
  <message id="hatch.family-of"><translation>Family %1 of %2</translation></message>
  <message id="picture.none"><translation>No picture yet</translation></message>
  <message id="picture.title"><translation>Choose a picture for the tiles</translation></message>
  <message id="picture.files"><translation>Pictures</translation></message>
</context>
<context>
  <name/><!-- Textures and their values, by the identifiers that they have in files -->
  <message id="NubixDefaultID_10016"><translation>Cloudy mineral</translation></message>
  <message id="NubixDefaultID_10025"><translation>Swirled mineral</translation></message>
  <message id="NubixDefaultID_10028"><translation>Noise</translation></message>
  <message id="NubixDefaultID_10031"><translation>Recycled paper</translation></message>
  <message id="NubixDefaultID_10035"><translation>Sky</translation></message>
  <message id="NubixDefaultID_10038"><translation>Smooth weave</translation></message>
  <message id="NubixDefaultID_10046"><translation>Water</translation></message>
  <message id="NubixDefaultID_10062"><translation>Bubbles</translation></message>
  <message id="NubixDefaultID_10084"><translation>Leather</translation></message>
  <message id="NubixDefaultID_10180"><translation>Variation</translation></message>
  <message id="NubixDefaultID_10181"><translation>Softness</translation></message>
  <message id="NubixDefaultID_10184"><translation>Brightness</translation></message>
  <message id="NubixDefaultID_10193"><translation>Density</translation></message>
  <message id="NubixDefaultID_10202"><translation>First colour</translation></message>
  <message id="NubixDefaultID_10203"><translation>Second colour</translation></message>
  <message id="NubixDefaultID_10301"><translation>Alabaster</translation></message>
  <message id="NubixDefaultID_10302"><translation>Banded malachite</translation></message>
  <message id="NubixDefaultID_10316"><translation>Ocean water</translation></message>
  <message id="NubixDefaultID_10334"><translation>Aerial clouds</translation></message>
  <message id="NubixDefaultID_10461"><translation>Elephant skin</translation></message>
  <message id="NubixDefaultID_10507"><translation>Autumn cloth</translation></message>
  <message id="NubixDefaultID_10510"><translation>Concrete</translation></message>
  <message id="NubixDefaultID_10512"><translation>Copper</translation></message>
  <message id="NubixDefaultID_10537"><translation>Wool</translation></message>
  <message id="NubixDefaultID_10574"><translation>Cement</translation></message>
  <message id="NubixDefaultID_10626"><translation>Air bubbles</translation></message>
  <message id="NubixDefaultID_10639"><translation>Mahogany</translation></message>
  <message id="NubixDefaultID_10653"><translation>Wood grain</translation></message>
</context>
<context>
  <name/><!-- The dialog for outlines -->
  <message id="outline.swap"><translation>Sw&amp;ap ends</translation></message>
  <message id="outline.dot"><translation>&amp;Dash unit:</translation></message>
  <message id="outline.nib"><translation>N&amp;ib breadth, %:</translation></message>
  <message id="outline.nib-angle"><translation>Nib ang&amp;le:</translation></message>
</context>
<context>
  <name/><!-- Palettes. %1 is the name of one, or of its file. -->
  <message id="palettes.new"><translation>&amp;New palette…</translation></message>
  <message id="palettes.name"><translation>Na&amp;me:</translation></message>
  <message id="palettes.add"><translation>&amp;Add…</translation></message>
  <message id="palettes.change"><translation>C&amp;hange…</translation></message>
  <message id="palettes.earlier"><translation>&amp;Earlier</translation></message>
  <message id="palettes.later"><translation>&amp;Later</translation></message>
  <message id="palettes.sort"><translation>&amp;Sort by hue</translation></message>
  <message id="palettes.is-fixed"><translation>This palette comes with the program and cannot be changed.</translation></message>
  <message id="palettes.editor"><translation>Edit palettes</translation></message>
  <message id="palettes.panel"><translation>Colour palettes</translation></message>
  <message id="palettes.open-title"><translation>Open a palette</translation></message>
  <message id="palettes.of-selection"><translation>Create a palette from the selection</translation></message>
  <message id="palettes.of-drawing"><translation>Create a palette from the drawing</translation></message>
  <message id="palettes.files"><translation>Palettes</translation></message>
  <message id="palettes.new-title"><translation>Keep the new palette as</translation></message>
  <message id="palettes.new-name"><translation>My palette</translation></message>
  <message id="palettes.fixed"><translation>"%1" comes with the program and cannot be changed.</translation></message>
  <message id="palettes.unreadable"><translation>"%1" is no palette, or it is damaged.</translation></message>
  <message id="palettes.too-many"><translation>There is no room for another palette. Please close one first.</translation></message>
  <message id="palettes.no-colours"><translation>There are no colours to make a palette of.</translation></message>
  <message id="palettes.hint"><translation>Click to fill, right-click for the outline, or drag onto an object</translation></message>
</context>
<context>
  <name/><!-- Colour management -->
  <message id="profiles.heading"><translation>Profiles</translation></message>
  <message id="profiles.install"><translation>&amp;Install a profile…</translation></message>
  <message id="profiles.on-screen"><translation>On the screen</translation></message>
  <message id="profiles.conversion"><translation>Conversion</translation></message>
  <message id="profiles.black"><translation>&amp;Match the darkest black</translation></message>
  <message id="profiles.sets"><translation>Kept settings</translation></message>
  <message id="profiles.drawing"><translation>&amp;Drawings:</translation></message>
  <message id="profiles.screen"><translation>&amp;Screen:</translation></message>
  <message id="profiles.press"><translation>&amp;Press:</translation></message>
  <message id="profiles.printer"><translation>P&amp;rinter:</translation></message>
  <message id="profiles.show"><translation>S&amp;how colours:</translation></message>
  <message id="profiles.printed-by"><translation>Printed &amp;by:</translation></message>
  <message id="profiles.warning"><translation>&amp;Warning colour:</translation></message>
  <message id="profiles.intent"><translation>I&amp;ntent:</translation></message>
  <message id="profiles.use"><translation>&amp;Use:</translation></message>
  <message id="profiles.keep"><translation>&amp;Keep these as:</translation></message>
  <message id="profiles.title"><translation>Colour management</translation></message>
  <message id="profiles.none"><translation>None</translation></message>
  <message id="profiles.generic"><translation>sRGB</translation></message>
  <message id="profiles.plain"><translation>As they are</translation></message>
  <message id="profiles.corrected"><translation>Corrected for the screen</translation></message>
  <message id="profiles.printed"><translation>As printed</translation></message>
  <message id="profiles.warned"><translation>As printed, with warnings</translation></message>
  <message id="profiles.the-press"><translation>The press</translation></message>
  <message id="profiles.the-printer"><translation>The printer</translation></message>
  <message id="profiles.perceptual"><translation>Perceptual, for photographs</translation></message>
  <message id="profiles.relative"><translation>Relative, for drawings</translation></message>
  <message id="profiles.saturation"><translation>Saturation, for charts</translation></message>
  <message id="profiles.absolute"><translation>Absolute, for proofs</translation></message>
  <message id="profiles.install-title"><translation>Install a colour profile</translation></message>
  <message id="profiles.files"><translation>Colour profiles</translation></message>
  <message id="profiles.nothing-to-show"><translation>To show colours as printed, please choose a profile for the press or the printer that prints them.</translation></message>
</context>
</TS>
