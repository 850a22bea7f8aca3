<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Fonts and their styles -->
  <message id="font.notInstalled"><translation>This font is not installed.</translation></message>
  <message id="fonts.missing"><translation>Not installed, and shown in other fonts: %1</translation></message>
  <message id="font.listOptions"><translation>Font options…</translation></message>
  <message id="font.sample"><translation>AaBbCc Hex nut M8 x 1.25</translation></message>
  <message id="font.italic"><translation>Italic</translation></message>
  <message id="font.weight100"><translation>Thin</translation></message>
  <message id="font.weight200"><translation>Extra light</translation></message>
  <message id="font.weight300"><translation>Light</translation></message>
  <message id="font.weight400"><translation>Regular</translation></message>
  <message id="font.weight500"><translation>Medium</translation></message>
  <message id="font.weight600"><translation>Semibold</translation></message>
  <message id="font.weight700"><translation>Bold</translation></message>
  <message id="font.weight800"><translation>Extra bold</translation></message>
  <message id="font.weight900"><translation>Black</translation></message>
</context>
<context>
  <name/><!-- Text edited in a window of its own -->
  <message id="text.edit"><translation>Edit text</translation></message>
  <message id="text.bold"><translation>&amp;Bold</translation></message>
  <message id="text.italic"><translation>&amp;Italic</translation></message>
  <message id="text.underline"><translation>&amp;Underline</translation></message>
</context>
<context>
  <name/><!-- Capital and small letters, each written as it does -->
  <message id="text.case"><translation>Change case</translation></message>
  <message id="text.case.sentences"><translation>&amp;Sentence case</translation></message>
  <message id="text.case.lower"><translation>&amp;lower case</translation></message>
  <message id="text.case.upper"><translation>&amp;UPPER CASE</translation></message>
  <message id="text.case.words"><translation>&amp;Title Case</translation></message>
  <message id="text.case.swapped"><translation>s&amp;WAP cASE</translation></message>
</context>
<context>
  <name/><!-- Writing in the drawing -->
  <message id="text.onPage"><translation>Page %1</translation></message>
  <message id="text.notPasted"><translation>The text was not pasted. Very long text needs a frame.</translation></message>
  <message id="text.along"><translation>Write along this line</translation></message>
  <message id="text.inside"><translation>Write inside this shape</translation></message>
  <message id="text.hint.link"><translation>Click a text frame or a shape for the text to flow through, or drag a new frame</translation></message>
  <message id="text.hint.clone"><translation>Change these words in the original, or break the clone apart</translation></message>
  <message id="text.hint.path"><translation>Click the path for the text; Esc cancels</translation></message>
