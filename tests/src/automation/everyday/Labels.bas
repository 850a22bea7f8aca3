Attribute VB_Name = "Labels"
' Labels for the shelf, 3 in a row, from labels.csv:  "text","number",pieces
Sub Labels()
Dim title$, number$, pcs%, col%, row%, lbl As ShapeRange
Dim W, H
W = "60": H = "25"          ' mm
With ActiveDocument
    .Unit = kvtMillimeter
    .ReferencePoint = kvtTopLeft
    Set pg = .AddPages(1)
    pg.Name = "Labels"
    pg.SetSize 210, 297
End With
fnum = FreeFile
Open ActiveDocument.FilePath & "labels.csv" For Input As fnum
While Not EOF(fnum)
    Input #fnum, title, number, pcs
    For k = 1 To pcs
        x = 10 + col * (W + 5)
        y = 287 - row * (H + 5)
        Set lbl = New ShapeRange
        Set box = ActiveLayer.CreateRectangle(x, y, x + W, y - H, 10, 10, 10, 10)
        lbl.Add box
        Set t = ActiveLayer.CreateParagraphText(x + 2, y - 2, x + W - 2, y - H + 2, title + vbCr + number)
        With t.Text.Story.Paragraphs(1)
            .Size = 14
            .Bold = True
        End With
        t.Text.Story.Paragraphs(2).Size = 10
        t.Text.Story.Alignment = 3   ' centred
        lbl.Add t
        lbl.Group.Name = "Label " & number
        col = col + 1
        If col = 3 Then col = 0: row = row + 1
        If row > 8 Then
            ActiveDocument.AddPages(1).Activate
            row = 0
        End If
    Next k
Wend
Close #fnum
End Sub
