<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Opening and saving drawings -->
  <message id="drawing.damaged"><translation>The drawing is damaged and cannot be opened.</translation></message>
  <message id="drawing.newer"><translation>The drawing was made by a newer version of the program, which can do more than this one.</translation></message>
  <message id="drawing.too-large"><translation>A part of the drawing is too large to be opened.</translation></message>
</context>
</TS>