</context>
<context>
  <name/><!-- The window for the format of texts -->
  <message id="text.format.family"><translation>&amp;Font:</translation></message>
  <message id="text.format.size"><translation>&amp;Size:</translation></message>
  <message id="text.format.style"><translation>St&amp;yle:</translation></message>
  <message id="text.format.underline"><translation>&amp;Underline:</translation></message>
  <message id="text.format.strikeout"><translation>Stri&amp;kethrough:</translation></message>
  <message id="text.format.overline"><translation>&amp;Overline:</translation></message>
  <message id="text.format.elevation"><translation>&amp;Position:</translation></message>
  <message id="text.format.capitals"><translation>&amp;Capitals:</translation></message>
  <message id="text.format.kerning"><translation>K&amp;erning:</translation></message>
  <message id="text.format.across"><translation>Shift &amp;across:</translation></message>
  <message id="text.format.up"><translation>Shift u&amp;p:</translation></message>
  <message id="text.format.angle"><translation>&amp;Rotation:</translation></message>
  <message id="text.format.page.characters"><translation>Characters</translation></message>
  <message id="text.format.alignment"><translation>&amp;Alignment:</translation></message>
  <message id="text.format.direction"><translation>&amp;Direction:</translation></message>
  <message id="text.format.lines"><translation>&amp;Line spacing:</translation></message>
  <message id="text.format.letters"><translation>&amp;Character spacing:</translation></message>
  <message id="text.format.words"><translation>&amp;Word spacing:</translation></message>
  <message id="text.format.before"><translation>Space &amp;before:</translation></message>
  <message id="text.format.after"><translation>Space a&amp;fter:</translation></message>
  <message id="text.format.first"><translation>F&amp;irst line indent:</translation></message>
  <message id="text.format.left"><translation>L&amp;eft indent:</translation></message>
  <message id="text.format.right"><translation>&amp;Right indent:</translation></message>
  <message id="text.format.hyphenation"><translation>&amp;Hyphenate</translation></message>
  <message id="text.format.page.paragraph"><translation>Paragraph</translation></message>
  <message id="text.format.bullet"><translation>&amp;Bullet</translation></message>
  <message id="text.format.sign"><translation>&amp;Sign:</translation></message>
  <message id="text.format.signFont"><translation>&amp;Font:</translation></message>
  <message id="text.format.signSize"><translation>Si&amp;ze (0: as the text):</translation></message>
  <message id="text.format.signUp"><translation>Shift &amp;up:</translation></message>
  <message id="text.format.signIndent"><translation>&amp;Indent of the bullet:</translation></message>
  <message id="text.format.signHangs"><translation>A&amp;ll lines stand behind the bullet</translation></message>
  <message id="text.format.dropCap"><translation>&amp;Drop cap</translation></message>
  <message id="text.format.capLines"><translation>&amp;Height in lines:</translation></message>
  <message id="text.format.capDistance"><translation>Distance from the &amp;text:</translation></message>
  <message id="text.format.capHangs"><translation>Stands b&amp;efore the text</translation></message>
  <message id="text.format.page.bullets"><translation>Bullets</translation></message>
  <message id="text.no-alignment"><translation>None (like left, keeps moved letters)</translation></message>
  <message id="text.one-sign"><translation>A bullet is a single character.</translation></message>
  <message id="text.format.stop"><translation>&amp;Tab stop:</translation></message>
  <message id="text.format.position"><translation>&amp;Position:</translation></message>
  <message id="text.format.stopAlignment"><translation>A&amp;lignment:</translation></message>
  <message id="text.format.leader"><translation>&amp;Dot leader</translation></message>
  <message id="text.format.add"><translation>&amp;Add</translation></message>
  <message id="text.format.remove"><translation>&amp;Remove</translation></message>
  <message id="text.format.page.tabs"><translation>Tabs</translation></message>
  <message id="text.format.columns"><translation>&amp;Columns:</translation></message>
  <message id="text.format.gutter"><translation>Column &amp;gap:</translation></message>
  <message id="text.format.equal"><translation>&amp;Equal widths</translation></message>
  <message id="text.format.follow"><translation>&amp;Frame follows the columns</translation></message>
  <message id="text.format.height"><translation>&amp;Vertical alignment:</translation></message>
  <message id="text.format.page.frame"><translation>Frame</translation></message>
  <message id="text.format.side"><translation>&amp;Side:</translation></message>
  <message id="text.format.distance"><translation>&amp;Distance:</translation></message>
  <message id="text.format.placement"><translation>&amp;Position:</translation></message>
  <message id="text.format.offset"><translation>&amp;Offset:</translation></message>
  <message id="text.format.orientation"><translation>&amp;Letters:</translation></message>
  <message id="text.format.otherSide"><translation>O&amp;ther side of the path</translation></message>
  <message id="text.format.page.path"><translation>Path</translation></message>
  <message id="text.format"><translation>Text format</translation></message>
