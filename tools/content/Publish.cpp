/*
 * Builds the bundles, maps and config of a content folder in memory first and then writes them
 * below `out`. The bundles are handed from step to step, so the built-in archive is made last,
 * when they are filled.
 */
#include "tools/content/Publish.h"

#include "engine/Scene.h"
#include "engine/files/Files.h"
#include "tools/content/Assets.h"
#include "tools/content/BuiltIn.h"
#include "tools/content/Data.h"
#include "tools/content/Maps.h"
#include "tools/content/Panels.h"
#include "tools/content/Translations.h"

namespace content {

void Publish(const std::filesystem::path& folder, const std::filesystem::path& out, Faults& faults, bool triesDesigns)
{
    Bundles bundles;
    (triesDesigns ? MakePanels : PackPanels)(folder, bundles, faults);
    AddAssets(folder, bundles);
    Files maps = MakeMaps(folder, bundles, faults);
    maps["localization"] = Zip(MakeMapTexts(folder));
    const Files config = MakeConfig(folder, faults);
    CheckTranslations(folder, faults);
    if (triesDesigns) engine::Scene::Clear();
    WriteBundles(bundles, out);
    WriteData(config, MakeTexts(folder), out);
    WriteMaps(maps, out);
    engine::Files::Write(out / "builtin.zip", Zip(MakeBuiltIn(folder, bundles)));
}

}
