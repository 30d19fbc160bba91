#include "CommandCases.h"
#include "engine/editor/ClipboardCommands.h"
#include "engine/editor/EntityCommands.h"
#include "refactoring/csharp/CSharpModuleEditor.h"
#include "sourcemodel/model/CodeItemModel.h"
#include "ui/Actions.h"
#include "ui/InputBox.h"

class CSharpCommands : public testing::Test {
protected:
    CSharpCommands() {
        auto type = [this](auto& name) -> TClassItem& { return dynamic_cast<TClassItem&>(Cases.Item(name)); };
        auto add = [=, this](const wchar_t* command, TCodeItemKind kind) {
            Cases.Commands[command] = [=, this](auto& arguments) {
                Editor.AddMemberToClass(type(arguments.at(0)), kind, arguments.size() > 1 ? arguments[1] : L"");
            };
        };
        add(L"field", ckField);
        add(L"method", ckMethod);
        add(L"property", ckProperty);
        add(L"event", ckEvent);
        auto& commands = Cases.Commands;
        commands[L"indexer"] = [=, this](auto& arguments) { Editor.AddIndexer(type(arguments.at(0))); };
        commands[L"factory"] = [=, this](auto& arguments) { Editor.AddFactoryMethod(&type(arguments.at(0))); };
        commands[L"class"] = [this](auto&) { Editor.AddTypeAtCursor(clClass); };
        commands[L"interface"] = [this](auto&) { Editor.AddTypeAtCursor(clInterface); };
        commands[L"class-from"] = [this](auto& arguments) {   // an ancestor
            Editor.AddType(&Editor.GetModule(), clClass, {}, arguments.at(0));
        };
        commands[L"descendant"] = [this](auto&) { Editor.AddDescendantAtCursor(); };
        commands[L"delegate"] = [this](auto&) { Editor.AddDelegateAtCursor(); };
        commands[L"delegate-from-method"] = [this](auto&) { Editor.DelegateFromMethodAtCursor(); };
        commands[L"ancestor"] = [=, this](auto& arguments) {
            Editor.ChangeAncestor(type(arguments.at(0)), arguments.at(1));
        };
        commands[L"implement"] = [=, this](auto& arguments) {
            InsertInterfaceMembers(Editor, type(arguments.at(0)), arguments.at(1));
        };
        commands[L"snippet"] = [this](auto& arguments) {
            TItemList items;
            for (auto& name : arguments)
                items.push_back(&Cases.Item(name));
            Editor.ApplyMethodSnippet(items, L"Call inherited / base method");
        };
        commands[L"break-up"] = [this](auto& arguments) {
            Editor.BreakupProperty(dynamic_cast<TPropertyItem&>(Cases.Item(arguments.at(0))));
        };
        auto items = [this](auto& arguments, size_t from) {
            TItemList list;
            for (size_t i = from; i < arguments.size(); i++)
                list.push_back(&Cases.Item(arguments[i]));
            return list;
        };
        commands[L"delete"] = [this](auto& arguments) { Editor.DeleteItem(Cases.Item(arguments.at(0))); };
        commands[L"delete-members"] = [=, this](auto& arguments) {
            DeleteSelectedMembers(Editor, items(arguments, 0));
        };
        commands[L"comment"] = [=, this](auto& arguments) { Editor.CommentMembers(items(arguments, 0)); };
        auto kind = [](auto& name) { return name == L"field" ? ckField : name == L"method" ? ckMethod : ckProperty; };
        commands[L"convert"] = [=, this](auto& arguments) {   // to a kind: members
            auto list = items(arguments, 1);
            Editor.ConvertMembers(*list[0]->Parent, list, kind(arguments[0]));
        };
        commands[L"encapsulate"] = [this](auto& arguments) {   // fields, with setters
            Dialogs.WriteAccess = rwMethod;
            Cases.Commands.at(L"convert")(arguments);
            Dialogs.WriteAccess = rwNone;
        };
        commands[L"visibility"] = [=, this](auto& arguments) {
            TVisibility visibility{};
            FromText(arguments.at(0), visibility);
            Editor.ChangeVisibility(items(arguments, 1), visibility);
        };
        commands[L"abstract"] = [=, this](auto& arguments) {
            Editor.SetModifiers(items(arguments, 0), mdAbstract, {mdAbstract, mdVirtual});
        };
        commands[L"parameters"] =
            [this](auto& arguments) {   // of a method: the type of its only one, its name, its old name
                TParamWizardData data(arguments.at(1) + L" " + arguments.at(2), lanCSharp);
                data.Renames.Add(arguments.at(3), arguments[2]);
                Editor.ApplyParamChange(data, dynamic_cast<TProcItem&>(Cases.Item(arguments[0])));
            };
        commands[L"field-kind"] = [=, this](auto& arguments) {
            Editor.SetFieldKind(items(arguments, 1), arguments.at(0) == L"static" ? fkStatic : fkInstance);
        };
        commands[L"type"] = [=, this](auto& arguments) { Editor.ChangeType(items(arguments, 1), arguments.at(0)); };
        commands[L"edit"] = [this](auto& arguments) { Editor.EditEntity(Cases.Item(arguments.at(0))); };
        commands[L"edit-at-caret"] = [this](auto& arguments) {   // the new name, where only that can be edited
            Menus.NewName = arguments.at(0);
            EditEntityAtCursor(Editor);
        };
        commands[L"rename"] = [this](auto& arguments) {
            Editor.Rename(Cases.Item(arguments.at(0)), arguments[0], arguments.at(1));
        };
        commands[L"rename-in-scope"] = [this](auto& arguments) {   // what the caret is at, in the proposed scope
            Dialogs.NewName = arguments.at(0);
            Editor.RenameLocal();
        };
        auto drop = [=, this](bool move) {   // to a type: members
            return [=, this](auto& arguments) {
                auto list = items(arguments, 1);
                DropEntities(Editor, *list[0]->Parent, type(arguments.at(0)), list, move, 1);
            };
        };
        commands[L"copy-to"] = drop(false);
        commands[L"move-to"] = drop(true);
        commands[L"paste"] = [=, this](auto& arguments) {   // into an item: a type or namespace
            auto& item = Cases.Item(arguments.at(1));
            auto& target = arguments[0] == L"module" ? Editor.GetModule() : Cases.Item(arguments[0]);
            CopyToClipboard(Editor, {copyClass, &item, {}});
            PasteFromClipboard(Editor, arguments.size() > 2 ? nullptr : &target, &target);
        };
        commands[L"paste-at-caret"] = [this](auto&) {
            Editor.CopyEntity();
            Editor.PasteEntity();
        };
        commands[L"extract"] = [=, this](auto& arguments) {   // a class or interface: members of a type
            const auto list = items(arguments, 1);
            const auto kind = arguments.at(0) == L"interface" ? clInterface : clClass;
            Editor.AddType(&Editor.GetModule(), kind, CopyToStrings(Editor, {copyMembers, list[0]->Parent, list}));
        };
        commands[L"sort-all"] = [this](auto&) { Editor.SortAllClasses(false); };
        commands[L"paste-cut"] = [this](auto&) { Editor.PasteEntity(); };   // what the command before has cut
        commands[L"cut"] = [this](auto&) { Editor.CutEntity(); };
        commands[L"paste-above"] = [this](auto& arguments) {   // a member: another
            auto& member = Cases.Item(arguments.at(1));
            CopyToClipboard(Editor, {copyMembers, member.Parent, {&member}});
            Editor.EditorInterface->SetCursorPos({Cases.Item(arguments[0]).LineNr, 4});
            Editor.PasteEntity();
        };
        commands[L"sort"] = [=, this](auto& arguments) { Editor.SortClasses(items(arguments, 0)); };
        commands[L"sort-selected"] = [this](auto&) { Editor.SortSelectedMembers({}); };
        commands[L"up"] = [this](auto&) { Editor.MoveUp(); };
        commands[L"down"] = [this](auto&) { Editor.MoveDown(); };
        commands[L"reverse"] = [this](auto& arguments) {
            Editor.RearrangeMembers(&Cases.Item(arguments.at(0)), [](auto&, auto& members) {
                std::reverse(members.begin(), members.end());
                return true;
            });
        };
        commands[L"extract-method"] = [this](auto&) { Editor.ExtractMethod(); };
        commands[L"extract-property"] = [this](auto&) { Editor.ExtractProperty(); };
        commands[L"method-object"] = [this](auto& arguments) {
            Editor.ReplaceMethodWithMethodObject(dynamic_cast<TMethodItem&>(Cases.Item(arguments.at(0))));
        };
        commands[L"use"] = [this](auto& arguments) { Editor.UseNamespace(arguments.at(0)); };
        Cases.OnDialog = [](TEditable& object, const TLines& entered) {
            auto has = [&](const wchar_t* text) {
                return std::find(entered.begin(), entered.end(), text) != entered.end();
            };
            if (auto* method = dynamic_cast<TMethodInfoItem*>(&object); method && has(L"after"))
                method->InsertionMode = imAfter;
            if (auto* event = dynamic_cast<TEventInfoItem*>(&object)) {
                event->CreateDispatch = has(L"dispatch");
                event->DispatchName = L"Do" + event->Name;
                event->UsesAddRemove = has(L"add and remove");
            }
            auto* field = dynamic_cast<TFieldEditInfo*>(&object);
            if (field && (has(L"construct") || has(L"construct anew"))) {
                auto& data = field->Creational;
                const auto choices = data.ConstructorChoices();
                data.Constructor = choices.at(has(L"construct") ? 1 : choices.size() - 2).Method;
                data.Members[0].ConstructionCode = field->Name + L" = new Part();";
            }
            auto* property = dynamic_cast<TPropertyItem*>(&object);
            auto* links = property ? dynamic_cast<TCSharpPropertyLinks*>(&property->GetLinks()) : nullptr;
            if (links && has(L"no getter")) links->Read.Kind = rwNone;
            if (links && has(L"no setter")) links->Write.Kind = rwNone;
            if (links && has(L"getter")) links->Read.Kind = rwMethod;
            if (links && has(L"setter")) links->Write.Kind = rwMethod;
            if (links && has(L"no state field")) links->HasStateField = false;
            if (links && has(L"state field")) links->HasStateField = true;
        };
    }
    // Takes the last entry of a menu, and tells what was offered. Enters a name where he is asked for one.
    struct TMenuUser : TDesktop {
        std::wstring NewName;
        TMenuUser() : Former(std::exchange(Desktop, this)) {}
        ~TMenuUser() override { Desktop = Former; }
        TAction* PopupOnScreen(std::optional<TPoint>, const TMenu& menu) override {
            for (auto& item : menu)
                Prompts().ShowMessage(item.Action ? item.Action->Text : L"-");
            return menu.back().Action;
        }
        void Run(TForm& form) override {
            auto& box = dynamic_cast<TInputBox&>(form);
            box.Value.Text = NewName;
            box.Ok.Click();
        }
        TDesktop* Former;
    } Menus;
    struct TDialogs : TEngineDialogs {
        std::wstring NewName;
        bool RenameLocal(TLWQRenameLocalData& data) override {
            data.NewName = NewName;
            data.Scope = data.SelectionScope ? data.SelectionScope.get() : data.DefaultScope;
            return true;
        }
        TRWAccessEx WriteAccess = rwNone;
        bool FieldToProperty(TFieldToPropertyOptions& options) override {
            options.WriteAccess = WriteAccess;
            return true;
        }
    } Dialogs;
    struct TTitled : TCodeItemModel {   // a class of another module
        void CollectInheritedMethods(const TClassItem& item, const TMethodItem& method, TCodeItem& target) override {
            if (item.Ancestor != L"Titled" || method.MethodKind != mkConstructor) return;
            auto& constructor = target.Add<TMethodItem>();
            constructor.Name = item.Ancestor;
            constructor.MethodKind = mkConstructor;
            constructor.Visibility = scPublic;
            constructor.Parameters = L"string title";
        }
    } Titled;
    TCommandCases<TCSharpModuleEditor> Cases{lanCSharp};
    TCSharpModuleEditor& Editor = Cases.Editor();
};

TEST_F(CSharpCommands, Adding) { Cases.Run("tests/refactoring/csharp/Adding.txt"); }
TEST_F(CSharpCommands, Deleting) { Cases.Run("tests/refactoring/csharp/Deleting.txt"); }
TEST_F(CSharpCommands, Converting) { Cases.Run("tests/refactoring/csharp/Converting.txt"); }
TEST_F(CSharpCommands, Modifying) { Cases.Run("tests/refactoring/csharp/Modifying.txt"); }
TEST_F(CSharpCommands, Editing) { Cases.Run("tests/refactoring/csharp/Editing.txt"); }
TEST_F(CSharpCommands, Clipboard) { Cases.Run("tests/refactoring/csharp/Clipboard.txt"); }
TEST_F(CSharpCommands, Sorting) { Cases.Run("tests/refactoring/csharp/Sorting.txt"); }
TEST_F(CSharpCommands, Objects) { Cases.Run("tests/refactoring/csharp/Objects.txt"); }
TEST_F(CSharpCommands, Extracting) { Cases.Run("tests/refactoring/csharp/Extracting.txt"); }
TEST_F(CSharpCommands, Renaming) { Cases.Run("tests/refactoring/csharp/Renaming.txt"); }
