/*
 * Puts the product on an editor that exists only in memory, so that tests can run it whole.
 * TOpenFiles holds the front text and the texts behind it; the product reaches them through the
 * link from MakeLink, with TBuffer for caret, selection and opening and TWriter for changes. A
 * change session writes to the front text and to its own copy, and reports its begin and end to
 * FrontModule.
 */
#pragma once
#include "product/Product.h"
#include "rtl/text/TextFile.h"
#include "rtl/text/Words.h"
#include "sourcemodel/cache/ModuleTexts.h"
#include "support/OwnFolders.h"

// The host's editor in memory: the open files by their names, one of them in front.
class TOpenFiles : public TModuleTexts {
public:
    std::wstring FrontName;
    TLines Front;   // its text
    TTextPos Caret;
    std::optional<TTextRange> Selection;

    void Select(TTextRange range) {
        Caret = range.End;
        Selection = range.IsEmpty() ? std::nullopt : std::optional(range);
    }

    bool IsOpenInHost(const std::wstring& file) override { return file == FrontName || Behind.contains(file); }
    std::optional<std::wstring> ReadTextFromHost(const std::wstring& file) override {
        if (file == FrontName) return JoinLines(Front);
        const auto found = Behind.find(file);
        return found == Behind.end() ? std::nullopt : std::optional(JoinLines(found->second));
    }

    // Brings it to the front, with this text when it was not open.
    void Open(const std::wstring& file, const TLines& text) {
        if (file == FrontName) return;
        // A file is either in front or in Behind, not in both: the former front text is put away
        // under its name, and extract takes the new one out.
        if (!FrontName.empty()) Behind[FrontName] = std::move(Front);
        const auto known = Behind.extract(file);
        Front = known ? known.mapped() : text;
        FrontName = file;
        Select({});
        // Told last, when name, text and caret are already those of the new file.
        FrontModule().AttachToFile(file);
    }
    void SetFront(TLines text) {   // as somebody types it
        Front = std::move(text);
        FrontModule().MarkModified();
    }

    std::unique_ptr<TLWQModuleLink> MakeLink(TModuleEditors editors) {
        return std::make_unique<TLWQModuleLink>(std::make_unique<TBuffer>(*this), std::make_unique<TWriter>(*this),
                                                std::move(editors));
    }

private:
    struct TBuffer : TStringsEditorInterface {
        explicit TBuffer(TOpenFiles& files) : TStringsEditorInterface(files.Front), Files(files) {}
        std::wstring GetModuleFileName() override { return Files.FrontName; }
        std::optional<TTextPos> GetCursorPos() override { return Files.Caret; }
        void SetCursorPos(TTextPos pos) override { Files.Select({pos, pos}); }
        std::optional<TTextRange> GetSelRect() override { return Files.Selection; }
        bool SetSelRect(TTextRange range) override {
            Files.Select(range);
            return true;
        }
        void SelectLines(int first, int last) override { Files.Select({{first, 0}, {last + 1, 0}}); }
        std::wstring GetSelText() override;
        bool OpenModule(const std::wstring& file) override {
            Files.Open(file, FileExists(file) ? SplitLines(TTextFile::Load(file).Text) : TLines());
            return true;
        }
        TOpenFiles& Files;
    };

