<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Opening, pasting and rescuing drawings -->
  <message id="29132"><extra-name>keepClipboard</extra-name><translation>You have copied a large part of a drawing. Keep it on the clipboard, so that you can paste it into other programs? That takes a moment.</translation></message>
  <message id="31212"><extra-name>sendSaveFirst</extra-name><translation>"%1" has to be saved before it can go to "%2". Save it now?</translation></message>
  <message id="paste.cut"><translation>Cut</translation></message>
  <message id="30678"><extra-name>copyMixedWithWeb</extra-name><translation>Form fields and files for web pages can only be copied by themselves. Select them without other objects.</translation></message>
  <message id="paste.nothing-to-copy"><translation>There is nothing to copy. A connector is copied only with the objects that it connects.</translation></message>
  <message id="paste.own-symbols"><translation>This drawing has its own version of the symbol, and shows that: %1</translation></message>
  <message id="paste.gone"><translation>The program from which this was copied does not deliver it any more.</translation></message>
  <message id="29126"><extra-name>insertsEditableObjects</extra-name><translation>Inserts objects that can be edited.</translation></message>
  <message id="paste.editable-text"><translation>Inserts text that can be edited.</translation></message>
  <message id="paste.as-picture"><translation>Inserts a bitmap.</translation></message>
  <message id="paste.whole-files"><translation>The drawing holds the files. A double click opens them in their programs.</translation></message>
  <message id="paste.following-files"><translation>The drawing shows the files and follows them.</translation></message>
  <message id="paste.as-files"><translation>Imports the files into the drawing.</translation></message>
  <message id="28736"><extra-name>onlyFilesCanBePlaced</extra-name><translation>"%1" is a folder. Only files can be placed in a drawing.</translation></message>
  <message id="28747"><extra-name>noSuchFile</extra-name><translation>There is no file "%1".</translation></message>
  <message id="29134"><extra-name>couldNotBePlaced</extra-name><translation>"%1" could not be placed. %2</translation></message>
  <message id="29729"><extra-name>dropMove</extra-name><translation>Move here</translation></message>
  <message id="29730"><extra-name>dropCopy</extra-name><translation>Copy here</translation></message>
  <message id="29728"><extra-name>dropImport</extra-name><translation>Import here</translation></message>
  <message id="drop.embed"><translation>Embed here</translation></message>
  <message id="drop.embed-as-icon"><translation>Embed here as icon</translation></message>
  <message id="29731"><extra-name>dropLink</extra-name><translation>Link here</translation></message>
  <message id="29733"><extra-name>dropPasteAs</extra-name><translation>Paste as: %1</translation></message>
  <message id="29732"><extra-name>dropCancel</extra-name><translation>Cancel</translation></message>
  <message id="paste.reading"><translation>Reading what is to be pasted</translation></message>
  <message id="paste.script"><translation>"%1" is a script. It was neither run nor placed.</translation></message>
  <message id="paste.placing"><translation>Placing files</translation></message>
  <message id="31114"><extra-name>isoSheets</extra-name><translation>ISO sheets</translation></message>
  <message id="31115"><extra-name>ansiSheets</extra-name><translation>ANSI sheets</translation></message>
  <message id="31116"><extra-name>illustrations</extra-name><translation>Illustrations</translation></message>
  <message id="31117"><extra-name>manuals</extra-name><translation>Manuals</translation></message>
  <message id="31118"><extra-name>myTemplates</extra-name><translation>My templates</translation></message>
  <message id="31119"><extra-name>browseTemplates</extra-name><translation>Browse</translation></message>
  <message id="31108"><extra-name>emptyDrawing</extra-name><translation>Empty drawing</translation></message>
  <message id="31106"><extra-name>noPreview</extra-name><translation>No preview</translation></message>
  <message id="backup.failed"><translation>No backup copy of "%1" could be made. %2</translation></message>
  <message id="31472"><extra-name>endedUnexpectedly</extra-name><translation>%1 ended unexpectedly while "%2" was open. A backup copy of the drawing from %3 was kept.

Do you want to open it? No deletes the copy. After Cancel you are asked again at the next start.</translation></message>
  <message id="crash.saved-later"><translation>The copy is older than the drawing, which was saved again on %1.</translation></message>
  <message id="crash.changes-lost"><translation>%1 ended unexpectedly. Changes in these drawings could not be kept:
%2</translation></message>
  <message id="crash.nothing-lost"><translation>%1 ended unexpectedly and was started again. All changes had been saved.</translation></message>
  <message id="start.no-drawing"><translation>No drawing is open.</translation></message>
  <message id="30726"><extra-name>recentDrawingIsGone</extra-name><translation>"%1" is not there any more. It will be taken off the list.</translation></message>
  <message id="31979"><extra-name>noRecentDrawings</extra-name><translation>No recent drawings</translation></message>
</context>
</TS>
