<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Align and distribute -->
  <message id="align.align"><translation>Align</translation></message>
  <message id="align.distribute"><translation>Distribute</translation></message>
  <message id="align.left"><translation>Left edges</translation></message>
  <message id="align.centre"><translation>Centres, from left to right</translation></message>
  <message id="align.right"><translation>Right edges</translation></message>
  <message id="align.top"><translation>Top edges</translation></message>
  <message id="align.middle"><translation>Centres, from top to bottom</translation></message>
  <message id="align.bottom"><translation>Bottom edges</translation></message>
  <message id="align.gaps-across"><translation>Equal horizontal gaps</translation></message>
  <message id="align.gaps-up"><translation>Equal vertical gaps</translation></message>
  <message id="align.target"><translation>Align to:</translation></message>
  <message id="align.to-object"><translation>Last selected object</translation></message>
  <message id="align.to-page"><translation>Page edges</translation></message>
  <message id="align.to-page-centre"><translation>Page centre</translation></message>
  <message id="align.to-grid"><translation>Grid</translation></message>
  <message id="align.to-point"><translation>Point you click</translation></message>
  <message id="align.text-origin"><translation>Text by:</translation></message>
  <message id="align.first-line"><translation>First baseline</translation></message>
  <message id="align.last-line"><translation>Last baseline</translation></message>
  <message id="align.text-box"><translation>Bounding box</translation></message>
  <message id="align.over-selection"><translation>Over the selection</translation></message>
  <message id="align.over-page"><translation>Over the page</translation></message>
</context>
<context>
  <name/><!-- Round and bevel corners -->
  <message id="corners.fillet"><translation>Fillet</translation></message>
  <message id="corners.scallop"><translation>Scallop</translation></message>
  <message id="corners.chamfer"><translation>Chamfer</translation></message>
  <message id="corners.radius"><translation>Radius:</translation></message>
  <message id="corners.distance-a"><translation>Distance A:</translation></message>
  <message id="corners.distance-b"><translation>Distance B:</translation></message>
  <message id="corners.equal"><translation>Equal distances</translation></message>
</context>
<context>
  <name/><!-- Position and size -->
  <message id="place.relative"><translation>Relative to where it is</translation></message>
  <message id="place.duplicate"><translation>Apply to copy</translation></message>
  <message id="place.too-small"><translation>Nothing can be made so small.</translation></message>
</context>
</TS>
