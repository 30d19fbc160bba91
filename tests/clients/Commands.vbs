' A script that knows the commands object by its name only.
Dim commands, form, id
Set commands = CreateObject("LWQVSHost.LWQVSEditorCommands")
On Error Resume Next
commands.ExecuteCommand 97
WScript.Echo "before the product runs: " & Err.Number
Set form = CreateObject("LWQVSHost.LWQVSHostForm")
For Each id In Array(1, 97)
    Err.Clear
    commands.ExecuteCommand id
    WScript.Echo id & ": " & Err.Number & " " & Err.Source & " - " & Err.Description
Next
Err.Clear
commands.NoSuchMethod
WScript.Echo "NoSuchMethod: " & Err.Number
Err.Clear
CreateObject("LWQVSHost.LWQVSHostForm").Connect Nothing
WScript.Echo "Connect: " & Err.Number & " " & Err.Description
Err.Clear
commands.Passivate
commands.ExecuteCommand 97
WScript.Echo "after Passivate: " & Err.Number
