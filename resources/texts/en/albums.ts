<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Whole folders of pictures in another format -->
  <message id="album.export"><translation>Export pictures…</translation></message>
  <message id="album.export-title"><translation>Export pictures</translation></message>
  <message id="album.export-now"><translation>&amp;Export</translation></message>
  <message id="album.folder"><translation>&amp;Folder:</translation></message>
  <message id="album.browse"><translation>&amp;Browse…</translation></message>
  <message id="album.choose-folder"><translation>Folder for exported pictures</translation></message>
  <message id="album.name"><translation>File &amp;name:</translation></message>
  <message id="album.format"><translation>File &amp;type:</translation></message>
  <message id="album.colours"><translation>Co&amp;lours:</translation></message>
  <message id="album.automatic"><translation>Automatic</translation></message>
  <message id="album.subfolders"><translation>Include &amp;subfolders</translation></message>
  <message id="album.options"><translation>Show the &amp;options of the file type</translation></message>
  <message id="album.no-folder"><translation>Please choose a folder for the exported pictures.</translation></message>
  <message id="album.no-name"><translation>Please enter a file name without a folder.</translation></message>
  <message id="album.nothing"><translation>There are no pictures or drawings here that could be exported.</translation></message>
  <message id="album.looking"><translation>Looking for pictures…</translation></message>
  <!-- %1 is a name -->
  <message id="album.reading"><translation>Reading %1…</translation></message>
  <message id="album.exporting"><translation>Exporting pictures</translation></message>
  <message id="album.step"><translation>Exporting file %1 of %2</translation></message>
  <message id="album.from"><translation>From:</translation></message>
  <message id="album.to"><translation>To:</translation></message>
  <message id="album.really-stop"><translation>Stop exporting? Files that have been written stay.</translation></message>
  <message id="album.taken-title"><translation>Replace file</translation></message>
  <message id="album.taken"><translation>"%1" already exists. Do you want to replace it?</translation></message>
  <!-- Why a file was not exported. -->
  <message id="album.no-picture"><translation>It is no picture or drawing that the program can read.</translation></message>
  <message id="album.no-way"><translation>A picture made of pixels can't become a drawing.</translation></message>
  <message id="album.is-itself"><translation>It would replace itself.</translation></message>
  <message id="album.not-reached"><translation>The export was stopped before.</translation></message>
  <message id="album.first-page"><translation>Only the first of its %1 pages was exported.</translation></message>
  <message id="album.failed"><translation>"%1" was not exported. %2</translation></message>
  <message id="album.summary"><translation>%1 of %2 files were exported.</translation></message>
  <message id="album.list-title"><translation>Not everything was exported</translation></message>
  <message id="album.file"><translation>File</translation></message>
  <message id="album.no-words"><translation>Files of this type can't hold notes and keywords.</translation></message>
  <message id="album.no-files"><translation>"%1" was not found.</translation></message>
  <message id="album.reason"><translation>Reason</translation></message>
</context>
<context>
  <name/><!-- Folders on paper -->
  <message id="sheet.print-command"><translation>Print contact sheets…</translation></message>
  <message id="sheet.title"><translation>Contact sheets</translation></message>
  <message id="sheet.print"><translation>&amp;Print…</translation></message>
  <message id="sheet.pictures"><translation>Pictures</translation></message>
  <message id="sheet.thumbnails"><translation>&amp;Thumbnails</translation></message>
  <message id="sheet.columns"><translation>&amp;Columns:</translation></message>
  <message id="sheet.frames"><translation>F&amp;rames</translation></message>
  <message id="sheet.names"><translation>File &amp;names</translation></message>
  <message id="sheet.folders"><translation>F&amp;olders</translation></message>
  <message id="sheet.one-each"><translation>One picture on &amp;each page</translation></message>
  <message id="sheet.turn"><translation>Rotate pictures to &amp;fit the page</translation></message>
  <message id="sheet.pages"><translation>Pages</translation></message>
  <message id="sheet.border"><translation>&amp;Border around the page</translation></message>
  <message id="sheet.header-on"><translation>&amp;Header</translation></message>
  <message id="sheet.header-all"><translation>On e&amp;very page</translation></message>
  <message id="sheet.numbers"><translation>Pa&amp;ge numbers</translation></message>
  <message id="sheet.header-text"><translation>Te&amp;xt:</translation></message>
  <message id="sheet.font"><translation>Text</translation></message>
  <message id="sheet.font-family"><translation>Font:</translation></message>
  <message id="sheet.font-size"><translation>Size (points):</translation></message>
  <message id="sheet.bold"><translation>Bold</translation></message>
  <message id="sheet.italic"><translation>Italic</translation></message>
  <message id="sheet.underlined"><translation>Underline</translation></message>
  <message id="sheet.struck-out"><translation>Strikethrough</translation></message>
  <message id="sheet.font-colour"><translation>Colour:</translation></message>
  <!-- %1 is a file -->
  <message id="sheet.lost"><translation>%1 can't be read</translation></message>
  <message id="sheet.first-page"><translation>, the first of %1 pages</translation></message>
  <!-- %1 is a folder, the others are numbers -->
  <message id="sheet.header"><translation>%1 (%2 to %3 of %4)</translation></message>
  <!-- %1 is a file, %2 its folder -->
  <message id="sheet.file-header"><translation>%1 (%2)</translation></message>
  <message id="sheet.number"><translation> - Page %1</translation></message>
  <message id="sheet.page"><translation>Page %1</translation></message>
</context>
<context>
  <name/><!-- Answers that may hold for many files -->
  <message id="confirm.go-on"><translation>&amp;Continue</translation></message>
  <message id="confirm.yes"><translation>&amp;Yes</translation></message>
  <message id="confirm.retry"><translation>&amp;Retry</translation></message>
  <message id="confirm.yes-to-all"><translation>Yes to &amp;all</translation></message>
  <message id="confirm.ok"><translation>&amp;OK</translation></message>
  <message id="confirm.ignore-all"><translation>&amp;Ignore all</translation></message>
  <message id="confirm.no"><translation>&amp;No</translation></message>
  <message id="confirm.no-to-all"><translation>No &amp;to all</translation></message>
  <message id="confirm.stop"><translation>&amp;Stop</translation></message>
</context>
</TS>
