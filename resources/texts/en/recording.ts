<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Recording macros -->
  <message id="recording.title"><translation>Record macro</translation></message>
  <message id="recording.name"><translation>Macro &amp;name:</translation></message>
  <message id="recording.place"><translation>&amp;Store macro in:</translation></message>
  <message id="recording.description"><translation>&amp;Description:</translation></message>
  <message id="recording.start"><translation>&amp;Record</translation></message>
  <message id="recording.cancel"><translation>Cancel</translation></message>
  <message id="recording.bad-name"><translation>A macro name begins with a letter and consists of letters, digits and single underscores. A module in front of it, as in Tools.FixSize, has to exist already.</translation></message>
  <message id="recording.name-taken"><translation>There is a macro named %1 already. Choose another name.</translation></message>
  <message id="recording.not-started"><translation>The recording could not begin, because the macro cannot be stored there.</translation></message>
  <message id="recording.not-kept"><translation>The recorded macro %1 could not be stored. Its lines are in the macro editor's output.</translation></message>
  <message id="recording.incomplete"><translation>The macro %1 is recorded, but it leaves out steps that macros cannot do, and what was done later to the same objects:
%2</translation></message>
  <message id="recording.running"><translation>Click here on Recording to end it.</translation></message>
  <message id="recording.going-on"><translation>Recording %1</translation></message>
  <message id="recording.stopped"><translation>The macro %1 is recorded. Run it from Tools > Macros.</translation></message>
  <message id="recording.not-saved"><translation>The exported file is put beside the drawing. Save the drawing first.</translation></message>
  <message id="recording.paused"><translation>Recording paused</translation></message>
</context>
</TS>
