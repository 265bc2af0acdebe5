#include "engine/Scene.h"
#include "engine/files/Files.h"
#include "tools/content/Assets.h"
#include "tools/content/BuiltIn.h"
#include "tools/content/Data.h"
#include "tools/content/Maps.h"
#include "tools/content/Panels.h"

#include <cstdio>
#include <exception>
#include <string>

// content FOLDER OUT: turns content/ into what a file server hands out. OUT is the folder of the bundles; in it stand
// archives/ with the tables and texts, maps/VERSION/ with the battlefields' maps, and builtin.zip, which comes with the
// client.
int main(int count, char** arguments)
{
    if (count != 3) {
        std::puts("content FOLDER OUT");
        return 2;
    }
    try {
        content::Bundles bundles;
        content::Faults faults;
        content::MakePanels(arguments[1], bundles, faults);
        content::AddAssets(arguments[1], bundles);
        const content::Files maps = content::MakeMaps(arguments[1], bundles, faults);
        const content::Files config = content::MakeConfig(arguments[1], faults);
        // Designs were tried out.
        engine::Scene::Clear();
        for (const std::string& fault : faults.All())
            std::fprintf(stderr, "%s/%s\n", arguments[1], fault.c_str());
        if (!faults.All().empty()) return 1;
        content::WriteBundles(bundles, arguments[2]);
        content::WriteData(config, content::MakeTexts(arguments[1]), arguments[2]);
        content::WriteMaps(maps, arguments[2]);
        const std::string builtIn = content::Zip(content::MakeBuiltIn(arguments[1], bundles));
        engine::Files::Write(std::filesystem::path(arguments[2]) / "builtin.zip", builtIn);
        return 0;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
