<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Import -->
  <message id="import.title"><translation>Import files</translation></message>
  <message id="import.button"><translation>Import</translation></message>
  <message id="import.text"><translation>Import text</translation></message>
  <message id="import.keep-layers"><translation>Keep the file's &amp;layers</translation></message>
  <message id="import.code-page"><translation>&amp;Encoding of text and DXF files:</translation></message>
  <message id="import.code-page-unknown"><translation>This computer does not know this encoding.</translation></message>
  <message id="import.pages-title"><translation>Import pages</translation></message>
  <message id="import.page-count"><translation>"%1" has %2 pages. You place the first of those that you choose; the others become new pages.</translation></message>
  <message id="import.pages"><translation>&amp;Pages, such as 1-3, 7:</translation></message>
  <message id="import.table-title"><translation>Import table</translation></message>
  <message id="import.table"><translation>"%1" has a table. Which lines shall it have?</translation></message>
  <message id="import.table-outline-0"><translation>None</translation></message>
  <message id="import.table-outline-1"><translation>Around the table</translation></message>
  <message id="import.table-outline-2"><translation>Around each row</translation></message>
  <message id="import.table-outline-3"><translation>Around each cell</translation></message>
  <message id="import.lost-hidden"><translation>Objects on hidden layers are left out.</translation></message>
  <message id="import.too-many-pages"><translation>The drawing would get more pages than it can have.</translation></message>
  <message id="import.text-left"><translation>"%1" has not been imported, because its text is no longer being edited.</translation></message>
  <message id="import.no-text"><translation>Only plain text and rich text can be imported into a text.</translation></message>
  <message id="exchange.no-program-for"><translation>The desktop has opened no program for "%1".</translation></message>
  <message id="import.link-to-file"><translation>&amp;Link pictures to their files</translation></message>
  <message id="import.link-to-file-tip"><translation>The drawing stays small and follows the file when that changes</translation></message>
  <message id="import.crop-and-resample"><translation>C&amp;rop and resample pictures</translation></message>
  <message id="import.picture-title"><translation>Import "%1"</translation></message>
  <message id="import.crop"><translation>Crop, in pixels</translation></message>
  <message id="import.crop-tip"><translation>Drag the edges of the frame, move it, or draw a new one</translation></message>
  <message id="import.crop-left"><translation>&amp;Left:</translation></message>
  <message id="import.crop-top"><translation>&amp;Top:</translation></message>
  <message id="import.crop-width"><translation>W&amp;idth:</translation></message>
  <message id="import.crop-height"><translation>H&amp;eight:</translation></message>
  <message id="import.resample"><translation>Resample</translation></message>
  <message id="import.picture-size"><translation>%1 × %2 on the page
%3 in memory</translation></message>
  <message id="import.only-emf-plus"><translation>The file has only the newer EMF+ kind of drawing, which cannot be read. Please have it written as plain EMF, SVG or PDF.</translation></message>
  <message id="import.styles"><translation>The styles of "%1" were loaded</translation></message>
  <message id="31884"><extra-name>clickForCornerOrDragForSize</extra-name><translation>Click for the upper left corner, or drag for a size</translation></message>
  <message id="31885"><extra-name>enterPutsItInTheMiddle</extra-name><translation>Enter puts it in the middle of the page; Esc stops</translation></message>
</context>
<context>
  <name/><!-- Code pages -->
  <message id="code-page.0"><translation>Automatic</translation></message>
  <message id="code-page.1252"><translation>Western European (1252)</translation></message>
  <message id="code-page.1250"><translation>Central European (1250)</translation></message>
  <message id="code-page.1257"><translation>Baltic (1257)</translation></message>
  <message id="code-page.1251"><translation>Cyrillic (1251)</translation></message>
  <message id="code-page.1253"><translation>Greek (1253)</translation></message>
  <message id="code-page.1254"><translation>Turkish (1254)</translation></message>
  <message id="code-page.1255"><translation>Hebrew (1255)</translation></message>
  <message id="code-page.1256"><translation>Arabic (1256)</translation></message>
  <message id="code-page.932"><translation>Japanese (932)</translation></message>
  <message id="code-page.936"><translation>Simplified Chinese (936)</translation></message>
  <message id="code-page.950"><translation>Traditional Chinese (950)</translation></message>
  <message id="code-page.949"><translation>Korean (949)</translation></message>
  <message id="code-page.850"><translation>Western European, old (850)</translation></message>
