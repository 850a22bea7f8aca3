<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- What is wrong when a macro works with curves. -->
  <message id="curve.no-node"><translation>There is no node %1 here.</translation></message>
  <message id="curve.no-segment"><translation>There is no segment %1 here.</translation></message>
  <message id="curve.no-subpath"><translation>The curve has no subpath %1.</translation></message>
  <message id="curve.not-begun"><translation>This subpath has no segment yet.</translation></message>
  <message id="curve.refused"><translation>This is not possible here.</translation></message>
  <message id="curve.other"><translation>These belong to different curves.</translation></message>
  <message id="curve.no-ends"><translation>Only the ends of open subpaths can be brought together.</translation></message>
  <message id="curve.straight"><translation>A straight segment has no control points.</translation></message>
  <message id="curve.beyond"><translation>The line is not as long as that.</translation></message>
  <message id="curve.elements"><translation>These elements do not make up a path.</translation></message>
</context>
</TS>
