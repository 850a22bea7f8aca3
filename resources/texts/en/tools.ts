<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Why a tool cannot be used -->
  <message id="tools.noDrawing"><translation>No drawing is open.</translation></message>
  <message id="tools.notThere"><translation>This tool is not there.</translation></message>
  <message id="tools.busy"><translation>The drawing is being worked on. Please wait until that has ended.</translation></message>
</context>
<context>
  <name/><!-- What the pointer has snapped to, beside it -->
  <message id="31814"><translation>Node</translation></message>
  <message id="31815"><translation>Intersection</translation></message>
  <message id="31816"><translation>Midpoint</translation></message>
  <message id="31817"><translation>Quadrant</translation></message>
  <message id="31818"><translation>Tangent</translation></message>
  <message id="31819"><translation>Edge</translation></message>
  <message id="31820"><translation>Centre</translation></message>
  <message id="31821"><translation>Grid</translation></message>
  <message id="31823"><translation>Perpendicular</translation></message>
  <message id="31824"><translation>End of line</translation></message>
</context>
<context>
  <name/><!-- The same in the status bar -->
  <message id="31781"><translation>On a centre</translation></message>
  <message id="31782"><translation>On an edge or a guide</translation></message>
  <message id="31783"><translation>On the grid</translation></message>
  <message id="31784"><translation>On an intersection</translation></message>
  <message id="31785"><translation>On a midpoint</translation></message>
  <message id="31786"><translation>On a node</translation></message>
  <message id="31787"><translation>On a quadrant</translation></message>
  <message id="31788"><translation>On a tangent point</translation></message>
  <message id="31789"><translation>At right angles</translation></message>
  <message id="31790"><translation>On a line of text</translation></message>
</context>
<context>
  <name/><!-- What is measured while drawing: width and height; length and angle -->
  <message id="28896"><translation>%1 × %2</translation></message>
  <message id="32083"><translation>%1, %2</translation></message>
</context>
</TS>