</context>
<context>
  <name/><!-- Export -->
  <message id="export.button"><translation>Export</translation></message>
  <message id="export.title"><translation>Export drawing</translation></message>
  <message id="export.range"><translation>Export range</translation></message>
  <message id="export.all-pages"><translation>&amp;All pages</translation></message>
  <message id="export.current-page"><translation>C&amp;urrent page</translation></message>
  <message id="export.selection"><translation>Selected &amp;objects</translation></message>
  <message id="export.page-gone"><translation>The page that was to be written is no longer there.</translation></message>
  <message id="export.crop-to-page"><translation>Cr&amp;op to page</translation></message>
  <message id="export.size"><translation>Size</translation></message>
  <message id="export.resolution"><translation>&amp;Resolution (dpi):</translation></message>
  <message id="export.width"><translation>&amp;Width in pixels:</translation></message>
  <message id="export.height"><translation>&amp;Height in pixels:</translation></message>
  <message id="export.colours"><translation>Co&amp;lours:</translation></message>
  <message id="export.mode-0"><translation>Unchanged</translation></message>
  <message id="export.mode-1"><translation>RGB, for screens</translation></message>
  <message id="export.mode-2"><translation>CMYK and spot colours, for print</translation></message>
  <message id="export.mode-3"><translation>Greyscale</translation></message>
  <message id="export.kind-1"><translation>RGB</translation></message>
  <message id="export.kind-3"><translation>CMYK</translation></message>
  <message id="export.kind-5"><translation>Greyscale</translation></message>
  <message id="export.kind-6"><translation>Black and white</translation></message>
  <message id="export.kind-9"><translation>16 colours</translation></message>
  <message id="export.kind-10"><translation>256 colours</translation></message>
  <message id="export.text-as-curves"><translation>Text as c&amp;urves</translation></message>
  <message id="export.dithered"><translation>&amp;Dither missing colours</translation></message>
  <message id="export.smooth"><translation>&amp;Smooth edges</translation></message>
  <message id="export.transparent"><translation>&amp;Transparent background</translation></message>
  <message id="export.interlaced"><translation>&amp;Interlaced</translation></message>
  <message id="export.compressed"><translation>Lossless com&amp;pression</translation></message>
  <message id="export.jpeg"><translation>Compress pictures as &amp;JPEG</translation></message>
  <message id="export.quality"><translation>&amp;Quality, 1 to 100:</translation></message>
  <message id="export.done"><translation>"%1" was written</translation></message>
  <message id="export.no-text"><translation>There is no text to write.</translation></message>
</context>
<context>
  <name/><!-- Export for office -->
  <message id="office.title"><translation>Export for office</translation></message>
  <message id="office.format"><translation>&amp;Format:</translation></message>
  <message id="office.use"><translation>Opti&amp;mise for:</translation></message>
  <message id="office.size"><translation>Size:</translation></message>
  <message id="office.any-size"><translation>Scalable</translation></message>
  <message id="office.format-802"><translation>PNG: looks the same everywhere</translation></message>
  <message id="office.format-1300"><translation>EMF: lines and text that can be edited</translation></message>
  <message id="office.format-1345"><translation>SVG: lines and text, for newer programs</translation></message>
  <message id="office.format-769"><translation>BMP: for old programs</translation></message>
  <message id="office.dots-96"><translation>Slides (96 dpi)</translation></message>
  <message id="office.dots-150"><translation>Office printers (150 dpi)</translation></message>
  <message id="office.dots-300"><translation>Manuals (300 dpi)</translation></message>
  <message id="office.dots-600"><translation>Fine lines in print (600 dpi)</translation></message>
</context>
<context>
  <name/><!-- E-mail -->
  <message id="busy.mailing"><translation>Preparing the message…</translation></message>
  <message id="61840"><extra-name>noMailProgram</extra-name><translation>No mail program can be started on this computer.</translation></message>
  <message id="61842"><extra-name>mailProgramOpenedNothing</extra-name><translation>The mail program did not open a message. Please check that the desktop knows which one you use.</translation></message>
</context>
</TS>
