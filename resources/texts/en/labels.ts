<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Sheets of labels -->
  <message id="labels.on"><translation>Print the pages as &amp;labels</translation></message>
  <message id="labels.damaged"><translation>Not everything in these files can be read, and what is damaged is not offered:%1</translation></message>
  <message id="labels.sheets"><translation>Sheets of labels</translation></message>
  <message id="labels.customise"><translation>C&amp;ustomise label…</translation></message>
  <message id="8983"><extra-name>labelOfSheet</extra-name><translation>%1: %2, %3 on a sheet</translation></message>
  <message id="labels.unlisted"><extra-name>labelOfDrawing</extra-name><translation>This drawing’s own: %1 × %2</translation></message>
  <message id="labels.columns"><translation>&amp;Columns:</translation></message>
  <message id="labels.rows"><translation>&amp;Rows:</translation></message>
  <message id="labels.gap-across"><translation>Gap &amp;between columns:</translation></message>
  <message id="labels.gap-down"><translation>&amp;Gap between rows:</translation></message>
  <message id="label-setup.title"><translation>Customise label</translation></message>
  <message id="label-setup.own"><translation>&amp;My labels:</translation></message>
  <message id="label-setup.save"><translation>&amp;Save…</translation></message>
  <message id="label-setup.label"><translation>Label</translation></message>
  <message id="label-setup.rounded"><translation>Rounded cor&amp;ners</translation></message>
  <message id="label-setup.margins"><translation>Margins</translation></message>
  <message id="label-setup.sides"><translation>&amp;Left, right:</translation></message>
  <message id="label-setup.ends"><translation>&amp;Top, bottom:</translation></message>
  <message id="label-setup.equal"><translation>&amp;Equal margins</translation></message>
  <message id="label-setup.centred"><translation>Centre labels on the s&amp;heet</translation></message>
  <message id="label-setup.gaps"><translation>Gaps</translation></message>
  <message id="label-setup.even"><translation>&amp;Automatic gaps</translation></message>
  <message id="label-setup.save-title"><extra-name>saveLabel</extra-name><translation>Save label</translation></message>
  <message id="8980"><extra-name>replaceLabel</extra-name><translation>There is a label “%1” already. Replace it?</translation></message>
  <message id="8977"><extra-name>deleteLabel</extra-name><translation>Delete the label “%1”?</translation></message>
  <message id="8976"><extra-name>labelsOfUser</extra-name><translation>My labels</translation></message>
  <message id="8972"><extra-name>labelsAreTooLarge</extra-name><translation>The labels are too wide and too high for their sheet.</translation></message>
  <message id="8974"><extra-name>labelsAreTooWide</extra-name><translation>The labels are too wide for their sheet.</translation></message>
  <message id="8975"><extra-name>labelsAreTooHigh</extra-name><translation>The labels are too high for their sheet.</translation></message>
  <message id="labels.no-size"><extra-name>labelsHaveNoSize</extra-name><translation>A label needs a width and a height, and a sheet at least one row and one column.</translation></message>
  <message id="8978"><extra-name>labelNameIsTooLong</extra-name><translation>A label needs a name of up to 18 letters.</translation></message>
  <message id="labels.large-sheet"><extra-name>labelSheetIsTooLarge</extra-name><translation>Sheets of labels are no larger than 832 mm.</translation></message>
</context>
</TS>
