<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Captions of commands that name what they do. %1 is the name of an operation. -->
  <message id="pages.to-first"><translation>First page</translation></message>
  <message id="pages.previous"><translation>Previous page</translation></message>
  <message id="pages.choose"><translation>Go to page…</translation></message>
  <message id="pages.next"><translation>Next page</translation></message>
  <message id="pages.to-last"><translation>Last page</translation></message>
  <message id="pages.add-at-start"><translation>Add a page at the beginning</translation></message>
  <message id="pages.add-at-end"><translation>Add a page at the end</translation></message>
  <message id="frames.to-first"><translation>First frame</translation></message>
  <message id="frames.previous"><translation>Previous frame</translation></message>
  <message id="frames.play"><translation>Play</translation></message>
  <message id="frames.stop"><translation>Stop</translation></message>
  <message id="frames.next"><translation>Next frame</translation></message>
  <message id="frames.to-last"><translation>Last frame</translation></message>
  <message id="pages.navigator"><translation>Navigator: hold the button down and move over the page</translation></message>
  <message id="28892"><extra-name>finishEditingContents</extra-name><translation>Finish editing contents</translation></message>
</context>
<context>
  <name/><!-- Saved views: a page and a part of it by a name -->
  <message id="views.saved"><translation>Saved views</translation></message>
  <message id="29590"><extra-name>savedViewName</extra-name><translation>View %1</translation></message>
  <message id="30574"><extra-name>savedViewWithZoom</extra-name><translation>%1 – %2%</translation></message>
  <message id="30447"><extra-name>viewIsSavedAlready</extra-name><translation>This view is already saved as "%1". Rename it to "%2"?</translation></message>
  <message id="views.name-taken"><translation>Another view has this name already.</translation></message>
  <message id="views.name"><extra-name>savedViewColumn</extra-name><translation>Name</translation></message>
  <message id="views.page"><extra-name>savedViewPageColumn</extra-name><translation>Page</translation></message>
  <message id="views.all-pages"><extra-name>savedViewsAllPages</extra-name><translation>Page of all views</translation></message>
  <message id="views.all-zooms"><extra-name>savedViewsAllZooms</extra-name><translation>Zoom of all views</translation></message>
  <message id="views.zoom"><extra-name>savedViewZoomColumn</extra-name><translation>Zoom</translation></message>
</context>
<context>
  <name/><!-- The ruler over a text that is edited -->
  <message id="ruler.add-tab"><translation>Click to add a tab stop</translation></message>
  <message id="ruler.first-line"><translation>First line</translation></message>
  <message id="ruler.other-lines"><translation>Other lines</translation></message>
  <message id="ruler.all-lines"><translation>All lines</translation></message>
  <message id="ruler.right-edge"><translation>Right edge</translation></message>
  <message id="ruler.tab"><translation>Tab stop: drag it, or right-click it for another kind</translation></message>
  <message id="ruler.bullet"><translation>Bullet</translation></message>
  <message id="ruler.next-tab"><translation>Kind of the next tab stop</translation></message>
  <message id="ruler.gutter"><translation>Space between columns: drag it, or one of its edges</translation></message>
</context>
</TS>
