#pragma once
#include "ControlSite.h"
#include "EditorClient.h"
#include "host/VSClient.h"
#include "Transcript.h"
#include <optional>

struct TSeenPlace;
ACCEL KeyNamed(std::wstring_view name);   // "Ctrl+Shift+F6", in the form of the accelerator table

// The stand-in for the host: an editor with several files, the output below, the product's controls around them.
// Whatever it can do is a verb; menu items, keys and transcripts all say the same lines.
class THost : public THostServices {
public:
    THost();
    ~THost();
    static TPath Scratch();   // the folder of files that transcripts write
    void Perform(const TTranscript::TStep& step);
    // false: something else happened than is written, or something was left behind
    bool Play(TTranscript& transcript);
    void Run();   // serves messages until the window is closed

private:
    friend class TRandomUser;   // he reaches all that a user can
    enum { Explorer, Tools, Editor, Second, Indexer, Output, PaneCount };
    struct TPane {
        std::wstring Name;
        const CLSID* Tool = nullptr;   // the product's control that it shows
        HWND Window = nullptr, Caption = nullptr;
        TComPtr<TControlSite> Site;   // while the control is there
        TComPtr<ILWQVSHostForm> Form;
    };
    using TStep = TTranscript::TStep;
    struct TVerb {
        std::wstring_view Name;
        void (THost::*Do)(const std::wstring& about, const TStep&);
    };
    static const TVerb Verbs[];

    void Open(const std::wstring& file, const TStep&);
    void Save(const std::wstring&, const TStep&);
    void Close(const std::wstring&, const TStep&);
    void Undo(const std::wstring&, const TStep&);
    void ReadOnly(const std::wstring&, const TStep&);
    void Text(const std::wstring&, const TStep&);
    void Bookmarks(const std::wstring&, const TStep&);
    void Caret(const std::wstring& lineAndColumn, const TStep&);
    void Edit(const std::wstring& lineAndText, const TStep&);
    void Look(const std::wstring& pane, const TStep&);
    void Command(const std::wstring& id, const TStep&);
    void IndexerCommand(const std::wstring& id, const TStep&);
    void Passivate(const std::wstring&, const TStep&);
    void Request(const std::wstring& text, const TStep&);
    void ShowPane(const std::wstring& pane, const TStep&);
    void AutoHide(const std::wstring&, const TStep&);
    void FocusPane(const std::wstring& pane, const TStep&);
    void Next(const std::wstring& back, const TStep&);
    TSeenPlace PlaceOf(const std::wstring& text);
    void Click(const std::wstring& text, const TStep&);
    void Menu(const std::wstring& text, const TStep&);
    void Mouse(const std::wstring& placeAndHow, const TStep&);
    void Type(const std::wstring& text, const TStep&);
    void Key(const std::wstring& name, const TStep&);
    void Picture(const std::wstring& file, const TStep&);
    void Refuse(const std::wstring& operation, const TStep&);
    void Fail(const std::wstring& operationAndText, const TStep&);
    void Allow(const std::wstring& operation, const TStep&);
    void When(const std::wstring& operationAndVerb, const TStep&);
    void Forget(const std::wstring& verb, const TStep&);
    void Busy(const std::wstring&, const TStep&);
    void LateTabs(const std::wstring&, const TStep&);
    void AtOnce(const std::wstring&, const TStep&);
    void LogOff(const std::wstring&, const TStep&);
    void Vanish(const std::wstring&, const TStep&);
    void Calls(const std::wstring&, const TStep&);
    void Give(const std::wstring& index, const TStep&);
    void Received(const std::wstring& index, const TStep&);

    // THostServices
    void Say(const std::wstring& line) override;
    void FocusEditor() override;
    void DeliverNews() override;
    void ShowTool(int tool) override;
    HWND MainWindow() override { return Window; }

    static LRESULT CALLBACK Proc(HWND, UINT, WPARAM, LPARAM);
    LRESULT Message(UINT, WPARAM, LPARAM);
    HWND Child(const wchar_t* windowClass, const wchar_t* text, DWORD style);
    void MakeMenu();
    void Arrange();
    void Place(TPane&, RECT area);
    int& BottomHeight() { return Panes[Indexer].Site ? IndexerHeight : OutputHeight; }
    void BeginDrag(POINT at);
    void Drag(POINT to);
    void Serve(MSG& message);
    void Idle();
    void Tick();
    bool ComesToRest();
    void Choose(const std::wstring& line);   // from the menu or by a key
    void Write(const std::wstring& line);
    void OpenPane(TPane&);
    void ClosePane(TPane&);
    void ForEachForm(auto tell) {
        for (auto& pane : Panes)
            if (auto form = pane.Form) tell(*form);   // held: the product may close it
    }
    using TTell = HRESULT (STDMETHODCALLTYPE ILWQVSHostForm::*)(BSTR);
    void Tell(TTell tell, const std::wstring& file);

    TPane& PaneNamed(const std::wstring& name);
    TPane* PaneOf(HWND window);
    void FocusOn(TPane& pane, MSG* key = nullptr);
    void Walk(bool back);
    void SayFocus();
    std::string Operation(std::wstring name);   // raises when the host has none of this name

    HWND Window, Status;
    HACCEL Keys;
    TEditors Editors;
    TPane Panes[PaneCount];
    TComPtr<TEditorClient> Client;
    std::vector<std::pair<TTell, std::wstring>> News;   // not told yet
    bool HoldsNews = false, HoldsTabs = false, TellsAtOnce = false, Forgets = false;
    TTranscript* Player = nullptr;
    const TStep* Played = nullptr;   // the last one
    HWND Focused = nullptr;          // what a transcript has last said
    TPane* Active = nullptr;         // whose caption stands out
    bool Hides = false;
    int SideWidth = 280, OutputHeight = 140, IndexerHeight = 240;
    POINT DraggedTo{};
    bool DragsSideways = false;
};
