<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Opening and saving drawings -->
  <message id="drawing.saved-in-part"><translation>Only a part of the drawing is in the file, so the drawing stays open. Save all of it as a Pelitrex drawing, or close it without saving.</translation></message>
  <message id="drawing.save-changes"><translation>Save the changes to "%1"?</translation></message>
  <message id="drawing.save-again"><translation>"%1" is not in its folder any more. Save the drawing there again?</translation></message>
  <message id="drawing.damaged"><translation>The drawing is damaged and cannot be opened.</translation></message>
  <message id="drawing.newer"><translation>The drawing was made by a newer version of the program, which can do more than this one.</translation></message>
  <message id="drawing.cancelled"><translation>It was cancelled.</translation></message>
  <message id="drawing.too-deep"><translation>The drawing has too many nested groups to be saved. Ungroup some of them.</translation></message>
  <message id="drawing.too-large"><translation>A part of the drawing is too large to be opened.</translation></message>
  <message id="29575"><extra-name>backupPrefix</extra-name><translation>Backup_of_</translation></message>
</context>
<context>
  <name/><!-- File formats, by their numbers -->
  <message id="format.1805"><translation>Pelitrex drawing</translation></message>
  <message id="format.802"><translation>PNG image</translation></message>
  <message id="format.774"><translation>JPEG picture</translation></message>
  <message id="format.772"><translation>TIFF picture</translation></message>
  <message id="format.773"><translation>GIF picture</translation></message>
  <message id="format.769"><translation>BMP picture</translation></message>
  <message id="format.1289"><translation>EPS drawing</translation></message>
  <message id="format.1296"><translation>DXF drawing</translation></message>
  <message id="format.1300"><translation>Enhanced metafile</translation></message>
  <message id="format.1301"><translation>Windows metafile</translation></message>
  <message id="format.1343"><translation>Vector movie (SWF)</translation></message>
  <message id="format.1345"><translation>SVG drawing</translation></message>
  <message id="format.1346"><translation>PDF document</translation></message>
  <message id="format.1347"><translation>Plain text</translation></message>
  <message id="format.1348"><translation>Rich text</translation></message>
  <message id="format.no-drawing"><translation>There is no drawing to write.</translation></message>
  <message id="format.picture-too-large"><translation>The picture would have too many pixels. Choose a smaller size or resolution.</translation></message>
  <message id="format.no-picture"><translation>There is no picture to write.</translation></message>
  <message id="export.font"><translation>The font "%1" cannot be stored in the file. Choose to write texts as curves.</translation></message>
  <message id="import.damaged"><translation>The file is damaged.</translation></message>
  <message id="import.damaged-line"><translation>The file is damaged in line %1.</translation></message>
  <message id="import.empty"><translation>The file has no pages.</translation></message>
  <message id="import.failed"><translation>The file cannot be read: it is damaged, or needs more memory than there is.</translation></message>
  <message id="import.locked"><translation>The file is locked by a password.</translation></message>
  <message id="import.no-reader"><translation>A part of the program that reads this file is missing. Please install the program again.</translation></message>
  <message id="import.too-deep"><translation>The file has too many nested groups.</translation></message>
  <message id="import.picture-too-large"><translation>The picture has %1 × %2 pixels, which is too many: at most %3 million can be read.</translation></message>
  <message id="import.too-large"><translation>The file is too large.</translation></message>
  <message id="import.too-long"><translation>Reading the file took too long and was stopped.</translation></message>
  <message id="import.too-many"><translation>The file has more objects than can be read.</translation></message>
  <message id="import.no-ghostscript"><translation>PostScript files are read by the program Ghostscript, which is not installed.</translation></message>
  <message id="import.out-of-range"><translation>The file has objects that are too large or too far away for a drawing.</translation></message>
  <message id="format.too-large"><translation>The file is too large to be opened as a picture.</translation></message>
</context>
<context>
  <name/><!-- What is lost on the way from and to other formats, by the numbers of Loss and Feature -->
  <message id="import.losses"><translation>Not everything could be taken over:</translation></message>
  <message id="export.losses"><translation>The file cannot hold everything as it is:</translation></message>
  <message id="export.missing-pictures"><translation>Files of linked pictures are missing or have changed, so the smaller pictures in the drawing are used: %1</translation></message>
  <message id="import.lost-0"><translation>Pictures and drawings that lie in other files are left out.</translation></message>
  <message id="import.lost-1"><translation>Damaged pictures, and pictures of unknown kinds, are left out.</translation></message>
  <message id="import.lost-2"><translation>Effects such as blurring and shadows are left out.</translation></message>
  <message id="import.lost-3"><translation>Some masks are left out, so that more is seen.</translation></message>
  <message id="import.lost-4"><translation>Some patterns are left out, or have become plain lines.</translation></message>
  <message id="import.lost-5"><translation>Animations are left out.</translation></message>
  <message id="import.lost-6"><translation>Some mesh gradients are left out.</translation></message>
  <message id="import.lost-8"><translation>The drawing is larger than 40 metres, and was made smaller by a power of ten.</translation></message>
  <message id="import.replaced-fonts"><translation>Fonts that are not installed were replaced: %1.</translation></message>
  <message id="import.replaced-font"><translation>%1 by %2</translation></message>
  <message id="import.lost-9"><translation>Letters that were turned one by one are set straight.</translation></message>
  <message id="import.lost-10"><translation>The zero point lies too far away, and has become the lower left corner of the page.</translation></message>
  <message id="import.lost-11"><translation>Some dimensions are drawings now: they don't follow what they measure.</translation></message>
  <message id="import.lost-12"><translation>Only the model was read: what stands on its sheets, such as title blocks, is left out.</translation></message>
  <message id="import.lost-13"><translation>The file seems to be cut off: what stood at its end is missing.</translation></message>
  <message id="import.lost-14"><translation>Only the words were read: pictures, drawings and footnotes of the text are left out.</translation></message>
  <message id="import.lost-15"><translation>Notes and remarks are names of objects now: read them in the panel “Objects and layers”.</translation></message>
  <message id="remarks.layer"><translation>Remarks</translation></message>
  <message id="import.lost-pages"><translation>%1 pages are missing: a drawing holds %2.</translation></message>
  <message id="import.lost-7"><translation>Objects of unknown kinds are left out.</translation></message>
  <message id="export.lost-0"><translation>Only one page can be written.</translation></message>
  <message id="export.lost-1"><translation>The layers are merged into one.</translation></message>
  <message id="export.lost-2"><translation>Groups are ungrouped.</translation></message>
  <message id="export.lost-3"><translation>Spot colours are converted to process colours.</translation></message>
  <message id="export.lost-4"><translation>CMYK colours are converted to RGB.</translation></message>
  <message id="export.lost-5"><translation>Gradients become one colour.</translation></message>
  <message id="export.lost-6"><translation>Transparent objects become opaque.</translation></message>
  <message id="export.lost-7"><translation>Hatches and the contents of objects become lines and areas that end at the edge.</translation></message>
  <message id="export.lost-8"><translation>Pictures are left out.</translation></message>
  <message id="export.lost-9"><translation>Fills are left out; only lines remain.</translation></message>
  <message id="export.lost-10"><translation>Texts become curves.</translation></message>
  <message id="export.lost-11"><translation>Only the frame that you see now is written. A movie holds them all.</translation></message>
  <message id="export.lost-12"><translation>Groups without a name are ungrouped.</translation></message>
  <message id="export.lost-13"><translation>Transparent objects become pictures, together with what lies behind them.</translation></message>
</context>
</TS>
