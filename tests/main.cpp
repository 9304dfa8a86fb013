#include <cstring>
#include <gmock/gmock.h>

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

int main(int count, char** arguments) {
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
