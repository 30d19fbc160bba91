#pragma once
#include "com/ComObject.h"
#include "Editors.h"
#include "LWQVSHost.h"
#include <chrono>
#include <functional>

// What the product asks of the host beyond its editors.
class THostServices {
public:
    virtual void Say(const std::wstring& line) = 0;
    virtual void FocusEditor() = 0;
    virtual void DeliverNews() = 0;
    virtual void ShowTool(int tool) = 0;
    virtual HWND MainWindow() = 0;
};

// The host's half of the boundary, over the open editors. Any of its operations can be made to refuse or to fail.
class TEditorClient : public TComObject<TLateBound<ILWQVSClient>> {
public:
    TEditorClient(TEditors& editors, THostServices& host) : Editors(editors), Host(host) {}

    struct TTrouble {
        bool Fails = false;   // with this text; otherwise it answers that it can't
        std::wstring Text;
    };
    std::map<std::string, TTrouble> Troubles;                 // by operation
    std::map<std::string, std::function<void()>> Meanwhile;   // what happens in the middle of its next call
    std::vector<std::string> Calls;                           // the operations that were asked for
    std::map<int, std::wstring> Data;                         // of the host, by index
    std::map<int, std::wstring> Received;                     // from the product, by index
    using TTimer = std::chrono::steady_clock;
    inline static TTimer::duration TimeSpent{};   // in all operations

