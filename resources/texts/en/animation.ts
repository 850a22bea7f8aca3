<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The timeline, its dialogs and options -->
  <message id="animation.objects"><translation>Objects in the timeline</translation></message>
  <message id="animation.frames"><translation>Frames</translation></message>
  <message id="animation.new-layer"><translation>New layer</translation></message>
  <message id="animation.delete-layer"><translation>Delete layer</translation></message>
  <message id="animation.onion-skin"><translation>Onion skin: show the frames beside this one faintly</translation></message>
  <message id="animation.insert-key-frame"><translation>Insert key frame</translation></message>
  <message id="animation.delete-key-frame"><translation>Delete key frame</translation></message>
  <message id="animation.nothing-selected"><translation>Select the object that gets the key frame first.</translation></message>
  <message id="animation.insert-frames"><translation>Insert frames</translation></message>
  <message id="animation.delete-frames"><translation>Delete frames</translation></message>
  <message id="animation.actions"><translation>Frame actions</translation></message>
  <message id="animation.zoom"><translation>Width of the frames</translation></message>
  <message id="animation.count"><translation>Number of &amp;frames:</translation></message>
  <message id="animation.before"><translation>&amp;Before this frame</translation></message>
  <message id="animation.after"><translation>&amp;After this frame</translation></message>
  <message id="animation.label-frame"><translation>Label frame</translation></message>
  <message id="animation.page"><translation>Animation</translation></message>
  <message id="animation.rate"><translation>&amp;Frames per second:</translation></message>
  <message id="animation.label"><translation>&amp;Label:</translation></message>
</context>
</TS>
