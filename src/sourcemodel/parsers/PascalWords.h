#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

// The words that give a Pascal source its structure, whatever their case.
enum TPascalWord : uint8_t {
    pwNone,

    // These are never names
    pwBegin,
    pwCase,
    pwClass,
    pwConst,
    pwConstructor,
    pwEnd,
    pwFunction,
    pwImplementation,
    pwInterface,
    pwProcedure,
    pwProperty,
    pwRecord,
    pwTry,
    pwType,
    pwUses,
    pwVar,

    // These are names wherever a name can stand
    pwAbstract,
    pwAsm,
    pwAssembly,
    pwDelegate,
    pwDestructor,
    pwDispInterface,
    pwEnsure,
    pwEnum,
    pwEvent,
    pwFinalization,
    pwFinalizer,
    pwFlags,
    pwInitialization,
    pwInvariants,
    pwLabel,
    pwMethod,
    pwObject,
    pwOperator,
    pwPacked,
    pwPartial,
    pwPrivate,
    pwProtected,
    pwPublic,
    pwPublished,
    pwRequire,
    pwResourceString,
    pwSealed,
    pwStatic,
    pwStrict,
    pwThreadVar,
    pwUnsafe
};

TPascalWord PascalWordOf(std::wstring_view word);
inline bool IsReserved(TPascalWord word) { return word > pwNone && word < pwAbstract; }

// The words of a comment, up to three, without what adorns them: //=== { TFoo } ===
std::vector<std::wstring_view> FirstWords(std::wstring_view comment);
// { Private declarations }, which Delphi writes into each form in its own language
bool IsSectionHeadline(std::wstring_view comment);
