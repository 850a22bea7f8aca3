<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The tree of the drawing -->
  <message id="objects.master-page"><translation>On every page</translation></message>
  <message id="objects.layer-on-every-page"><translation>%1 (every page)</translation></message>
  <message id="objects.in-frame"><translation>%1 (frame %2)</translation></message>
  <message id="objects.looks"><translation>%1: %2</translation></message>
  <message id="objects.fill"><translation>Fill</translation></message>
  <message id="objects.outline"><translation>Outline</translation></message>
  <message id="objects.pick-layer"><translation>Click the layer that gets the objects</translation></message>
  <message id="objects.no-target-layer"><translation>Objects can only go to a layer of this page. Do you want to click another one?</translation></message>
  <message id="objects.filter"><translation>Filter objects</translation></message>
  <message id="objects.new-layer"><translation>New layer</translation></message>
  <message id="objects.options"><translation>More</translation></message>
  <message id="objects.tree"><translation>Pages, layers and objects</translation></message>
  <message id="data.fields"><translation>Data fields</translation></message>
  <message id="data.field"><translation>Field</translation></message>
  <message id="data.value"><translation>Value</translation></message>
  <message id="data.default-value"><translation>Default value</translation></message>
  <message id="data.constraint"><translation>Constraint</translation></message>
  <message id="data.type"><translation>Type</translation></message>
  <message id="data.target"><translation>Target</translation></message>
  <message id="data.general-target"><translation>General</translation></message>
  <message id="data.all-targets"><translation>All targets</translation></message>
  <message id="data.types-01"><translation>Show fields of types 0 and 1</translation></message>
  <message id="data.types-23"><translation>Show fields of types 2 and 3</translation></message>
  <message id="data.only-present"><translation>Show only fields with a value</translation></message>
  <message id="data.nothing"><translation>Select one object to see its data. For several there is the table.</translation></message>
  <message id="data.new-field"><translation>Field %1</translation></message>
  <message id="data.delete-fields"><translation>Delete the selected fields with what all objects say in them?</translation></message>
  <message id="data.clear-value"><translation>Remove what the object says in this field?</translation></message>
  <message id="data.clear-all"><translation>Remove the data of all objects?</translation></message>
  <message id="data.new"><translation>&amp;New</translation></message>
  <message id="data.delete"><translation>&amp;Delete</translation></message>
  <message id="data.format"><translation>Format:</translation></message>
  <message id="data.sample"><translation>Example:</translation></message>
  <message id="data.choose-format"><translation>&amp;Format…</translation></message>
  <message id="data.for-all"><translation>&amp;Show for all objects</translation></message>
  <message id="data.sums-members"><translation>S&amp;um up members of groups</translation></message>
  <message id="data.usual"><translation>&amp;Use in new drawings</translation></message>
  <message id="data.give"><translation>&amp;Add to selected objects</translation></message>
  <message id="data.format-title"><translation>Field format</translation></message>
  <message id="data.own-format"><translation>&amp;Format:</translation></message>
  <message id="data.table"><translation>Object data</translation></message>
  <message id="data.cell-name"><translation>Cell</translation></message>
  <message id="data.cell-text"><translation>Text of the cell</translation></message>
  <message id="data.all-levels"><translation>All group levels</translation></message>
  <message id="data.total"><translation>Total</translation></message>
  <message id="data.cut"><translation>Cut</translation></message>
  <message id="data.copy"><translation>Copy</translation></message>
  <message id="data.paste"><translation>Paste</translation></message>
  <message id="data.clear"><translation>Clear</translation></message>
  <message id="data.print"><translation>Print…</translation></message>
  <message id="data.edit-fields"><translation>Data fields…</translation></message>
  <message id="data.options"><translation>More</translation></message>
  <message id="data.setting"><translation>Preparing the table</translation></message>
  <message id="data.of"><translation>Object data of %1</translation></message>
  <message id="data.print-title"><translation>Print table</translation></message>
  <message id="data.print-choice"><translation>&amp;Selected cells only</translation></message>
  <message id="data.print-grid"><translation>&amp;Grid lines</translation></message>
  <message id="data.print-names"><translation>Field &amp;names</translation></message>
  <message id="data.print-numbers"><translation>&amp;Row numbers</translation></message>
  <message id="data.left-margin"><translation>&amp;Left margin:</translation></message>
  <message id="data.top-margin"><translation>&amp;Top margin:</translation></message>
</context>
</TS>
