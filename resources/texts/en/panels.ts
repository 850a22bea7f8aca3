<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Choosing a colour -->
  <message id="colour.field"><translation>Hue, saturation and brightness</translation></message>
  <message id="colour.tint"><translation>&amp;Tint:</translation></message>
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
  <message id="colour.own-ink"><translation>&amp;Spot colour</translation></message>
  <message id="colour.own-ink-tip"><translation>Print it with an ink of its own instead of mixing it from the four inks of the press</translation></message>
  <message id="colour.ink-name"><translation>&amp;Ink:</translation></message>
  <message id="colour.unprintable"><translation>The press cannot print this colour.</translation></message>
  <message id="colour.printable"><translation>Take the &amp;nearest</translation></message>
</context>
<context>
  <name/><!-- Choosing a fill -->
  <message id="fountain.hint"><translation>Drag a mark to move its colour, or double-click it for another. A double click between marks adds one.</translation></message>
  <message id="fountain.add"><translation>&amp;Add</translation></message>
  <message id="fountain.remove"><translation>&amp;Remove</translation></message>
  <message id="fountain.reverse"><translation>Re&amp;verse</translation></message>
  <message id="fountain.colour"><translation>&amp;Colour:</translation></message>
  <message id="fountain.position"><translation>&amp;Position:</translation></message>
  <message id="fountain.type"><translation>&amp;Shape:</translation></message>
  <message id="fountain.blend"><translation>&amp;Blend:</translation></message>
  <message id="fountain.mid"><translation>&amp;Midpoint:</translation></message>
  <message id="fountain.angle"><translation>An&amp;gle:</translation></message>
  <message id="fountain.centre"><translation>Ce&amp;ntre:</translation></message>
  <message id="fountain.pad"><translation>&amp;Edge:</translation></message>
  <message id="fountain.steps"><translation>S&amp;teps (0 is smooth):</translation></message>
  <message id="hatch.name"><translation>Name for this hatching</translation></message>
  <message id="hatch.keep"><translation>&amp;Save</translation></message>
  <message id="hatch.forget"><translation>&amp;Delete</translation></message>
  <message id="hatch.family"><translation>Fami&amp;ly:</translation></message>
  <message id="hatch.spacing"><translation>S&amp;pacing:</translation></message>
  <message id="hatch.offset"><translation>&amp;Offset:</translation></message>
  <message id="hatch.background"><translation>Backgrou&amp;nd:</translation></message>
  <message id="hatch.scale"><translation>Scal&amp;e:</translation></message>
  <message id="dots.foreground"><translation>Fore&amp;ground:</translation></message>
  <message id="tiles.heading"><translation>Tiles</translation></message>
  <message id="tiles.width"><translation>&amp;Width:</translation></message>
  <message id="tiles.height"><translation>&amp;Height:</translation></message>
  <message id="tiles.x"><translation>Offset &amp;X:</translation></message>
  <message id="tiles.y"><translation>Offset &amp;Y:</translation></message>
  <message id="tiles.rotation"><translation>&amp;Rotation:</translation></message>
  <message id="tiles.skew"><translation>S&amp;kew:</translation></message>
  <message id="tiles.shift"><translation>Row o&amp;ffset:</translation></message>
  <message id="tiles.columns"><translation>Offset co&amp;lumns instead</translation></message>
  <message id="tiles.mirrored"><translation>&amp;Mirror every other tile</translation></message>
  <message id="fill.follows"><translation>Transform with the o&amp;bject</translation></message>
  <message id="fill.title"><translation>Fill</translation></message>
  <message id="fill.fountain"><translation>Gradient</translation></message>
  <message id="fill.hatch"><translation>Hatching</translation></message>
  <message id="fill.dots"><translation>Pattern</translation></message>
  <message id="fill.picture"><translation>Picture or drawing</translation></message>
  <message id="fill.texture"><translation>Texture</translation></message>
  <message id="fountain.linear"><translation>Linear</translation></message>
  <message id="fountain.radial"><translation>Radial</translation></message>
  <message id="fountain.conical"><translation>Conical</translation></message>
  <message id="fountain.square"><translation>Square</translation></message>
  <message id="fountain.straight"><translation>Straight</translation></message>
  <message id="fountain.clockwise"><translation>Clockwise around the colour wheel</translation></message>
  <message id="fountain.anticlockwise"><translation>Anticlockwise around the colour wheel</translation></message>
  <message id="hatch.family-of"><translation>%1 of %2</translation></message>
  <message id="picture.none"><translation>Nothing is chosen yet.</translation></message>
  <message id="picture.title"><translation>Choose a picture or a drawing for the tiles</translation></message>
  <message id="fountain.stops"><translation>Colours of the gradient</translation></message>
  <message id="fountain.place"><translation>Place</translation></message>
  <message id="fountain.run"><translation>Colour blend</translation></message>
  <message id="fountain.centre-x"><translation>To the right of the middle</translation></message>
  <message id="fountain.centre-y"><translation>Above the middle</translation></message>
  <message id="fountain.pad-tip"><translation>How much stays plain at the ends</translation></message>
  <message id="hatch.turn"><translation>&amp;Rotation:</translation></message>
  <message id="hatch.lines"><translation>Lines</translation></message>
  <message id="hatch.add-family"><translation>Add lines that cross these</translation></message>
  <message id="hatch.remove-family"><translation>Remove these lines</translation></message>
  <message id="tiles.proportions"><translation>Kee&amp;p aspect ratio</translation></message>
  <message id="tiles.from-file"><translation>Fr&amp;om a file…</translation></message>
  <message id="tiles.from-clipboard"><translation>From the &amp;clipboard</translation></message>
  <message id="tiles.from-clipboard-tip"><translation>Make the tile of the objects or the picture that you have copied</translation></message>
  <message id="tiles.copied"><translation>Copied objects</translation></message>
  <message id="tiles.reading"><translation>Reading %1…</translation></message>
  <message id="tiles.nothing"><translation>There is nothing in it to make a tile of.</translation></message>
  <message id="tiles.nothing-copied"><translation>Please copy the objects or the picture first that the tile is to be made of.</translation></message>
  <message id="dots.hint"><translation>Click or drag to set and clear dots</translation></message>
  <message id="picture.explanation"><translation>Any picture or small drawing can be a tile. To draw one yourself, copy its objects and take them from the clipboard; a rectangle without fill and outline around them leaves room between the tiles.</translation></message>
  <message id="picture.lines"><translation>A drawing, sharp at any size.</translation></message>
  <message id="picture.pixels"><translation>A picture of %1 × %2 pixels.</translation></message>
  <message id="texture.resolution"><translation>R&amp;esolution (dpi):</translation></message>
  <message id="fill.printer"><translation>PostScript</translation></message>
  <message id="printer.size"><translation>&amp;Size:</translation></message>
  <message id="printer.line"><translation>&amp;Line width:</translation></message>
  <message id="printer.ink"><translation>Line ti&amp;nt:</translation></message>
  <message id="printer.covers"><translation>O&amp;paque</translation></message>
  <message id="printer.ground"><translation>Back&amp;ground tint:</translation></message>
  <message id="printer.variation"><translation>&amp;Variation:</translation></message>
  <message id="printer.explanation"><translation>These textures keep their size when the object changes, and are printed and exported as lines.</translation></message>
