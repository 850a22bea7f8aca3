<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The dialog at the start -->
  <message id="31094"><extra-name>welcomeTo</extra-name><translation>Welcome to %1</translation></message>
  <message id="29475"><extra-name>startBegin</extra-name><translation>Begin</translation></message>
  <message id="29477"><extra-name>startNewDrawing</extra-name><translation>New drawing</translation></message>
  <message id="29478"><extra-name>startWithEmptyPage</extra-name><translation>Start with an empty page</translation></message>
  <message id="29485"><extra-name>startFromTemplate</extra-name><translation>From a template</translation></message>
  <message id="29486"><extra-name>startWithSheet</extra-name><translation>Start with a sheet that has its frame, title block and layers</translation></message>
  <message id="29483"><extra-name>startOpenDrawing</extra-name><translation>Open a drawing</translation></message>
  <message id="29484"><extra-name>openDrawingOrForeignFile</extra-name><translation>Open a drawing, or a file of another program</translation></message>
  <message id="start.tutorial"><translation>Learn step by step</translation></message>
  <message id="start.tutorial-tip"><translation>Draw and dimension a small part, and get to know the program</translation></message>
  <message id="29479"><extra-name>openNamedDrawing</extra-name><translation>Open %1</translation></message>
  <message id="29481"><extra-name>recentDrawings</extra-name><translation>Recent drawings</translation></message>
  <message id="29482"><extra-name>recentDrawingsWillStandHere</extra-name><translation>The drawings that you open and save will stand here.</translation></message>
  <message id="start.news"><translation>What's new</translation></message>
  <message id="start.news-tip"><translation>Start with an empty page, and read what this version brings</translation></message>
  <message id="start.web-page"><translation>Product page</translation></message>
  <message id="start.web-page-tip"><translation>Start with an empty page, and open the program's page on the web</translation></message>
  <message id="start.show-again"><translation>Show &amp;at startup</translation></message>
  <message id="start.show-again-tip"><translation>If unticked, the program always begins with what you choose now</translation></message>
</context>
<context>
  <name/><!-- Templates -->
  <message id="template.choose"><translation>New drawing from a template</translation></message>
  <message id="template.up"><translation>Go to the folder above</translation></message>
  <message id="template.product"><translation>Optimise for:</translation></message>
  <message id="31091"><extra-name>forOfficePrinter</extra-name><translation>O&amp;ffice printer</translation></message>
  <message id="31092"><extra-name>forScreen</extra-name><translation>&amp;Screen</translation></message>
  <message id="31093"><extra-name>forPrintingPress</extra-name><translation>Printing &amp;press</translation></message>
  <message id="template.contents"><translation>&amp;With pages and objects</translation></message>
  <message id="template.contents-tip"><translation>If unticked, the new drawing gets only the styles</translation></message>
  <message id="template.open"><translation>Open the template %1</translation></message>
  <message id="template.new"><translation>Begin a &amp;new drawing from it</translation></message>
  <message id="template.edit"><translation>&amp;Edit the template itself</translation></message>
</context>
<context>
  <name/><!-- Opening -->
  <message id="28873"><extra-name>numberedDrawing</extra-name><translation>Drawing %1</translation></message>
  <message id="29473"><extra-name>openingDrawing</extra-name><translation>Opening "%1"…</translation></message>
  <message id="open.failed"><translation>"%1" cannot be opened.

%2</translation></message>
  <message id="30460"><extra-name>discardChangesSinceSaved</extra-name><translation>Discard all changes of "%1" since it was saved?</translation></message>
  <message id="30461"><extra-name>savedDrawingIsGone</extra-name><translation>"%1" is not there any more. The drawing stays as it is.</translation></message>
  <message id="preview.keywords"><translation>Keywords: %1</translation></message>
  <message id="preview.notes"><translation>Notes: %1</translation></message>
  <message id="preview.edit-keywords"><translation>Key&amp;words:</translation></message>
  <message id="preview.edit-notes"><translation>Not&amp;es:</translation></message>
  <message id="preview.save-words"><translation>Save the changed keywords and notes in "%1"?</translation></message>
  <message id="preview.program"><translation>Saved by: %1</translation></message>
  <message id="preview.saved"><translation>Saved: %1</translation></message>
  <message id="preview.version"><translation>Format version: %1</translation></message>
  <message id="preview.extract-profile"><translation>E&amp;xtract embedded colour profile</translation></message>
  <message id="preview.profile-extracted"><translation>The colour profile "%1" can be chosen now.</translation></message>
  <message id="preview.size"><translation>Size: %1</translation></message>
  <message id="preview.packed"><translation>Compressed to %1 %</translation></message>
