#pragma once
#include <windows.h>
#include <algorithm>
#include <cstdio>
#include <cwchar>
#include <iterator>

// Makes an access violation end the program, with a word about where. Wine ignores those inside a window's or a hook's call,
// and a test would go on and pass; the real host would be gone. It works in 32 and in 64 bits.
namespace crashes {

constexpr UINT ExitCode = 99;

// The file that holds this address, and how far from its beginning.
struct TPlace {
    explicit TPlace(const void* address) : Address(static_cast<const char*>(address)) {
        GetModuleHandleExW(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS | GET_MODULE_HANDLE_EX_FLAG_UNCHANGED_REFCOUNT,
                           static_cast<const wchar_t*>(address), &Module);
        if (Module) GetModuleFileNameW(Module, Path, UINT(std::size(Path)));
    }
    const wchar_t* Name() const {
        const wchar_t* slash = std::wcsrchr(Path, L'\\');
        return slash ? slash + 1 : Path;
    }
    // The system's own libraries may try whether memory is there, and handle that. What copies and frees memory doesn't.
    bool IsSystems() const {
        wchar_t folder[MAX_PATH] = L"";
        const UINT length = GetWindowsDirectoryW(folder, UINT(std::size(folder)));
        return Module && _wcsnicmp(Path, folder, length) == 0 && _wcsicmp(Name(), L"msvcrt.dll") != 0;
    }
    bool IsCode() const {
        MEMORY_BASIC_INFORMATION memory;
        constexpr DWORD executable = PAGE_EXECUTE | PAGE_EXECUTE_READ | PAGE_EXECUTE_READWRITE | PAGE_EXECUTE_WRITECOPY;
        return Module && VirtualQuery(Address, &memory, sizeof memory) && memory.Protect & executable;
    }
    void Print(const char* before) const {
        std::printf("%s %ls+0x%llx\n", before, Name(),
                    static_cast<unsigned long long>(Address - reinterpret_cast<char*>(Module)));
    }

    const char* Address;
    HMODULE Module = nullptr;
    wchar_t Path[MAX_PATH] = L"no code";
};

inline const void* const* EndOfStack() {   // of this thread
    return static_cast<void**>(reinterpret_cast<NT_TIB*>(NtCurrentTeb())->StackBase);
}

// The places on the stack to which a call may return. Some are left from earlier calls: only a debugger knows better.
inline void PrintCallers(const CONTEXT& context, const void* const* end) {
#ifdef _WIN64
    auto* stack = reinterpret_cast<const void* const*>(context.Rsp);
#else
    auto* stack = reinterpret_cast<const void* const*>(context.Esp);
#endif
    constexpr unsigned char callNear = 0xE8, callOther = 0xFF;
    for (int most = 40; stack < end && most; stack++) {
        const TPlace place(*stack);
        if (!place.IsCode() || place.IsSystems()) continue;
        const auto* behind = static_cast<const unsigned char*>(*stack);
        if (behind[-5] != callNear && !std::count(behind - 7, behind - 1, callOther)) continue;
        place.Print("  from");
        most--;
    }
}

inline LONG CALLBACK EndAt(EXCEPTION_POINTERS* what) {
    const auto& record = *what->ExceptionRecord;
    static constexpr DWORD crashes[] = {DWORD(EXCEPTION_ACCESS_VIOLATION), DWORD(EXCEPTION_ILLEGAL_INSTRUCTION),
                                        DWORD(EXCEPTION_INT_DIVIDE_BY_ZERO), DWORD(EXCEPTION_STACK_OVERFLOW)};
    if (!std::count(std::begin(crashes), std::end(crashes), record.ExceptionCode)) return EXCEPTION_CONTINUE_SEARCH;
    const TPlace place(record.ExceptionAddress);
    const bool isOverflow = record.ExceptionCode == DWORD(EXCEPTION_STACK_OVERFLOW);
    if (place.IsSystems() && !isOverflow) return EXCEPTION_CONTINUE_SEARCH;
    std::printf("crash %lx\n", record.ExceptionCode);
    place.Print("  at");
    PrintCallers(*what->ContextRecord, EndOfStack());
    std::fflush(stdout);
    TerminateProcess(GetCurrentProcess(), ExitCode);
    return EXCEPTION_CONTINUE_SEARCH;
}

}

inline void EndAtCrashes() { AddVectoredExceptionHandler(1, crashes::EndAt); }