    // A session changes the text, and a copy of its lines: others may write there meanwhile. It keeps what Undo Last brings back.
    class TWriter : public TStringsSynchronizer {
    public:
        // The base is constructed before the member Copy, so its constructor may keep the
        // reference but not read through it.
        explicit TWriter(TOpenFiles& files) : TStringsSynchronizer(Copy), Files(files) {
            OnChange = [this] {
                // The same event comes at the begin and at the end of a session; the flag tells
                // which it is.
                IsOpen = !IsOpen;
                if (IsOpen) return FrontModule().EditBegun();
                // A session that changed nothing leaves nothing to undo.
                if (Former == Files.Front) Former.reset();
                FrontModule().MarkModified();
                FrontModule().EditEnded();
            };
        }
        bool EnsureModuleCurrent() override { return FrontModule().EnsureModuleCurrent(); }
        const TLines& BeginUpdate(TEditMode mode) override {
            // An inner update joins the running one. Taking the texts again here would make a
            // half-changed state the one to go back to.
            if (IsUpdating()) return TStringsSynchronizer::BeginUpdate(mode);
            if (FrontModule().IsModuleOutOfDate()) throw EAbort();
            Copy = Files.Front;
            // Reading alone keeps what an earlier session left for undo.
            if (mode != emReadOnly) Former = Files.Front;
            return TStringsSynchronizer::BeginUpdate(mode);
        }
        void RevertUpdate() override {
            TStringsSynchronizer::RevertUpdate();
            // Replaces the whole front text, so what others wrote there during the session goes,
            // too.
            Files.Front = Copy;
        }
        bool CanUndo() const override { return Former.has_value(); }
        void ClearUndo() override { Former.reset(); }
        void UndoLast() override {
            if (!Former) throw EAbort();
            // The exchange empties Former, so a second undo in a row ends in EAbort.
            Files.SetFront(*std::exchange(Former, {}));
        }

        void DeleteLines(int line, int count) override {
            // Both texts get the same change at the same place; one without the other would make
            // them drift apart.
            DeleteLinesOf(Files.Front, line, count);
            TStringsSynchronizer::DeleteLines(line, count);
        }
        void InsertLines(int line, const TLines& source) override {
            InsertLinesInto(Files.Front, line, source);
            TStringsSynchronizer::InsertLines(line, source);
        }
        void InsertText(int line, int column, const std::wstring& text) override {
            InsertTextInto(Files.Front, line, column, text);
            TStringsSynchronizer::InsertText(line, column, text);
        }
        void ReplaceCode(const std::wstring& text) override {
            Files.Front = SplitLines(text);
            TStringsSynchronizer::ReplaceCode(text);
        }

    private:
        TOpenFiles& Files;
        TLines Copy;
        std::optional<TLines> Former;
        bool IsOpen = false;
    };

    std::map<std::wstring, TLines> Behind;
};

inline std::wstring TOpenFiles::TBuffer::GetSelText() {
    auto& lines = Files.Front;
    // A line past the end reads as empty, as a selection may end at the start of the line after
    // the last.
    auto lineAt = [&](int line) { return line < int(lines.size()) ? lines[size_t(line)] : std::wstring(); };
    if (!Files.Selection) {
        const auto line = lineAt(Files.Caret.Line);
        return std::wstring(WordAt(line, size_t(Files.Caret.Column)).Word);
    }
    const auto [start, end] = *Files.Selection;
    TLines selected;
    for (int line = start.Line; line <= end.Line; line++)
        selected.push_back(lineAt(line));
    // The end is cut before the start, since both columns count from the start of the whole line.
    // For columns 2 to 4 of "abcdef" this leaves "abcd", then "cd"; the other way round it would
    // be "cdef".
    selected.back().resize(std::min(selected.back().size(), size_t(end.Column)));
    selected.front().erase(0, std::min(selected.front().size(), size_t(start.Column)));
    return JoinStrings(selected, L"\r\n");
}

// The whole product over files in memory, without windows. Who uses it makes his prompts first.
struct TWholeProduct {
    // Constructed in this order and destroyed in reverse, so Files outlives the Product whose
    // links refer to it. The lambda keeps this, so the struct has to stay where it was made.
    TOwnFolders Folders;
    TOpenFiles Files;
    TProduct Product{TProductHost{.Kind = hkVS2008,
                                  .MakeModuleLink = [this](auto editors) { return Files.MakeLink(std::move(editors)); },
                                  .MakeCommands = [] { return std::make_unique<TEditorToolsDataModule>(); }}};
};
