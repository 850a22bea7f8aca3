<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Drawing information: headings -->
  <message id="information.heading-file"><translation>File</translation></message>
  <message id="information.heading-document"><translation>Drawing</translation></message>
  <message id="information.heading-objects"><translation>Objects</translation></message>
  <message id="information.heading-text"><translation>Text</translation></message>
  <message id="information.heading-bitmaps"><translation>Bitmaps</translation></message>
  <message id="information.heading-styles"><translation>Styles</translation></message>
  <message id="information.heading-effects"><translation>Effects</translation></message>
  <message id="information.heading-fills"><translation>Fills</translation></message>
  <message id="information.heading-outlines"><translation>Outlines</translation></message>
</context>
<context>
  <name/><!-- Drawing information: what there is none of -->
  <message id="information.no-objects"><translation>No objects</translation></message>
  <message id="information.no-text"><translation>No text</translation></message>
  <message id="information.no-bitmaps"><translation>No bitmaps</translation></message>
  <message id="information.no-styles"><translation>No styles</translation></message>
  <message id="information.no-effects"><translation>No effects</translation></message>
  <message id="information.no-fills"><translation>No fills</translation></message>
  <message id="information.no-outlines"><translation>No outlines</translation></message>
</context>
<context>
  <name/><!-- Drawing information: the file -->
  <message id="information.name"><translation>Name</translation></message>
  <message id="information.size"><translation>Size</translation></message>
  <message id="information.size-value"><translation>%1 MB (%2 bytes)</translation></message>
  <message id="information.created"><translation>Created</translation></message>
  <message id="information.changed"><translation>Changed</translation></message>
  <message id="information.attributes"><translation>Attributes</translation></message>
  <message id="information.read-only"><translation>read-only</translation></message>
  <message id="information.hidden"><translation>hidden</translation></message>
</context>
<context>
  <name/><!-- Drawing information: the drawing -->
  <message id="information.pages"><translation>Pages</translation></message>
  <message id="information.layers"><translation>Layers</translation></message>
  <message id="information.page-size"><translation>Page size</translation></message>
  <message id="information.orientation"><translation>Orientation</translation></message>
  <message id="information.portrait"><translation>Portrait</translation></message>
  <message id="information.landscape"><translation>Landscape</translation></message>
  <message id="information.resolution"><translation>Resolution</translation></message>
  <message id="information.dpi"><translation>%1 dpi</translation></message>
  <message id="information.keywords"><translation>Keywords</translation></message>
  <message id="information.notes"><translation>Notes</translation></message>
</context>
<context>
  <name/><!-- Drawing information: objects -->
  <message id="information.all-objects"><translation>Objects</translation></message>
  <message id="information.nodes"><translation>Nodes</translation></message>
  <message id="information.most-nodes"><translation>Most nodes in one object</translation></message>
  <message id="information.most-subpaths"><translation>Most subpaths in one object</translation></message>
  <message id="information.groups"><translation>Groups</translation></message>
  <message id="information.curves"><translation>Curves</translation></message>
  <message id="information.rectangles"><translation>Rectangles</translation></message>
  <message id="information.ellipses"><translation>Ellipses</translation></message>
  <message id="information.polygons"><translation>Polygons and stars</translation></message>
  <message id="information.dimensions"><translation>Dimensions</translation></message>
  <message id="information.callouts"><translation>Callouts</translation></message>
  <message id="information.angles"><translation>Angular dimensions</translation></message>
  <message id="information.embedded"><translation>Embedded files</translation></message>
  <message id="information.linked-files"><translation>Linked files</translation></message>
  <message id="information.guidelines"><translation>Guides</translation></message>
  <message id="information.connectors"><translation>Connectors</translation></message>
  <message id="information.meshes"><translation>Mesh fills</translation></message>
  <message id="information.symbols"><translation>Symbols</translation></message>
  <message id="information.symbol-instances"><translation>Symbol instances</translation></message>
</context>
<context>
  <name/><!-- Drawing information: text -->
  <message id="information.frames"><translation>Text frames</translation></message>
  <message id="information.paragraphs"><translation>Paragraphs</translation></message>
  <message id="information.lines"><translation>Lines</translation></message>
  <message id="information.free-texts"><translation>Free texts</translation></message>
  <message id="information.sentences"><translation>Sentences</translation></message>
  <message id="information.words"><translation>Words</translation></message>
  <message id="information.characters"><translation>Characters</translation></message>
  <message id="information.true-type-fonts"><translation>TrueType fonts</translation></message>
  <message id="information.post-script-fonts"><translation>PostScript fonts</translation></message>
  <message id="information.fonts"><translation>Fonts</translation></message>
