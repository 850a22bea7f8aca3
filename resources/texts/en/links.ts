<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- External links -->
  <message id="links.title"><translation>External links</translation></message>
  <message id="links.asks-servers"><translation>&amp;Ask servers whether web pages are still there</translation></message>
  <message id="links.interval"><translation>Ask the same page again after so many &amp;minutes:</translation></message>
  <message id="links.nothing"><translation>Pictures that follow files, and addresses of pages, are listed here.</translation></message>
  <message id="links.state-0"><translation>Broken</translation></message>
  <message id="links.state-1"><translation>Changed</translation></message>
  <message id="links.state-2"><translation>Checking</translation></message>
  <message id="links.state-3"><translation>Found</translation></message>
  <message id="links.state-4"><translation>Not checked</translation></message>
  <message id="links.state-5"><translation>Not reached</translation></message>
  <message id="links.state-column"><translation>State</translation></message>
  <message id="links.name-column"><translation>Link</translation></message>
  <message id="links.page-column"><translation>Page</translation></message>
  <message id="links.all-pages"><translation>All</translation></message>
  <message id="links.reading"><translation>Reading files…</translation></message>
  <message id="links.missing"><translation>The file "%1" is missing. It was in "%2".</translation></message>
  <message id="links.no-image"><translation>"%1" cannot be read: it is damaged, or no picture.</translation></message>
  <message id="links.keep-shown"><translation>The linked file "%1" is missing. Keep what the drawing shows as a picture of its own?</translation></message>
  <message id="links.one-changed"><translation>The linked file "%1" has changed. Update it in the drawing?</translation></message>
  <message id="links.several-changed"><translation>Linked files have changed: %1. Update them in the drawing?</translation></message>
  <message id="links.find"><translation>Where is "%1"?</translation></message>
  <message id="links.properties"><translation>Link properties</translation></message>
  <message id="links.file"><translation>File:</translation></message>
  <message id="links.file-section"><translation>File</translation></message>
  <message id="links.file-type"><translation>Type:</translation></message>
  <message id="links.size"><translation>Size:</translation></message>
  <message id="links.size-value"><translation>%1 × %2 pixels</translation></message>
  <message id="links.kind"><translation>Colours:</translation></message>
  <message id="links.resolution"><translation>Resolution:</translation></message>
  <message id="links.resolution-value"><translation>%1 × %2 dpi</translation></message>
  <message id="links.insert"><translation>Insert object</translation></message>
  <message id="links.insert-button"><translation>Insert</translation></message>
  <message id="links.insert-linked"><translation>&amp;Link to the file</translation></message>
  <message id="links.insert-as-icon"><translation>Show as &amp;icon</translation></message>
  <message id="links.table-name"><translation>Table</translation></message>
  <message id="links.table-text"><translation>Part,Pieces
Screw,4
Cover,1
Bearing,2
</translation></message>
  <message id="links.note-name"><translation>Note</translation></message>
  <message id="links.note-text"><translation>Note</translation></message>
  <message id="links.choose-icon"><translation>Choose an icon</translation></message>
  <message id="links.opening"><translation>Opening "%1"…</translation></message>
  <message id="links.still-open"><translation>"%1" was opened in another program. What you save there after the drawing is closed will not come into it. Close the drawing?</translation></message>
  <message id="links.embedding"><translation>Reading "%1"…</translation></message>
  <message id="links.too-large"><translation>"%1" is too large to be kept in a drawing. Link to it instead.</translation></message>
  <message id="links.no-picture"><translation>The file cannot be shown.</translation></message>
  <message id="links.picture-name"><translation>Picture</translation></message>
  <message id="links.embed-symbols"><translation>The symbols will belong to this drawing alone and no longer follow their library. Go on?</translation></message>
  <message id="links.open-file"><translation>Open "%1" in the program that the desktop has for it?</translation></message>
  <message id="links.no-program"><translation>"%1" is a program, and links never start programs.</translation></message>
  <message id="links.no-bookmark"><translation>No object of this drawing has the bookmark "%1".</translation></message>
</context>
</TS>
