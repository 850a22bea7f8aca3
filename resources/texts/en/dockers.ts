<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The panels about the selection -->
  <message id="outline.title"><translation>Outline</translation></message>
  <message id="31142"><extra-name>selectionDetails</extra-name><translation>Details</translation></message>
  <message id="properties.width"><translation>Width:</translation></message>
  <message id="properties.geometry"><translation>Position and size</translation></message>
  <message id="properties.object"><translation>Object</translation></message>
  <message id="properties.selected"><translation>Selected:</translation></message>
</context>
</TS>
