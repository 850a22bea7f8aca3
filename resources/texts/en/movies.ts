<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Actions, sounds and movies -->
  <message id="action.play"><translation>Play</translation></message>
  <message id="action.stop"><translation>Stop</translation></message>
  <message id="action.go-to"><translation>Go to</translation></message>
  <message id="action.load-movie"><translation>Load movie</translation></message>
  <message id="action.unload-movie"><translation>Remove movie</translation></message>
  <message id="action.stop-sounds"><translation>Stop all sounds</translation></message>
  <message id="action.quality"><translation>Switch quality</translation></message>
  <message id="action.show"><translation>Show symbol</translation></message>
  <message id="action.hide"><translation>Hide symbol</translation></message>
  <message id="action.link"><translation>Open link</translation></message>
  <message id="action.wait"><translation>Wait for loading</translation></message>
  <message id="action.sound"><translation>Play sound</translation></message>
  <message id="action.by-label"><translation>Frame with a label</translation></message>
  <message id="action.by-frame"><translation>Frame number</translation></message>
  <message id="action.by-steps"><translation>Frames from here</translation></message>
  <message id="action.by-symbol"><translation>Symbol</translation></message>
  <message id="action.on-level"><translation>On a level of its own</translation></message>
  <message id="action.in-symbol"><translation>In place of a symbol</translation></message>
  <message id="action.label"><translation>&amp;Label:</translation></message>
  <message id="action.frame"><translation>&amp;Frame:</translation></message>
  <message id="action.steps"><translation>&amp;Frames (back below 0):</translation></message>
  <message id="action.level"><translation>&amp;Level:</translation></message>
  <message id="action.symbol"><translation>&amp;Symbol:</translation></message>
  <message id="action.movie"><translation>&amp;Movie:</translation></message>
  <message id="action.address"><translation>A&amp;ddress:</translation></message>
  <message id="action.target-frame"><translation>&amp;Browser frame:</translation></message>
  <message id="action.area"><translation>Lin&amp;k area:</translation></message>
  <message id="action.follows-shape"><translation>The shape of the object</translation></message>
  <message id="action.covers-rectangle"><translation>The rectangle around it</translation></message>
  <message id="action.foreground"><translation>F&amp;oreground colour:</translation></message>
  <message id="action.background"><translation>Back&amp;ground colour:</translation></message>
  <message id="action.tip"><translation>T&amp;ip:</translation></message>
  <message id="action.sound-file"><translation>Sound &amp;file:</translation></message>
  <message id="action.label-word"><translation>Label</translation></message>
  <message id="action.frame-word"><translation>Frame</translation></message>
  <message id="action.level-word"><translation>Level</translation></message>
  <message id="action.title"><translation>Actions of %1</translation></message>
  <message id="action.frame-label"><translation>Frame &amp;label:</translation></message>
  <message id="action.shows-label"><translation>&amp;Show the label in the timeline</translation></message>
  <message id="action.list"><translation>&amp;Actions:</translation></message>
  <message id="action.kind"><translation>A&amp;ction:</translation></message>
  <message id="action.target"><translation>&amp;Target:</translation></message>
  <message id="action.way"><translation>&amp;By:</translation></message>
  <message id="action.add"><translation>A&amp;dd</translation></message>
  <message id="action.change"><translation>C&amp;hange</translation></message>
  <message id="action.remove"><translation>Remove</translation></message>
  <message id="action.up"><translation>Earlier</translation></message>
  <message id="action.down"><translation>Later</translation></message>
  <message id="action.browse"><translation>Browse…</translation></message>
  <message id="action.this-drawing"><translation>This drawing</translation></message>
  <message id="action.sound-note"><translation>To hear a sound from this frame on, close this window and import the sound with File &gt; Import.</translation></message>
  <message id="action.movies"><translation>Movies</translation></message>
  <message id="action.sounds"><translation>Sounds</translation></message>
  <message id="movie.wants-click"><translation>Click here to hear the sounds.</translation></message>
  <message id="movie.sound-here"><translation>"%1" is heard from this frame on</translation></message>
  <message id="sound.section"><translation>Sound</translation></message>
  <message id="sound.duration"><translation>Duration</translation></message>
  <message id="sound.fade-in"><translation>Fade in (s)</translation></message>
  <message id="sound.fade-out"><translation>Fade out (s)</translation></message>
  <message id="sound.trim-start"><translation>Cut off the start (s)</translation></message>
  <message id="sound.trim-end"><translation>Cut off the end (s)</translation></message>
</context>
</TS>
