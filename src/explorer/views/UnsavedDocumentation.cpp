#include "explorer/views/UnsavedDocumentation.h"
#include "rtl/settings/Properties.h"

TUnsavedDocumentations& UnsavedDocumentation() {
    static TUnsavedDocumentations texts;
    return texts;
}

std::optional<TUnsavedDocumentation> TUnsavedDocumentations::Take() {
    if (Texts.empty()) return {};
    auto last = std::move(Texts.back());
    Texts.pop_back();
    return last;
}

// In the order in which they are kept.
static std::vector<TPublished> FieldsOf(TUnsavedDocumentation& text) {
    auto& entity = text.Entity;
    return {Property(L"FileName", entity.FileName),
            Property(L"Kind", entity.Kind),
            Property(L"Name", entity.Name),
            Property(L"Container", entity.Container),
            Property(L"Signature", entity.Signature),
            Property(L"Params", entity.Params),
            Property(L"Line", entity.Line),
            Property(L"HasImplementation", entity.HasImplementation),
            Property(L"Language", text.Language),
            Property(L"FormerText", text.FormerText),
            Property(L"Text", text.Text),
            Property(L"FormerOneLiner", text.FormerOneLiner),
            Property(L"OneLiner", text.OneLiner)};
}

static const wchar_t Section[] = L"UnsavedDocumentation";

void TUnsavedDocumentations::LoadFrom(const TStore& store) {
    Texts.clear();
    const auto lines = store.ReadStrings(Section);
    for (auto line = lines.begin(); line != lines.end();) {
        TUnsavedDocumentation text;
        for (auto& field : FieldsOf(text))
            if (line != lines.end()) field.Set(*line++);
        Texts.push_back(std::move(text));
    }
}

void TUnsavedDocumentations::SaveTo(TStore& store) const {
    TLines lines;
    for (auto text : Texts)
        for (auto& field : FieldsOf(text))
            lines.push_back(field.Get());
    store.WriteStrings(Section, lines);
}
