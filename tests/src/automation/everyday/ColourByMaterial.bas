Attribute VB_Name = "ColourByMaterial"
' Colours the parts by what they are made of, with a legend
Sub ColourByMaterial()
Dim s As Shape, m, c As New Color, legend
ActiveDocument.Unit = kvtMillimeter
If Not ActiveDocument.DataFields.IsPresent("Material") Then
    ActiveDocument.DataFields.Add "Material"
End If
legend = ""
For Each s In ActivePage.Shapes
    m = s.ObjectData("Material").Value
    If m = "" Then m = GuessMaterial(s.Name): s.ObjectData("Material").Value = m
    Select Case LCase(m)
        Case "steel", "iron":  c.RGBAssign 150, 160, 175
        Case "brass":          c.RGBAssign 205, 170, 60
        Case "rubber":         c.RGBAssign 40, 40, 40
        Case Else
            c.CMYKAssign 0, 0, 0, 10
    End Select
    s.Fill.ApplyUniformFill c
    If c.RGBRed < 100 Then s.Outline.Color = CreateRGBColor(255, 255, 255)
    If InStr(1, legend, m, vbTextCompare) = 0 Then
        legend = legend & m & "|"
        row = row + 1
        With ActiveLayer.CreateRectangle2(250, 20 + row * 8, 6, 6)
            .Fill.UniformColor = c
            .Name = "Legend " & m
        End With
        ActiveLayer.CreateArtisticText 258, 21 + row * 8, m
    End If
Next s
End Sub

Function GuessMaterial(ByVal n As String) As String
    GuessMaterial = "steel"
    If n Like "*[Ss]eal*" Or InStr(n, "Ring") Then GuessMaterial = "rubber"
    If UCase(n) Like "BUSH*" Then GuessMaterial = "brass"
End Function