</context>
<context>
  <name/><!-- Drawing information: bitmaps -->
  <message id="information.all-bitmaps"><translation>Bitmaps</translation></message>
  <message id="information.bitmap"><translation>%1, %2 bits</translation></message>
  <message id="information.bytes"><translation>%1 bytes</translation></message>
  <message id="information.linked-to"><translation>Linked to</translation></message>
  <message id="information.rgb"><translation>RGB</translation></message>
  <message id="information.cmyk"><translation>CMYK</translation></message>
  <message id="information.grey"><translation>Greyscale</translation></message>
  <message id="information.black-white"><translation>Black and white</translation></message>
  <message id="information.palette"><translation>Indexed colours</translation></message>
  <message id="information.duotone"><translation>Duotone</translation></message>
  <message id="information.lab"><translation>Lab</translation></message>
  <message id="information.device-n"><translation>Several inks</translation></message>
  <message id="information.mask"><translation>Mask</translation></message>
</context>
<context>
  <name/><!-- Drawing information: styles -->
  <message id="information.graphic-styles"><translation>Object styles</translation></message>
  <message id="information.free-text-styles"><translation>Free text styles</translation></message>
  <message id="information.framed-text-styles"><translation>Framed text styles</translation></message>
  <message id="information.colour-styles"><translation>Colour styles</translation></message>
  <message id="information.shades"><translation>Shades of colour styles</translation></message>
  <message id="information.default-style"><translation>Default style</translation></message>
</context>
<context>
  <name/><!-- Drawing information: effects -->
  <message id="information.envelopes"><translation>Envelopes</translation></message>
  <message id="information.perspectives"><translation>Perspectives</translation></message>
  <message id="information.blends"><translation>Blends</translation></message>
  <message id="information.extrusions"><translation>Extrusions</translation></message>
  <message id="information.bevels"><translation>Bevels</translation></message>
  <message id="information.contours"><translation>Contours</translation></message>
  <message id="information.containers"><translation>Containers</translation></message>
  <message id="information.clones"><translation>Clones</translation></message>
  <message id="information.lenses"><translation>Lenses</translation></message>
  <message id="information.transparencies"><translation>Transparencies</translation></message>
  <message id="information.distortions"><translation>Distortions</translation></message>
  <message id="information.shadows"><translation>Shadows</translation></message>
</context>
<context>
  <name/><!-- Drawing information: fills -->
  <message id="information.unfilled"><translation>No fill</translation></message>
  <message id="information.uniform"><translation>Uniform colour</translation></message>
  <message id="information.gradients"><translation>Gradients</translation></message>
  <message id="information.patterns"><translation>Patterns</translation></message>
  <message id="information.textures"><translation>Textures</translation></message>
  <message id="information.printer-textures"><translation>PostScript textures</translation></message>
  <message id="information.hatchings"><translation>Hatchings</translation></message>
</context>
<context>
  <name/><!-- Drawing information: outlines -->
  <message id="information.unoutlined"><translation>No outline</translation></message>
  <message id="information.outlined"><translation>Outlines</translation></message>
  <message id="information.behind-fill"><translation>Behind the fill</translation></message>
  <message id="information.scaled"><translation>Scaled with the object</translation></message>
</context>
<context>
  <name/><!-- Drawing information: colours -->
  <message id="information.models"><translation>Colour models</translation></message>
  <message id="information.palettes"><translation>Palettes</translation></message>
  <message id="information.cmy"><translation>CMY</translation></message>
  <message id="information.hsb"><translation>HSB</translation></message>
  <message id="information.hls"><translation>HLS</translation></message>
  <message id="information.yiq"><translation>YIQ</translation></message>
  <message id="information.registration"><translation>Registration colour</translation></message>
  <message id="information.inks"><translation>Spot colours</translation></message>
</context>
<context>
  <name/><!-- Drawing information: the dialog -->
  <message id="information.title"><translation>Drawing information</translation></message>
  <message id="information.of"><translation>Information about "%1"</translation></message>
  <message id="information.show"><translation>Show</translation></message>
  <message id="information.save"><translation>Save as text…</translation></message>
  <message id="information.print"><translation>Print…</translation></message>
  <message id="information.text-files"><translation>Text files</translation></message>
  <message id="information.job"><translation>%1 DocInfo</translation></message>
  <message id="information.page"><translation>Page %1</translation></message>
  <message id="information.printer"><translation>&amp;Printer:</translation></message>
  <message id="information.copies"><translation>&amp;Copies:</translation></message>
  <message id="information.paper"><translation>P&amp;aper:</translation></message>
  <message id="information.usual-paper"><translation>As in the printer</translation></message>
  <message id="information.no-paper"><translation>The printer takes no paper of that size.</translation></message>
  <message id="information.no-printer"><translation>There is no printer.</translation></message>
  <message id="information.printing"><translation>The information is being printed</translation></message>
  <message id="information.not-printed"><translation>The information could not be printed.</translation></message>
</context>
<context>
  <name/><!-- Statistics about text -->
  <message id="text-statistics.title"><translation>Text statistics</translation></message>
  <message id="text-statistics.selected"><translation>Selected text</translation></message>
  <message id="text-statistics.drawing"><translation>All text of the drawing</translation></message>
  <message id="text-statistics.styles"><translation>&amp;Show styles</translation></message>
  <message id="text-statistics.by-style"><translation>Paragraphs by style</translation></message>
</context>
</TS>
