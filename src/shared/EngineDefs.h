#pragma once
#include "rtl/settings/Enums.h"

// The enumerations on which the code model, the parsers, the editors, the options and the dialogs agree.
// Settings store them by name and tables are indexed by them: names and order are fixed.

enum TCodeItemKind : uint8_t {
    ckNone,
    ckError,   // a group of parse messages
    ckCustom,
    ckModule,
    ckModuleSection,
    ckUses,   // a uses clause or a using directive
    ckDelegate,
    ckFunctionPointer,
    ckMethodReference,
    ckLWTag,   // a tag comment
    ckVar,
    ckNameSpace,
    ckEnum,
    ckEnumValue,
    ckUnhandledType,
    ckCodeSection,   // var, const, type and the like
    ckVisibility,    // a visibility section
    ckProcedure,     // not in a class
    ckClass,
    ckInterface,
    ckRecord,   // in C# a struct
    ckObject,
    ckDispInterface,
    ckHelper,
    ckRecordHelper,
    ckField,
    ckMethod,
    ckProperty,
    ckEvent,
    ckResClause,
    ckVariantSection,
    ckMethodImpl
};
using TCodeItems = TSet<TCodeItemKind>;

inline constexpr TCodeItems ClassKinds{ckClass,         ckInterface, ckRecord,      ckObject,
                                       ckDispInterface, ckHelper,    ckRecordHelper};
inline constexpr TCodeItems ContainerKinds = ClassKinds + TCodeItems{ckModule, ckNameSpace, ckEnum};
inline constexpr TCodeItems NameScopeKinds = ClassKinds + TCodeItems{ckNameSpace, ckEnum};
inline constexpr TCodeItems DelegateKinds{ckDelegate, ckFunctionPointer, ckMethodReference};
inline constexpr TCodeItems EntityKinds = ClassKinds + DelegateKinds + TCodeItems{ckEnum,      ckProcedure, ckField,
                                                                                  ckMethod,    ckProperty,  ckEvent,
                                                                                  ckResClause, ckMethodImpl};

enum TSourceLanguageKind : uint8_t { lanUndefined, lanPascal, lanCSharp };

enum TClassKind : uint8_t {
    clUndefined,
    clClass,
    clInterface,
    clRecord,
    clObject,
    clDispInterface,
    clHelper,
    clRecordHelper,
    clModule
};

enum THintDirective : uint8_t { hdDeprecated, hdPlatform, hdLibrary, hdExperimental };
using THintDirectives = TSet<THintDirective>;

// What each one is called in a language, VisibilityToText and its relatives say.
enum TVisibility : uint8_t {
    scDefault,
    scStrictPrivate,
    scPrivate,
    scStrictProtected,
    scProtected,
    scPublic,
    scPublished,
    scAutomated
};
using TVisibilities = TSet<TVisibility>;

enum TClassDirective : uint8_t {
    cldAbstract,
    cldPureAbstract,
    cldSealed,
    cldReintroduce,
    cldUnsafe,
    cldPacked,
    cldStatic,
    cldPartial,
    cldForward
};
using TClassDirectives = TSet<TClassDirective>;

enum TEnumDirective : uint8_t { eoReintroduce, eoFlags };
using TEnumDirectives = TSet<TEnumDirective>;

enum TDelegateDirective : uint8_t { doReintroduce, doUnsafe };
using TDelegateDirectives = TSet<TDelegateDirective>;

enum TMethodKind : uint8_t { mkConstructor, mkDestructor, mkProcedure, mkFunction, mkOperator, mkMethod };
using TMethodKinds = TSet<TMethodKind>;

enum TBindingKind : uint8_t { bkStatic, bkVirtual, bkAbstract, bkOverride, bkDynamic, bkMessage };
using TBindingKinds = TSet<TBindingKind>;

enum TCallConvention : uint8_t { ccDefault, ccRegister, ccPascal, ccCDecl, ccStdCall, ccExport, ccSafeCall, ccFar };

enum TMethodDirective : uint8_t {
    pdForward,
    pdExternal,
    pdOverload,
    pdUnsafe,
    pdInline,
    pdDelayed,
    pdVirtual,
    pdDynamic,
    pdAbstract,
    pdMessage,
    pdOverride,
    pdStatic,
    pdReintroduce,
    pdSealed,
    pdPartial,
    pdClassMethod,
    pdAsync,
    pdLocked,
    pdEmpty
};
using TMethodDirectives = TSet<TMethodDirective>;

enum TFieldDirective : uint8_t { foReintroduce, foReadOnly, foVolatile, foUnsafe };
using TFieldDirectives = TSet<TFieldDirective>;

enum TFieldKind : uint8_t { fkInstance, fkStatic, fkConst, fkResourceString };
using TFieldKinds = TSet<TFieldKind>;

enum TPropertyDirective : uint8_t {
    prArray,
    prDefaultArray,
    prIndex,
    prStored,
    prReadOnly,
    prWriteOnly,
    prStatic,
    prVirtual,
    prOverride,
    prAbstract,
    prExternal,
    prReintroduce,
    prSealed,
    prUnsafe,
    prAutoImplemented,
    prNotify
};
using TPropertyDirectives = TSet<TPropertyDirective>;

enum TDefaultSpecifier : uint8_t { dsUnspecified, dsDefault, dsNoDefault };

// How a property is read or written. TRWAccess is what preferences offer: rwNone to rwMethod.
enum TRWAccessEx : uint8_t { rwNone, rwField, rwMethod, rwCustom };
using TRWAccess = TRWAccessEx;

// The root interface that new interface declarations name.
enum TInterfaceRoot : uint8_t { irIInterface, irIUnknown, irUnspecified };

// Keywords. The plain names are Pascal's.
std::wstring_view InterfaceRootToText(TInterfaceRoot);
std::wstring_view VisibilityToText(TVisibility);
std::wstring_view CSharpVisibilityToText(TVisibility);
std::wstring_view ChromeVisibilityToText(TVisibility);
std::wstring_view MethodKindToText(TMethodKind);
std::wstring_view ChromeMethodKindToText(TMethodKind);   // "finalizer" for a destructor
std::wstring_view BindingKindToText(TBindingKind);       // "virtual" for abstract ones too
bool TextToBindingKind(std::wstring_view text, TBindingKind& kind);
std::wstring_view CallConventionToText(TCallConvention);
std::wstring_view HintDirectiveToText(THintDirective);

// Where settings of a major version live below the current user's key.
constexpr int ProductVersion = 3;
std::wstring ProductRegistryKeyOfVersion(int majorVersion);
std::wstring OrvelRegistryKeyOfVersion(int majorVersion);   // shared by the product line
