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
    Radio.Buttons[3]->Enabled = false;
    WithPicture.Picture = TPicture::Add;
    OnlyPicture.Picture = TPicture::Remove;
    OnlyPicture.Hint = L"Remove";
    DropDown.DropDown = {Preset};

    Fields.Layout = Column(Edit, Combo, History, List, Row(Spin, HotKey), Memo, Rich);
    Options.Layout = Row(First, Second);
    Choices.Layout = Column(Wrapped, Row(Check, Third), Radio, Options, Row(WithPicture, DropDown, OnlyPicture, Space),
                            Link);
    Lists.Layout = Column(Members);
    Layout = Column(Pages);
    Members.Rows = std::vector<TListView::TRow>{{L"Count", L"int", L"7"}, {L"Name", L"string", L"1204"}};
}
