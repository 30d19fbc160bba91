#pragma once
#include "engine/text/EditorInterface.h"
#include "sourcemodel/model/CodeItem.h"
#include "ui/controls/Texts.h"

// What the templates of documentation can say of an entity: the values of their macros.
struct TDocMacros {
    TDocMacros() = default;
    explicit TDocMacros(const TCodeItem&);

    TCodeItemKind Kind = ckNone;
    TSourceLanguageKind Language = lanPascal;
    std::wstring ModuleName, Visibility;
    std::wstring ClassName;   // the type itself, or the one around a member
    std::wstring MemberName, Parameters, TypeName;
    TLines Path;   // the names around the entity and its own

    void SetName(const std::wstring&);
    std::optional<std::wstring> Resolve(std::wstring_view name) const;   // none: it is no such macro
    std::wstring DefaultTemplate() const;                                // its full name
};

// Writes a template around what is selected in the memo, or at the caret. Without a name the user is asked, at that place
// on the screen.
void InsertDocTemplate(TMemo&, const TDocMacros&, const std::wstring& name, std::optional<TScreenPoint> = {});

TScreenPoint CaretOnScreen(const TMemo&);   // just below it