</context>
<context>
  <name/><!-- Saving and closing -->
  <message id="28754"><extra-name>saveDrawingAs</extra-name><translation>Save drawing as</translation></message>
  <message id="29142"><extra-name>drawingFormat</extra-name><translation>Pelitrex drawing</translation></message>
  <message id="29146"><extra-name>templateFormat</extra-name><translation>Pelitrex template</translation></message>
  <message id="29474"><extra-name>savingDrawing</extra-name><translation>Saving "%1"…</translation></message>
  <message id="save.done"><translation>"%1" is saved.</translation></message>
  <message id="save.keywords"><translation>&amp;Keywords:</translation></message>
  <message id="save.notes"><translation>N&amp;otes:</translation></message>
  <message id="save.thumbnail"><translation>T&amp;humbnail:</translation></message>
  <message id="28874"><extra-name>noThumbnail</extra-name><translation>None</translation></message>
  <message id="28875"><extra-name>smallThumbnail</extra-name><translation>Small</translation></message>
  <message id="28876"><extra-name>mediumThumbnail</extra-name><translation>Medium</translation></message>
  <message id="28877"><extra-name>largeThumbnail</extra-name><translation>Large</translation></message>
  <message id="save.selection"><translation>S&amp;elected objects only</translation></message>
  <message id="save.macros"><translation>Include &amp;macros</translation></message>
  <message id="save.profile"><translation>Embed colour &amp;profile</translation></message>
  <message id="30502"><extra-name>advancedSaving</extra-name><translation>&amp;Advanced…</translation></message>
  <message id="save.pack-objects"><translation>Com&amp;press objects and text</translation></message>
  <message id="save.pack-bitmaps"><translation>Compress &amp;bitmaps (slower)</translation></message>
  <message id="save.failed"><translation>"%1" was not saved.

%2

Do you want to save it somewhere else?</translation></message>
  <message id="save.is-open"><translation>"%1" is open in another window. Close it first, or choose another name.</translation></message>
  <message id="save.changed-outside"><translation>"%1" was changed by another program after it was opened or saved here.</translation></message>
  <message id="save.disc-gone"><translation>The disk or network folder "%1" is not connected any more.</translation></message>
  <message id="save.replace-changed"><translation>%1

Do you want to write over those changes? With "No" you can choose another name.</translation></message>
  <message id="save.no-macros"><translation>The macros of the drawing are left out.</translation></message>
  <message id="save.no-hidden"><translation>What is not seen now is left out: hidden objects and layers, other frames, other states of rollovers.</translation></message>
  <message id="save.no-dimensions"><translation>Dimensions become lines and words, which measure nothing when you open the file again.</translation></message>
  <message id="save.no-data"><translation>Object data is left out, such as part numbers and prices.</translation></message>
  <message id="save.nothing-live"><translation>Connectors, symbols, clones and effects become plain objects. To go on working with them, save the drawing in its own format, too.</translation></message>
  <message id="open.empty-with-copy"><translation>"%1" is empty, as a power failure leaves files. Its state before the last save lies beside it.

Do you want to open that?</translation></message>
  <message id="open.damaged-with-copy"><translation>"%1" is damaged and cannot be opened. Its state before the last save lies beside it.

Do you want to open that?</translation></message>
  <message id="save.nothing"><translation>The drawing is empty: there is nothing to write in this format.</translation></message>
  <message id="28783"><extra-name>writeProtected</extra-name><translation>"%1" is write-protected. Choose another name.</translation></message>
  <message id="28784"><extra-name>neitherReadableNorWritable</extra-name><translation>"%1" can neither be read nor changed. Choose another name.</translation></message>
  <message id="30666"><extra-name>onlyThisPageIsSaved</extra-name><translation>This format holds one page: only the page that you see is saved.</translation></message>
  <message id="30667"><extra-name>doNotTellAgain</extra-name><translation>&amp;Do not tell me again</translation></message>
  <message id="28749"><extra-name>drawingIsBusy</extra-name><translation>The drawing is busy. Close it when that work has ended.</translation></message>
  <message id="28818"><extra-name>finishSymbolBeforeClosing</extra-name><translation>Finish editing the symbol before you close the drawing.</translation></message>
  <message id="31249"><extra-name>finishRolloverBeforeClosing</extra-name><translation>Finish editing the rollover before you close the drawing.</translation></message>
  <message id="28712"><extra-name>finishContentsBeforeClosing</extra-name><translation>Finish editing the contents of the container before you close the drawing.</translation></message>
</context>
</TS>
