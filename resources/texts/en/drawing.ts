<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Opening and saving drawings -->
  <message id="drawing.save-changes"><translation>Save the changes to "%1"?</translation></message>
  <message id="drawing.damaged"><translation>The drawing is damaged and cannot be opened.</translation></message>
  <message id="drawing.newer"><translation>The drawing was made by a newer version of the program, which can do more than this one.</translation></message>
  <message id="drawing.cancelled"><translation>It was cancelled.</translation></message>
  <message id="drawing.too-deep"><translation>Too many groups lie in each other for the drawing to be saved. Ungroup some of them.</translation></message>
  <message id="drawing.too-large"><translation>A part of the drawing is too large to be opened.</translation></message>
  <message id="29575"><translation>Backup_of_</translation></message>
</context>
<context>
  <name/><!-- File formats, by their numbers -->
  <message id="format.1805"><translation>Pelitrex drawing</translation></message>
  <message id="format.802"><translation>PNG picture</translation></message>
  <message id="format.774"><translation>JPEG picture</translation></message>
  <message id="format.772"><translation>TIFF picture</translation></message>
  <message id="format.773"><translation>GIF picture</translation></message>
  <message id="format.769"><translation>BMP picture</translation></message>
  <message id="format.whole-drawing"><translation>This format can only hold a whole drawing.</translation></message>
  <message id="format.no-picture"><translation>There is no picture to write.</translation></message>
  <message id="import.out-of-range"><translation>The file has objects that are too large or too far away for a drawing.</translation></message>
  <message id="format.too-large"><translation>The file is too large to be opened as a picture.</translation></message>
</context>
</TS>
