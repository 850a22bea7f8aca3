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
  <name/><!-- Planes and axes -->
  <message id="plane.xy"><translation>Front (XY)</translation></message>
  <message id="plane.zy"><translation>Side (ZY)</translation></message>
  <message id="plane.xz"><translation>Top (XZ)</translation></message>
  <message id="axes.panel"><translation>Projected axes</translation></message>
  <message id="axes.described"><translation>%1 (%2°, %3°, %4°)</translation></message>
  <message id="axes.own"><translation>Custom axes</translation></message>
  <message id="axes.angle"><translation>Angle</translation></message>
  <message id="axes.scale"><translation>Scale</translation></message>
  <message id="axes.x"><translation>X axis</translation></message>
  <message id="axes.y"><translation>Y axis</translation></message>
  <message id="axes.z"><translation>Z axis</translation></message>
  <message id="axes.show"><translation>Show the axis by a line in the drawing</translation></message>
  <message id="axes.lock"><translation>True scales for these angles</translation></message>
  <message id="axes.auto"><translation>Apply at once</translation></message>
  <message id="axes.save"><translation>Save as new profile</translation></message>
  <message id="axes.files"><translation>Drawing profiles</translation></message>
  <message id="axes.delete"><translation>Delete this profile</translation></message>
  <message id="axes.delete-question"><translation>Delete the profile "%1"?</translation></message>
  <message id="axes.not-deleted"><translation>The profile could not be deleted.</translation></message>
</context>
<context>
  <name/><!-- Exact transformations -->
  <message id="transform.panel"><translation>Transform</translation></message>
  <message id="transform.move"><translation>Move</translation></message>
  <message id="transform.rotate"><translation>Rotate</translation></message>
  <message id="transform.scale"><translation>Scale</translation></message>
  <message id="transform.flip"><translation>Flip</translation></message>
  <message id="transform.skew"><translation>Skew</translation></message>
  <message id="transform.project"><translation>Project</translation></message>
  <message id="transform.way"><translation>Along:</translation></message>
  <message id="transform.by-distances"><translation>Distances on the page</translation></message>
  <message id="transform.x"><translation>X:</translation></message>
  <message id="transform.y"><translation>Y:</translation></message>
  <message id="transform.distance"><translation>Distance:</translation></message>
  <message id="transform.direction"><translation>Direction:</translation></message>
  <message id="transform.spacing"><translation>Spacing:</translation></message>
  <message id="transform.angle"><translation>Angle:</translation></message>
  <message id="transform.keep-upright"><translation>Keep each object upright</translation></message>
  <message id="transform.width"><translation>Width:</translation></message>
  <message id="transform.height"><translation>Height:</translation></message>
  <message id="transform.no-size"><translation>Nothing can be scaled to 0 %.</translation></message>
  <message id="transform.proportional"><translation>Keep aspect ratio</translation></message>
  <message id="transform.flip-way"><translation>Direction:</translation></message>
  <message id="transform.horizontally"><translation>Horizontally</translation></message>
  <message id="transform.vertically"><translation>Vertically</translation></message>
  <message id="transform.horizontal"><translation>Horizontal:</translation></message>
  <message id="transform.vertical"><translation>Vertical:</translation></message>
  <message id="transform.what"><translation>Action:</translation></message>
  <message id="transform.onto-plane"><translation>Project onto plane</translation></message>
  <message id="transform.off-plane"><translation>Remove projection</translation></message>
  <message id="transform.plane"><translation>Plane:</translation></message>
  <message id="transform.reference"><translation>Reference point:</translation></message>
  <message id="transform.own-place"><translation>Custom</translation></message>
  <message id="transform.centre-x"><translation>X:</translation></message>
  <message id="transform.centre-y"><translation>Y:</translation></message>
  <message id="transform.copies"><translation>Copies:</translation></message>
  <message id="transform.by-hand"><translation>With the mouse</translation></message>
  <message id="transform.show-way"><translation>Show the way by a line in the drawing</translation></message>
  <message id="transform.show-angle"><translation>Show the angle by a line in the drawing</translation></message>
  <message id="transform.show-place"><translation>Show the place in the drawing</translation></message>
  <message id="pick.way"><translation>Draw a line from one place to the other</translation></message>
  <message id="pick.axis"><translation>Draw a line along the axis, from the nearest corner of the thing away</translation></message>
  <message id="pick.place"><translation>Click the place</translation></message>
  <message id="pick.scale"><translation>Drag towards the middle of the selection, or away from it</translation></message>
  <message id="transform.apply"><translation>Apply</translation></message>
