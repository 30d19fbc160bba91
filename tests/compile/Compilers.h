#pragma once
#include "rtl/text/TextFile.h"
#include "shared/EngineDefs.h"

// Compilers of the system as judges of changed sources.
class TCompiler {
public:
    explicit TCompiler(std::vector<std::string> options) : Options(std::move(options)) {}
    virtual ~TCompiler() = default;

    // What it says against the file with this text; nothing when it compiles.
    virtual std::vector<std::string> Errors(const std::string& file, const TTextFile& text) const = 0;
    virtual TTextFile Load(const std::string& file) const { return TTextFile::Load(file); }

protected:
    std::vector<std::string> Options;
};

// Each unit is compiled alone, in Delphi mode; the others that it uses are those of the system.
class TPascalCompiler : public TCompiler {
public:
    using TCompiler::TCompiler;
    std::vector<std::string> Errors(const std::string& file, const TTextFile& text) const override;
    TTextFile Load(const std::string& file) const override;
};

// All sources are one library.
class TCSharpCompiler : public TCompiler {
public:
    TCSharpCompiler(std::vector<std::string> options, std::vector<std::string> files)
        : TCompiler(std::move(options)), Files(std::move(files)) {}
    std::vector<std::string> Errors(const std::string& file, const TTextFile& text) const override;

private:
    std::vector<std::string> Files;
};
