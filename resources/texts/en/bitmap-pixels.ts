<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Captions of commands that name what they do. %1 is the name of an operation. -->
  <message id="bitmap.resample"><translation>Resample</translation></message>
  <message id="bitmap.width"><translation>&amp;Width in pixels:</translation></message>
  <message id="bitmap.height"><translation>&amp;Height in pixels:</translation></message>
  <message id="bitmap.across"><translation>Resolution &amp;across (dpi):</translation></message>
  <message id="bitmap.down"><translation>Resolution &amp;down (dpi):</translation></message>
  <message id="bitmap.keep-ratio"><translation>&amp;Keep aspect ratio</translation></message>
  <message id="bitmap.smooth"><translation>&amp;Smooth</translation></message>
  <message id="bitmap.black-and-white"><translation>Black and white</translation></message>
  <message id="bitmap.method"><translation>&amp;Method:</translation></message>
  <message id="bitmap.threshold"><translation>&amp;Threshold:</translation></message>
  <message id="bitmap.angle"><translation>&amp;Angle of the dots:</translation></message>
  <message id="bitmap.distance"><translation>&amp;Pixels between dots:</translation></message>
  <message id="bitmap.paletted"><translation>Indexed colours</translation></message>
  <message id="bitmap.palette"><translation>&amp;Palette:</translation></message>
  <message id="bitmap.colours"><translation>&amp;Colours:</translation></message>
  <message id="bitmap.dither"><translation>&amp;Dithering:</translation></message>
  <message id="bitmap.duotone"><translation>Duotone</translation></message>
  <message id="bitmap.inks"><translation>&amp;Inks:</translation></message>
  <message id="bitmap.ink-1"><translation>Ink &amp;1 in middle tones:</translation></message>
  <message id="bitmap.colour"><translation>Colour…</translation></message>
  <message id="bitmap.ink-2"><translation>Ink &amp;2 in middle tones:</translation></message>
  <message id="bitmap.ink-3"><translation>Ink &amp;3 in middle tones:</translation></message>
  <message id="bitmap.ink-4"><translation>Ink &amp;4 in middle tones:</translation></message>
  <message id="bitmap.overprint"><translation>&amp;Printed on each other:</translation></message>
  <message id="bitmap.uses-overprints"><translation>&amp;Use these colours</translation></message>
  <message id="bitmap.load-inks"><translation>&amp;Load…</translation></message>
  <message id="bitmap.save-inks"><translation>&amp;Save…</translation></message>
  <message id="bitmap.ink-files"><translation>Duotones</translation></message>
  <message id="bitmap.cmyk"><translation>CMYK colour</translation></message>
  <message id="bitmap.cmyk-warning"><translation>Printing inks cannot show all colours of a screen. Bright colours of the bitmap may become duller.</translation></message>
  <message id="30458"><extra-name>cmykByProfile</extra-name><translation>The colours are converted for %1.</translation></message>
  <message id="30457"><extra-name>cmykWithoutProfile</extra-name><translation>No profile of a press is in use: the colours follow plain formulas.</translation></message>
  <message id="bitmap.no-warning"><translation>&amp;Do not warn me again</translation></message>
  <message id="bitmap.line-art"><translation>Line art</translation></message>
  <message id="bitmap.none"><translation>None</translation></message>
  <message id="bitmap.ordered"><translation>Ordered</translation></message>
  <message id="bitmap.diffused"><translation>Diffused</translation></message>
  <message id="bitmap.diffused-widely"><translation>Diffused widely</translation></message>
  <message id="bitmap.halftone"><translation>Halftone</translation></message>
  <message id="bitmap.optimised"><translation>Optimised</translation></message>
  <message id="bitmap.uniform"><translation>Uniform</translation></message>
  <message id="bitmap.standard"><translation>Standard</translation></message>
  <message id="bitmap.grey"><translation>Greyscale</translation></message>
  <message id="operation.no-bitmap"><translation>No bitmap is selected.</translation></message>
</context>
</TS>