</context>
<context>
  <name/><!-- Shaping -->
  <message id="shaping.panel"><translation>Shaping</translation></message>
  <message id="shaping.operation"><translation>Action:</translation></message>
  <message id="shaping.keep-sources"><translation>Keep source objects</translation></message>
  <message id="shaping.keep-target"><translation>Keep target</translation></message>
  <message id="shaping.in-front"><translation>In front of the lines</translation></message>
  <message id="shaping.delete-lines"><translation>Delete the lines</translation></message>
  <message id="shaping.segments"><translation>Segments:</translation></message>
  <message id="shaping.gap"><translation>Gap:</translation></message>
  <message id="shaping.combine"><translation>One object for each shape</translation></message>
  <message id="shaping.group"><translation>Group the new objects</translation></message>
  <message id="pick.area"><translation>Click into the area that the lines enclose</translation></message>
  <message id="shaping.pick-target"><translation>Choose object…</translation></message>
  <message id="shaping.pick-area"><translation>Choose area…</translation></message>
  <message id="shaping.next-names-target"><translation>Then click the target in the drawing.</translation></message>
  <message id="shaping.next-names-area"><translation>Then click into the area in the drawing.</translation></message>
  <message id="shaping.delete-shapes"><translation>Delete the shapes</translation></message>
</context>
<context>
  <name/><!-- 3D models -->
  <message id="model.import"><translation>Import 3D models</translation></message>
  <message id="model.all"><translation>3D models</translation></message>
  <message id="model.unit"><translation>&amp;Unit:</translation></message>
  <message id="model.unit-stored"><translation>As stored</translation></message>
  <message id="model.unit-inches"><translation>Inches</translation></message>
  <message id="model.unit-mm"><translation>Millimetres</translation></message>
  <message id="model.axes"><translation>A&amp;xes:</translation></message>
  <message id="model.drawing-axes"><translation>Those of the drawing</translation></message>
  <message id="model.by-hand"><translation>Turn the model by hand</translation></message>
  <message id="model.flat"><translation>Flat view</translation></message>
  <message id="model.view"><translation>&amp;View:</translation></message>
  <message id="model.drawing"><translation>The model is being drawn</translation></message>
  <message id="model.no-converter"><translation>The program that reads 3D models is missing. Please install this program again.</translation></message>
  <message id="23856"><extra-name>frontView</extra-name><translation>Front</translation></message>
  <message id="23857"><extra-name>backView</extra-name><translation>Back</translation></message>
  <message id="23858"><extra-name>leftView</extra-name><translation>Left</translation></message>
  <message id="23859"><extra-name>rightView</extra-name><translation>Right</translation></message>
  <message id="23860"><extra-name>topView</extra-name><translation>Top</translation></message>
  <message id="23861"><extra-name>bottomView</extra-name><translation>Bottom</translation></message>
  <message id="model.without-drawing"><translation>There is no drawing that the model could come into.</translation></message>
  <message id="model.usage"><translation>Usage: import3d -f MODEL... [SWITCH]...

Draws 3D models (STEP, IGES, and the faces and meshes of DXF) without their hidden lines, as SVG.

  -f MODEL    a file with a model; several are drawn together
  -inch, -mm  take the numbers of the models for inches or millimetres
  -h          draw at once, without a window to turn the models in
  -p PROFILE  draw along the axes of this profile, not flat
  -v VIEW     the side that lies in front: Front, Back, Left, Right, Top or Bottom
  -s NUMBER   draw at the scale of 1 to this number
  -d NUMBER   write to this open file, not to the standard output
  -w NUMBER   keep the window to turn the models in before the one that the desktop knows by this
</translation></message>
  <message id="model.turn-title"><translation>Turn the model</translation></message>
  <message id="model.turn-hint"><translation>Drag the model, or press the arrow keys, to turn it</translation></message>
  <message id="model.whole"><translation>Keep &amp;parts whole, for exploded views</translation></message>
  <message id="model.insert"><translation>&amp;Insert</translation></message>
  <message id="model.part"><translation>Part %1</translation></message>
  <message id="model.unknown-format"><translation>"%1" is no 3D model that can be read. STEP, IGES and DXF files can.</translation></message>
  <message id="model.damaged"><translation>"%1" is damaged and cannot be read.</translation></message>
  <message id="model.no-faces"><translation>There are no faces in "%1" that could be drawn.</translation></message>
  <message id="model.too-large"><translation>The model is too large for the memory of this computer.</translation></message>
  <message id="model.too-wide"><translation>The model is too large for the scale of the drawing. At 1:%1 there is room for it.</translation></message>
  <message id="model.failed"><translation>The model could not be drawn. It is damaged, or too large for this computer.</translation></message>
  <message id="model.unknown-view"><translation>There is no view "%1".</translation></message>
  <message id="model.not-written"><translation>The drawing of the model could not be handed over.</translation></message>
</context>
</TS>
