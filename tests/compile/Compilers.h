#pragma once
#include "rtl/text/TextFile.h"
#include "shared/EngineDefs.h"
#include <optional>

// Compilers of the system as judges of changed sources.
class TCompiler {
public:
    explicit TCompiler(std::vector<std::string> options) : Options(std::move(options)) {}
    virtual ~TCompiler() = default;

    // What it says against the file with this text; nothing when it compiles.
    std::vector<std::string> Errors(const std::string& file, const TTextFile& text) const;
    virtual TTextFile Load(const std::string& file) const { return TTextFile::Load(file); }

    // From now on the file is a whole program, and it is an error when it prints something else than it does now.
    void RunToo(const std::string& file);
    static constexpr char PrintsElse[] = "the program prints:";   // how that error begins

protected:
    virtual std::vector<std::string> Build(const std::string& file, const TTextFile& text,
                                           const TPath& folder) const = 0;
    virtual std::vector<std::string> CommandFor(const TPath& program) const = 0;
    bool IsProgram = false;   // which is then built as "program" in that folder
    std::vector<std::string> Options;

private:
    std::string Output(const TPath& folder) const;
    std::optional<std::string> Expected;
};

// Each unit is compiled alone, in Delphi mode; the others that it uses are those of the system. A program is a unit that does all
// when it is initialized.
class TPascalCompiler : public TCompiler {
public:
    using TCompiler::TCompiler;
    TTextFile Load(const std::string& file) const override;

protected:
    std::vector<std::string> Build(const std::string& file, const TTextFile& text, const TPath& folder) const override;
    std::vector<std::string> CommandFor(const TPath& program) const override { return {program}; }
};

// All sources are one library.
class TCSharpCompiler : public TCompiler {
public:
    TCSharpCompiler(std::vector<std::string> options, std::vector<std::string> files)
        : TCompiler(std::move(options)), Files(std::move(files)) {}

protected:
    std::vector<std::string> Build(const std::string& file, const TTextFile& text, const TPath& folder) const override;
    std::vector<std::string> CommandFor(const TPath& program) const override { return {"mono", program}; }

private:
    std::vector<std::string> Files;
};
