' Calls what the controls offer to their hosts, by name: then Wine looks whether each method leaves the stack as it found it.
' What they answer is tested elsewhere.
On Error Resume Next
Dim form, control, id, value
Set form = CreateObject("LWQVSHost.LWQVSHostForm")
form.Connect Nothing
form.TopModuleChange ""
form.ModuleOpened ""
form.ModuleModified ""
form.ModuleClosed ""
form.EditorCommand 1
form.ApplicationIdle
form.ApplicationActivate
value = form.SpecialKeyDown(0)
For Each id In Array("LWQVSToolWindow", "VSSourceIndexerForm")
    Set control = CreateObject("LWQVSHost." & id)
    value = control.Active
    control.Visible = control.Visible
    control.Connect
    control.Command 0
    control.Disconnect
Next
value = form.Active
form.Visible = form.Visible
form.Disconnect
With CreateObject("LWQVSHost.LWQVSEditorCommands")
    .ExecuteCommand 1
    .Passivate
End With
WScript.Echo "done"
