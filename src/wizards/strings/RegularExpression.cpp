#include "wizards/strings/RegularExpression.h"

#define BOOST_REGEX_STANDALONE
#define BOOST_REGEX_NO_W32   // its traits for Windows need <windows.h>
#include <boost/regex.hpp>

// The traits for C++ locales bring the streams along, which are larger than all the rest.
struct TRegularExpression::TCompiled : boost::basic_regex<wchar_t, boost::c_regex_traits<wchar_t>> {
    using basic_regex::basic_regex;
};

template <class F> static auto WithOurErrors(F f) {
    try {
        return f();
    } catch (const std::runtime_error& error) {
        throw EZERavuvException(Wide(error.what()));
    }
}

TRegularExpression::TRegularExpression(const std::wstring& pattern, bool caseSensitive)
    : Compiled(WithOurErrors([&] {
          auto flags = TCompiled::perl | TCompiled::mod_x;
          if (!caseSensitive) flags |= TCompiled::icase;
          return std::make_unique<TCompiled>(pattern, flags);
      })) {}
TRegularExpression::~TRegularExpression() = default;

bool TRegularExpression::FoundIn(std::wstring_view text) const {
    return WithOurErrors([&] { return boost::regex_search(text.data(), text.data() + text.size(), *Compiled); });
}
