Attribute VB_Name = "Explode"
' Exploded copy of the drawing on a page of its own, parts pulled apart
' from the middle outwards.  Dashed lines show where they belong
Sub Explode()
Dim src As Page, dst As Page, r As ShapeRange, s As Shape, c As Shape, l As Shape
Dim mx, my, f, answer
answer = InputBox("How far apart?", "Explode", "1.5")
If answer = "" Then Exit Sub
f = answer
ActiveDocument.Unit = kvtMillimeter
ActiveDocument.ReferencePoint = kvtCenter
Set src = ActivePage
Set r = src.Shapes.All
r.GetPosition mx, my
ActiveDocument.StartTransactionGroup "Explode"
Set dst = ActiveDocument.InsertPages(1, False, src.Index)
dst.Name = "Exploded"
For i = r.Count To 1 Step -1
    Set s = r(i)
    Set c = s.CopyToLayer(dst.ActiveLayer)
    c.Name = s.Name & "'"
    c.SetPosition mx + (s.PositionX - mx) * f, my + (s.PositionY - my) * f
    If Abs(c.PositionX - s.PositionX) + Abs(c.PositionY - s.PositionY) > 1 Then
        Set l = dst.ActiveLayer.CreateLineSegment(s.PositionX, s.PositionY, c.PositionX, c.PositionY)
        l.Outline.SetProperties 0.2, OutlineStyles(3), CreateCMYKColor(0, 100, 100, 0)
        l.Name = "Way"
        l.OrderToBack
    End If
Next
ActiveDocument.EndTransactionGroup
dst.Activate
ActiveWindow.ActiveView.ToFitPage
End Sub
