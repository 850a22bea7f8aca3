<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Reading and writing files. %1 is the path, %2 the system's reason. -->
  <message id="file.cannot-open"><translation>"%1" cannot be opened: %2.</translation></message>
  <message id="file.cannot-read"><translation>"%1" cannot be read: %2.</translation></message>
  <message id="file.too-short"><translation>"%1" is damaged: a part of it is missing.</translation></message>
  <message id="file.too-large"><translation>"%1" is too large to be read.</translation></message>
  <message id="file.cannot-change"><translation>"%1" may not be changed: %2.</translation></message>
  <message id="file.cannot-create"><translation>Nothing can be written into the folder "%1": %2.</translation></message>
  <message id="file.no-room"><translation>There is not enough room for "%1": %2. The old file is unchanged.</translation></message>
  <message id="file.cannot-write"><translation>"%1" could not be written: %2. The old file is unchanged.</translation></message>
  <message id="file.cannot-sync"><translation>It is not certain that "%1" has reached the disk: %2.</translation></message>
  <message id="file.cannot-swap"><translation>The new "%1" could not take the place of the old one: %2. The old file is unchanged.</translation></message>
  <message id="file.busy"><translation>Another program holds "%1" for too long.</translation></message>
</context>
<context>
  <name/><!-- Compound files -->
  <message id="storage.foreign"><translation>This is not a file of this kind.</translation></message>
  <message id="storage.damaged"><translation>The file is damaged: its parts do not fit together.</translation></message>
  <message id="storage.too-large"><translation>A part of the file is too large to be read.</translation></message>
  <message id="storage.bad-name"><translation>"%1" cannot be the name of a part of a file.</translation></message>
</context>
<context>
  <name/><!-- Dialogs in which files are chosen -->
  <message id="file.open"><translation>Open drawings</translation></message>
  <message id="28753"><extra-name>openDrawingOfKind</extra-name><translation>Open a drawing</translation></message>
  <message id="28868"><extra-name>openText</extra-name><translation>Open a text</translation></message>
  <message id="28760"><extra-name>readTextBack</extra-name><translation>Import edited text</translation></message>
  <message id="28758"><extra-name>writeText</extra-name><translation>Export text</translation></message>
  <message id="28759"><extra-name>chooseText</extra-name><translation>Choose a text</translation></message>
  <message id="28752"><extra-name>choosePrintFile</extra-name><translation>Choose a print file</translation></message>
  <message id="28757"><extra-name>openPattern</extra-name><translation>Open a pattern</translation></message>
  <message id="28755"><extra-name>chooseBitmap</extra-name><translation>Choose a bitmap</translation></message>
  <message id="28756"><extra-name>savePattern</extra-name><translation>Save pattern as</translation></message>
  <message id="28761"><extra-name>loadStyles</extra-name><translation>Load style sheet</translation></message>
  <message id="28762"><extra-name>saveStyleSheetAs</extra-name><translation>Save style sheet</translation></message>
  <message id="file.load-template"><translation>Load a template</translation></message>
  <message id="28869"><extra-name>choosePresets</extra-name><translation>Choose presets</translation></message>
  <message id="31764"><extra-name>chooseSymbols</extra-name><translation>Choose a symbol library</translation></message>
  <message id="file.save-symbol-library"><translation>Save symbol library</translation></message>
  <message id="29145"><extra-name>textFiles</extra-name><translation>Texts</translation></message>
  <message id="29141"><extra-name>printFiles</extra-name><translation>Print files</translation></message>
  <message id="29143"><extra-name>patternFiles</extra-name><translation>Pelitrex pattern</translation></message>
  <message id="29144"><extra-name>bitmapFiles</extra-name><translation>Bitmaps</translation></message>
  <message id="file.style-sheets"><translation>Style sheets</translation></message>
  <message id="29147"><extra-name>presetFiles</extra-name><translation>Presets</translation></message>
  <message id="31765"><extra-name>symbolFiles</extra-name><translation>Symbol libraries</translation></message>
  <message id="file.pixels"><translation>%1 × %2 pixels</translation></message>
  <message id="file.all-readable"><translation>All files that can be opened</translation></message>
  <message id="file.all"><translation>All files</translation></message>
  <message id="29697"><extra-name>goOnWithOtherFiles</extra-name><translation>Go on with the other files?</translation></message>
  <message id="import.of-file"><translation>%1: %2</translation></message>
  <message id="import.nothing"><translation>There is nothing in it that could be put into a drawing.</translation></message>
  <message id="import.unknown"><translation>The program cannot read files of this kind.</translation></message>
</context>
<context>
  <name/><!-- What went wrong with a file. %1 is its name. -->
</context>
<context>
  <name/><!-- Finding drawings by their keywords. %1 is a folder, or how many were found -->
  <message id="keywords.title"><translation>Find drawings</translation></message>
  <message id="keywords.keywords"><translation>&amp;Keywords:</translation></message>
  <message id="keywords.example"><translation>bearing + steel, sketch</translation></message>
  <message id="keywords.start"><translation>&amp;Find</translation></message>
  <message id="keywords.subfolders"><translation>Include &amp;subfolders</translation></message>
  <message id="keywords.list"><translation>Drawings that were found</translation></message>
  <message id="keywords.below"><translation>In %1</translation></message>
  <message id="keywords.running"><translation>Reading the keywords of drawings</translation></message>
  <message id="keywords.found"><translation>Drawings found: %1</translation></message>
  <message id="keywords.found-none"><translation>No drawing has these keywords.</translation></message>
  <message id="keywords.by-keyword"><translation>Find by &amp;keywords…</translation></message>
  <message id="keywords.column-name"><translation>Name</translation></message>
  <message id="keywords.column-keywords"><translation>Keywords</translation></message>
  <message id="keywords.column-folder"><translation>Folder</translation></message>
  <message id="keywords.column-size"><translation>Size</translation></message>
  <message id="keywords.column-changed"><translation>Changed</translation></message>
</context>
</TS>
