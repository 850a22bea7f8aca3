Attribute VB_Name = "Flange"
' Flange with holes on a pitch circle, centre lines and a title.  Asks for everything
Dim pi As Double

Sub Flange()
    Dim od, pcd, n, d, cx, cy, i, body As Shape, hole As Shape
    pi = 4 * Atn(1)
    ActiveDocument.Unit = kvtMillimeter
    od = Ask("Outer diameter", 120)
    pcd = Ask("Pitch circle", 90)
    n = Ask("Number of holes", 6)
    d = Ask("Hole", 9)
    If pcd + d >= od Then
        MsgBox "The holes don't fit", vbOKOnly + vbExclamation
        Exit Sub
    End If
    cx = ActivePage.SizeWidth / 2: cy = ActivePage.SizeHeight / 2
    Set body = ActiveLayer.CreateEllipse(cx - od / 2, cy + od / 2, cx + od / 2, cy - od / 2)
    For i = 0 To n - 1
        Set hole = ActiveLayer.CreateEllipse2(cx + pcd / 2 * Cos(2 * pi * i / n), cy + pcd / 2 * Sin(2 * pi * i / n), d / 2)
        Set body = hole.Trim(body)
    Next
    body.Name = "Flange " & od & "x" & n
    body.Fill.ApplyFountainFill CreateRGBColor(230, 230, 235), CreateRGBColor(130, 140, 160)
    ActiveLayer.CreateEllipse2(cx, cy, pcd / 2).Outline.Style = OutlineStyles(4)
    For Each a In Array(0, 90)
        With ActiveLayer.CreateLineSegment(cx - od / 2 - 5, cy, cx + od / 2 + 5, cy)
            .Rotate a
            .Outline.Width = 0.1
            .Name = "Centre line"
        End With
    Next
    Set t = ActiveLayer.CreateArtisticText(cx, cy - od / 2 - 12, "Flange " & ChrW$(216) & od & ", " & n & " x " & d)
    t.AlignToShape kvtAlignHCenter, body
    t.CreateSelection
End Sub

Function Ask(what As String, Optional default) As Double
again:
    v = InputBox(what & " [mm]:", "Flange", default)
    If Not IsNumeric(v) Then GoTo again
    Ask = v
End Function
