<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Why an operation on outlines changed nothing -->
  <message id="operation.two-to-combine"><translation>It takes at least two objects with outlines to combine.</translation></message>
  <message id="operation.target-without-outline"><translation>The target has no outline that could be shaped.</translation></message>
  <message id="operation.two-to-shape"><translation>It takes at least two objects with outlines.</translation></message>
  <message id="operation.no-overlap"><translation>The objects don't overlap.</translation></message>
  <message id="operation.side-of-body"><translation>Holes go through a body along its depth. Draw them on the face from which it was made, or on the opposite one.</translation></message>
  <message id="operation.bodies-on-each-other"><translation>A body can't be welded to one on which it stands. Group them instead.</translation></message>
  <message id="operation.nothing-left"><translation>The other objects cover the one to be cut, so nothing would be left of it.</translation></message>
  <message id="operation.one-part"><translation>There is no object of several parts.</translation></message>
  <message id="operation.no-curves"><translation>There is nothing that could become a curve.</translation></message>
  <message id="operation.no-outlines"><translation>There is no outline that could become an object.</translation></message>
  <message id="operation.no-corners"><translation>There is no corner that could be cut like this.</translation></message>
  <message id="operation.damaged-curve"><translation>The curve is damaged.</translation></message>
  <message id="operation.one-curve"><translation>Only one object can be edited at a time.</translation></message>
  <message id="operation.no-open-curve"><translation>There is no open curve.</translation></message>
  <message id="operation.no-closed-curve"><translation>There is no closed curve.</translation></message>
  <message id="operation.in-line-already"><translation>The objects lie like this already.</translation></message>
  <message id="operation.no-document"><translation>The document is closed.</translation></message>
  <message id="operation.nothing-to-shape"><translation>Select an object with an outline first.</translation></message>
</context>
<context>
  <name/><!-- Clicking what the selected objects shape -->
  <message id="pick.to-weld"><translation>Click the object to weld to. With Shift you can click several.</translation></message>
  <message id="pick.to-intersect"><translation>Click the object to intersect with. With Shift you can click several.</translation></message>
  <message id="pick.to-trim"><translation>Click the object to trim. With Shift you can click several.</translation></message>
  <message id="pick.nothing"><translation>There is no object at that place. Do you want to click another one?</translation></message>
  <message id="pick.unsuitable"><translation>That object has no outline that could be shaped. Do you want to click another one?</translation></message>
</context>
</TS>
