#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <gmock/gmock.h>
#include <unistd.h>

// The first argument chooses tests by the path of their file, as in `test_game fishing/`.
static std::string TestsIn(const char* path) {
    std::string found;
    const testing::UnitTest& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); i++) {
        const testing::TestSuite& suite = *all.GetTestSuite(i);
        for (int j = 0; j < suite.total_test_count(); j++) {
            const testing::TestInfo& test = *suite.GetTestInfo(j);
            if (std::strstr(test.file(), path)) found += std::string(suite.name()) + '.' + test.name() + ':';
        }
    }
    return found;
}

namespace {
// Holds all temporary files of this process, so that two runs of the same tests don't disturb each other.
struct TemporaryFolder {
    std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("five-islands-tests-" + std::to_string(getpid()));

    TemporaryFolder() {
        std::filesystem::create_directories(path);
        setenv("TMPDIR", path.c_str(), 1);
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
};
} // namespace

int main(int count, char** arguments) {
    TemporaryFolder folder;
    testing::InitGoogleMock(&count, arguments);
    if (count < 2) return RUN_ALL_TESTS();
    std::string found = TestsIn(arguments[1]);
    if (found.empty()) {
        std::fprintf(stderr, "no tests in '%s'\n", arguments[1]);
        return 1;
    }
    GTEST_FLAG_SET(filter, found);
    return RUN_ALL_TESTS();
}