</context>
<context>
  <name/><!-- Textures and their values, by the identifiers that they have in files -->
  <message id="NubixDefaultID_10000"><extra-name>textureStyles</extra-name><translation>Styles</translation></message>
  <message id="NubixDefaultID_10001"><extra-name>textureSamples</extra-name><translation>Samples</translation></message>
  <message id="NubixDefaultID_10016"><extra-name>textureCloudyMineral</extra-name><translation>Cloudy mineral</translation></message>
  <message id="NubixDefaultID_10025"><extra-name>textureSwirledMineral</extra-name><translation>Swirled mineral</translation></message>
  <message id="NubixDefaultID_10028"><extra-name>textureNoise</extra-name><translation>Noise</translation></message>
  <message id="NubixDefaultID_10031"><extra-name>textureRecycledPaper</extra-name><translation>Recycled paper</translation></message>
  <message id="NubixDefaultID_10035"><extra-name>textureSky</extra-name><translation>Sky</translation></message>
  <message id="NubixDefaultID_10038"><extra-name>textureSmoothWeave</extra-name><translation>Smooth weave</translation></message>
  <message id="NubixDefaultID_10046"><extra-name>textureWater</extra-name><translation>Water</translation></message>
  <message id="NubixDefaultID_10062"><extra-name>textureBubbles</extra-name><translation>Bubbles</translation></message>
  <message id="NubixDefaultID_10084"><extra-name>textureLeather</extra-name><translation>Leather</translation></message>
  <message id="NubixDefaultID_10180"><extra-name>textureVariation</extra-name><translation>Variation</translation></message>
  <message id="NubixDefaultID_10181"><extra-name>textureSoftness</extra-name><translation>Softness</translation></message>
  <message id="NubixDefaultID_10184"><extra-name>textureBrightness</extra-name><translation>Brightness</translation></message>
  <message id="NubixDefaultID_10193"><extra-name>textureDensity</extra-name><translation>Density</translation></message>
  <message id="NubixDefaultID_10202"><extra-name>textureFirstColour</extra-name><translation>First colour</translation></message>
  <message id="NubixDefaultID_10203"><extra-name>textureSecondColour</extra-name><translation>Second colour</translation></message>
  <message id="NubixDefaultID_10301"><extra-name>textureAlabaster</extra-name><translation>Alabaster</translation></message>
  <message id="NubixDefaultID_10302"><extra-name>textureBandedMalachite</extra-name><translation>Banded malachite</translation></message>
  <message id="NubixDefaultID_10316"><extra-name>textureOceanWater</extra-name><translation>Ocean water</translation></message>
  <message id="NubixDefaultID_10334"><extra-name>textureAerialClouds</extra-name><translation>Aerial clouds</translation></message>
  <message id="NubixDefaultID_10461"><extra-name>textureElephantSkin</extra-name><translation>Elephant skin</translation></message>
  <message id="NubixDefaultID_10507"><extra-name>textureAutumnCloth</extra-name><translation>Autumn cloth</translation></message>
  <message id="NubixDefaultID_10510"><extra-name>textureConcrete</extra-name><translation>Concrete</translation></message>
  <message id="NubixDefaultID_10512"><extra-name>textureCopper</extra-name><translation>Copper</translation></message>
  <message id="NubixDefaultID_10537"><extra-name>textureWool</extra-name><translation>Wool</translation></message>
  <message id="NubixDefaultID_10574"><extra-name>textureCement</extra-name><translation>Cement</translation></message>
  <message id="NubixDefaultID_10626"><extra-name>textureAirBubbles</extra-name><translation>Air bubbles</translation></message>
  <message id="NubixDefaultID_10639"><extra-name>textureMahogany</extra-name><translation>Mahogany</translation></message>
  <message id="NubixDefaultID_10653"><extra-name>textureWoodGrain</extra-name><translation>Wood grain</translation></message>
