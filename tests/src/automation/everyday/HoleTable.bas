Attribute VB_Name = "HoleTable"
' reads holes.txt  (name ; x ; y ; diameter)  drills them and
' draws the table of coordinates beside the plate
Type Hole
    Nm As String
    X As Double
    Y As Double
    D As Double
End Type

Sub HoleTable()
    Dim h(100) As Hole, cnt As Integer, ln As String, f
    Dim a As Variant, r As Integer
    ActiveDocument.Unit = kvtMillimeter
    ActiveDocument.ReferencePoint = kvtBottomLeft
    Open ActiveDocument.FilePath & "holes.txt" For Input As #1
    Do While Not EOF(1)
        Line Input #1, ln
        ln = Trim(ln)
        If ln <> "" And Left(ln, 1) <> "#" Then
            a = Split(ln, ";")
            With h(cnt)
                .Nm = Trim(a(0)): .X = Val(a(1)): .Y = Val(a(2))
                If UBound(a) >= 3 Then .D = Val(a(3)) Else .D = 5
            End With
            cnt = cnt + 1
        End If
    Loop
    Close
    Set plate = ActivePage.FindShape("Plate")
    If plate Is Nothing Then MsgBox "No plate": End
    For r = 0 To cnt - 1
        Set s = ActiveLayer.CreateEllipse2(plate.PositionX + h(r).X, plate.PositionY + h(r).Y, h(r).D / 2)
        s.Name = h(r).Nm
        Cell 0, r, h(r).Nm
        Cell 1, r, Format(h(r).X, "0.00")
        Cell 2, r, Format(h(r).Y, "0.00")
        Cell 3, r, "%%c" & h(r).D
    Next
    ActiveLayer.CreateGridBoxes 200, 250, 280, 250 - cnt * 6, 4, cnt
End Sub

Sub Cell(col, row, what)
    txt = Replace(what, "%%c", ChrW(8960) & " ")
    ActiveLayer.CreateArtisticText 202 + col * 20, 250 - row * 6 - 4.5, txt, Font:="Arial", Size:=9
End Sub
