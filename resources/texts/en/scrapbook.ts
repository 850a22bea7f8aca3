<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The panel in which pictures are looked for -->
  <message id="scrapbook.title"><translation>Picture collection</translation></message>
  <message id="scrapbook.browse"><translation>Browse</translation></message>
  <message id="scrapbook.browse-tip"><translation>Look through folders</translation></message>
  <message id="scrapbook.web"><translation>Web</translation></message>
  <message id="scrapbook.web-tip"><translation>Look through catalogues on the web</translation></message>
  <message id="scrapbook.search"><translation>Search</translation></message>
  <message id="scrapbook.search-tip"><translation>Find pictures by words</translation></message>
</context>
<context>
  <name/><!-- A folder and what is in it -->
  <message id="browse.back"><translation>Back</translation></message>
  <message id="browse.forward"><translation>Forward</translation></message>
  <message id="browse.up"><translation>Up</translation></message>
  <message id="browse.address"><translation>Address</translation></message>
  <message id="browse.look"><translation>View</translation></message>
  <message id="browse.more"><translation>More</translation></message>
  <message id="browse.tree"><translation>Folder tree</translation></message>
  <message id="browse.files"><translation>Files</translation></message>
  <message id="browse.thumbnails"><translation>Thumbnails</translation></message>
  <message id="browse.icons"><translation>Icons</translation></message>
  <message id="browse.list"><translation>List</translation></message>
  <message id="browse.details"><translation>Details</translation></message>
  <message id="browse.thumbnail-size"><translation>Thumbnail size…</translation></message>
  <message id="browse.thumbnail-title"><translation>Thumbnail size</translation></message>
  <message id="browse.preset"><translation>Size:</translation></message>
  <message id="browse.pixels"><translation>Width and height:</translation></message>
  <message id="browse.small"><translation>Small</translation></message>
  <message id="browse.medium"><translation>Medium</translation></message>
  <message id="browse.large"><translation>Large</translation></message>
  <message id="browse.own-size"><translation>Custom</translation></message>
  <message id="browse.fly-out"><translation>Spread over the screen</translation></message>
  <message id="browse.sort"><translation>Sort by</translation></message>
  <message id="browse.descending"><translation>Descending</translation></message>
  <message id="browse.hidden"><translation>Hidden files</translation></message>
  <message id="browse.name"><translation>Name</translation></message>
  <message id="browse.size"><translation>Size</translation></message>
  <message id="browse.kind"><translation>Type</translation></message>
  <message id="browse.changed"><translation>Modified</translation></message>
  <message id="browse.open"><translation>Open</translation></message>
  <message id="browse.import"><translation>Insert into drawing</translation></message>
  <message id="browse.cut"><translation>Cut</translation></message>
  <message id="browse.copy"><translation>Copy</translation></message>
  <message id="browse.paste"><translation>Paste</translation></message>
  <message id="browse.rename"><translation>Rename</translation></message>
  <message id="browse.remove"><translation>Move to trash</translation></message>
  <message id="browse.new-folder"><translation>New folder</translation></message>
  <message id="browse.select-all"><translation>Select all</translation></message>
  <message id="browse.refresh"><translation>Refresh</translation></message>
  <message id="browse.go-to-favourites"><translation>Favourites</translation></message>
  <message id="browse.add-to-favourites"><translation>Add to favourites</translation></message>
  <message id="browse.properties"><translation>Properties</translation></message>
  <!-- %1 is a name, or a number -->
  <message id="browse.delete"><translation>Delete</translation></message>
  <message id="browse.delete-one"><translation>Delete "%1"? It can't be restored.</translation></message>
  <message id="browse.delete-some"><translation>Delete %1 items? They can't be restored.</translation></message>
  <message id="browse.deleting"><translation>Deleting…</translation></message>
  <message id="browse.remove-one"><translation>Move "%1" to the trash?</translation></message>
  <message id="browse.remove-some"><translation>Move %1 items to the trash?</translation></message>
  <message id="browse.no-trash-one"><translation>There is no trash for "%1". Delete it for good?</translation></message>
  <message id="browse.no-trash-some"><translation>There is no trash for %1 items. Delete them for good?</translation></message>
  <message id="browse.not-found"><translation>"%1" was not found.</translation></message>
  <message id="browse.fetching"><translation>Fetching files…</translation></message>
  <message id="browse.moving"><translation>Moving files…</translation></message>
  <message id="browse.copying"><translation>Copying files…</translation></message>
  <message id="browse.removing"><translation>Moving to the trash…</translation></message>
  <message id="browse.renaming"><translation>Renaming…</translation></message>
  <message id="browse.reading"><translation>Reading…</translation></message>
  <message id="browse.empty"><translation>Empty</translation></message>
  <message id="browse.one"><translation>1 item</translation></message>
  <message id="browse.count"><translation>%1 items</translation></message>
  <message id="browse.chosen"><translation>%1 of %2 selected</translation></message>
</context>
</TS>
