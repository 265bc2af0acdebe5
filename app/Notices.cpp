/*
 * Gathers the lines that turn up in the zone for messages, each with the step that was given for
 * it. Read has to be called frame after frame, as it tells a new line by comparing with the call
 * before. Take removes what a step names, and Unexpected reports what is left and not allowed.
 */
#include "app/Notices.h"

#include "app/InOwnLanguage.h"
#include "config/tables/Lists.h"
#include "engine/Scene.h"

#include <algorithm>

void Notices::Read(const std::string& step)
{
    if (!zone) {
        zone = Scene::Get<PanelErrMsgZone>();
        // In a zone just found each line is new.
        known.clear();
    }
    if (!zone) return;
    const std::vector<std::string> lines = config::Split(zone->Message->GetText(), '\n');
    for (const std::string& line : lines)
        if (!line.empty() && std::ranges::count(known, line) == 0) notices.push_back({AsRead(line), step});
    // A line that stays for many frames is noted once; one that went away and comes back is noted
    // again.
    known = lines;
}

bool Notices::Take(const std::set<std::string>& texts)
{
    return std::erase_if(notices, [&](const Notice& notice) { return texts.contains(notice.text); }) > 0;
}

std::vector<std::string> Notices::Texts() const
{
    std::vector<std::string> texts;
    for (const Notice& notice : notices)
        texts.push_back(notice.text);
    return texts;
}

std::string Notices::Unexpected() const
{
    std::string all;
    for (const auto& [text, step] : notices)
        if (!allowed.contains(text)) all += "nobody expected \"" + text + "\" after: " + step + "\n";
    return all;
}
