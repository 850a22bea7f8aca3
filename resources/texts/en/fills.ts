<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Reading of stored fills and outlines -->
  <message id="fill.damaged"><translation>The fill is damaged and cannot be read.</translation></message>
  <message id="outline.damaged"><translation>The outline is damaged and cannot be read.</translation></message>
  <message id="pens.damaged"><translation>The file of arrowheads and line styles is damaged.</translation></message>
</context>
</TS>
