<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The panel that mixes colours -->
  <message id="colours.fill"><translation>Fill</translation></message>
  <message id="colours.outline"><translation>Outline</translation></message>
  <message id="colours.none"><translation>No colour</translation></message>
  <message id="colours.at-once"><translation>Apply at once</translation></message>
  <message id="colours.from-object"><translation>From object…</translation></message>
  <message id="colours.from-object-tip"><translation>Take over the outline of an object that you click</translation></message>
  <message id="colours.no-outline"><translation>This object has no outline.</translation></message>
  <message id="colours.add"><translation>Add</translation></message>
</context>
</TS>