</context>
<context>
  <name/><!-- What its lists offer -->
  <message id="text.none"><translation>None</translation></message>
  <message id="text.line.thin"><translation>Thin</translation></message>
  <message id="text.line.thinWords"><translation>Thin, words only</translation></message>
  <message id="text.line.thick"><translation>Thick</translation></message>
  <message id="text.line.thickWords"><translation>Thick, words only</translation></message>
  <message id="text.line.doubled"><translation>Double</translation></message>
  <message id="text.line.doubledWords"><translation>Double, words only</translation></message>
  <message id="text.onLine"><translation>On the line</translation></message>
  <message id="text.superscript"><translation>Superscript</translation></message>
  <message id="text.subscript"><translation>Subscript</translation></message>
  <message id="text.asTyped"><translation>As typed</translation></message>
  <message id="text.smallCapitals"><translation>Small capitals</translation></message>
  <message id="text.allCapitals"><translation>All capitals</translation></message>
  <message id="text.left"><translation>Left</translation></message>
  <message id="text.centre"><translation>Centre</translation></message>
  <message id="text.right"><translation>Right</translation></message>
  <message id="text.decimal"><translation>Decimal point</translation></message>
  <message id="text.justified"><translation>Justified</translation></message>
  <message id="text.allJustified"><translation>All lines justified</translation></message>
  <message id="text.leftToRight"><translation>Left to right</translation></message>
  <message id="text.rightToLeft"><translation>Right to left</translation></message>
  <message id="text.top"><translation>Top</translation></message>
  <message id="text.middle"><translation>Middle</translation></message>
  <message id="text.bottom"><translation>Bottom</translation></message>
  <message id="text.wholeHeight"><translation>Justify vertically</translation></message>
  <message id="text.path.start"><translation>Start</translation></message>
  <message id="text.path.end"><translation>End</translation></message>
  <message id="text.path.byDistance"><translation>At a distance</translation></message>
  <message id="text.path.above"><translation>Above the path</translation></message>
  <message id="text.path.below"><translation>Below the path</translation></message>
  <message id="text.path.through"><translation>Path through the middle</translation></message>
  <message id="text.path.on"><translation>On the path</translation></message>
  <message id="text.path.rotated"><translation>Turn with the path</translation></message>
  <message id="text.path.slanted"><translation>Slant with the path</translation></message>
  <message id="text.path.stretched"><translation>Lean with the path</translation></message>
  <message id="text.path.upright"><translation>Stay upright</translation></message>
  <message id="text.step.defaults"><translation>Look of new text</translation></message>
</context>
<context>
  <name/><!-- Text from other programs -->
  <message id="pasted.title"><translation>Formats of the text</translation></message>
  <message id="pasted.from-elsewhere"><translation>This text comes from another program. How shall it look?</translation></message>
  <message id="pasted.all"><translation>As it does &amp;there</translation></message>
  <message id="pasted.formats"><translation>With its formats, in the &amp;font of the text around it</translation></message>
  <message id="pasted.nothing"><translation>&amp;Like the text around it</translation></message>
  <message id="pasted.never"><translation>&amp;Do not ask me again</translation></message>
</context>
<context>
  <name/><!-- Text around objects -->
  <message id="text.other-path"><translation>Text cannot follow this object. Do you want to choose another one?</translation></message>
  <message id="text.wrap.none"><translation>No wrapping</translation></message>
  <message id="text.wrap.contourLeft"><translation>Left of the outline</translation></message>
  <message id="text.wrap.contourRight"><translation>Right of the outline</translation></message>
  <message id="text.wrap.contourBoth"><translation>Both sides of the outline</translation></message>
  <message id="text.wrap.boxLeft"><translation>Left of the box</translation></message>
  <message id="text.wrap.boxRight"><translation>Right of the box</translation></message>
  <message id="text.wrap.boxBoth"><translation>Both sides of the box</translation></message>
  <message id="text.wrap.aboveAndBelow"><translation>Above and below</translation></message>
  <message id="text.wrap.distance"><translation>Distance</translation></message>
  <message id="text.wrap.offset"><translation>&amp;Distance:</translation></message>
</context>
</TS>
