#pragma once
#include "rtl/text/Strings.h"
#include "shared/EngineDefs.h"

bool IsIdentifier(std::wstring_view text);

// The rules of a language for names. Without state: the parser's thread and the dialogs use one at once.
class TIdentifierValidator {
public:
    virtual ~TIdentifierValidator() = default;

    virtual bool IsValidIdentifier(std::wstring_view name) const = 0;
    virtual bool IsValidName(TCodeItemKind, std::wstring_view name) const { return IsValidIdentifier(name); }
    virtual bool IsValidTypeName(TCodeItemKind, std::wstring_view name) const { return IsValidIdentifier(name); }
    virtual bool IsValidOperator(std::wstring_view name) const { return IsValidName(ckMethod, name); }
    virtual bool IsValidDottedName(std::wstring_view name) const;
    // Of a namespace
    virtual bool IsValidQualifiedName(std::wstring_view name) const { return IsValidDottedName(name); }

    // Of a field or a result, arrays and all. Only a C# type is told from other code
    virtual bool IsDataType(std::wstring_view) const { return true; }

    // The same, but a name that is not valid raises EZERavuvException.
    void ValidateIdentifier(std::wstring_view name) const { Check(IsValidIdentifier(name), name); }
    void ValidateName(TCodeItemKind kind, std::wstring_view name) const { Check(IsValidName(kind, name), name); }
    void ValidateTypeName(TCodeItemKind kind, std::wstring_view name) const {
        Check(IsValidTypeName(kind, name), name);
    }
    void ValidateDottedName(std::wstring_view name) const { Check(IsValidDottedName(name), name); }
    void ValidateQualifiedName(std::wstring_view name) const { Check(IsValidQualifiedName(name), name); }
    void ValidateOperator(std::wstring_view name) const;

    struct TGenericName {
        std::wstring Name, GenericPart;   // Map and <K, V>
        int ParamCount = 0;
    };
    virtual TGenericName SplitGenericName(std::wstring_view text) const;
    std::wstring RemoveGenericSuffix(std::wstring_view text) const { return SplitGenericName(text).Name; }

    struct TQualifiedName {
        std::wstring Name, Qualifier;   // trimmed; without a dot there is no qualifier
        explicit operator bool() const { return !Name.empty() && !Qualifier.empty(); }
    };
    virtual TQualifiedName SplitQualifiedName(std::wstring_view text) const;
    std::wstring UnqualifiedName(std::wstring_view text) const { return SplitQualifiedName(text).Name; }
    // Map<,> of Collections.Map<string, int>
    std::wstring UnqualifiedArityName(std::wstring_view text) const;

    virtual bool SplitNameList(std::wstring_view text, TLines& names) const;   // adds them; false: not a list of names

private:
    static void Check(bool valid, std::wstring_view name);
};

class TChromeIdentValidator : public TIdentifierValidator {
public:
    bool IsValidIdentifier(std::wstring_view name) const override;
    bool IsValidName(TCodeItemKind kind, std::wstring_view name) const override;       // those of methods and types
    bool IsValidTypeName(TCodeItemKind kind, std::wstring_view name) const override;   // may have type parameters
};

class TDelphiIdentValidator : public TChromeIdentValidator {
public:
    bool IsValidIdentifier(std::wstring_view name) const override;
};

class TCSharp1IdentValidator : public TIdentifierValidator {
public:
    bool IsValidIdentifier(std::wstring_view name) const override;
    // Fields and variables plain, others dotted
    bool IsValidName(TCodeItemKind kind, std::wstring_view name) const override;
    bool IsValidOperator(std::wstring_view name) const override;
};

// From C# 2 on names have type parameters: IComparer<T>.Compare
class TCSharp2IdentValidator : public TCSharp1IdentValidator {
public:
    bool IsValidName(TCodeItemKind kind, std::wstring_view name) const override;
    bool IsValidTypeName(TCodeItemKind kind, std::wstring_view name) const override;
    bool IsValidQualifiedName(std::wstring_view name) const override;
    bool IsDataType(std::wstring_view) const override;
    TGenericName SplitGenericName(std::wstring_view text) const override;
    TQualifiedName SplitQualifiedName(std::wstring_view text) const override;
    bool SplitNameList(std::wstring_view text, TLines& names) const override;
};
