#pragma once
#include "controls/DropDownEdit.h"
#include "shared/EngineDefs.h"

// The type names that fields offer. Until somebody knows more, they are those that the user has entered before.
struct TTypeNames : TService<TTypeNames> {
    virtual ~TTypeNames() = default;
    virtual const TLines& GetTypeNames(TSourceLanguageKind);
    virtual void Invalidate(TSourceLanguageKind) {}   // there may be others by now
};
inline TTypeNames& TypeNames() { return TTypeNames::Get(); }

class TTypeNameEdit : public TDropDownEdit {
public:
    TTypeNameEdit(TControl& owner, std::wstring label, TSourceLanguageKind = lanPascal,
                  std::wstring wizardHint = L"@type name wizard|Suggests type based on entity name,\r\n"
                                            L"type history and Hungarian prefix.");
    bool AllowsVoid = false;                 // in C#
    std::function<std::wstring()> Suggest;   // else the wizard suggests the root class

    void SetLanguage(TSourceLanguageKind);   // its names may be other ones than when it was set last
    int GetDataType() const;                 // see DataTypes.h
    void SetDataType(int index);
    void AddToHistory() const;   // the dialog was confirmed

protected:
    const TLines& Names() override { return TypeNames().GetTypeNames(Language); }
    std::wstring Suggestion() override;
    std::optional<TEditText> Complete(const TEditText&, wchar_t typed) const override;

private:
    TSourceLanguageKind Language;
};
