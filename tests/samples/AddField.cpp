#include "samples/AddField.h"
#include <algorithm>

bool IsIdentifier(const std::wstring& s) {
    return !s.empty() && !iswdigit(s[0]) &&
           std::all_of(s.begin(), s.end(), [](wchar_t c) { return iswalnum(c) || c == L'_'; });
}

TAddFieldDialog::TAddFieldDialog() : TDialog(L"Add field") {
    Layout = Column(Name, Type, Visibility, Row(Static, Constant));
}

void TAddFieldDialog::Update() { Constant.Enabled = Static.Checked; }

void TAddFieldDialog::Accept() {
    if (!IsIdentifier(Name.Text)) Name.Refuse(L"\"" + *Name.Text + L"\" cannot be the name of a field.");
}
