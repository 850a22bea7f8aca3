<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Drawing profiles -->
  <message id="31899"><extra-name>isometricView</extra-name><translation>Isometric</translation></message>
  <message id="profile.no-planes"><translation>These axes make no planes to draw on: two of them lie on one line, or a scale is 0.</translation></message>
  <message id="profile.damaged"><translation>This file holds no drawing profile, or is damaged.</translation></message>
</context>
<context>
  <name/><!-- 3D models -->
  <message id="23856"><extra-name>frontView</extra-name><translation>Front</translation></message>
  <message id="23857"><extra-name>backView</extra-name><translation>Back</translation></message>
  <message id="23858"><extra-name>leftView</extra-name><translation>Left</translation></message>
  <message id="23859"><extra-name>rightView</extra-name><translation>Right</translation></message>
  <message id="23860"><extra-name>topView</extra-name><translation>Top</translation></message>
  <message id="23861"><extra-name>bottomView</extra-name><translation>Bottom</translation></message>
  <message id="model.usage"><translation>Usage: import3d -f MODEL... [SWITCH]...

Draws 3D models (STEP, IGES, and the faces and meshes of DXF) without their hidden lines, as SVG.

  -f MODEL    a file with a model; several are drawn together
  -inch, -mm  take the numbers of the models for inches or millimetres
  -h          draw at once, without a window to turn the models in
  -p PROFILE  draw along the axes of this profile, not flat
  -v VIEW     the side that lies in front: Front, Back, Left, Right, Top or Bottom
  -d NUMBER   write to this open file, not to the standard output
</translation></message>
  <message id="model.turn-title"><translation>Turn the model</translation></message>
  <message id="model.turn-hint"><translation>Drag the model, or press the arrow keys, to turn it</translation></message>
  <message id="model.insert"><translation>&amp;Insert</translation></message>
  <message id="model.unknown-format"><translation>"%1" is no 3D model that can be read. STEP, IGES and DXF files can.</translation></message>
  <message id="model.damaged"><translation>"%1" is damaged and cannot be read.</translation></message>
  <message id="model.no-faces"><translation>There are no faces in "%1" that could be drawn.</translation></message>
  <message id="model.too-large"><translation>The model is too large for the memory of this computer.</translation></message>
  <message id="model.failed"><translation>The model could not be drawn. It is damaged, or too large for this computer.</translation></message>
  <message id="model.unknown-view"><translation>There is no view "%1".</translation></message>
  <message id="model.not-written"><translation>The drawing of the model could not be handed over.</translation></message>
</context>
</TS>
