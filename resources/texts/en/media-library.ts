<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Media libraries: folders of pictures that can be searched by keyword -->
  <message id="library.no-index"><translation>"%1" is not the index of a media library.</translation></message>
  <message id="library.damaged"><translation>The index of the media library is damaged.</translation></message>
  <message id="library.nothing"><translation>There are no pictures or drawings in "%1".</translation></message>
  <message id="library.too-large"><translation>There are too many files in "%1" for one media library.</translation></message>
</context>
<context>
  <name/><!-- Catalogues of pictures on web servers -->
  <message id="catalogue.no-folder"><translation>There is no catalogue of pictures at "%1".</translation></message>
  <message id="catalogue.no-file"><translation>"%1" can't be the name of a file.</translation></message>
</context>
</TS>
