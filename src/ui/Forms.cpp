#include "ui/Forms.h"
#include <algorithm>
#include <map>

static bool Overlap(const TRect& a, const TRect& b) {
    return a.Left < b.Left + b.Width && b.Left < a.Left + a.Width && a.Top < b.Top + b.Height &&
           b.Top < a.Top + a.Height;
}

static bool IsShown(TControl* control) { return !control || (control->Visible && IsShown(control->Parent())); }

std::vector<std::wstring> Faults(TForm& form) {
    std::vector<std::wstring> faults;
    std::map<wchar_t, TControl*> mnemonics;
    for (auto* control : form.All()) {
        if (!IsShown(control)) continue;
        auto expect = [&](bool good, const wchar_t* fault) {
            if (!good) faults.push_back((control->Label ? *control->Label->Text : *control->Text) + L": " + fault);
        };
        TNeed need = control->Need();
        expect(control->Bounds->Width >= need.Width && control->Bounds->Height >= need.Height, L"clipped");
        if (wchar_t key = control->Mnemonic(); key && form.SharedMnemonics.find(key) == std::wstring::npos)
            expect(mnemonics.emplace(key, control).second, L"mnemonic used twice");
        expect(control->Hint.find(L"\\N\\L") == std::wstring::npos, L"hint shows escapes");

        auto siblings = control->Children();
        std::erase_if(siblings, [](TControl* c) { return !c->Visible; });
        for (auto* a : siblings)
            for (auto* b : siblings)
                if (a < b) expect(!Overlap(a->Bounds, b->Bounds), L"children overlap");

        if (!control->Window) continue;
        TSeen seen = control->Window->See();
        expect(seen.Text == *control->Text, L"shows another text");
        expect(seen.Bounds == *control->Bounds, L"stands elsewhere");
        expect(seen.Enabled == control->IsEnabled(), L"enabled differs");
        expect(seen.Visible == control->Visible, L"visible differs");
        auto* box = dynamic_cast<TCheckBox*>(control);
        expect(seen.Checked == (box && box->Checked), L"checked differs");
        expect(seen.TextSize.Width <= Desktop->Measure(control->Text, control->Font).Width, L"has another font");
    }
    return faults;
}
