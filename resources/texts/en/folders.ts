<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Folders that are browsed -->
  <message id="folder.places"><translation>Places</translation></message>
  <message id="folder.home"><translation>Home</translation></message>
  <message id="folder.pictures"><translation>Pictures</translation></message>
  <message id="folder.documents"><translation>Documents</translation></message>
  <message id="folder.favourites"><translation>Favourites</translation></message>
  <message id="folder.computer"><translation>Computer</translation></message>
  <message id="folder.kind"><translation>Folder</translation></message>
  <message id="folder.no-favourites"><translation>No favourites yet. Open a folder and choose "Add to favourites" in the menu.</translation></message>
  <message id="folder.new"><translation>New folder</translation></message>
  <message id="folder.not-here"><translation>This folder can't do that.</translation></message>
  <!-- %1 is a name, %2 the system's reason -->
  <message id="folder.cannot-read"><translation>"%1" can't be read: %2.</translation></message>
  <message id="folder.cannot-make"><translation>No folder can be made in "%1": %2.</translation></message>
  <message id="folder.cannot-copy"><translation>"%1" can't be copied: %2.</translation></message>
  <message id="folder.cannot-move"><translation>"%1" can't be moved: %2.</translation></message>
  <message id="folder.cannot-rename"><translation>"%1" can't be renamed: %2.</translation></message>
  <message id="folder.cannot-remove"><translation>"%1" can't be moved to the trash: %2.</translation></message>
  <message id="folder.cannot-delete"><translation>"%1" can't be deleted: %2.</translation></message>
  <message id="folder.into-itself"><translation>"%1" can't be put into itself.</translation></message>
  <message id="folder.no-name"><translation>"%1" can't be the name of a file.</translation></message>
  <message id="folder.name-taken"><translation>There is already something with the name "%1".</translation></message>
</context>
</TS>
