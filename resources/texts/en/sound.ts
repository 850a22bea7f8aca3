<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Sounds of drawings -->
  <message id="sound.no-wave"><translation>The file is no WAVE sound.</translation></message>
  <message id="sound.compressed"><translation>The sound is compressed. Save it as an uncompressed WAVE file (PCM) first.</translation></message>
  <message id="sound.damaged"><translation>The sound file is damaged.</translation></message>
</context>
</TS>
