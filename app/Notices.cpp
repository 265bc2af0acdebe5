#include "app/Notices.h"

#include "app/InOwnLanguage.h"
#include "config/tables/Lists.h"
#include "engine/Scene.h"

void Notices::Read(const std::string& step)
{
    if (!zone) {
        zone = Scene::Get<PanelErrMsgZone>();
        known = 0;
    }
    if (!zone) return;
    // Those that come while others are there stand below them.
    const std::string text = zone->Message->GetText();
    for (const std::string& line : config::Split(text.substr(known), '\n'))
        if (!line.empty()) notices.push_back({AsRead(line), step});
    known = text.size();
}

bool Notices::Take(const std::set<std::string>& texts)
{
    return std::erase_if(notices, [&](const Notice& notice) { return texts.contains(notice.text); }) > 0;
}

std::string Notices::Unexpected() const
{
    std::string all;
    for (const auto& [text, step] : notices)
        if (!allowed.contains(text)) all += "nobody expected \"" + text + "\" after: " + step + "\n";
    return all;
}
