// Runs a fuzz target without a fuzzer: with every file of a folder, and with changes to them, the same each time.

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <random>
#include <vector>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t *Data, std::size_t Size);

namespace {

using tInput = std::vector<std::uint8_t>;

constexpr int CHANGED_INPUTS = 5000;

// The generator's own output is the same everywhere, that of the standard distributions isn't.
std::mt19937 Random;

std::size_t RandomBelow(std::size_t Limit)
{
    return Limit == 0 ? 0 : Random() % Limit;
}

std::vector<tInput> ReadSeeds(const char *Folder)
{
    std::vector<std::filesystem::path> Paths;
    for (const auto &Entry : std::filesystem::directory_iterator(Folder))
        Paths.push_back(Entry.path());
    std::ranges::sort(Paths);

    std::vector<tInput> Seeds;
    for (const std::filesystem::path &Path : Paths) {
        std::ifstream File(Path, std::ios::binary);
        Seeds.emplace_back(std::istreambuf_iterator<char>(File), std::istreambuf_iterator<char>());
    }
    return Seeds;
}

void Change(tInput &Input, const tInput &Other)
{
    const std::size_t Place = RandomBelow(Input.size());
    const auto At = Input.begin() + std::ptrdiff_t(Place);
    switch (RandomBelow(5)) {
    case 0: // one byte, often an extreme value
        if (!Input.empty())
            *At = RandomBelow(2) ? std::uint8_t(Random()) : std::uint8_t(RandomBelow(2) * 0xFF);
        break;
    case 1: // one bit
        if (!Input.empty())
            *At ^= std::uint8_t(1 << RandomBelow(8));
        break;
    case 2:
        Input.erase(At, Input.begin() + std::ptrdiff_t(Place + RandomBelow(Input.size() - Place + 1)));
        break;
    case 3:
        Input.insert(At, RandomBelow(16), std::uint8_t(Random()));
        break;
    case 4:
        Input.insert(At, Other.begin() + std::ptrdiff_t(RandomBelow(Other.size())), Other.end());
        break;
    }
}

} // namespace

int main(int argc, char *argv[])
{
    const std::vector<tInput> Seeds = argc == 2 ? ReadSeeds(argv[1]) : std::vector<tInput>();
    if (Seeds.empty()) {
        fprintf(stderr, "Name a folder with inputs\n");
        return 1;
    }

    // Hostile input is traced, thousands of times. What matters is reported on standard error.
    if (!freopen("/dev/null", "w", stdout))
        return 1;

    for (const tInput &Seed : Seeds)
        LLVMFuzzerTestOneInput(Seed.data(), Seed.size());
    for (int i = 0; i < CHANGED_INPUTS; ++i) {
        tInput Input = Seeds[RandomBelow(Seeds.size())];
        for (std::size_t Changes = 1 + RandomBelow(4); Changes > 0; --Changes)
            Change(Input, Seeds[RandomBelow(Seeds.size())]);
        LLVMFuzzerTestOneInput(Input.data(), Input.size());
    }
    return 0;
}
