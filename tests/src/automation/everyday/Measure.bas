Attribute VB_Name = "Measure"
' width above and height at the right of whatever is selected
Sub Measure()
    Dim s As Shape, d As Shape, x As Double, y As Double, w As Double, h As Double
    Dim sr As ShapeRange
    ActiveDocument.Unit = kvtMillimeter
    Set sr = ActiveSelectionRange
    If sr.Count = 0 Then
        If MsgBox("Nothing selected. Measure all?", vbOKCancel) = vbCancel Then Exit Sub
        Set sr = ActivePage.Shapes.All
    End If
    Set lay = Nothing
    On Error Resume Next
    Set lay = ActivePage.Layers("Dimensions")
    On Error GoTo 0
    If lay Is Nothing Then Set lay = ActivePage.CreateLayer("Dimensions")
    lay.Color.RGBAssign 0, 0, 255
    For Each s In sr
        s.GetBoundingBox x, y, w, h
        Set d = lay.CreateLinearDimension(0, s.SnapPoints(-1), s.SnapPoints(-3), True, x + w / 2, y + h + 10, Precision:=1)
        d.Name = "W " & s.Name
        Set d = lay.CreateLinearDimension(1, s.SnapPoints(-3), s.SnapPoints(-5), True, x + w + 10, y + h / 2, Precision:=1)
        d.Name = "H " & s.Name
        Debug.Print s.Name, Round(w, 1), Round(h, 1)
    Next s
    sr.CreateSelection
End Sub
