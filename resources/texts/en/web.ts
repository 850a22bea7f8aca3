<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Drawings as web pages -->
  <message id="html.title"><translation>Publish as web page</translation></message>
  <message id="html.publish"><translation>Publish</translation></message>
  <message id="html.not-written"><translation>"%1" could not be written: %2</translation></message>
  <message id="html.page-file"><translation>%1-%2</translation></message>
  <message id="html.file-column"><translation>File</translation></message>
  <message id="html.size-column"><translation>Size</translation></message>
  <message id="html.total"><translation>Total</translation></message>
  <message id="html.connection-column"><translation>Connection</translation></message>
  <message id="html.time-column"><translation>Download time</translation></message>
  <message id="html.link-column"><translation>Links</translation></message>
  <message id="html.previous"><translation>Previous</translation></message>
  <message id="html.next"><translation>Next</translation></message>
  <message id="html.general"><translation>General</translation></message>
  <message id="html.pages"><translation>Pages</translation></message>
  <message id="html.pictures"><translation>Images</translation></message>
  <message id="html.advanced"><translation>Advanced</translation></message>
  <message id="html.statistics"><translation>Sizes</translation></message>
  <message id="html.problems"><translation>Problems</translation></message>
  <message id="html.folder"><translation>&amp;Folder:</translation></message>
  <message id="html.browse"><translation>&amp;Browse…</translation></message>
  <message id="html.choose-folder"><translation>Choose a folder for the web pages</translation></message>
  <message id="html.layout"><translation>&amp;Layout:</translation></message>
  <message id="html.layout-0"><translation>Table</translation></message>
  <message id="html.layout-1"><translation>Layers</translation></message>
  <message id="html.layout-2"><translation>Exact positions (style sheet)</translation></message>
  <message id="html.layout-3"><translation>One image for each page</translation></message>
  <message id="html.own-folder"><translation>&amp;Image folder for each page</translation></message>
  <message id="html.picture-folder"><translation>I&amp;mage folder:</translation></message>
  <message id="html.range"><translation>Page range</translation></message>
  <message id="html.all"><translation>&amp;All pages</translation></message>
  <message id="html.current"><translation>&amp;Current page</translation></message>
  <message id="html.selection"><translation>&amp;Selection</translation></message>
  <message id="html.some"><translation>&amp;Pages:</translation></message>
  <message id="html.numbers"><translation>1-3, 5</translation></message>
  <message id="html.replace"><translation>&amp;Replace existing files without asking</translation></message>
  <message id="html.open"><translation>&amp;Open in web browser</translation></message>
  <message id="html.number-column"><translation>Page</translation></message>
  <message id="html.title-column"><translation>Title</translation></message>
  <message id="html.name-column"><translation>File name</translation></message>
  <message id="html.picture-column"><translation>Image</translation></message>
  <message id="html.format-column"><translation>Format</translation></message>
  <message id="html.preview"><translation>Preview</translation></message>
  <message id="html.linked-files"><translation>Publish &amp;linked images as they are</translation></message>
  <message id="html.scripts"><translation>&amp;Rollovers change under the pointer</translation></message>
  <message id="html.named-rules"><translation>Positions as &amp;named style rules</translation></message>
  <message id="html.style-file"><translation>Styles in a &amp;separate file</translation></message>
  <message id="html.statistics-page"><translation>Publish a &amp;page with sizes beside each page</translation></message>
  <message id="html.no-folder"><translation>Choose a folder for the web pages.</translation></message>
  <message id="html.make-folder"><translation>The folder "%1" does not exist. Create it?</translation></message>
  <message id="html.bad-picture-folder"><translation>"%1" is no folder below that of the web pages.</translation></message>
  <message id="html.replace-files"><translation>These files exist already: %1. Replace them?</translation></message>
  <message id="html.more-files"><translation>%1 and %2 more</translation></message>
  <message id="html.publishing"><translation>Publishing "%1"…</translation></message>
  <message id="html.published"><translation>Published to %1</translation></message>
  <message id="html.no-problems"><translation>No problems found.</translation></message>
  <message id="html.linked-page"><translation>Page %1</translation></message>
  <message id="html.link-section"><translation>Web link</translation></message>
  <message id="html.address-label"><translation>Address</translation></message>
  <message id="html.frame-label"><translation>Opens in</translation></message>
  <message id="html.comment-label"><translation>Tip</translation></message>
  <message id="html.words-label"><translation>Alt text</translation></message>
  <message id="html.anchor-label"><translation>Bookmark</translation></message>
  <message id="html.no-bookmarks"><translation>Objects with a bookmark are listed here. Give one a name under "Web link" in its properties, and links can lead to it.</translation></message>
  <message id="html.bookmarks"><translation>Bookmarks</translation></message>
  <message id="html.bookmark-column"><translation>Bookmark</translation></message>
  <message id="html.every-page"><translation>All</translation></message>
  <message id="html.go"><translation>&amp;Go to</translation></message>
  <message id="html.link-selection"><translation>&amp;Link selection</translation></message>
  <message id="html.link-selection-tip"><translation>Let the selected objects lead to this bookmark</translation></message>
  <message id="html.remove-bookmark"><translation>&amp;Delete</translation></message>
  <message id="html.remove-bookmark-tip"><translation>Delete the bookmark and all links to it</translation></message>
</context>
</TS>
