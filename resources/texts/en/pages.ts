<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Dialogs about pages -->
  <message id="pages.insert"><translation>Insert pages</translation></message>
  <message id="pages.delete"><translation>Delete pages</translation></message>
  <message id="pages.go-to"><translation>Go to page</translation></message>
  <message id="pages.rename"><translation>Rename page</translation></message>
  <message id="pages.resize"><translation>Page size</translation></message>
  <message id="pages.count"><translation>&amp;Number of pages:</translation></message>
  <message id="pages.page"><translation>&amp;Page:</translation></message>
  <message id="pages.before"><translation>&amp;Before this page</translation></message>
  <message id="pages.after"><translation>&amp;After this page</translation></message>
  <message id="pages.first"><translation>&amp;First page:</translation></message>
  <message id="pages.last"><translation>&amp;Last page:</translation></message>
  <message id="pages.through"><translation>Range of page&amp;s</translation></message>
  <message id="pages.name"><translation>&amp;Name:</translation></message>
  <message id="pages.paper"><translation>Pap&amp;er:</translation></message>
  <message id="pages.width"><translation>&amp;Width:</translation></message>
  <message id="pages.height"><translation>&amp;Height:</translation></message>
  <message id="pages.portrait"><translation>P&amp;ortrait</translation></message>
  <message id="pages.landscape"><translation>&amp;Landscape</translation></message>
  <message id="pages.bleed"><translation>&amp;Bleed:</translation></message>
  <message id="pages.facing"><translation>&amp;Show facing pages together</translation></message>
  <message id="pages.left-first"><translation>The &amp;first page is a left one</translation></message>
  <message id="pages.only-this"><translation>Size of &amp;this page only</translation></message>
  <message id="pages.add-frame"><translation>Add a page f&amp;rame</translation></message>
  <message id="pages.duplicate"><translation>Duplicate page</translation></message>
  <message id="pages.frame"><translation>Add page frame</translation></message>
  <message id="pages.no-background"><translation>&amp;None</translation></message>
  <message id="pages.colour"><translation>&amp;Colour</translation></message>
  <message id="pages.image"><translation>&amp;Image</translation></message>
  <message id="pages.background-colour"><translation>Colour of the background</translation></message>
  <message id="pages.choose-image"><translation>Choos&amp;e…</translation></message>
  <message id="pages.image-files"><translation>Images</translation></message>
  <message id="pages.image-source"><translation>Source</translation></message>
  <message id="pages.linked"><translation>&amp;Linked: the drawing follows changes of the file</translation></message>
  <message id="pages.embedded"><translation>Em&amp;bedded</translation></message>
  <message id="pages.image-size"><translation>Size</translation></message>
  <message id="pages.own-size"><translation>O&amp;wn size of the image</translation></message>
  <message id="pages.custom-size"><translation>C&amp;ustom size</translation></message>
  <message id="pages.image-width"><translation>Wi&amp;dth:</translation></message>
  <message id="pages.image-height"><translation>&amp;Height:</translation></message>
  <message id="pages.keep-aspect"><translation>&amp;Keep aspect ratio</translation></message>
  <message id="8984"><extra-name>backgroundNeedsFile</extra-name><translation>Choose an image for the background.</translation></message>
  <message id="background.several-images"><translation>The file holds several images. A background needs a file with one.</translation></message>
  <message id="8986"><extra-name>backgroundFileIsMissing</extra-name><translation>There is no file “%1”.</translation></message>
  <message id="pages.print-background"><translation>&amp;Print and export it with the drawing</translation></message>
  <message id="29216"><extra-name>drawingKeepsOnePage</extra-name><translation>A drawing keeps at least one page.</translation></message>
  <message id="pages.full"><translation>A drawing can have no more than 999 pages.</translation></message>
</context>
</TS>