    STDMETHODIMP GetTopModule(BSTR* name) override {
        return Do(
            __func__, [&] { Give(name, Front() ? Front()->File.wstring() : L""); }, name);
    }
    STDMETHODIMP CloseCurModule() override {
        return Do(__func__, [&] { Editors.CloseFront(); });
    }
    STDMETHODIMP OpenModule(BSTR name, VARIANT_BOOL* valid) override {
        return Do(
            __func__, [&] { Give(valid, FileExists(TextOf(name)) && &Editors.Open(TextOf(name))); }, valid);
    }
    STDMETHODIMP FocusEditor() override {
        return Do(__func__, [&] { Host.FocusEditor(); });
    }
    STDMETHODIMP GetCodeLines(LONG first, LONG last, BSTR* code) override {
        return Do(
            __func__, [&] { Give(code, Front() ? Front()->Lines(first, last) : L""); }, code);
    }
    STDMETHODIMP GetCursorPos(LONG* line, LONG* column, VARIANT_BOOL* valid) override {
        return Do(
            __func__, [&] { GiveCaret(line, column, valid, false); }, line, column, valid);
    }
    STDMETHODIMP GetSelRect(LONG* line, LONG* column, LONG* endLine, LONG* endColumn, VARIANT_BOOL* valid) override {
        return Do(
            __func__, [&] { GiveRange(line, column, endLine, endColumn, valid, false); }, line, column, endLine,
            endColumn, valid);
    }
    STDMETHODIMP SetSelRect(LONG line, LONG column, LONG endLine, LONG endColumn, VARIANT_BOOL* valid) override {
        return Do(
            __func__,
            [&] {
                Give(valid, Select({{line, column}, {endLine, endColumn}}));
            },
            valid);
    }
    STDMETHODIMP GetSelText(BSTR* text) override {
        return Do(
            __func__, [&] { Give(text, SelectedText()); }, text);
    }
    STDMETHODIMP SelectLines(LONG first, LONG last) override {
        return Do(__func__, [&] { Select({{first, 0}, {last + 1, 0}}); });
    }
    STDMETHODIMP SetCursorPos(LONG line, LONG column) override {
        return Do(__func__, [&] { Select({{line, column}, {line, column}}); });
    }
    STDMETHODIMP SetScrollPos(LONG top, LONG line, LONG column) override {
        return Do(__func__, [&] { Scroll(top, {line, column}); });
    }
    STDMETHODIMP DropBookMark(LONG line, LONG number) override {
        return Do(__func__, [&] {
            if (Front()) Front()->Bookmarks[number] = line;
        });
    }
    STDMETHODIMP CopySelection() override {
        return Do(__func__, [&] { Send(WM_COPY); });
    }
    STDMETHODIMP CutSelection() override {
        return Do(__func__, [&] { Send(WM_CUT); });
    }
    STDMETHODIMP PasteSelection() override {
        return Do(__func__, [&] { Send(WM_PASTE); });
    }
    STDMETHODIMP ShowError(BSTR text) override {
        return Do(__func__, [&] { Host.Say(L"error: " + TextOf(text)); });
    }
    STDMETHODIMP IsBufferedModule(BSTR name, VARIANT_BOOL* buffered) override {
        return Do(
            __func__, [&] { Give(buffered, Editors.Find(TextOf(name))); }, buffered);
    }
    STDMETHODIMP GetModuleCode(BSTR name, BSTR* code, VARIANT_BOOL* valid) override {
        return Do(
            __func__, [&] { GiveCode(Editors.Find(TextOf(name)), code, valid); }, code, valid);
    }
    STDMETHODIMP DeleteLines(LONG first, LONG count) override {
        return Do(__func__, [&] { Edited().Replace({{first, 0}, {first + count, 0}}, L""); });
    }
    STDMETHODIMP InsertLines(LONG line, BSTR code) override {
        return Do(__func__, [&] { Insert({line, 0}, code); });
    }
    STDMETHODIMP InsertText(LONG line, LONG column, BSTR text) override {
        return Do(__func__, [&] { Insert({line, column}, text); });
    }
    STDMETHODIMP ReplaceCode(BSTR code) override {
        return Do(__func__, [&] { Edited().ReplaceAll(TextOf(code)); });
    }
    STDMETHODIMP BeginEdit(VARIANT_BOOL allowReadOnly, BSTR name, BSTR* code, VARIANT_BOOL* valid) override {
        return Do(
            __func__, [&] { Begin(allowReadOnly, TextOf(name), code, valid); }, code, valid);
    }
    STDMETHODIMP AddOutputMessage(BSTR text) override {
        return Do(__func__, [&] { Host.Say(L"output: " + TextOf(text)); });
    }
    STDMETHODIMP ShowOutputMessages() override {
        return Do(__func__, [] {});
    }
    STDMETHODIMP GetProjectFiles(BSTR* files) override;
    STDMETHODIMP GetClientData(LONG index, BSTR* value) override {
        return Do(
            __func__, [&] { Give(value, Data[index]); }, value);
    }
    STDMETHODIMP SetClientData(LONG index, BSTR value) override;
    STDMETHODIMP GetVirtualCursorPos(LONG* line, LONG* column, VARIANT_BOOL* valid) override {
        return Do(
            __func__, [&] { GiveCaret(line, column, valid, true); }, line, column, valid);
    }
    STDMETHODIMP SetVirtualCursorPos(LONG line, LONG column) override {
        return Do(__func__, [&] { SelectVirtual({{line, column}, {line, column}}); });
    }
    STDMETHODIMP SetVirtualScrollPos(LONG top, LONG line, LONG column) override {
        return Do(__func__, [&] {
            if (Front()) Scroll(top, Front()->FromVirtual({line, column}));
        });
    }
    STDMETHODIMP GetVirtualSelRect(LONG* line, LONG* column, LONG* endLine, LONG* endColumn,
                                   VARIANT_BOOL* valid) override {
        return Do(
            __func__, [&] { GiveRange(line, column, endLine, endColumn, valid, true); }, line, column, endLine,
            endColumn, valid);
    }
    STDMETHODIMP SetVirtualSelRect(LONG line, LONG column, LONG endLine, LONG endColumn, VARIANT_BOOL* valid) override {
        return Do(
            __func__,
            [&] {
                Give(valid, SelectVirtual({{line, column}, {endLine, endColumn}}));
            },
            valid);
    }
    STDMETHODIMP ForceSynchronization() override {
        return Do(__func__, [&] { Host.DeliverNews(); });
    }
    STDMETHODIMP GetParentWnd(LONG* window) override {
        return Do(
            __func__, [&] { *window = HandleToLong(Host.MainWindow()); }, window);
    }
    STDMETHODIMP ForceVisible(int tool) override {
        return Do(__func__, [&] { Host.ShowTool(tool); });
    }

private:
    // Answers a call of the product: with "nothing" at first, then, unless it is troubled, by the body.
    template <class F, class... Out> HRESULT Do(const char* operation, F body, Out*... out) {
        struct TMeasured {
            const TTimer::time_point Start = TTimer::now();
            ~TMeasured() { TimeSpent += TTimer::now() - Start; }
        } measured;
        ((*out = {}), ...);
        Calls.push_back(operation);
        if (auto once = Meanwhile.extract(operation)) once.mapped()();
        auto trouble = Troubles.find(operation);
        if (trouble == Troubles.end()) return Answer(body);
        return Answer([&] {
            if (trouble->second.Fails) throw EComError(E_FAIL, trouble->second.Text);
        });
    }
    static void Give(BSTR* out, const std::wstring& value) { *out = TBstr(value).Detach(); }
    static void Give(VARIANT_BOOL* out, bool value) { *out = ToVariant(value); }
    void GiveCode(TEditor* editor, BSTR* code, VARIANT_BOOL* valid);
    void GiveCaret(LONG* line, LONG* column, VARIANT_BOOL* valid, bool isVirtual);
    void GiveRange(LONG* line, LONG* column, LONG* endLine, LONG* endColumn, VARIANT_BOOL* valid, bool isVirtual);

    TEditor* Front() const { return Editors.Front(); }
    void Send(UINT message) {
        if (Front()) Front()->Send(message);
    }
    std::wstring SelectedText() const;
    bool Select(TTextRange);
    bool SelectVirtual(TTextRange);
    void Scroll(int top, TTextPos caret);
    void Begin(bool allowReadOnly, const std::wstring& name, BSTR* code, VARIANT_BOOL* valid);
    TEditor& Edited() const;   // since BeginEdit
    void Insert(TTextPos pos, BSTR text) { Edited().Replace({pos, pos}, TextOf(text)); }

    TEditors& Editors;
    THostServices& Host;
    std::wstring EditedFile;
};
