#include "samples/ControlsForm.h"

TControlsForm::TControlsForm() : TDialog(L"All controls") {
    Hidden.HasTab = false;
    Edit.Cue = L"Nothing typed yet";
    Edit.Completions = Combo.Completions = &Words;
    Edit.Hint = L"@An edit|Completes what is typed.";
    Rich.Rich = true;
    Third.AllowGrayed = true;
    Third.Grayed = true;
    Wrapped.Chars = 40;
    File.Cut = TLabel::TCut::Path;
    Radio.Buttons[3]->Enabled = false;
    Disabled.Layout = Row(Checked, Field, Picture);
    Disabled.Enabled = false;
    WithPicture.Picture = TPicture::Add;
    OnlyPicture.Picture = TPicture::Remove;
    OnlyPicture.Hint = L"Remove";
    DropDown.DropDown = {Preset};

    Fields.Layout = Column(Edit, Combo, History, List, Row(Spin, HotKey), Memo, Rich);
    Options.Layout = Row(First, Second);
    Choices.Layout = Column(Wrapped, File, Row(Check, Third), Radio, Options, Disabled,
                            Row(WithPicture, DropDown, OnlyPicture, Space), Link);
    Lists.Layout = Column(Members);
    Layout = Column(Pages);
    Members.Rows = std::vector<TListView::TRow>{{L"Count", L"int", L"7"}, {L"Name", L"string", L"1204"}};
}
