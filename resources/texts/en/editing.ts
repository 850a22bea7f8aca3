<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Layers -->
  <message id="29136"><extra-name>severalLayers</extra-name><translation>Several layers</translation></message>
  <message id="29137"><extra-name>settingsOfSeveralLayers</extra-name><translation>Settings of several layers</translation></message>
  <message id="29681"><extra-name>settingsOfLayer</extra-name><translation>Settings of %1</translation></message>
  <message id="29135"><extra-name>deleteLayersOfOtherPages</extra-name><translation>There are objects on other pages too. Delete them with their layer?</translation></message>
  <message id="layer.colour"><translation>C&amp;olour:</translation></message>
  <message id="layer.choose-colour"><translation>Choose…</translation></message>
  <message id="layer.visible"><translation>&amp;Visible</translation></message>
  <message id="layer.printable"><translation>&amp;Printed and exported</translation></message>
  <message id="layer.editable"><translation>&amp;Editable</translation></message>
  <message id="layer.master"><translation>On ever&amp;y page</translation></message>
  <message id="layer.overrides"><translation>Show objects in the layer's &amp;colour</translation></message>
  <message id="layer.this-page"><translation>Show, print and lock on &amp;this page only</translation></message>
  <message id="layer.set-up"><translation>&amp;Set up…</translation></message>
</context>
<context>
  <name/><!-- Clones -->
  <message id="clone.revert"><translation>Revert to original</translation></message>
  <message id="clone.what"><translation>Restore from the original:</translation></message>
  <message id="clone.fill"><translation>&amp;Fill</translation></message>
  <message id="clone.outline"><translation>&amp;Outline</translation></message>
  <message id="clone.shape"><translation>&amp;Shape</translation></message>
  <message id="clone.transformation"><translation>Size, &amp;rotation and skew</translation></message>
  <message id="clone.mask"><translation>Colour &amp;mask</translation></message>
</context>
<context>
  <name/><!-- What is taken over from a clicked object -->
  <message id="copy-properties.title"><translation>Copy properties</translation></message>
  <message id="copy-properties.what"><translation>Take over from the object that you click next:</translation></message>
  <message id="copy-properties.pen"><translation>Outline &amp;width and style</translation></message>
  <message id="copy-properties.outline-colour"><translation>&amp;Outline colour</translation></message>
  <message id="copy-properties.fill"><translation>&amp;Fill</translation></message>
  <message id="copy-properties.text"><translation>&amp;Text format</translation></message>
  <message id="unlock.elsewhere"><translation>The locked objects are out of reach: on another page, on a locked or hidden layer, or outside the container that is open.</translation></message>
  <message id="unlock.unknown"><translation>This version of the program does not know what the selected objects are. Once they are unlocked and changed, the program that made them may no longer understand them.</translation></message>
  <message id="picking.another"><translation>%1

Do you want to click another object?</translation></message>
  <message id="picking.nothing-there"><translation>There is no object at this place.</translation></message>
  <message id="picking.is-selected"><translation>This object is selected itself: it can take over nothing from itself.</translation></message>
  <message id="28792"><extra-name>pickingNoContainer</extra-name><translation>Objects can only be placed in a closed shape.</translation></message>
  <message id="28793"><extra-name>pickingNotThisContainer</extra-name><translation>This object cannot hold the selected ones. Choose a closed shape, or a group of such shapes.</translation></message>
  <message id="28804"><extra-name>pickingFullGroup</extra-name><translation>All shapes of this group hold something already..</translation></message>
</context>
<context>
  <name/><!-- Arranging and shaping; the steps by the number of their operation -->
  <message id="28730"><extra-name>connectorWithConnectedObject</extra-name><translation>A connector cannot be arranged together with an object that it connects.</translation></message>
  <message id="undo.1060"><translation>Weld</translation></message>
  <message id="undo.1061"><translation>Intersect</translation></message>
  <message id="undo.1062"><translation>Trim</translation></message>
  <message id="undo.1066"><translation>Trim hidden parts</translation></message>
  <message id="undo.1067"><translation>Trim front object</translation></message>
  <message id="undo.1068"><translation>Trim back object</translation></message>
</context>
<context>
  <name/><!-- Clipboard and dropped files -->
  <message id="29133"><extra-name>clipboardNotUsable</extra-name><translation>What is on the clipboard cannot be used here.</translation></message>
  <message id="paste.special"><translation>Paste special</translation></message>
  <message id="paste.as"><translation>&amp;Paste as:</translation></message>
  <message id="paste.drawing"><translation>Objects of a drawing</translation></message>
  <message id="paste.svg"><translation>SVG drawing</translation></message>
  <message id="paste.pdf"><translation>PDF document</translation></message>
  <message id="29150"><extra-name>enhancedMetafile</extra-name><translation>Enhanced metafile</translation></message>
  <message id="paste.windows-metafile"><translation>Windows metafile</translation></message>
  <message id="paste.rich-text"><translation>Formatted text</translation></message>
  <message id="28955"><extra-name>plainText</extra-name><translation>Plain text</translation></message>
  <message id="paste.png"><translation>PNG image</translation></message>
  <message id="paste.tiff"><translation>TIFF picture</translation></message>
  <message id="paste.bmp"><translation>BMP picture</translation></message>
  <message id="paste.jpeg"><translation>JPEG picture</translation></message>
  <message id="paste.gif"><translation>GIF picture</translation></message>
  <message id="paste.embedded-files"><translation>Embedded files</translation></message>
  <message id="paste.file-icons"><translation>Embedded files, as icons</translation></message>
  <message id="paste.linked-files"><translation>Linked files</translation></message>
  <message id="paste.files"><translation>Files</translation></message>
</context>
</TS>
