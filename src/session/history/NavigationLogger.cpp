/*
 * Collects navigation messages in memory and appends them to a log file in blocks. Nothing is
 * recorded while LogNavigation is off.
 */
#include "session/history/NavigationLogger.h"
#include "rtl/system/Services.h"
#include "rtl/text/Format.h"
#include "session/history/HistoryOptions.h"
#include "shared/files/FileUtil.h"
#include "shared/files/Paths.h"
#include "shared/text/StoredText.h"
#include <ctime>

TNavigationLogger::TNavigationLogger() { Log(L"##########LWQ::NavigationLogger started"); }

TNavigationLogger::~TNavigationLogger() {
    Guard([this] {
        Log(L"##########LWQ::NavigationLogger stopped");
        Flush();
    });
}

std::wstring TNavigationLogger::GetFileName() {
    return ProductLocalAppDataDir() + ExtractFileName(Folders().ThisModule()) + L".log";
}

static std::wstring TimeOfDay() {
    const std::time_t now = TClock::TTime::clock::to_time_t(Clock().Now());
    const std::tm local = *std::localtime(&now);
    return Format(L"%.2d:%.2d:%.2d ", local.tm_hour, local.tm_min, local.tm_sec);
}

void TNavigationLogger::Log(const std::wstring& message) {
    constexpr int mostPending = 60;
    if (!HistoryOptions().LogNavigation) return;
    // Three equal messages in a row give one line, and "repeated 2 x" once a different one
    // arrives. The closing message of the destructor brings out such a count too.
    if (message == Last) {
        Repeats++;
        return;
    }
    auto add = [this](const std::wstring& line) {
        Pending += line + L"\r\n";
        Lines++;
    };
    if (Repeats) add(Format(L"repeated %d x", std::exchange(Repeats, 0)));
    add(TimeOfDay() + message);
    Last = message;
    if (Lines >= mostPending) Flush();
}

void TNavigationLogger::Flush() {
    const auto text = std::exchange(Pending, {});
    Lines = 0;
    // Pending text is taken out beforehand, so it is dropped if the option was switched off
    // meanwhile.
    if (HistoryOptions().LogNavigation && !text.empty()) AppendToLogFile(GetFileName(), text);
}
