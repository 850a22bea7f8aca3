<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Searching media libraries by keyword -->
  <message id="media.keywords"><translation>Keywords</translation></message>
  <message id="media.start"><translation>Search</translation></message>
  <message id="media.new"><translation>New search</translation></message>
  <message id="media.more"><translation>More</translation></message>
  <message id="media.libraries"><translation>Libraries</translation></message>
  <message id="media.kinds"><translation>Look for</translation></message>
  <message id="media.previous"><translation>Previous page</translation></message>
  <message id="media.next"><translation>Next page</translation></message>
  <message id="media.details"><translation>Details of the search…</translation></message>
  <message id="media.options"><translation>Search options…</translation></message>
  <message id="media.reading"><translation>The media libraries are being read…</translation></message>
  <message id="media.page"><translation>Page %1 of %2 (%3 found)</translation></message>
  <message id="media.nothing"><translation>Nothing found</translation></message>
  <message id="media.relevance"><translation>Relevance</translation></message>
  <message id="media.library"><translation>Library</translation></message>
  <message id="media.disc"><translation>Disc</translation></message>
  <message id="media.folder"><translation>Folder</translation></message>
  <message id="media.path"><translation>Path</translation></message>
  <message id="media.templates"><translation>Templates</translation></message>
  <!-- Kinds of media: the numbers are their places in a library -->
  <message id="media.kind-all"><translation>All kinds</translation></message>
  <message id="media.kind-0"><translation>Clip art</translation></message>
  <message id="media.kind-1"><translation>Photos</translation></message>
  <message id="media.kind-2"><translation>Objects</translation></message>
  <message id="media.kind-3"><translation>Borders</translation></message>
  <message id="media.kind-4"><translation>Backgrounds</translation></message>
  <message id="media.kind-5"><translation>Samples</translation></message>
  <message id="media.kind-9"><translation>File names</translation></message>
  <!-- %1 is the name of a file, %2 the number of a disc -->
  <message id="media.on-disc"><translation>%1 (disc %2)</translation></message>
  <message id="media.no-disc"><translation>"%1" lies on disc %2 of its library, which is not there. Insert the disc, or add its folder under Search options.</translation></message>
  <!-- %1 is the name of a folder -->
  <message id="media.make-library"><translation>Make this a media library</translation></message>
  <message id="media.update-library"><translation>Update this media library</translation></message>
  <message id="media.forget-library"><translation>Remove from the media libraries</translation></message>
  <message id="media.forgotten"><translation>"%1" is no media library any more; its files stay</translation></message>
  <message id="media.making"><translation>Making "%1" a media library</translation></message>
  <message id="media.left-out"><translation>"%1" can be searched now, but for %2 files whose names are too long or have a "|" or "\".</translation></message>
  <message id="media.is-made"><translation>This media library is being made already</translation></message>
  <message id="media.made"><translation>"%1" is a media library now: its files are found by keywords</translation></message>
</context>
<context>
  <name/><!-- Details of the last search, and options -->
  <message id="media.details-title"><translation>Details of the search</translation></message>
  <message id="media.found-files"><translation>Files found</translation></message>
  <message id="media.options-title"><translation>Search options</translation></message>
  <message id="media.options-page"><translation>Results</translation></message>
  <message id="media.paths-page"><translation>Folders</translation></message>
  <message id="media.per-page"><translation>Results per page</translation></message>
  <message id="media.paths"><translation>Where discs of media libraries are looked for, beside everything that can be taken out:</translation></message>
  <message id="media.add-path"><translation>Add…</translation></message>
  <message id="media.remove-path"><translation>Remove</translation></message>
  <message id="media.choose-path"><translation>Add a folder</translation></message>
</context>
<context>
  <name/><!-- Catalogues on the web -->
  <message id="media.open-catalogue"><translation>Open this web catalogue</translation></message>
  <message id="media.save-as"><translation>Save as…</translation></message>
  <!-- %1 is the name of a file -->
  <message id="media.fetching"><translation>Fetching "%1"</translation></message>
  <message id="media.fetched"><translation>"%1" was saved</translation></message>
  <message id="media.no-catalogue"><translation>No web catalogue yet. Enter the address of one above, such as https://example.com/pictures/.</translation></message>
</context>
</TS>
