#pragma once
#include "rtl/system/Observers.h"
#include "sourcemodel/languages/Classifiers.h"
#include "sourcemodel/languages/CSharpModifiers.h"
#include "sourcemodel/languages/Identifiers.h"
#include "sourcemodel/tokens/LanguageMode.h"
#include <array>

class TClassItem;
class TCodeItem;
class TDelegateItem;
class TEnumItem;
class TEnumValueItem;
class TEventItem;
class TFieldItem;
class TMethodItem;
class TProcData;
class TPropertyItem;
class TUsesClause;

// The rules of a family of languages. There is one object for each: Chrome(), Delphi() and CSharp().
// Its observers hear of a new language mode.
class TSourceLanguage : public TSubject<> {
public:
    virtual ~TSourceLanguage() = default;

    const TSourceLanguageKind Kind;
    const bool CaseSensitive;

    bool SameIdentifier(std::wstring_view a, std::wstring_view b) const {
        return CaseSensitive ? a == b : SameText(a, b);
    }
    int CompareIdentifiers(std::wstring_view a, std::wstring_view b) const {
        return CaseSensitive ? a.compare(b) : CompareText(a, b);
    }
    bool IsReservedWord(std::wstring_view word) const;
    virtual const TIdentifierValidator& Validator() const = 0;

    virtual const TClassifierKind& GetClassifier(TClassKind kind) const = 0;
    const TClassifierKind& ClassifierOfItemKind(TCodeItemKind kind) const;
    const TClassifierKind& ClassifierOfText(std::wstring_view keyword) const;

    virtual TVisibilities GetVisibilities() const = 0;
    virtual TVisibility ValidVisibility(TVisibility wanted, TVisibilities allowed) const = 0;   // the nearest one
    TVisibility GetPrivateVisibility() const { return scStrictPrivate; }
    virtual std::wstring_view VisibilityToText(TVisibility visibility) const = 0;

    // What the preferences mean by a visibility, which they name in Chrome's words
    virtual TVisibility FromPreferences(TVisibility visibility) const { return visibility; }

    virtual bool IsDelphi() const { return false; }
    virtual int GetLanguageLevel() const { return 1; }
    virtual bool SupportsAnonymousMethods() const { return false; }
    virtual bool SupportsNestedTypes() const { return false; }

    // Declarations as one line of source
    virtual std::wstring GetClassDeclaration(const TClassItem&) const = 0;
    virtual std::wstring GetDelegateDeclaration(const TDelegateItem&) const = 0;
    virtual std::wstring GetEnumDeclaration(const TEnumItem&) const = 0;
    virtual std::wstring GetEnumValueDeclaration(const TEnumValueItem&) const = 0;
    virtual std::wstring GetEventDeclaration(const TEventItem&) const = 0;
    virtual std::wstring GetFieldDeclaration(const TFieldItem&) const = 0;
    virtual std::wstring GetMethodDeclaration(const TMethodItem&) const = 0;
    virtual std::wstring GetPropertyDeclaration(const TPropertyItem&) const = 0;
    virtual std::wstring GetUsesDeclaration(const TUsesClause&) const = 0;

protected:
    TSourceLanguage(TSourceLanguageKind kind, bool caseSensitive, const wchar_t* reservedWords);   // lower case, sorted

private:
    const std::vector<std::wstring_view> ReservedWords;
};

// Object Pascal as written for .NET.
class TChromeLanguage : public TSourceLanguage {
public:
    TChromeLanguage();
    const TIdentifierValidator& Validator() const override { return Names; }
    const TClassifierKind& GetClassifier(TClassKind kind) const override { return ChromeClassifier(kind); }
    TVisibilities GetVisibilities() const override;
    TVisibility ValidVisibility(TVisibility wanted, TVisibilities allowed) const override;
    std::wstring_view VisibilityToText(TVisibility visibility) const override {
        return ChromeVisibilityToText(visibility);
    }

