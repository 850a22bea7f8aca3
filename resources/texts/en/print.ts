<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Printing -->
  <message id="print.title"><translation>Print</translation></message>
  <message id="print.set-up"><translation>Printer setup</translation></message>
  <message id="print.preview"><translation>Print preview</translation></message>
  <message id="print.print"><translation>&amp;Print</translation></message>
  <message id="print.go-on"><translation>&amp;Print…</translation></message>
  <message id="print.close"><translation>Close</translation></message>
  <message id="print.file-title"><translation>Print to file</translation></message>
  <message id="print.printer"><translation>Printer</translation></message>
  <message id="print.name"><translation>&amp;Name:</translation></message>
  <message id="print.to-file"><translation>PDF file…</translation></message>
  <message id="print.stopped"><translation>This printer is stopped. Jobs wait until it is started again.</translation></message>
  <message id="print.copies"><translation>&amp;Copies:</translation></message>
  <message id="print.collate"><translation>C&amp;ollate</translation></message>
  <message id="print.sides"><translation>S&amp;ides:</translation></message>
  <message id="print.sides-0"><translation>One-sided</translation></message>
  <message id="print.sides-1"><translation>Two-sided, flip on long edge</translation></message>
  <message id="print.sides-2"><translation>Two-sided, flip on short edge</translation></message>
  <message id="print.grey"><translation>&amp;Greyscale</translation></message>
  <message id="print.range"><translation>Pages</translation></message>
  <message id="print.all"><translation>&amp;All</translation></message>
  <message id="print.current"><translation>C&amp;urrent page</translation></message>
  <message id="print.selection"><translation>&amp;Selected objects</translation></message>
  <message id="print.drawings"><translation>All open d&amp;rawings</translation></message>
  <message id="print.some"><translation>&amp;Page range:</translation></message>
  <message id="print.all-pages"><translation>All pages</translation></message>
  <message id="print.numbers"><translation>e.g. 1-3, 7</translation></message>
  <message id="print.paper"><translation>Paper</translation></message>
  <message id="print.sheet"><translation>S&amp;heet:</translation></message>
  <message id="print.page-size"><translation>Automatic</translation></message>
  <message id="print.arrangement"><translation>&amp;Layout:</translation></message>
  <message id="print.arrangement-0"><translation>One page after the other</translation></message>
  <message id="print.arrangement-1"><translation>Facing pages side by side</translation></message>
  <message id="print.arrangement-2"><translation>Booklet</translation></message>
  <message id="print.arrangement-3"><translation>Tent card</translation></message>
  <message id="print.arrangement-4"><translation>Card folded at the side</translation></message>
  <message id="print.arrangement-5"><translation>Card folded at the top</translation></message>
  <message id="print.arrangement-6"><translation>Labels</translation></message>
  <message id="print.bleed"><translation>&amp;Bleed:</translation></message>
  <message id="print.size"><translation>On the sheet</translation></message>
  <message id="print.fit"><translation>Si&amp;ze:</translation></message>
  <message id="print.fit-0"><translation>Actual size, tiled if too large</translation></message>
  <message id="print.fit-1"><translation>Fit to sheet</translation></message>
  <message id="print.fit-2"><translation>Actual size, cropped if too large</translation></message>
  <message id="print.overlap"><translation>Tile o&amp;verlap:</translation></message>
  <message id="print.marks"><translation>Crop &amp;marks</translation></message>
  <message id="print.labels"><translation>Labels</translation></message>
  <message id="print.columns"><translation>Columns, ro&amp;ws:</translation></message>
  <message id="print.gaps"><translation>Gaps across, &amp;down:</translation></message>
  <message id="print.label-hint"><translation>0 columns or rows: as many as there is room for</translation></message>
  <message id="print.previous"><translation>Back</translation></message>
  <message id="print.next"><translation>Next</translation></message>
  <message id="print.sheet-of"><translation>Sheet %1 of %2, %3</translation></message>
  <message id="print.frame"><translation>Frame %1</translation></message>
  <message id="print.record"><translation>Record %1</translation></message>
  <message id="print.sent"><translation>The job was sent to "%1"</translation></message>
  <message id="print.waits"><translation>The job waits until "%1" is started again</translation></message>
</context>
<context>
  <name/><!-- What keeps a drawing from being printed -->
  <message id="print.pages"><translation>Please write pages that are there, such as 1-3, 7.</translation></message>
  <message id="print.refused"><translation>The printer "%1" does not take the job: %2</translation></message>
  <message id="print.gone"><translation>The printer "%1" cannot be found. It was removed, or the print service does not answer.</translation></message>
  <message id="print.no-printer"><translation>No printer is chosen, and the desktop has no default one. With "Print…" you can choose one, or print into a PDF file.</translation></message>
  <message id="print.no-such-paper"><translation>The printer has no paper of this size.</translation></message>
  <message id="print.too-many-tiles"><translation>That would be too many tiles. Choose a larger sheet or less overlap, or fit the page to the sheet.</translation></message>
  <message id="print.label-paper"><translation>Please choose the sheet that the labels are on.</translation></message>
  <message id="print.labels-unfit"><translation>The labels do not fit on the sheet. Each is as large as a page of the drawing.</translation></message>
  <message id="6533"><extra-name>nothingToPrint</extra-name><translation>There is nothing to print.</translation></message>
</context>
<context>
  <name/><!-- Export for publishing -->
  <message id="publish.title"><translation>Export for publishing</translation></message>
  <message id="publish.spreads"><translation>&amp;Facing pages side by side</translation></message>
  <message id="publish.looks"><translation>Colours and text</translation></message>
  <message id="publish.cmyk"><translation>All colours in &amp;CMYK</translation></message>
  <message id="publish.no-press"><translation>No press is chosen in Tools ▸ Colour management. The colours may come out differently than shown here.</translation></message>
  <message id="publish.inks"><translation>Keep &amp;spot colours</translation></message>
</context>
<context>
  <name/><!-- Long work, with a bar and a button to stop it -->
  <message id="29472"><extra-name>printingDrawing</extra-name><translation>Printing "%1"…</translation></message>
  <message id="busy.exporting"><translation>Writing "%1"…</translation></message>
  <message id="busy.comparing"><translation>Looking for what the file cannot hold…</translation></message>
  <message id="busy.reading"><translation>Reading "%1"…</translation></message>
</context>
</TS>
