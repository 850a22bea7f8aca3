<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Reading of stored fills and outlines -->
  <message id="fill.damaged"><translation>The fill is damaged and cannot be read.</translation></message>
  <message id="outline.damaged"><translation>The outline is damaged and cannot be read.</translation></message>
  <message id="pens.damaged"><translation>The file of arrowheads and line styles is damaged.</translation></message>
</context>
<context>
  <name/><!-- PostScript textures -->
  <message id="motif.sand"><translation>Sand</translation></message>
  <message id="motif.concrete"><translation>Concrete</translation></message>
  <message id="motif.gravel"><translation>Gravel</translation></message>
  <message id="motif.fibres"><translation>Fibres</translation></message>
  <message id="motif.grass"><translation>Grass</translation></message>
  <message id="motif.perforated"><translation>Perforated sheet</translation></message>
  <message id="motif.tread-plate"><translation>Tread plate</translation></message>
  <message id="motif.wire-netting"><translation>Wire netting</translation></message>
  <message id="motif.wool"><translation>Insulating wool</translation></message>
  <message id="motif.waves"><translation>Waves</translation></message>
  <message id="motif.scales"><translation>Scales</translation></message>
  <message id="motif.herringbone"><translation>Herringbone</translation></message>
</context>
</TS>
