<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Text on a path: the panel and its presets -->
  <message id="path-text.presets"><translation>Text on path</translation></message>
  <message id="path-text.no-preset"><translation>No preset</translation></message>
  <message id="path-text.sample"><translation>Abcde</translation></message>
</context>
</TS>
