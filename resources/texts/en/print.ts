<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Printing -->
  <message id="print.title"><translation>Print</translation></message>
  <message id="print.printer"><translation>Printer</translation></message>
  <message id="print.name"><translation>&amp;Name:</translation></message>
  <message id="print.to-file"><translation>PDF file…</translation></message>
  <message id="print.copies"><translation>&amp;Copies:</translation></message>
  <message id="print.collate"><translation>One whole c&amp;opy after the other</translation></message>
  <message id="print.range"><translation>Pages</translation></message>
  <message id="print.all"><translation>&amp;All</translation></message>
  <message id="print.current"><translation>C&amp;urrent page</translation></message>
  <message id="print.selection"><translation>&amp;Selected objects</translation></message>
  <message id="print.some"><translation>&amp;These pages:</translation></message>
  <message id="print.numbers"><translation>Such as 1-3, 7:</translation></message>
  <message id="print.paper"><translation>Paper</translation></message>
  <message id="print.sheet"><translation>S&amp;heet:</translation></message>
  <message id="print.page-size"><translation>As large as each page</translation></message>
  <message id="print.as-is"><translation>&amp;Full size</translation></message>
  <message id="print.fitted"><translation>F&amp;it to the sheet</translation></message>
  <message id="print.tiled"><translation>Ti&amp;les on several sheets</translation></message>
  <message id="print.bleed"><translation>&amp;Bleed:</translation></message>
  <message id="print.marks"><translation>Crop &amp;marks</translation></message>
  <message id="print.pages"><translation>Please write pages that the drawing has, such as 1-3, 7.</translation></message>
  <message id="print.failed"><translation>The printer does not take the job.</translation></message>
  <message id="print.no-printer"><translation>No printer is set up on this computer. You can print into a PDF file.</translation></message>
  <message id="6533"><translation>There is nothing to print.</translation></message>
</context>
<context>
  <name/><!-- Long work, with a bar and a button to stop it -->
  <message id="busy.printing"><translation>Printing "%1"…</translation></message>
  <message id="busy.exporting"><translation>Writing "%1"…</translation></message>
  <message id="busy.comparing"><translation>Looking for what the file cannot hold…</translation></message>
  <message id="busy.reading"><translation>Reading "%1"…</translation></message>
</context>
</TS>
