#include "com/Com.h"
#include "rtl/text/Format.h"

void Check(HRESULT result) {
    if (SUCCEEDED(result)) return;
    TBstr text;
    TComPtr<IErrorInfo> info;
    if (GetErrorInfo(0, info.Out()) == S_OK) info->GetDescription(text.Out());
    throw EComError(result, SysStringLen(text)
                                ? TextOf(text)
                                : Format(L"Visual Studio has refused this (COM error %.8x)", uint32_t(result)));
}

static HRESULT Report(HRESULT code, const char* message) noexcept try {
    TComPtr<ICreateErrorInfo> info;
    Check(CreateErrorInfo(info.Out()));
    info->SetSource(const_cast<wchar_t*>(L"LWQVSHost"));
    info->SetDescription(TBstr(Wide(message)));
    SetErrorInfo(0, info.As<IErrorInfo>());
    return code;
} catch (...) {
    return code;   // without a text
}

HRESULT ReportException() noexcept try { throw; } catch (const EAbort&) {
    return S_OK;
} catch (const EComError& error) {
    return Report(error.Code, error.what());
} catch (const std::bad_alloc&) {
    return E_OUTOFMEMORY;
} catch (const std::exception& error) {
    return Report(E_FAIL, error.what());
} catch (...) {
    return E_UNEXPECTED;
}