    std::wstring GetClassDeclaration(const TClassItem&) const override;
    std::wstring GetDelegateDeclaration(const TDelegateItem&) const override;
    std::wstring GetEnumDeclaration(const TEnumItem&) const override;
    std::wstring GetEnumValueDeclaration(const TEnumValueItem&) const override;
    std::wstring GetEventDeclaration(const TEventItem&) const override;
    std::wstring GetFieldDeclaration(const TFieldItem&) const override;
    std::wstring GetMethodDeclaration(const TMethodItem&) const override;
    std::wstring GetPropertyDeclaration(const TPropertyItem&) const override;
    std::wstring GetUsesDeclaration(const TUsesClause&) const override;
    std::wstring GetProcDeclaration(const TProcData&) const;
    static std::wstring BindingDirectivesText(TPropertyDirectives);

protected:
    using TSourceLanguage::TSourceLanguage;

private:
    TChromeIdentValidator Names;
};

// Of all Pascal modules that don't begin with "namespace".
class TDelphiLanguage final : public TChromeLanguage {
public:
    TDelphiLanguage();
    bool IsDelphi() const override { return true; }
    const TIdentifierValidator& Validator() const override { return Names; }
    const TClassifierKind& GetClassifier(TClassKind kind) const override { return DelphiClassifier(kind); }
    std::wstring_view VisibilityToText(TVisibility visibility) const override;
    TVisibility FromPreferences(TVisibility visibility) const override;

private:
    TDelphiIdentValidator Names;
};

class TCSharpLanguage : public TSourceLanguage {
public:
    TCSharpLanguage();
    const TIdentifierValidator& Validator() const override;   // of the language mode
    const TClassifierKind& GetClassifier(TClassKind kind) const override { return CSharpClassifier(kind); }
    TVisibilities GetVisibilities() const override;
    TVisibility ValidVisibility(TVisibility wanted, TVisibilities allowed) const override;
    std::wstring_view VisibilityToText(TVisibility visibility) const override {
        return CSharpVisibilityToText(visibility);
    }
    int GetLanguageLevel() const override { return LanguageMode() >= clmCSharp2 ? 2 : 1; }
    bool SupportsAnonymousMethods() const override { return LanguageMode() >= clmCSharp3; }
    bool SupportsNestedTypes() const override { return true; }

    static TCSharpLanguageMode LanguageMode() { return CSharpLanguageMode(); }
    void SetLanguageMode(TCSharpLanguageMode mode);

    // The order in which declarations name their modifiers; a text with some of them puts these first.
    std::wstring GetModifiersOrder() const;
    void SetModifiersOrder(std::wstring_view text);
    std::wstring ModifiersToText(TModifiers modifiers) const;   // each with a blank behind it
    static bool IsModifierName(std::wstring_view text, TModifier& modifier);

    std::wstring GetClassDeclaration(const TClassItem&) const override;
    std::wstring GetDelegateDeclaration(const TDelegateItem&) const override;
    std::wstring GetEnumDeclaration(const TEnumItem&) const override;
    std::wstring GetEnumValueDeclaration(const TEnumValueItem&) const override;
    std::wstring GetEventDeclaration(const TEventItem&) const override;
    std::wstring GetFieldDeclaration(const TFieldItem&) const override;
    std::wstring GetMethodDeclaration(const TMethodItem&) const override;
    std::wstring GetPropertyDeclaration(const TPropertyItem&) const override;
    std::wstring GetUsesDeclaration(const TUsesClause&) const override;
    std::wstring GetMethodHead(const TMethodItem&) const;

private:
    TCSharp1IdentValidator Names1;
    TCSharp2IdentValidator Names2;
    std::array<TModifier, ModifierCount> ModifiersOrder;
};

TChromeLanguage& Chrome();
TDelphiLanguage& Delphi();
TCSharpLanguage& CSharp();
// Of Pascal's two it is that of the module edited last: dialogs ask for names that don't belong to an item yet.
TSourceLanguage& LanguageOfKind(TSourceLanguageKind);
void SetPascalAtHand(const TSourceLanguage&);    // any other is left out
TSourceLanguage& LanguageOf(const TCodeItem&);   // to be observed

// Whether lists and hints show the parameters of routines, or "(...)".
extern bool ShowFullParameters;

std::wstring HintDirectivesToText(THintDirectives hints, std::wstring_view separator);
std::wstring HintDirectivesSuffix(THintDirectives hints, std::wstring_view separator);   // with a blank before it
