/*
 * Runs numbered jobs in forked children and hands the parent what each has written and how it
 * ended. Output travels through a file named after the job in a temporary folder, the result
 * through the exit status; nothing else that a child changes in memory comes back. The parent
 * starts jobs while there is room and then waits for one to end, so "done" runs in the parent, in
 * the order in which jobs end.
 */
#include "Jobs.h"
#include <map>
#include <stdexcept>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

TWorkFolder::TWorkFolder()
    : Path([] {
          std::string name = std::filesystem::temp_directory_path() / "compile-XXXXXX";
          if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
          return name;
      }()) {}
TWorkFolder::~TWorkFolder() { std::filesystem::remove_all(Path); }

void DoJobs(size_t count, const std::function<int(size_t job)>& run,
            const std::function<void(size_t job, int result, const std::string& output)>& done) {
    const TWorkFolder outputs;
    auto outputOf = [&](size_t job) { return outputs.Path / std::to_string(job); };
    std::map<pid_t, size_t> running;
    auto start = [&](size_t job) {
        // Text still in the buffer would be copied into the child and printed twice.
        fflush(stdout);
        const auto child = fork();
        if (child) return void(running[child] = job);
        if (!freopen(outputOf(job).c_str(), "w", stdout) || dup2(fileno(stdout), STDERR_FILENO) < 0) _exit(Crashed);
        const int result = run(job);
        fflush(stdout);
        _exit(result);
    };
    size_t next = 0;
    while (next < count || !running.empty()) {
        while (next < count && running.size() < std::thread::hardware_concurrency())
            start(next++);
        int status = 0;
        const auto child = wait(&status);
        const auto found = running.find(child);
        if (found == running.end()) continue;
        const size_t job = found->second;
        running.erase(found);
        // A child that a signal ended has no exit status and counts as Crashed.
        done(job, WIFEXITED(status) ? WEXITSTATUS(status) : Crashed, LoadBytes(outputOf(job)));
        RemoveFile(outputOf(job));
    }
}

TProgramResult RunProgram(const std::vector<std::string>& arguments) {
    std::string command;
    for (auto& argument : arguments)
        command += "'" + argument + "' ";
    FILE* pipe = popen((command + "2>&1").c_str(), "r");
    if (!pipe) throw std::runtime_error("can't run " + command);
    std::string output;
    char buffer[4096];
    while (const size_t size = fread(buffer, 1, sizeof buffer, pipe))
        output.append(buffer, size);
    return {pclose(pipe) == 0, output};
}