</context>
<context>
  <name/><!-- The dialog for outlines -->
  <message id="outline.swap"><translation>Sw&amp;ap ends</translation></message>
  <message id="outline.dot"><translation>&amp;Dash length unit:</translation></message>
  <message id="outline.nib"><translation>N&amp;ib width:</translation></message>
  <message id="outline.nib-angle"><translation>Nib ang&amp;le:</translation></message>
</context>
<context>
  <name/><!-- Palettes. %1 is the name of one, or of its file. -->
  <message id="palettes.new"><translation>&amp;New palette…</translation></message>
  <message id="palettes.name"><translation>Na&amp;me:</translation></message>
  <message id="palettes.add"><translation>&amp;Add…</translation></message>
  <message id="palettes.change"><translation>C&amp;hange…</translation></message>
  <message id="palettes.earlier"><translation>Move &amp;up</translation></message>
  <message id="palettes.later"><translation>Move &amp;down</translation></message>
  <message id="palettes.sort"><translation>&amp;Sort by hue</translation></message>
  <message id="palettes.is-fixed"><translation>This palette cannot be changed.</translation></message>
  <message id="palettes.editor"><translation>Edit palettes</translation></message>
  <message id="palettes.panel"><translation>Colour palettes</translation></message>
  <message id="palettes.open-title"><translation>Open a palette</translation></message>
  <message id="palettes.of-selection"><translation>Create a palette from the selection</translation></message>
  <message id="palettes.of-drawing"><translation>Create a palette from the drawing</translation></message>
  <message id="palettes.files"><translation>Palettes</translation></message>
  <message id="palettes.new-title"><translation>Save the new palette as</translation></message>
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
  <message id="profiles.black"><translation>Black point co&amp;mpensation</translation></message>
  <message id="profiles.sets"><translation>Saved settings</translation></message>
  <message id="profiles.drawing"><translation>&amp;Drawings:</translation></message>
  <message id="profiles.screen"><translation>&amp;Screen:</translation></message>
  <message id="profiles.press"><translation>&amp;Press:</translation></message>
  <message id="profiles.printer"><translation>P&amp;rinter:</translation></message>
  <message id="profiles.show"><translation>S&amp;how colours:</translation></message>
  <message id="profiles.printed-by"><translation>Printed &amp;by:</translation></message>
  <message id="profiles.warning"><translation>&amp;Warning colour:</translation></message>
  <message id="profiles.intent"><translation>I&amp;ntent:</translation></message>
  <message id="profiles.use"><translation>&amp;Use:</translation></message>
  <message id="profiles.keep"><translation>Sa&amp;ve as:</translation></message>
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
  <message id="profiles.relative"><translation>Relative colorimetric, for drawings</translation></message>
  <message id="profiles.saturation"><translation>Saturation, for charts</translation></message>
  <message id="profiles.absolute"><translation>Absolute colorimetric, for proofs</translation></message>
  <message id="profiles.choose"><translation>Choose a colour profile</translation></message>
  <message id="profiles.profile"><translation>&amp;Profile:</translation></message>
  <message id="profiles.browse"><translation>&amp;Browse…</translation></message>
  <message id="profiles.install-title"><translation>Install a colour profile</translation></message>
  <message id="profiles.files"><translation>Colour profiles</translation></message>
  <message id="profiles.nothing-to-show"><translation>To show colours as printed, please choose a profile for the press or the printer that prints them.</translation></message>
