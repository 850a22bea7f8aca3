Attribute VB_Name = "NumberParts"
' Balloon with a number beside every part, from left to right
Const BalloonSize = 8

Sub NumberParts()
Dim parts() As Shape, n%, i%, j%, tmp As Shape
Dim s As Shape
ActiveDocument.Unit = kvtMillimeter
ActiveDocument.ReferencePoint = kvtCenter
For Each s In ActivePage.Shapes
    If s.Name <> "" And s.Type <> kvtTextShape Then
        n = n + 1
        ReDim Preserve parts(1 To n)
        Set parts(n) = s
    End If
Next s
If n = 0 Then MsgBox "Nothing to number!": Exit Sub
' bubble sort, by x
For i = 1 To n - 1
    For j = i + 1 To n
        If parts(j).PositionX < parts(i).PositionX Then
            Set tmp = parts(i): Set parts(i) = parts(j): Set parts(j) = tmp
        End If
    Next
Next
For i = 1 To n
    Call Balloon(parts(i), i)
    parts(i).ObjectData("Name").Value = "Pos. " & i
Next i
End Sub

Private Sub Balloon(part As Shape, ByVal number)
    Dim c As Shape, t As Shape, l As Shape, x#, y#
    x = part.PositionX
    y = part.PositionY + part.SizeHeight / 2 + 15
    Set l = ActiveLayer.CreateLineSegment(x, y - BalloonSize / 2, x, part.PositionY)
    Set c = ActiveLayer.CreateEllipse2(x, y, BalloonSize / 2)
    c.Fill.UniformColor.RGBAssign 255, 255, 255
    Set t = ActiveLayer.CreateArtisticText(x, y, number, , , "Arial", 12)
    t.SetPosition x, y
    l.Outline.Width = 0.25
    With CreateShapeRange
        .Add c: .Add t
        .Add l
        .Group.Name = "Balloon" & number
    End With
End Sub