</context>
<context>
  <name/><!-- Halftone screens -->
  <message id="screen.button"><translation>Halftone screen…</translation></message>
  <message id="screen.title"><translation>Halftone screen</translation></message>
  <message id="screen.enlarged"><translation>All tints of the ink, enlarged</translation></message>
  <message id="screen.shape"><translation>&amp;Shape:</translation></message>
  <message id="screen.frequency"><translation>&amp;Lines per inch:</translation></message>
  <message id="screen.explanation"><translation>The screen breaks the tints of a spot colour up into dots or lines. It goes into PDF and PostScript; the drawing shows it where it is large enough to be seen.</translation></message>
  <message id="screen.standard"><translation>Default</translation></message>
  <message id="screen.dot"><translation>Dots</translation></message>
  <message id="screen.line"><translation>Lines</translation></message>
  <message id="screen.chequer"><translation>Dots, chequered at half strength</translation></message>
  <message id="screen.square"><translation>Squares</translation></message>
  <message id="screen.grid"><translation>Crossing lines</translation></message>
  <message id="screen.rhomb"><translation>Rhombs</translation></message>
  <message id="screen.hole"><translation>Holes</translation></message>
  <message id="screen.wave"><translation>Soft dots</translation></message>
</context>
<context>
  <name/><!-- Choosing an outline -->
  <message id="outline.line"><translation>Line</translation></message>
  <message id="outline.ends"><translation>Ends and corners</translation></message>
  <message id="outline.pens"><translation>The widths of technical pens</translation></message>
  <message id="outline.dashes"><translation>Das&amp;hes:</translation></message>
  <message id="outline.dashes-example"><translation>Such as 12 3 1 3</translation></message>
  <message id="outline.dashes-tip"><translation>The lengths of dashes and gaps in turn, counted in dash units</translation></message>
  <message id="outline.bad-dashes"><translation>Dashes and gaps are up to %1 whole numbers above 0, which add up to %2 at most.</translation></message>
  <message id="outline.keep-style"><translation>Save these dashes in the list of styles</translation></message>
  <message id="outline.forget-style"><translation>Delete these dashes from the list of styles</translation></message>
  <message id="outline.strands"><translation>Pen width:</translation></message>
  <message id="outline.forget-arrowhead"><translation>Delete this arrowhead of your own from the lists</translation></message>
</context>
<context>
  <name/><!-- Dragging colours -->
  <message id="palettes.drag-hint"><translation>Drag a colour to move it.</translation></message>
  <message id="palettes.drop-nowhere"><translation>Drag the colour onto an object; Escape cancels</translation></message>
  <message id="palettes.drop-inside"><translation>Let go to fill the object; Shift colours its outline</translation></message>
  <message id="palettes.drop-on-line"><translation>Let go to colour the outline</translation></message>
  <message id="palettes.drop-on-arrow"><translation>Let go to put the colour into the gradient</translation></message>
</context>
<context>
  <name/><!-- Colours without a name -->
  <message id="components.rgb"><translation>R%1 G%2 B%3</translation></message>
  <message id="components.cmyk"><translation>C%1 M%2 Y%3 K%4</translation></message>
  <message id="components.hsb"><translation>H%1 S%2 B%3</translation></message>
  <message id="components.hls"><translation>H%1 L%2 S%3</translation></message>
  <message id="components.cmy"><translation>C%1 M%2 Y%3</translation></message>
  <message id="components.yiq"><translation>Y%1 I%2 Q%3</translation></message>
  <message id="components.lab"><translation>L%1 a%2 b%3</translation></message>
  <message id="components.grey"><translation>Grey %1</translation></message>
  <message id="components.registration"><translation>All inks</translation></message>
</context>
<context>
  <name/><!-- The panel of the object's properties, and its pages -->
  <message id="properties.height"><translation>Height:</translation></message>
  <message id="properties.centre"><translation>Centre:</translation></message>
  <message id="properties.turning-point"><translation>Centre of rotation:</translation></message>
  <message id="properties.words"><translation>Words:</translation></message>
</context>
<context>
  <name/><!-- The drawing as a tree -->
</context>
</TS>
